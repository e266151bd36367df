/** What the buttons of the second pass do. One act at a time goes to the server, and its answer is drawn. */
import {
  claimDaily,
  claimMission,
  claimPassAll,
  type Passe2Answer,
  type Passe2Purchase,
  passe2Bonus,
  passe2Buy,
  passe2Claim,
  passe2ClaimAll,
  passe2Kit,
  passe2Mission,
  passe2MissionsAll,
  passe2Pack,
  passe2Swap,
  passe2Vale,
} from '@/account/api/progression';
import { elementCenter } from '@/base/dom/elements';
import { carName } from '@/cars/catalogue/carCatalogue';
import type { PerfPart } from '@/cars/upgrades/carPerf';
import type { Game } from '@/core/Game';
import { flyToToast } from '@/economy/wallet/flyCoins';
import { showScreen } from '@/hud/Hud';
import { tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { dailyGotText } from '../../daily/dailyWeek';
import { missionText, moneyTexts } from '../claimRewards';
import type { GoalDestination } from '../goalDestination';
import { goPlay } from '../passWays';
import { collectedText, tellReward } from '../tellReward';
import type { Passe2Tab, Passe2Ui } from './Passe2Ui';
import type { Passe2State } from './passe2Records';
import { closeSheet, openParts, openPrivileges, openPurchase } from './passe2Sheets';

/** The control of a press, by what it may carry. */
export const CONTROLS = [
  'p2tab',
  'p2sel',
  'p2m',
  'p2modal',
  'p2buy',
  'oldmission',
  'p2claim',
  'p2go',
  'p2swap',
  'p2pack',
  'part',
  'kit',
  'p2act',
] as const;
/**
 * Derived from the list, so a name added to `CONTROLS` does not compile until `PRESSES` has a
 * handler for it.
 */
type Control = (typeof CONTROLS)[number];

/**
 * Whatever is not 'w', a missing kind included, counts as daily.
 */
const kindOf = ({ kind }: DOMStringMap) => (kind === 'w' ? 'w' : 'd');

const PRESSES: Readonly<Record<Control, (ui: Passe2Ui, button: HTMLElement) => unknown>> = {
  p2tab: (ui, { dataset }) => ui.showTab(dataset.p2tab as Passe2Tab),
  p2sel: (ui, { dataset }) => ui.select({ t: Number(dataset.p2sel), side: dataset.side === 'free' ? 'free' : 'prem' }),
  p2m: (ui, { dataset }) => ui.showMissions(dataset.p2m ?? 'd'),
  p2modal: closeSheet,
  // Without a loaded state there is nothing to show prices or privileges from, so the sheet stays
  // shut; `parts` and `info` below do the same.
  p2buy: (ui, { dataset }) => ui.v && openPurchase(ui, ui.v, dataset.p2buy as Passe2Purchase, Number(dataset.price)),
  oldmission: (ui, button) => claimOldMission(ui, button),
  p2claim(ui, button) {
    const { p2claim = '', week } = button.dataset;
    return act(ui, button, () => passe2Mission(ui.account, kindOf(button.dataset), p2claim, Number(week)));
  },
  p2go: (ui, { dataset }) => goPlay(ui.game, dataset.p2go as GoalDestination),
  // A swap brings no reward, so it has its own text in place of the default `gotText`.
  p2swap(ui, button) {
    const { p2swap, id = '', week } = button.dataset;
    const swap = () => passe2Swap(ui.account, kindOf(button.dataset), Number(p2swap), id, Number(week));
    return act(ui, button, swap, () => tr('p2m.swap'));
  },
  p2pack: (ui, button) => act(ui, button, () => passe2Pack(ui.account, Number(button.dataset.p2pack))),
  part(ui, button) {
    const { part, pname = '', lv } = button.dataset;
    // Read once before the request, so that the text names the car that was sent even if the
    // player's look changes meanwhile. `lv` is the level before the part: 2 on the button is told
    // as 3.
    const { model } = ui.game.look;
    const told = () => tr('p2.partUp', { part: pname, lv: Number(lv) + 1, car: carName(model) });
    return act(ui, button, () => passe2Vale(ui.account, model, part as PerfPart), told);
  },
  kit(ui, button) {
    const { model } = ui.game.look;
    const told = () => tr('p2.kitOn', { car: carName(model) });
    const place = Number(button.dataset.kit);
    // The place is an index into `ui.v.kits`, and the kit seen there is sent along with it.
    return act(ui, button, () => passe2Kit(ui.account, model, place, ui.v?.kits?.[place]), told);
  },
  // The second step of the dispatch, for buttons that only name an act. A name that `ACTS` lacks
  // does nothing.
  p2act: (ui, button) => ACTS[button.dataset.p2act ?? '']?.(ui, button),
};

const ACTS: Readonly<Record<string, ((ui: Passe2Ui, button: HTMLElement) => unknown) | undefined>> = {
  back: ({ game }) => showScreen(game.hud, 'menu'),
  login: ({ game }) => void game.commands.openAccount(),
  club: ({ game }) => void openShop(game, 'clube'),
  claim(ui, button) {
    const { sel } = ui;
    // The screen calls the side 'prem', the server call wants 'premium'. Without a selection
    // nothing is sent.
    return sel && act(ui, button, () => passe2Claim(ui.account, sel.t, sel.side === 'prem' ? 'premium' : 'free'));
  },
  all: (ui, button) => act(ui, button, () => passe2ClaimAll(ui.account)),
  mall: (ui, button) => act(ui, button, () => passe2MissionsAll(ui.account)),
  bonus: (ui, button) => act(ui, button, () => passe2Bonus(ui.account)),
  // Claimed through the classic pass's call, so the screen is loaded again afterwards instead of
  // drawn from the answer.
  daily: (ui, button) => classicAct(ui, button, () => claimDaily(ui.account), dailyGotText),
  parts: (ui) => ui.v && openParts(ui, ui.v),
  info: (ui) => ui.v && openPrivileges(ui, ui.v),
  old: (ui, button) => claimOldPass(ui, button),
  buyok: (ui, button) => buy(ui, button),
  gems(ui) {
    closeSheet(ui);
    void openShop(ui.game, '');
  },
};

/**
 * An element with only `aria-disabled` still receives clicks, so it is turned away here along with
 * truly disabled ones. If a button carries several control names, the earliest in `CONTROLS` wins.
 * The comparison with undefined lets an attribute with an empty value count too.
 */
export function press(ui: Passe2Ui, button: HTMLElement): void {
  if (ui.request.busy || button.matches(':disabled, [aria-disabled="true"]')) return;
  const control = CONTROLS.find((name) => button.dataset[name] !== undefined);
  if (control) PRESSES[control](ui, button);
}

/** Runs one act while the button is off. Answers null when it was refused, or when the player is another one by now. */
async function run<Reply extends { ok: boolean; error?: string; net?: boolean; passe2?: Passe2State }>(
  ui: Passe2Ui,
  button: HTMLElement,
  send: () => Promise<Reply>,
): Promise<Reply | null> {
  // Kept from before the wait: if the owner has changed when the reply arrives, nothing of it is
  // told or drawn, since it belongs to someone else's account.
  const { owner } = ui;
  const reply = await ui.request.run(() => {
    button.toggleAttribute('disabled', true);
    return send();
  });
  if (!reply || owner !== ui.owner) return null;
  if (reply.ok) return reply;
  button.toggleAttribute('disabled', false);
  // With `||` an empty error text also falls back to the offline message.
  tellReward(ui.game, reply.error || tr('passe.offline'), false);
  // What was pressed is no longer so: the season may be over, or another device have been faster.
  if (reply.passe2) showAnswered(ui, reply.passe2);
  else if (!reply.net) {
    // Refused without a new state, so the season is fetched again. A reply marked `net` skips
    // this: the sheet stays open and the button can be pressed again.
    closeSheet(ui);
    await ui.load();
  }
  return null;
}

/**
 * Takes over the state only if it is on. Without one the old state remains, but the sheet still
 * closes and the screen is drawn.
 */
function showAnswered(ui: Passe2Ui, state?: Passe2State): void {
  if (state?.on) ui.v = state;
  closeSheet(ui);
  ui.render();
}

function gotText({ got }: Passe2Answer): string {
  // `got` may be one text or a list, and empty entries drop out: 'A', '' and 'B' become 'A · B'.
  // If nothing is left, the plain "claimed" text is told.
  const all = [got].flat().filter(Boolean).join(' · ');
  return all ? tr('p2.got', { got: all }) : tr('p2.st.claimed');
}

async function act(
  ui: Passe2Ui,
  button: HTMLElement,
  send: () => Promise<Passe2Answer>,
  textOf: (answer: Passe2Answer) => string = gotText,
): Promise<void> {
  // The button is gone once the screen has been drawn anew.
  const from = elementCenter(button) ?? undefined;
  // A null means that `run` has already dealt with the refusal, so no success may be told after
  // it.
  const answer = await run(ui, button, send);
  if (!answer) return;
  tellReward(ui.game, textOf(answer), true);
  showAnswered(ui, answer.passe2);
  const { gold, gems } = answer;
  void flyToToast({ gold, gems }, from);
}

function boughtText(kind: Passe2Purchase, n: number): string {
  if (kind === 'premium') return tr('p2.boughtPremium');
  // Every kind besides 'premium' and 'skip' is told with the Plus text.
  return tr(kind === 'skip' ? 'p2.boughtSkip' : 'p2.boughtPlus', { n });
}

function buy(ui: Passe2Ui, button: HTMLElement): void {
  // Held in a local, so the purchase that is sent and the one told after the reply are the same,
  // whatever happens to `ui.pendingBuy` meanwhile.
  const { pendingBuy } = ui;
  if (!pendingBuy) return;
  const told = ({ levels = 0 }: Passe2Answer) => boughtText(pendingBuy.kind, levels);
  void act(ui, button, () => passe2Buy(ui.account, pendingBuy), told);
}

// ---- What belongs to the classic pass

const isGranted = <Reply extends { ok: boolean }>(reply: Reply): reply is Extract<Reply, { ok: true }> => reply.ok;

/**
 * Like `act`, but for replies whose new state is not used: after a success the whole screen is
 * loaded again.
 */
async function classicAct<Reply extends { ok: boolean; error?: string; net?: boolean }>(
  ui: Passe2Ui,
  button: HTMLElement,
  send: () => Promise<Reply>,
  textOf: (reply: Extract<Reply, { ok: true }>) => string,
): Promise<void> {
  const reply = await run(ui, button, send);
  // `run` only hands back granted replies; this check narrows the type so that `textOf` can read
  // the fields of a success.
  if (!reply || !isGranted(reply)) return;
  tellReward(ui.game, textOf(reply), true);
  await ui.load();
}

function claimOldMission(ui: Passe2Ui, button: HTMLElement): void {
  void classicAct(ui, button, () => claimMission(ui.account, button.dataset.oldmission ?? ''), missionText);
}

/**
 * Goes around `run` because `claimOld` tells a refusal itself and answers with an empty text. The
 * season is loaded again in either case.
 */
async function claimOldPass(ui: Passe2Ui, button: HTMLElement): Promise<void> {
  const text = await ui.request.run(() => {
    button.toggleAttribute('disabled', true);
    return claimOld(ui.game);
  });
  if (text) tellReward(ui.game, text, true);
  await ui.load();
}

/** Items before money, unlike the classic screen. A refusal must not sound like a reward. */
async function claimOld(game: Game): Promise<string> {
  const reply = await claimPassAll(game.account);
  // The pieces keep this order in the told text.
  if (reply.ok) return collectedText([...reply.got, ...moneyTexts(reply)]);
  tellReward(game, reply.error || tr('passe.claimFail'), false);
  return '';
}
