/** Opening the cubes: one by one, or all that are left, from the commonest to the rarest. */
import { galpaoAct } from '@/account/api/money/economy';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { a11yState } from '@/shell/a11y/a11yState';
import { speak } from '@/shell/page/spokenMessages';
import { tr } from '@/shell/text/texts';
import { rarityColor, rarityLabel, rarityLevel } from '../reveal/rarities';
import { revealCard } from '../reveal/revealKit';
import { popSound, whooshSound } from '../reveal/revealSounds';
import type { GalpaoUi } from './GalpaoUi';
import { type GalpaoOffer, ROLL_ORDER } from './galpaoState';
import { refreshActions, renderBody, syncCubes } from './marketBody';
import { labelOf, offerName, paintCard } from './offerCards';
import { rollRarity } from './rarityRoll';

/**
 * Used only between cards of revealAll, and skipped with reduced motion.
 */
const BETWEEN_CARDS_MS = 120;
/**
 * `lifeMs` is when the burst is removed from the card, so an animation in the style sheet has to
 * end within it.
 */
const SHARDS = { count: 6, lifeMs: 1000 } as const;

/** Null when it has failed, which the screen then says, or was closed meanwhile. */
async function askFor(ui: GalpaoUi, slots: readonly number[], i: number | 'all'): Promise<GalpaoOffer[] | null> {
  // The page is remembered before the request, so that a reply that comes after the screen was
  // closed or opened anew is dropped.
  const { page, audio } = ui;
  popSound(audio);
  for (const slot of slots) ui.cardAt(slot)?.classList.add('is-wait');
  whooshSound(audio);
  const reply = await galpaoAct(ui.game.account, { act: 'reveal', i });
  if (!page || ui.page !== page) return null;
  // The reply may carry a list or a single offer. Both become a list, and a reply with neither
  // becomes an empty one, which counts as a failure below.
  const offers = reply.ok ? (reply.offers ?? [reply.offer ?? []].flat()) : [];
  // Keeps only what was asked for and is really open; offers opened earlier may come along in the
  // list and must not be animated again.
  const opened = offers.filter((offer) => offer.rev && slots.includes(offer.i));
  if (!reply.ok || opened.length === 0) {
    ui.msg = (!reply.ok && reply.error) || tr('galpao.errNet');
    // Drawing the week again also clears the waiting look, since the cards are new.
    renderBody(ui, 'week');
    return null;
  }
  // The state takes the reply before any animation, while the cards still look sealed until
  // openCube paints them.
  ui.take(reply);
  return opened;
}

/**
 * Runs inside the page's `act`, whose `busy` keeps tick from reloading the week and replacing the
 * cards halfway.
 */
export async function revealOffer(ui: GalpaoUi, slot: number): Promise<void> {
  if (!ui.cardAt(slot)) return;
  await ui.page?.act.run(async () => {
    const opened = await askFor(ui, [slot], slot);
    if (!opened) return;
    await animateReveal(ui, opened[0], false);
    refreshActions(ui);
  });
}

export async function revealAll(ui: GalpaoUi): Promise<void> {
  // Collected before the request, because afterwards the state no longer tells which cubes were
  // sealed.
  const sealed = (ui.st?.offers ?? []).filter(({ rev }) => !rev).map(({ i }) => i);
  if (sealed.length === 0) return;
  const { page } = ui;
  await page?.act.run(async () => {
    const opened = (await askFor(ui, sealed, 'all')) ?? [];
    for (const offer of byRarity(opened)) {
      // Checked before each card, as the screen may close during the one before.
      if (ui.page !== page) return;
      await animateReveal(ui, offer, true);
      if (!a11yState.reduceMotion) await sleep(BETWEEN_CARDS_MS);
    }
    if (ui.page === page) refreshActions(ui);
  });
}

/** Of equals, the first slot comes first. */
export function byRarity(offers: readonly GalpaoOffer[]): GalpaoOffer[] {
  // An offer without a rarity gets -1 and goes first. Slots 0 to 2 with 'raro', 'comum' and 'raro'
  // open in the order 1, 0, 2.
  const place = ({ r }: GalpaoOffer) => (r ? ROLL_ORDER.indexOf(r) : -1);
  return [...offers].sort((a, b) => place(a) - place(b) || a.i - b.i);
}

/** The roll, the charge, the hit and the opening of the cube. A press on the card cuts short whichever is running. */
async function animateReveal(ui: GalpaoUi, offer: GalpaoOffer, fast: boolean): Promise<void> {
  const { page, audio } = ui;
  const card = ui.cardAt(offer.i);
  if (!page || !card || !offer.r) return;
  const { cubes, signal } = page;
  card.classList.remove('is-wait');
  card.scrollIntoView?.({ block: 'nearest' });
  // Colours that change this fast would flash.
  if (!a11yState.reduceMotion && !a11yState.photo) {
    const onColour = (colour: string) => cubes.cubes?.tint(offer.i, colour);
    await rollRarity(card, offer.r, { fast, audio, onColour, signal });
  }
  // Closing the screen may end the roll early, and the reveal must then not go on.
  if (signal.aborted) return;
  card.classList.add('is-charging');
  await revealCard(card, { rarity: offer.r, audio, onHit: () => openCube(ui, card, offer) });
}

/**
 * Called at the hit, in the middle of revealCard, so that the face changes under the light.
 */
function openCube(ui: GalpaoUi, card: HTMLElement, offer: GalpaoOffer): void {
  const { page, st } = ui;
  if (!page) return;
  card.classList.remove('is-charging', 'is-rolling', 'is-stopped');
  const { cubes } = page.cubes;
  void cubes?.open(offer.i, rarityColor(offer.r ?? ''));
  paintCard(card, offer, st?.offers?.length ?? 0);
  speak(labelOf(offerName(offer), rarityLabel(offer.r ?? '')));
  // The burst replaces the opening in 3D and is left out where motion is reduced.
  if (!cubes && !a11yState.reduceMotion) burst(card, rarityLevel(offer.r ?? ''));
  // paintCard has just taken `is-down` off the card, so this slot is no longer among the stages
  // handed to the cubes.
  syncCubes(ui);
}

/** The walls of a cube that only the style sheet draws. */
function burst(card: HTMLElement, level: number): void {
  const shards = Array.from({ length: SHARDS.count }, (_, shard) => html`<i style="--shard:${shard}"></i>`);
  const element = mountMarkup(html`<span class="gp-burst gp-bl${level}" aria-hidden="true">${shards}</span>`, card);
  setTimeout(() => element.remove(), SHARDS.lifeMs);
}
