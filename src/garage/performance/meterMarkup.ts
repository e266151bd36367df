/** How a car's tuning is shown: meters, a tyre's bars, the table of figures and the list of what would change. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import type { CarPerf, PerfTire } from '@/cars/upgrades/carPerf';
import {
  groupScores,
  METER_BLOCKS,
  METER_GROUPS,
  meterBlocks,
  signedPercent,
  statsOf,
  statText,
  stockStats,
  TIRE_BAR_BLOCKS,
  tireEffectBlocks,
  trendOf,
} from './performanceScores';
import { groupHint, groupName, statHint, statName } from './performanceTexts';
import { type PerfStat, STAT_ORDER, statGain } from './perfStats';

/** A row of dashes, `lit` of them on; those between `lit` and `next` are about to be won or lost. */
export function blocks(count: number, lit: number, next = lit): Markup {
  // With `lit` 4 and `next` 6, dashes 0 to 3 are on and 4 and 5 are gains; with `next` 2, dashes 0
  // and 1 are on and 2 and 3 are losses. When both are equal, the default, neither gains nor
  // losses appear.
  const stateOf = (at: number) => {
    if (at < lit) return at < next ? 'on' : 'loss';
    return at < next && 'gain';
  };
  const dashes = Array.from({ length: count }, (_, at) => html`<i class="${stateOf(at)}"></i>`);
  return html`<span class="pfm-blocks" aria-hidden="true">${dashes}</span>`;
}

/** @param after the car with what the player is looking at */
export function meters(perf: CarPerf, after: CarPerf): Markup {
  // The trend is taken from the scores themselves and not from the count of lit dashes, so the
  // arrow and the second percentage follow the scores.
  const [now, next] = [groupScores(perf), groupScores(after)];
  return html`${METER_GROUPS.map((group) => {
    const trend = trendOf(next[group] - now[group]);
    return html`<div class="pfm-meter ${trend && `pv-${trend}`}" data-g="${group}">
      <b>${groupName(group)} <small>${groupHint(group)}</small></b>
      ${blocks(METER_BLOCKS, meterBlocks(group, now[group]), meterBlocks(group, next[group]))}
      <span class="pfm-val">${signedPercent(now[group])} ${trend && html`<em class="${trend}">→ ${signedPercent(next[group])}</em>`}</span>
    </div>`;
  })}`;
}

/**
 * A tyre's effect can be negative, but a row of dashes cannot. The sign is written in front and
 * the absolute value is lit: an effect of −2 with a downward trend shows a minus and two dashes.
 * Without a trend there is no sign.
 */
export function tireBars(perf: CarPerf, tire: PerfTire): Markup {
  const effect = tireEffectBlocks(perf, tire);
  const rows = METER_GROUPS.map((group) => {
    const trend = trendOf(effect[group]);
    const sign = trend && (trend === 'up' ? '+' : '−');
    return html`<span class="${trend}">${groupName(group)} ${sign}${blocks(TIRE_BAR_BLOCKS, Math.abs(effect[group]))}</span>`;
  });
  return html`<span class="pfm-bars">${rows}</span>`;
}

/**
 * `gain` only picks the colour class here. The callers decide what is plain and what stands out:
 * the full table puts the figure first and its percentage after, the list of changes puts the old
 * figure first and the new one after.
 */
function statRow(stat: PerfStat, gain: number, before: string, emphasised: string): Markup {
  return html`<li><b>${statName(stat)} <small>${statHint(stat)}</small></b>
    <span>${before} <em class="${trendOf(gain)}">${emphasised}</em></span></li>`;
}

export function statRows(perf: CarPerf): Markup {
  const stats = statsOf(perf);
  const rows = STAT_ORDER.map((stat) => {
    // Measured against the stock car, not against the previous level.
    const gain = statGain(stat, stats[stat], stockStats()[stat]);
    return statRow(stat, gain, statText(stat, stats[stat]), signedPercent(gain));
  });
  return html`<ul class="pfm-stats">${rows}</ul>`;
}

/** Nothing when no figure changes. */
export function differences(label: string, from: CarPerf, to: CarPerf): HtmlValue {
  const [old, next] = [statsOf(from), statsOf(to)];
  const rows = STAT_ORDER.flatMap((stat) => {
    // The new figure goes before the old one; swapped, every gain would read as a loss.
    const gain = statGain(stat, next[stat], old[stat]);
    // An empty array vanishes in flatMap, so a figure without a trend leaves no row.
    return trendOf(gain) ? statRow(stat, gain, `${statText(stat, old[stat])} →`, statText(stat, next[stat])) : [];
  });
  return rows.length > 0 && html`<p class="kicker">${label}</p><ul class="pfm-stats">${rows}</ul>`;
}
