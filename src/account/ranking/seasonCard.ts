/** The card beside a board: which season or month is running, for how long still, and what each place wins. */
import { cssColor } from '@/base/cssColor';
import { setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/base/durations';
import { type SeasonPrizeRow, seasonColors, seasonPrizeTable, seasonReward } from '@/cars/cosmetics/rankingSeasons';
import { goldHtml } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { ReplyOf } from '../accountUser';
import { badgeChipsHtml } from '../tags/playerName';
import { contestRulesHtml } from '../terms/contestRules';
import { type Board, defaultSeasonInfo, PRIZE_PLACES, type SeasonInfo } from './boards';

// Paints the prize card for a running season or for a month. `renderSeasonCard` and
// `renderMonthCard` each prepare a title, rows and small print, and `paintCard` puts them into the
// same folding frame and shows the card. Where season data is missing, a default season made from
// the device's clock takes its place, so that card is never left empty.
registerTexts({
  'rank.ssn.name': 'Temporada {n}',
  'rank.ssn.ends': '<b>{name}</b> termina em <b class="ssn-left">{left}</b>',
  'rank.ssn.closed': '<b>{name}</b> acabou. Os prêmios estão chegando no Correio.',
  'rank.ssn.day1': '1 dia',
  'rank.ssn.days': '{n} dias',
  'rank.ssn.note':
    'No fim, o ranking zera e o top {n} de cada ranking ganha itens exclusivos. Seu melhor fica guardado no perfil.',
  'rank.ssn.noteWins':
    'Vitórias online não zera com a temporada. Os prêmios valem para Recorde, Perseguição, Pista livre e KM rodados.',
  'rank.ssn.what': 'O que cada posição ganha',
  'rank.ssn.look.camp': 'Pintura Campeão S{n}',
  'rank.ssn.look.pod': 'Pintura Pódio S{n}',
  'rank.ssn.look.top': 'Neon Top 10 S{n}',
  'rank.ssn.fine':
    'Vale em cada ranking: {boards}. Itens exclusivos da temporada: nunca vendidos e nunca sorteados. Chegam pelo Correio e ficam para sempre.',
  'rank.acc.moPrizesOf': 'Prêmios do mês ({mes})',
  'rank.acc.moPrizes': 'Prêmios do mês',
});
registerTexts(
  {
    'rank.acc.moFine':
      'Vale em cada ranking mensal. No dia 1º (horário de Brasília) o top {top} recebe pelo Correio o ouro de cada ranking em que ficou e a tag exclusiva da melhor posição, que nunca é vendida nem sorteada. Sem diamante. Trapaça ou conta suspensa não recebe.',
  },
  { top: PRIZE_PLACES },
);

/**
 * Taken from the type of the server's reply, so a change there shows up here when compiling.
 */
type MonthPrize = ReplyOf<'GET /api/leaderboard/m/:board'>['prizes'][number];

/**
 * Minutes and hours are rounded down but days up: 90 minutes read "1 h", while 25 hours read "2
 * dias". A time already past gives "1 min", never zero or a negative number.
 */
export function seasonLeftText(leftMs: number): string {
  if (leftMs < HOUR_MS) return `${Math.max(1, Math.floor(leftMs / MINUTE_MS))} min`;
  if (leftMs < DAY_MS) return `${Math.floor(leftMs / HOUR_MS)} h`;
  const days = Math.ceil(leftMs / DAY_MS);
  return days === 1 ? tr('rank.ssn.day1') : tr('rank.ssn.days', { n: days });
}

function seasonDisplayName({ id, name }: Pick<SeasonInfo, 'id' | 'name'>): string {
  // An id such as "s12" becomes the translated "Temporada 12"; an id of another form keeps the
  // name it came with.
  return /^s\d{1,3}$/.test(id) ? tr('rank.ssn.name', { n: id.slice(1) }) : name;
}

function seasonPrizeRowHtml(n: number, { tier, label, items }: SeasonPrizeRow): Markup {
  const reward = seasonReward(n, tier);
  // A place without a reward for this season has no swatch or tag to draw, so the first of its
  // items stands as text.
  if (!reward) return html`<li><b class="ssn-place">${dataText(label)}</b><span>${items[0]}</span></li>`;
  const { main, glow } = seasonColors(n);
  return html`<li class="t-${tier}">
    <b class="ssn-place">${dataText(label)}</b>
    <i class="ssn-swatch ${reward.look.kind === 'neon' && 'is-neon'}" style="--c:${cssColor(main)};--glow:${cssColor(glow)}"></i>
    <span>${tr(`rank.ssn.look.${tier}`, { n })}</span>${badgeChipsHtml([reward.tag])}
  </li>`;
}

/** The prizes stay unfolded through a repaint, once the player has unfolded them. */
function paintCard(card: HTMLElement, head: Markup, prizes: { title: string; rows: Markup[]; fine: string }): void {
  // Must be read before `setHtml` replaces the old `details`. A closed one gives false, which `??`
  // keeps; the card's `data-unfolded` counts only when there is no `details` yet.
  const open = card.querySelector('details')?.open ?? card.dataset.unfolded === 'true';
  setHtml(
    card,
    html`${head}<details class="ssn-prizes" ${open && 'open'}>
      <summary>${prizes.title}</summary><ol>${prizes.rows}</ol><p class="ssn-fine">${prizes.fine} ${contestRulesHtml()}</p>
    </details>`,
  );
  setShown(card, true);
}

export function renderSeasonCard(card: HTMLElement, info: SeasonInfo | null, board: Board): void {
  const season = info ?? defaultSeasonInfo(Date.now());
  const { n, boards, closing } = season;
  // While a season is closing, the line names that one, although the chip and the prizes below
  // belong to the current `n`.
  const count = closing
    ? trHtml('rank.ssn.closed', { name: seasonDisplayName(closing) })
    : trHtml('rank.ssn.ends', { name: seasonDisplayName(season), left: seasonLeftText(season.end - season.now) });
  // Boards that are not among the season's own get the note that they do not start over. The time
  // left above is `end` minus the `now` carried by the same data, not the device's clock at the
  // time of painting.
  const head = html`<p class="ssn-head"><span class="ssn-chip" style="--c:${cssColor(seasonColors(n).main)}">${season.short}</span><span>${count}</span></p>
    <p class="ssn-note">${Object.hasOwn(boards, board) ? tr('rank.ssn.note', { n: season.top }) : tr('rank.ssn.noteWins')}</p>`;
  // An empty prize list falls back to the built-in table for the same season.
  const prizes = season.prizes.length > 0 ? season.prizes : seasonPrizeTable(n);
  paintCard(card, head, {
    title: tr('rank.ssn.what'),
    rows: prizes.map((prize) => seasonPrizeRowHtml(n, prize)),
    fine: tr('rank.ssn.fine', { boards: Object.values(boards).map(dataText).join(', ') }),
  });
}

export function renderMonthCard(card: HTMLElement, prizes: readonly MonthPrize[], monthName: string): void {
  // The first row takes the look of the season's champion; a prize without an `id` shows its gold
  // and no tag.
  const rowHtml = ({ label, gold, id }: MonthPrize, index: number) =>
    html`<li class="${index === 0 && 't-camp'}"><b class="ssn-place">${dataText(label)}</b>${goldHtml(gold)}${id && badgeChipsHtml([id])}</li>`;
  // The month has no countdown, so its head is empty.
  paintCard(card, html``, {
    title: monthName ? tr('rank.acc.moPrizesOf', { mes: monthName }) : tr('rank.acc.moPrizes'),
    rows: prizes.map(rowHtml),
    fine: tr('rank.acc.moFine'),
  });
}
