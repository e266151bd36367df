/** The player's achievements, in their categories. The server counts them; nothing is won here. */
import { achievements } from '@/account/api/progression';
import { tagLabel } from '@/account/tags/tagLabels';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onClickIn } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { motionCalm } from '@/shell/menu/motionGates';
import { fillAfterSkeleton, skeletonHtml } from '@/shell/menu/skeletons';
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import {
  CATEGORIES,
  type Category,
  categoryOf,
  groupGlyph,
  groupTitle,
  medalStillUrl,
  RARITIES,
  tierOfRarity,
} from './achievementGroups';
import type { Achievement, AchievementList } from './achievementRecords';
import markup from './achievements.lazy.html?raw';
import { partsText } from './achievementWords';
import './achievements.lazy.css';

// The last letter of each `conq.rar.` key is the rarity code itself, from which `cardHtml` builds
// the key, so the two must change together.
registerTexts({
  'conq.title': 'Conquistas',
  'conq.fail': 'Não deu para abrir agora. Entre na conta e tente de novo.',
  'conq.head': '{a} de {b} conquistas',
  'conq.note':
    'Tudo é conferido pelo servidor, com as corridas que valeram. Algumas dão uma tag nova (Conta → Tags e emblemas) ou um pouco de ouro no Correio.',
  'conq.catsAria': 'Categorias',
  'conq.of': '{a} de {b}',
  'conq.gold': '{n} de ouro',
  'conq.prize': ' · prêmio: {p}',
  'conq.done': 'Conquistada',
  'conq.doneLc': 'conquistada',
  'conq.rar.c': 'Comum',
  'conq.rar.r': 'Rara',
  'conq.rar.e': 'Épica',
  'conq.rar.l': 'Lendária',
});

const SKELETON_ROWS = 5;
/**
 * Grades run from 0 to this one.
 */
const TOP_TIER = 3;
/** Of the only medal in its group, when it does not say what it is. */
const LONE_TIER = 2;

export class AchievementsSheet {
  /**
   * Must stay above `body`: fields are set in order, and the lookup needs the markup to be in the
   * document.
   */
  private readonly root = mountMarkup(markup);
  private readonly body = elById('ach-body');

  constructor(private readonly game: Game) {
    onClick('ach-close', () => this.close());
    // Listens on the body, since the chips do not exist yet and are made anew on each opening.
    onClickIn(this.body, '.ach-chip', ({ dataset }) => {
      const block = document.getElementById(`ach-cat-${dataset.cat}`);
      block?.scrollIntoView({ block: 'start', behavior: motionCalm() ? 'auto' : 'smooth' });
    });
  }

  /**
   * Shows the dialog with a skeleton at once and fills it when the server has answered. Without an
   * answer, the plain title stays and a note takes the place of the list.
   */
  async open(): Promise<void> {
    const close = () => this.close();
    // Takes away the count that an earlier visit may have left in the title.
    setText(elById('ach-title'), tr('conq.title'));
    setHtml(this.body, skeletonHtml(SKELETON_ROWS));
    const visit = openDialog(this.root, {
      focus: elById('ach-close'),
      onEscape: close,
      onBackdrop: close,
      isOwn: true,
    });
    const answer = await achievements(this.game.account);
    // The sheet was closed during the wait, so a late answer must not be written into it.
    if (visit.aborted) return;
    if (answer) setText(elById('ach-title'), tr('conq.head', { a: answer.done, b: answer.total }));
    fillAfterSkeleton(this.body, answer ? sheetHtml(answer) : html`<p class="ach-note">${tr('conq.fail')}</p>`);
    // There is no such bar when the answer failed or all achievements are of one category.
    const categories = this.body.querySelector<HTMLElement>('.ach-nav');
    if (categories) hScroller(categories);
    this.body.scrollTop = 0;
  }

  close(): void {
    closeDialog(this.root);
  }
}

/** The grade of each medal. Without a rarity, a group climbs from the first grade to the last. */
export function sheetTiers(list: readonly Achievement[]): number[] {
  // The size of each group has to be known before its first medal can be graded, hence two passes
  // over the list.
  const counts = new Map<string, number>();
  for (const { g } of list) counts.set(g, (counts.get(g) ?? 0) + 1);
  const seen = new Map<string, number>();
  return list.map(({ g, r }) => {
    const index = seen.get(g) ?? 0;
    seen.set(g, index + 1);
    const last = (counts.get(g) ?? 1) - 1;
    // A group of three gets 0, 2 and 3, as the middle one is at 1.5 and rounds up; a group of two
    // gets 0 and 3. A lone medal is taken out first, since 0 / 0 would give no number. Medals with
    // a rarity still take up a place in their group's count.
    return tierOfRarity(r) ?? (last === 0 ? LONE_TIER : Math.min(TOP_TIER, Math.round((index / last) * TOP_TIER)));
  });
}

/**
 * One category with its tally. `cards` is keyed by group, and the groups keep the order in which
 * the list first names them.
 */
interface Section {
  category: Category;
  done: number;
  total: number;
  cards: Map<string, Markup[]>;
}

function sectionsOf(list: readonly Achievement[]): Section[] {
  const tiers = sheetTiers(list);
  // Starts with all categories, in their fixed order, so that the position in `CATEGORIES` is also
  // the index here. Empty ones may go only after the loop.
  const sections = CATEGORIES.map((category): Section => ({ category, done: 0, total: 0, cards: new Map() }));
  for (const [index, item] of list.entries()) {
    const section = sections[CATEGORIES.indexOf(categoryOf(item.g))];
    section.total++;
    if (item.done) section.done++;
    // `tiers` runs parallel to `list`, so the index must be that of the whole list and not of the
    // section.
    section.cards.set(item.g, [...(section.cards.get(item.g) ?? []), cardHtml(item, tiers[index])]);
  }
  return sections.filter(({ total }) => total > 0);
}

export function sheetHtml({ list, done, total }: AchievementList): Markup {
  const sections = sectionsOf(list);
  // A total of 0 is raised to 1, which gives an empty bar and not a division by zero.
  return html`${barHtml(done, Math.max(1, total), tr('conq.title'))}
    <p class="ach-note">${tr('conq.note')}</p>
    ${sections.length > 1 && html`<nav class="ach-nav" aria-label="${tr('conq.catsAria')}">${sections.map(chipHtml)}</nav>`}
    ${sections.map(sectionHtml)}`;
}

/**
 * Ties a chip to its section: `data-cat` and the id `ach-cat-…` both use it. It counts in
 * `CATEGORIES` and not among the sections shown, so leaving out empty ones does not shift it.
 */
const placeOf = (category: Category): number => CATEGORIES.indexOf(category);

function chipHtml({ category, done, total }: Section): Markup {
  return html`<button type="button" class="chip ach-chip" data-cat="${placeOf(category)}">${tr(`conq.cat.${category}`)}
    <b>${done}/${total}</b></button>`;
}

/** A group that is all of its category needs no heading of its own. */
function sectionHtml({ category, done, total, cards }: Section): Markup {
  const title = tr(`conq.cat.${category}`);
  return html`<section class="ach-cat" id="ach-cat-${placeOf(category)}">
    <h3>${title} <small>${tr('conq.of', { a: done, b: total })}</small></h3>
    ${[...cards].map(
      ([group, items]) => html`${groupTitle(group) !== title && html`<h4>${groupTitle(group)}</h4>`}
        <ul class="ach-list">${items}</ul>`,
    )}
  </section>`;
}

function cardHtml({ name, how, g, r, v, goal, done, gold, tag }: Achievement, tier: number): Markup {
  const shownName = dataText(name);
  const prize = partsText(
    gold > 0 && tr('conq.gold', { n: fmtInt(gold) }),
    tag && tr('conq.tag', { tag: tagLabel(tag) }),
  );
  // Rounded down, so that 9.7 of 10 reads as 9 and never looks finished too early.
  const [reached, wanted] = [fmtInt(Math.floor(v)), fmtInt(Math.floor(goal))];
  // Spoken as part of the bar's label, while the text beside the bar has its own wording.
  const status = done ? tr('conq.doneLc') : tr('conq.of', { a: reached, b: wanted });
  // A finished card hands its goal to the bar as the value, so its bar does not depend on the
  // count in `v`. A rarity that is not in `RARITIES` gets no label.
  return html`<li class="ach-card ${done && 'is-on'} ${r === 'l' && 'is-leg'}">
    <span class="ach-ic t${tier} ${done && 'on'}">${done && html`<img src="${medalStillUrl(tier)}" alt="" loading="lazy">`}${groupGlyph(g)}</span>
    <div>
      <b>${shownName}${isOneOf(r, RARITIES) && html`<i class="ach-rar r-${r}">${tr(`conq.rar.${r}`)}</i>`}</b>
      <small>${dataText(how)}${prize && tr('conq.prize', { p: prize })}</small>
      <div class="ach-count">
        ${barHtml(done ? goal : v, Math.max(1, goal), `${shownName}: ${status}`)}
        <span>${done ? tr('conq.done') : `${reached} / ${wanted}`}</span>
      </div>
    </div>
  </li>`;
}

function barHtml(value: number, most: number, label: string): Markup {
  // Rounded down as well: 199 of 200 is 99 per cent, so the look of a full bar waits for the real
  // end. Values beyond the goal stop at 100.
  const percent = Math.min(100, Math.floor((value / most) * 100));
  return html`<div class="bar ${percent === 100 && 'way'}" role="progressbar" aria-label="${label}" aria-valuemin="0"
    aria-valuemax="${most}" aria-valuenow="${value}"><i style="--v:${percent}%"></i></div>`;
}
