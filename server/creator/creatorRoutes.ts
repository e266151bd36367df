// A player's own creator code: making it, changing it once, and what it has brought in.
import * as v from 'valibot';
import { BUYERS_FOR_THE_TAG, CODE_LENGTH, isCreatorCode } from '@/account/creator/creatorCode';
import { nameFault } from '@/account/nameCheck';
import { type Account, accountByName, invitedCount } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { deviceField, text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { owns } from '../wallet/items';
import { waitingGems } from '../wallet/waitingGems';
import { CREATOR_RULES, creatorByCode, creatorOf, saveCode } from './creators';
import { supportOf } from './supports';
import { noteCreatorNetwork } from './topUpShares';

/**
 * The second argument fills {min} and {max}, so the text follows CODE_LENGTH when that changes.
 */
const reason = defineReasons(
  {
    'creator.shape': 'O código precisa de {min} a {max} letras ou números.',
    'creator.blocked': 'Esse código não é permitido. Escolha outro.',
    'creator.taken': 'Esse código já está em uso. Escolha outro.',
    'creator.notNow': 'Não dá para criar nem trocar o seu código agora.',
  },
  CODE_LENGTH,
);

/**
 * Serves both the screen and the rules: the POST route takes `canCreate` and `canChange` from
 * here, so what the player is shown and what is allowed cannot drift apart. A player without a
 * code gets zeros and an empty code.
 */
function creatorView(backEnd: BackEnd, account: Account) {
  const own = creatorOf(backEnd, account.id);
  // `gemsEarned` includes the waiting gems, so the released ones are the difference: 500 earned
  // with 120 waiting gives 380.
  const pending = waitingGems(backEnd, account.id, 'pay');
  const support = supportOf(backEnd, account.id);
  const supported = support && creatorOf(backEnd, support.creatorId);
  return {
    code: own?.code ?? '',
    canCreate: !own && !account.nameBlocked,
    canChange: own !== undefined && !own.changed && !own.off,
    off: own?.off ?? false,
    influencer: owns(backEnd, account.id, 'tag:influencer'),
    buyers: own?.buyers ?? 0,
    need: BUYERS_FOR_THE_TAG,
    uses: own?.uses ?? 0,
    friends: invitedCount(backEnd, account.id),
    gemsReleased: (own?.gemsEarned ?? 0) - pending,
    gemsPending: pending,
    supporting: supported && { code: supported.code, until: support.until },
    rules: CREATOR_RULES,
  };
}

/** The code as it is stored. Another player's nickname is refused too: it would collect what is meant for them. */
function checkNewCode(backEnd: BackEnd, account: Account, typed: string): string {
  // Form comes first, then forbidden words, and the database is asked last.
  if (!isCreatorCode(typed)) throw refuse(reason('creator.shape'));
  if (nameFault(typed)) throw refuse(reason('creator.blocked'));
  // A player's own nickname is allowed as a code.
  const namesake = accountByName(backEnd, typed);
  // creatorByCode also finds replaced codes, so a code once used stays taken, even for the player
  // who gave it up.
  if (creatorByCode(backEnd, typed) || (namesake && namesake.id !== account.id)) {
    throw refuse(reason('creator.taken'), { status: 409 });
  }
  // creatorByCode looks codes up in capitals; one stored otherwise would never be found.
  return typed.toUpperCase();
}

export const creatorRoutes = {
  'GET /api/creator': route({
    // Looking at the page also passes the caller's address to noteCreatorNetwork, which the POST
    // route does not do.
    handle({ backEnd, account, address }) {
      noteCreatorNetwork(backEnd, account.id, address);
      return { creator: creatorView(backEnd, account) };
    },
  }),

  'POST /api/creator': route({
    body: v.object({ act: v.picklist(['create', 'change']), code: text(32), dev: deviceField }),
    handle({ backEnd, account, body }) {
      // This check must come before saveCode, which does not know `act`: for a player who has a
      // code it would overwrite it and use up the one change, even on 'create'.
      const { canCreate, canChange } = creatorView(backEnd, account);
      if (!(body.act === 'create' ? canCreate : canChange)) throw refuse(reason('creator.notNow'), { status: 409 });
      saveCode(backEnd, account.id, checkNewCode(backEnd, account, body.code));
      // Built again, because saving has changed what the player may do next.
      return { creator: creatorView(backEnd, account) };
    },
  }),
};
