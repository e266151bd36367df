/** Links that lead players to each other: into a free-roam room, into a queue, or to the list of friends. */
import { shareLink } from '@/base/dom/handOver';
import { html } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import { sleep } from '@/base/frames';
import { wantsStarter } from '@/coach/starter/starterFlow';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { isStoreBuild } from '@/shell/appShell';
import { queueIdleTask } from '@/shell/idleTasks';
import { askYesOrNo } from '@/shell/menu/confirmDialog';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { inviteLink } from '@/shell/update/storeLinks';
import { enterFree, enterQueue, openMp } from '../queue/queueEntry';
import { refParam } from '../queue/roomEntry';
import { inviteTicket } from '../relay/clientMessages';
import { ROOM_SIZES } from '../screens/roomPrefs';

registerTexts({
  'race.inv.text': 'Bora correr comigo na pista livre do Corvena!',
  'race.inv.textApp': 'Bora correr comigo no Corvena! Baixe o app e entre na pista livre',
  'race.inv.copied': '<strong>Link copiado!</strong> Mande para o seu amigo',
  'race.inv.sendLink': 'Mande este link: <strong>{url}</strong>',
  'race.inv.title': 'Chamaram você para correr',
  'race.inv.ask': 'Um amigo está na pista livre e guardou um lugar perto dele.',
  'race.inv.go': 'Entrar na pista',
  'race.inv.no': 'Agora não',
});

const QUEUE_MODES = ['survival', 'finish'] as const;
const TICKET = /^[0-9A-Z]{6,16}$/;
/** The menu may still be busy with the start, or with the player's first car; and the stored session be on its way. */
const WAIT_MS = { menu: { first: 1200, again: 250 }, friends: { first: 1500, again: 300 } } as const;
const MOST_TRIES = 40;

export async function shareInvite({ online, mp, account, hud }: Game): Promise<void> {
  const room = online.match?.room;
  if (!room) return;
  const ticket = inviteTicket(mp);
  const url = inviteLink(`sala=${room}${ticket && `&cv=${ticket}`}${refParam(account.user?.name)}`);
  const outcome = await shareLink(tr(isStoreBuild() ? 'race.inv.textApp' : 'race.inv.text'), url);
  if (outcome === 'copied') showToast(hud, trHtml('race.inv.copied'));
  else if (outcome === 'refused') showToast(hud, trHtml('race.inv.sendLink', { url }));
}

/** Once, at the start: the link that opened the page is followed as soon as the menu stands. */
export function bindInvite(game: Game): void {
  queueIdleTask(0, () => followLink(game), 'no', true);
}

/** An invitation's link leads somewhere once, not at every reload. */
function followLink(game: Game): void {
  const { searchParams } = new URL(location.href);
  const [mode, size] = (searchParams.get('fila') ?? '').split('-');
  const room = Number(searchParams.get('sala'));
  const ticket = searchParams.get('cv') ?? '';
  const places = ROOM_SIZES.find((places) => String(places) === size);
  if (isOneOf(mode, QUEUE_MODES) && places) {
    forget('fila');
    void joinQueue(game, mode, places);
  }
  if (searchParams.has('amigos')) {
    forget('amigos');
    void showFriends(game);
  }
  if (!Number.isSafeInteger(room) || room <= 0) return;
  forget('sala', 'cv');
  void answerInvite(game, room, TICKET.test(ticket) ? ticket : undefined);
}

function forget(...parameters: string[]): void {
  const page = new URL(location.href);
  for (const parameter of parameters) page.searchParams.delete(parameter);
  history.replaceState(history.state, '', page);
}

async function joinQueue(
  game: Game,
  mode: (typeof QUEUE_MODES)[number],
  size: (typeof ROOM_SIZES)[number],
): Promise<void> {
  await untilReady(() => game.state === 'menu', WAIT_MS.menu);
  // Nobody would see the search under the day's reward.
  while (overlayOpen()) await sleep(WAIT_MS.menu.again);
  if (!openMp(game)) return;
  game.screens.online.ui.choose(mode, size);
  enterQueue(game, { mode, size });
}

/** Only a player with an account has friends. */
async function showFriends(game: Game): Promise<void> {
  const isReady = () => game.state === 'menu' && game.account.loggedIn;
  if (await untilReady(isReady, WAIT_MS.friends)) void game.screens.friends.ui.openFriends();
}

/** Gives up after a while, and answers whether it is. */
async function untilReady(isReady: () => boolean, { first, again }: (typeof WAIT_MS)['menu' | 'friends']) {
  await sleep(first);
  for (let tries = 0; !isReady() && tries < MOST_TRIES; tries++) await sleep(again);
  return isReady();
}

/** Whoever has driven off already is asked when they are back: from a race, a yes would lead nowhere. */
async function answerInvite(game: Game, room: number, xt: string | undefined): Promise<void> {
  while (game.state !== 'menu') await sleep(WAIT_MS.menu.again);
  const accepted = await askYesOrNo(html`<div class="support hidden" id="invite-pop">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="invite-title">
      <h2 id="invite-title">${tr('race.inv.title')}</h2>
      <p>${tr('race.inv.ask')}</p>
      <div class="acts">
        <button type="button" class="ghost" id="invite-no" data-a="no">${tr('race.inv.no')}</button>
        <button type="button" class="primary" id="invite-go" data-a="yes">${tr('race.inv.go')}</button>
      </div>
    </div>
  </div>`);
  if (accepted) enterFree(game, { room, xt });
  // The question has kept a new player from their first car.
  else if (wantsStarter(game)) game.commands.play();
}
