// What the streamer's game asks before a live: may I, a code for the bridge, and the end of it all. The bridge trades
// the code here; everything after that runs over the sockets.
import * as v from 'valibot';
import type { BackEnd } from '../../BackEnd';
import { text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { countsFrom, type Misses } from '../../http/Tally';
import { switchOn } from '../../status/switches';
import { MINUTE_MS } from '../../time/calendar';
import { canCheckFollowers, channelOf, signInAddress } from './followerCheck';
import { linkChannel, newState, standingOf, takeState, unlinkChannel } from './streamers';
import { endSession, forgetBridge, newCode, overlayToken, pairBridge, sidOf } from './streamSessions';

const reason = defineReasons({
  'stream.locked': 'O Corvena Live ainda não foi liberado na sua conta.',
  'stream.code': 'Código inválido ou vencido. Gere outro no jogo.',
  'stream.tries': 'Muitos códigos errados. Espere {min} minutos e gere outro no jogo.',
  'stream.noCheck': 'A verificação de seguidores não está disponível neste servidor.',
  'stream.state': 'Esta verificação venceu ou é de outra conta. Comece de novo pelo jogo.',
  'stream.provider': 'O TikTok não confirmou a autorização. Tente de novo pelo jogo.',
  'stream.taken': 'Esta conta do TikTok já está ligada a outra conta do Corvena.',
});

/** Nobody finds a session by trying codes, and nobody who tries shuts out a streamer behind the same address. */
const WRONG_CODES = {
  /** Of those that begin alike: somebody mistypes a code, or has seen some of it. */
  atOne: { max: 5, perMs: 5 * MINUTE_MS },
  /** Which a whole phone network may share. */
  fromAddress: { max: 300, perMs: 5 * MINUTE_MS, ofAddress: true },
} as const;
/**
 * Half of an eight-character code. Wrong guesses at ABCD0000 and ABCD0001 count together, and
 * after five of them anything that begins with ABCD has to wait, the right code included.
 */
const BEGINNING_LETTERS = 4;
const LONGEST = { typedCode: 32, providerCode: 500, state: 64 } as const;

/**
 * Names the two counts that a wrong code raises. The pairing route passes the same object to the
 * test before a guess and to the count after it, so both look at the same keys.
 */
const wrongCodes = (address: string, code: string): Misses => ({
  own: countsFrom(address, WRONG_CODES.fromAddress, (network) => `stream codes from ${network}`),
  ofAll: [`stream code ${code.slice(0, BEGINNING_LETTERS)}`, WRONG_CODES.atOne],
});

/**
 * The session is null when sidOf finds no row used in the last twelve hours. The overlay's token
 * is worked out again from the sid, so the same session gives the same link.
 */
function standing(backEnd: BackEnd, accountId: number) {
  const sid = sidOf(backEnd, accountId);
  return {
    ...standingOf(backEnd, accountId),
    canCheck: canCheckFollowers(backEnd),
    session: sid ? { sid, overlay: overlayToken(backEnd, sid) } : null,
  };
}

/**
 * The sid has to be read first, because endSession deletes the row that holds it. The open sockets
 * are left to afterCommit, so that they close once the deletion is stored.
 */
function endStream(backEnd: BackEnd, accountId: number): void {
  const sid = sidOf(backEnd, accountId);
  endSession(backEnd, accountId);
  if (sid) backEnd.store.afterCommit(() => backEnd.streams.end(sid));
}

/**
 * Keeps the row and its sid, so overlay and game stay on. forgetBridge clears the waiting code as
 * well, so a code shown before this no longer pairs.
 */
function unpair(backEnd: BackEnd, accountId: number): void {
  const sid = sidOf(backEnd, accountId);
  forgetBridge(backEnd, accountId);
  if (sid) backEnd.store.afterCommit(() => backEnd.streams.unpair(sid));
}

export const streamRoutes = {
  'GET /api/streamer': route({
    handle: ({ backEnd, account }) => standing(backEnd, account.id),
  }),

  'POST /api/streamer/code': route({
    handle({ backEnd, account }) {
      const isOpen = switchOn(backEnd, 'streamer') && standingOf(backEnd, account.id).unlocked;
      if (!isOpen) throw refuse(reason('stream.locked'));
      // newCode runs first, since it may open the session whose sid and overlay token standing
      // then reads.
      return { ...newCode(backEnd, account.id), ...standing(backEnd, account.id) };
    },
  }),

  'POST /api/streamer/close': route({
    /** Only the bridge, or the whole session. */
    body: v.object({ what: v.picklist(['bridge', 'session']) }),
    handle({ backEnd, account, body: { what } }) {
      if (what === 'session') endStream(backEnd, account.id);
      else unpair(backEnd, account.id);
      return standing(backEnd, account.id);
    },
  }),

  'POST /api/streamer/pair': route({
    access: 'anyone',
    body: v.object({ code: text(LONGEST.typedCode) }),
    handle({ backEnd, body, address }) {
      // Codes are looked up by hash, so the typed text must match exactly: abcd-efgh becomes
      // ABCDEFGH before it is hashed or counted.
      const code = body.code.replace(/[^a-z0-9]/gi, '').toUpperCase();
      const misses = wrongCodes(address, code);
      // Tested before the code is looked up, so during the wait a correct code is refused without
      // being used up.
      if (backEnd.tally.guessWaitMs(misses) > 0)
        return refuse(reason('stream.tries', { min: WRONG_CODES.atOne.perMs / MINUTE_MS }), { status: 429 });
      const paired = pairBridge(backEnd, code);
      if (paired) return paired;
      backEnd.tally.addMiss(misses);
      return refuse(reason('stream.code'));
    },
  }),

  'POST /api/streamer/tiktok': route({
    handle({ backEnd, account }) {
      if (!canCheckFollowers(backEnd)) throw refuse(reason('stream.noCheck'));
      // newState only updates an existing row. A player without one has no card and stops here.
      if (!standingOf(backEnd, account.id).card) throw refuse(reason('stream.locked'));
      return { url: signInAddress(backEnd, newState(backEnd, account.id)) };
    },
  }),

  'POST /api/streamer/tiktok/callback': route({
    body: v.object({ code: text(LONGEST.providerCode), state: text(LONGEST.state) }),
    async prepare({ backEnd, account, body: { code, state } }) {
      if (!canCheckFollowers(backEnd)) throw refuse(reason('stream.noCheck'));
      // Spends the state before the provider is asked, so if the provider then refuses the code,
      // the player has to begin again with a new one.
      if (!takeState(backEnd, account.id, state)) throw refuse(reason('stream.state'));
      return channelOf(backEnd, code);
    },
    handle({ backEnd, account }, channel) {
      if (!channel) throw refuse(reason('stream.provider'));
      if (!linkChannel(backEnd, account.id, channel)) throw refuse(reason('stream.taken'));
      // Read after the link, so the new count decides: 1000 followers grant the mode, 999 do not,
      // and an unknown count is taken as zero. A player unlocked by the staff is granted it
      // whatever the count.
      const { unlocked, followers, min } = standingOf(backEnd, account.id);
      return { granted: unlocked !== null, followers, min };
    },
  }),

  'POST /api/streamer/tiktok/unlink': route({
    handle({ backEnd, account }) {
      unlinkChannel(backEnd, account.id);
      // Unlinking clears the follower count, so only a staff unlock can still hold here. Without
      // one the session ends too.
      if (!standingOf(backEnd, account.id).unlocked) endStream(backEnd, account.id);
      return standing(backEnd, account.id);
    },
  }),
};
