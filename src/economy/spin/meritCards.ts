/** The cards of the merit prizes: what each costs, what it asks for, and why it can't be had yet. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { fmtAmount } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import type { MeritItem, MeritPrize, MeritRequirement } from './spinRecords';

/**
 * Turns the server's prizes into HTML and text, keeping no state and listening to nothing.
 * meritCardHtml() puts a card together from the smaller helpers, and its `data-go` and `data-pick`
 * attributes carry the prize's id back to the listeners in SpinUi, so they must keep their names.
 */
export const CONE_ICON = html`<svg class="ico cone" aria-hidden="true"><use href="#i-cone"/></svg>`;

/** The one sentence of the server's that holds a number. */
const MISSING_CONES = /^Faltam? (\d+) cones?\.$/;

/**
 * "Faltam 3 cones." becomes the app's own text with 3 in it. Any other sentence goes to dataText()
 * whole.
 */
function meritWhyText(why: string): string {
  const missing = MISSING_CONES.exec(why);
  return missing ? tr('giro.missing', { n: missing[1] }) : dataText(why);
}

/** A car goes by the name that the garage gives it. */
function optionName(id: string, name: string): string {
  const [kind, model] = id.split(':');
  // hasOwn() keeps a model from matching something that every object inherits. A car the catalogue
  // lacks goes by the name that was sent.
  return kind === 'car' && Object.hasOwn(CAR_SPECS, model) ? CAR_SPECS[model].name : dataText(name);
}

/** "2.000 de ouro", "VIP por 3 dias", or the name of a thing. */
export function prizeText({ kind, amount = 0, days = 0, item, itemName: sent, name }: MeritPrize): string {
  if (kind === 'gold') return tr('giro.gold', { gold: fmtAmount(amount) });
  if (kind === 'vip') return tr('giro.vip', { n: days });
  return item ? optionName(item, sent ?? name) : dataText(name);
}

const requirementHtml = ({ label, have, need, ok }: MeritRequirement) =>
  html`<li class="${ok && 'ok'}"><span>${dataText(label)}</span><b>${fmtAmount(Math.min(have, need))}/${fmtAmount(need)}</b></li>`;

function choiceHtml({ id, options = [] }: MeritItem, picked: string): HtmlValue {
  // A single option needs no select: redeem() falls back to the first one by itself.
  if (options.length < 2)
    return options.map((only) => html`<small class="merit-one">${optionName(only.id, only.name)}</small>`);
  const choices = options.map((option) => [option.id, optionName(option.id, option.name)] as const);
  return html`<label><span>${tr('giro.pick')}</span><select class="field" id="merit-pick-${id}" data-pick="${id}">
    ${choices.map(([value, name]) => html`<option value="${value}" ${value === picked && 'selected'}>${name}</option>`)}</select></label>`;
}

function limitHtml({ per, used = 0, max = 0 }: MeritItem): HtmlValue {
  // Without a period there is no line. Any period other than "week" is worded as a month.
  return per && html`<p class="merit-lim">${tr(per === 'week' ? 'giro.limWeek' : 'giro.limMonth', { used, max })}</p>`;
}

export function meritCardHtml(item: MeritItem, cones: number, picked: string, busy: boolean): Markup {
  const { id, name, desc, cost, ok, why, reqs } = item;
  // 5 cones towards 8 give 63, and a surplus stops at 100. The bar counts cones alone, so it can
  // be full while `ok` still refuses the trade.
  const progress = Math.min(100, Math.round((cones / cost) * 100));
  const label = ok ? tr('giro.trade', { n: cost }) : why ? meritWhyText(why) : tr('giro.unavailable');
  return html`<li class="merit-card ${ok && 'can'}" data-id="${id}">
    <h2>${dataText(name)}<span class="merit-cost">${CONE_ICON}${cost}</span></h2>
    <p>${dataText(desc)}</p>
    <div class="bar lamp"><i style="--v:${progress}%"></i></div>
    ${reqs.length > 0 && html`<ul class="merit-reqs" aria-label="${tr('giro.reqAria')}">${reqs.map(requirementHtml)}</ul>`}
    ${limitHtml(item)}
    ${choiceHtml(item, picked)}
    <button type="button" class="btn merit-go" id="merit-go-${id}" data-go="${id}" ${(!ok || busy) && 'disabled'}>${label}</button>
  </li>`;
}
