/** The line-up of a match that is about to start, and the lobby in which a private race waits for its host. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { tr } from '@/shell/text/texts';
import { modeName } from '../modeTexts';
import type { MatchRecord, PrivateRoom } from '../relay/relayRecords';
import { PRIVATE_RACE } from '../roomRules';
import { driverRowHtml, profileLinkHtml, shownCarName } from '../screens/driverRow';

/**
 * Paints two views straight from the relay's records and keeps no state, so each call redraws its
 * whole list. The line-up sorts the drivers by slot. The lobby counts those who are not busy, and
 * that number together with mayStart decides the start button and the hint below it.
 */
export function paintLineup({ id, mode, cl, prace, players }: MatchRecord): void {
  const text = tr('online.foundText', { mode: modeName(mode, cl === 1), n: players.length });
  setText(elById('mp-found-title'), tr(prace ? 'online.gridAll' : 'online.found'));
  setText(elById('mp-found-text'), prace ? `${prace.name} · ${text}` : text);
  // Sorts a copy, because sort works in place and the record belongs to the caller. Slots count
  // from 0 and places from 1, so slot 0 is shown as place 1.
  const rows = [...players]
    .sort((a, b) => a.slot - b.slot)
    .map((player) =>
      driverRowHtml({
        place: player.slot + 1,
        name: html`<span translate="no">${player.name}</span>`,
        isMe: player.id === id,
        below: shownCarName(player.look.model),
      }),
    );
  setHtml(elById('mp-lineup'), html`${rows}`);
}

export function paintLobby(room: PrivateRoom): void {
  const { players, me, mode, name, code, max } = room;
  // Busy players are in the room but still racing; they count towards the room's size and not
  // towards a start.
  const free = players.filter(({ busy }) => !busy).length;
  const canStart = mayStart(room);

  setText(elById('mproom-mode'), tr('online.privMode', { mode: modeName(mode) }));
  setText(elById('mproom-name'), name);
  setText(elById('mproom-code'), code);
  setText(elById('mproom-count'), `${players.length}/${max}`);
  const rows = players.map((player) =>
    driverRowHtml({
      place: player.host && '★',
      name: profileLinkHtml(player.name),
      isMe: player.id === me,
      below: tr(player.busy ? 'online.tagBusy' : player.host ? 'online.tagHost' : 'online.tagReady'),
      marks: player.busy ? 'busy' : '',
    }),
  );
  setHtml(elById('mproom-list'), html`${rows}`);

  // Both parts can show at once: with the host away and two others waiting, the hint says that two
  // are ready and that one still races.
  setText(elById('mproom-hint'), `${startHint(room, canStart, free)}${busyHint(players.length - free)}`);
  const start = elById<HTMLButtonElement>('mproom-start');
  // Two separate rules: who may start sees the button, but it stays disabled until enough drivers
  // are free. A lone host therefore sees a button that can't be pressed.
  setShown(start, canStart);
  start.disabled = free < PRIVATE_RACE.leastDrivers;
}

/** While the host is away in the last race, or has left, anybody who waits may start the next. */
function mayStart({ players, host, me }: PrivateRoom): boolean {
  const isHostHere = players.some((player) => player.host && !player.busy);
  // With host 0 busy and player 1 free, player 1 may start; once host 0 is back and free, only the
  // host may.
  return host === me || (!isHostHere && players.some(({ id, busy }) => id === me && !busy));
}

function startHint({ players }: PrivateRoom, canStart: boolean, free: number): string {
  // Whoever may start is told either to get more drivers or how many are ready; the others read
  // whose start they wait for.
  if (canStart) return free < PRIVATE_RACE.leastDrivers ? tr('online.hostWait2') : tr('online.hostReady', { n: free });
  return tr('online.waitHost', { host: players.find(({ host }) => host)?.name ?? tr('online.theHost') });
}

/**
 * Brings its own leading space, as it is joined directly to the hint before it.
 */
const busyHint = (busy: number): string => (busy > 0 ? ` ${tr('online.busy', { n: busy })}` : '');
