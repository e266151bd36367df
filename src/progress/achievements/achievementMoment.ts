/** The moment of a new achievement: a card with its medal drops in over the run's summary, and leaves by itself. */
import { tagLabel } from '@/account/tags/tagLabels';
import { pageRoot } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { disposeStudio, type Studio3D, studiosAlive } from '@/render/stage/Studio3D';
import { type StageOptions, stageOptions } from '@/scenery/stages/stageOptions';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { groupGlyph, groupOf, medalStillUrl, TIER_HEX, tierOf } from './achievementGroups';
import type { Achievement, EarnedAchievement } from './achievementRecords';
import { partsText } from './achievementWords';
import './achievementMoment.lazy.css';

// The texts for `more` and `tap` begin with a full stop and a space because `cardHtml` joins the
// parts of the spoken label without a separator.
registerTexts({
  'conq.m.kind0': 'Conquista comum',
  'conq.m.kind1': 'Conquista rara',
  'conq.m.kind2': 'Conquista épica',
  'conq.m.kind3': 'Conquista lendária',
  'conq.m.gold': '{n} de ouro no Correio',
  'conq.m.more': '. E mais {n}',
  'conq.m.tap': '. Toque para fechar',
  'conq.m.where': 'Veja em Conta → Como os outros te veem',
});

/**
 * The group and the rarity are optional because the toast looks them up in a list that may come
 * too late. `glyphOf` then falls back on the id, and `tierOf` on the prize.
 */
export type MomentItem = EarnedAchievement & Partial<Pick<Achievement, 'g' | 'r'>>;

/**
 * The index is the grade that `tierOf` answers, 0 to 3.
 */
const KIND_TEXTS: readonly TextKey[] = ['conq.m.kind0', 'conq.m.kind1', 'conq.m.kind2', 'conq.m.kind3'];
const TIMING_MS = { shown: 5200, perOther: 900, watch: 250, leave: 260 } as const;
/**
 * Caps the extra time, not the number on the card: with five others it stays 5200 + 2 × 900 = 7000
 * ms and still reads +5.
 */
const MOST_OTHERS = 2;

/** Takes the card away at once. */
let clearShown: (() => void) | null = null;

/** Answers whether it was shown. The card never outlives `alive`. */
export async function showAchMoment(items: readonly MomentItem[], alive: () => boolean): Promise<boolean> {
  // The first item gets the card, and the rest are just counted. Nothing to show, or a player who
  // has left, ends the call before an earlier card is touched.
  const [item, ...others] = items;
  if (!item || !alive()) return false;
  clearShown?.();
  const options = stageOptions();
  const card = mountMarkup(cardHtml(item, others.length, options.calm), pageRoot());
  // One signal ends all that belongs to this card: both timers, the click listener and the 3D
  // medal. `close` is the one place that aborts it.
  const life = new AbortController();
  const { signal } = life;

  const close = (atOnce: boolean): void => {
    // The end timer, the watch, a click and the next card can each call this, so a second call
    // must do nothing.
    if (signal.aborted) return;
    clearShown = null;
    life.abort();
    card.classList.add('bye');
    if (atOnce || options.calm) card.remove();
    else setTimeout(() => card.remove(), TIMING_MS.leave);
  };
  clearShown = () => close(true);
  // `alive` is polled, so a card can outlast its screen by about one interval of 250 ms before it
  // is removed without its farewell.
  const watch = setInterval(() => alive() || close(true), TIMING_MS.watch);
  // The trailing `false` is the argument that the timer hands to `close`: the card leaves with its
  // farewell rather than at once.
  const end = setTimeout(close, TIMING_MS.shown + TIMING_MS.perOther * Math.min(MOST_OTHERS, others.length), false);
  signal.addEventListener('abort', () => {
    clearInterval(watch);
    clearTimeout(end);
  });
  card.addEventListener('click', () => close(false), { signal });
  requestAnimationFrame(() => card.classList.add('in'));
  // Not awaited: the card already shows the still picture, and the answer must not wait for the
  // model to load.
  void spinMedal(card, item, options, signal);
  return true;
}

/** The still stays where there is no GPU context to spare. */
async function spinMedal(card: Element, item: MomentItem, options: StageOptions, signal: AbortSignal): Promise<void> {
  // Tested before the import, so that a device which keeps the still does not load the 3D code
  // either.
  if (options.quality === 'low' || options.calm || studiosAlive().contexts > 0) return;
  const host = card.querySelector<HTMLElement>('.am-stage');
  let stage: Studio3D | null = null;
  try {
    const { openMedal } = await import('./medalStage');
    // The card may have been closed while the module loaded, and then no stage is opened.
    if (host && !signal.aborted) stage = await openMedal(host, tierOf(item), glyphOf(item), options);
  } catch (error) {
    console.warn('[conquista] a medalha não carregou', error);
  }
  if (!stage) return;
  const medal = stage;
  // While the card still stands in the page, the stage is kept for the 260 ms of its farewell, so
  // that the medal does not vanish first. Once the card is gone there is no delay.
  const dispose = () => setTimeout(disposeStudio, card.isConnected ? TIMING_MS.leave : 0, medal);
  // The signal may have been aborted while `openMedal` was at work. A listener added after that
  // would not be called, so the stage is disposed of here.
  if (signal.aborted) return void dispose();
  signal.addEventListener('abort', dispose);
  host?.classList.add('is-3d');
}

const glyphOf = ({ g, id }: MomentItem): Markup => groupGlyph(g ?? groupOf(id));

function cardHtml(item: MomentItem, others: number, isCalm: boolean): Markup {
  const { gold, tag } = item;
  const tier = tierOf(item);
  const name = dataText(item.name);
  const kind = tr(KIND_TEXTS[tier]);
  // `partsText` drops false and empty parts, so gold alone, a tag alone or neither needs no case
  // of its own.
  const prize = partsText(gold > 0 && tr('conq.m.gold', { n: gold }), tag && tr('conq.tag', { tag: tagLabel(tag) }));
  // Becomes one sentence for screen readers. With 50 gold, no rarity and two others it reads:
  // Conquista rara, the name, 50 de ouro no Correio, E mais 2, Toque para fechar.
  const label = [
    `${kind}: ${name}`,
    prize && `. ${prize}`,
    others > 0 && tr('conq.m.more', { n: others }),
    tr('conq.m.tap'),
  ];
  const colour = `#${TIER_HEX[tier].toString(16)}`;
  return html`<div class="am ${isCalm && 'calm'}" data-spoken style="--am:${colour}">
    <button type="button" class="am-card" aria-label="${label.filter(Boolean).join('')}">
      <span class="am-stage"><img src="${medalStillUrl(tier)}" alt="">${glyphOf(item)}</span>
      <span class="am-text"><b>${name}</b><span>${kind}${prize && ` · ${prize}`}</span><small>${tr('conq.m.where')}</small></span>
      ${others > 0 && html`<i class="am-more">+${others}</i>`}
    </button>
  </div>`;
}
