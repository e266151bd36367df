// What announces and hands over things, each alive and ready to be pressed: the boxes, the reveal, money in flight.
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { HOUR_MS } from '@/base/durations';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { cxAskCard } from '@/economy/containers/notices/noticeAskCard';
import { updateWalletChip } from '@/economy/currency';
import { earnHelpHtml } from '@/economy/earnHelp';
import { RARITIES, rarityLine } from '@/economy/reveal/rarities';
import { revealCard, revealQuick } from '@/economy/reveal/revealKit';
import { lidCloseSound, lidOpenSound, popSound } from '@/economy/reveal/revealSounds';
import type { RevealAudio } from '@/economy/reveal/revealVoices';
import { flyRewards } from '@/economy/wallet/rewardFly';
import { ChegouUi } from '@/lobby/news/ChegouUi';
import { readNotes } from '@/lobby/news/releaseNotes';
import { stageOptions } from '@/scenery/stages/stageOptions';
import type { Scene, SceneParams } from '../../scene';
import { showBarePage } from '../../screens/backdrop';

/**
 * The `state` parameter picks a builder from STATES, which fills a bare page with working pieces
 * whose buttons keep responding afterwards. The boxes and the reveals share one audio context, and
 * panels are mounted through showPanel. The builder is awaited before the running animations are
 * brought to their end, so a builder that returns a promise decides when that happens.
 */
const SHOP = {
  fresh: [
    { id: 'ui:ciano', name: 'Ciano' },
    { id: 'ui:dourado', name: 'Dourado' },
  ],
  deals: [
    { id: 'paint:cromo', name: 'Cromo', gems: 60, wasGems: 90 },
    { id: 'rim:turbina', name: 'Turbina', gold: 900, wasGold: 1500, gems: 18 },
    { id: 'trail:brasa', name: 'Brasa', gold: 1200, wasGold: 2000 },
  ],
};

let context: AudioContext | undefined;

function audio(): RevealAudio {
  // Made on first use and then kept, so repeated clicks and reopened boxes don't each create a
  // context.
  context ??= new AudioContext();
  return { ctx: context, out: context.destination };
}

function showPanel(content: Markup): HTMLElement {
  return mountMarkup(html`<div class="support"><div class="dialog">${content}</div></div>`);
}

async function boxes(params: SceneParams): Promise<void> {
  const notes = readNotes(await (await fetch('/novidades.json')).json());
  const [count, warehouse] = [params.number('count', 3), params.text('warehouse', 'open')];
  const week = { left: 51 * HOUR_MS, opensIn: 7.5 * HOUR_MS, off: 50, slots: 6, stamp: Date.now() };
  // Wherever the boxes would lead to another screen, they open again with the same parameters.
  const again = async () => void boxes(params);
  const screen = { fetch: again, ui: { open: again } };
  const screens = { news: screen, shop: screen, galpao: screen };
  const { ctx, out: fx } = audio();
  // Holds just the fields that the boxes are expected to use. The cast below hides gaps from the
  // type checker, so a new use of Game in ChegouUi may need a field here.
  const game = { audio: { graph: { ctx, buses: { fx } } }, hud: {}, screens, commands: { openAccount: again } };
  // A count of 1 gives the release alone, 2 adds the shop and 3 the warehouse. For the warehouse,
  // 'guest' is neither logged in nor open, and 'closed' is logged in but not open.
  new ChegouUi(game as unknown as Game).open({
    release: notes && { canal: notes.canal, ...notes.versoes[0] },
    shop: count > 1 ? SHOP : null,
    galpao: count > 2 ? { ...week, logged: warehouse !== 'guest', open: warehouse === 'open' } : null,
  });
  // With several boxes the button for all of them is pressed, with a single one its own.
  if (params.flag('open')) document.querySelector<HTMLElement>(`[data-a="${count > 1 ? 'all' : 'reveal'}"]`)?.click();
  // Looks every 100 ms until no card lacks the mark of being done. Without `open` it falls
  // straight through.
  while (params.flag('open') && document.querySelector('.ch-card:not(.rv-done)')) await sleep(100);
}

/** A click reveals a card, and one with Shift skips its charge. */
function reveals(): void {
  const sounds = { pop: popSound, 'lid opens': lidOpenSound, 'lid closes': lidCloseSound };
  const panel = showPanel(html`<div class="acts"></div>`).querySelector('.acts') ?? document.body;
  const button = (label: string) => mountMarkup(html`<button type="button" class="btn">${label}</button>`, panel);
  for (const [level, { id: rarity }] of RARITIES.entries()) {
    // The number halves with each level: 50, 25, 12.5 and so on.
    const card = button(rarityLine(rarity, 50 / 2 ** level));
    // audio() is called inside the click, so the context is first made on a user's gesture, which
    // browsers ask for before they play sound.
    card.onclick = ({ shiftKey }) =>
      shiftKey ? revealQuick(card, rarity, audio()) : revealCard(card, { rarity, audio: audio() });
  }
  for (const [label, play] of Object.entries(sounds)) button(label).onclick = () => play(audio());
}

/** "Jogar" lets them fly again. */
async function flight(params: SceneParams): Promise<void> {
  setShown(elById('menu-wallet'), true);
  setShown(elById('menu-account-note'), false);
  updateWalletChip(elById('menu-wallet'), { gold: 12_480, gems: 340, gemsPending: 25 });
  const fly = () => flyRewards({ ...stageOptions(), gold: 5000, gems: params.number('gems', 200) });
  elById('btn-start').onclick = fly;
  // Not awaited, so that `at` counts from the start of the flight and not from its end.
  void fly();
  await sleep(params.number('at', 700));
}

/**
 * The return type is open because some entries give a promise, which show() awaits, and others
 * finish at once.
 */
const STATES: Record<string, (params: SceneParams) => unknown> = {
  boxes,
  reveals,
  flight,
  // The result is dropped, so show() doesn't wait for the card to be answered.
  ask: () => void cxAskCard(),
  earn: () => showPanel(html`${earnHelpHtml()}`),
};

export default {
  about: `state (${Object.keys(STATES).join(', ')}); for the boxes count, open and warehouse (open, closed, guest)`,
  async show(params) {
    await showBarePage();
    await STATES[params.text('state', 'boxes')](params);
    // Reaches only the animations present at this moment; those that a later click starts play in
    // full.
    for (const animation of document.getAnimations()) animation.finish();
  },
} satisfies Scene;
