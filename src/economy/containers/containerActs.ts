/** What the player does to a container. The server decides; the panel shows what it answers. */
import { containerAct } from '@/account/api/money/economy';
import { html, type Markup } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import { sleep } from '@/base/frames';
import { fmtAmount } from '@/economy/currency';
import { revealAudioOf } from '@/economy/reveal/revealVoices';
import { showToast } from '@/hud/race/Notices';
import { speak } from '@/shell/page/spokenMessages';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { type ContainersPanel, costOf, leftOf, stillPlays } from './ContainersPanel';
import { type ContainerOpenResult, type ContainerPrizeItem, isGold } from './containerRecords';
import { cxActionChime } from './containerSounds';
import { applyReply, refreshContainers, renderContainers } from './containersView';
import { containerTimeText } from './containerTexts';
import { askContainerNotify } from './notices/cxNotify';
import { playOpen } from './openingStage';
import { adOpenFlow } from './videoOpening';

/**
 * The type and the check in `isAction` both come from this list, so an action added here is known
 * to both. It must then be handled in `send` too, unless `Deed` leaves it out as it does `ad`.
 */
const ACTIONS = ['start', 'speed', 'open', 'ad'] as const;
type Action = (typeof ACTIONS)[number];
type Deed = Exclude<Action, 'ad'>;

/** An opening waits this long for the hall, which is the better stage. */
const HALL_WAIT = { steps: 30, stepMs: 100 } as const;

export const isAction = (action: string | undefined): action is Action => isOneOf(action, ACTIONS);

/** One at a time: a press meanwhile does nothing. */
export async function actOn(panel: ContainersPanel, action: Action, id: string): Promise<void> {
  await panel.act.run(async () => {
    panel.el?.setAttribute('aria-busy', 'true');
    try {
      await (action === 'ad' ? openByVideo(panel, id) : send(panel, action, id));
    } finally {
      // In `finally`, because an action that throws would otherwise leave the room marked as busy.
      // The element is looked up afresh, as the room may have closed meanwhile.
      panel.el?.removeAttribute('aria-busy');
    }
  });
}

async function openByVideo(panel: ContainersPanel, id: string): Promise<void> {
  const { cxAd, game, speedUpAd } = panel;
  const { reply, message = '' } = await adOpenFlow(game.account, cxAd, id, speedUpAd);
  // The account can change while a video plays. An answer for someone else is dropped before it
  // touches the message or the list.
  if (!stillPlays(panel)) return;
  panel.msg = message;
  // A missing reply is treated like a refusal: the message is drawn and the list stays as it was.
  if (!reply?.ok) {
    renderContainers(panel);
    return;
  }
  cxActionChime(revealAudioOf(game.audio));
  void refreshContainers(panel);
  showToast(game.hud, toastHtml(tr('cx.readyT'), tr('cx.tapOpen')));
  applyReply(panel, reply);
}

async function send(panel: ContainersPanel, act: Deed, id: string): Promise<void> {
  const { game } = panel;
  // The body is put together before the request leaves, so the pick and the price are those of the
  // moment of the press.
  const reply = await containerAct(game.account, bodyOf(panel, act, id));
  if (!stillPlays(panel)) return;
  if (!reply.ok) {
    panel.msg = reply.error || tr('cx.errAct');
    renderContainers(panel);
    // Another device may have started or opened one.
    if (!reply.net) await refreshContainers(panel, panel.msg);
    return;
  }
  panel.msg = '';
  if (act === 'open' && reply.result) {
    // The list is updated only after this, so the card does not change while the opening still
    // waits for the hall. An `open` without a result skips the staging and takes the common path
    // below.
    await showOpening(panel, reply.result, id);
    applyReply(panel, reply);
    return;
  }
  cxActionChime(revealAudioOf(game.audio), act === 'start');
  applyReply(panel, reply);
  if (act === 'start') {
    // Looked up after `applyReply`, because the time to be spoken depends on the record's new
    // state: for an idle one `leftOf` gives the whole duration. A container that is no longer
    // listed is passed over in silence.
    const record = panel.list.find((container) => container.id === id);
    if (record) speak(tr('cx.opensIn', { time: containerTimeText(leftOf(panel, record)) }));
    void askContainerNotify();
  }
  if (act === 'speed' && reply.paid) {
    showToast(game.hud, toastHtml(tr('cx.readyT'), tr('cx.goldAmt', { v: fmtAmount(reply.paid) })));
  }
}

/** Where all is known beforehand, the player also says what they take, and the price that they saw. */
function bodyOf(panel: ContainersPanel, act: Deed, id: string) {
  // False when contents are not fixed, undefined when the id is not listed. Either way a `speed`
  // goes out without an expected price.
  const record = panel.fixed && panel.list.find((container) => container.id === id);
  if (act === 'speed' && record) return { act, id, expect: costOf(panel, record) };
  // A player who chose nothing takes the gold: with no entry in `picks` for `a1`, the body is
  // `open`, `a1`, `gold`.
  if (act === 'open' && panel.fixed) return { act, id, pick: panel.picks.get(id) ?? 'gold' };
  return { act, id };
}

async function showOpening(panel: ContainersPanel, result: ContainerOpenResult, id: string): Promise<void> {
  // Ends as soon as the hall is settled, either way, or the room closes; at the latest after 30
  // steps of 100 ms, which is 3 seconds. A hall that is already settled costs no wait.
  for (let step = 0; step < HALL_WAIT.steps && panel.ready3d === 'wait' && panel.el; step++) {
    await sleep(HALL_WAIT.stepMs);
  }
  panel.sheet = null;
  // Asked again after the wait, during which the room may have been closed.
  if (panel.el) playOpen(panel, result, id);
  // The player has left the room: the prize is told in passing, and not staged for the next visit.
  else showToast(panel.game.hud, toastHtml(dataText(result.name), result.items.map(prizeText).join(' + ')));
}

function prizeText(prize: ContainerPrizeItem): string {
  // Gold is told by its amount and must be sorted out first, since the line below looks only for a
  // name.
  if (isGold(prize)) return tr('cx.goldAmt', { v: fmtAmount(prize.amount) });
  return prize.name ? dataText(prize.name) : tr('cx.newItem');
}

const toastHtml = (lead: string, text: string): Markup => html`<strong>${lead}</strong> · ${text}`;
