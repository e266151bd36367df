/** The sheet of a fase: what has to be done, what it pays, with which car and parts, and the button that starts it. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { COIN_ICON_HTML } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { fmtInt, fmtNumber } from '@/shell/text/formats';
import { registerTexts, type TextEnd, tr, trHtml } from '@/shell/text/texts';
import { estrelasHtml } from '../../careerMarks';
import type { CarreiraEstado } from '../../careerRecords';
import { CARREIRA_PROCURADO, CARREIRA_SLOTS } from '../../rules/careerTables';
import { trackLine } from '../../rules/mapRegions';
import type { CarreiraFase, PartSlot } from '../../rules/phaseRecord';
import { FUGA_ID, faseIndex, faseLiberada, hasPolice, premiosOf } from '../../rules/phaseRules';
import { faseName, faseText, missionName, objectiveLine, partName, slotName } from '../careerNames';
import { usesHtml } from './partsSheet';
import { closeButton, sheetHead } from './sheetHead';

registerTexts({
  'carreira.fuga': 'Fuga',
  'carreira.phaseN': 'Fase {n}',
  'carreira.pol.sem': 'Sem polícia',
  'carreira.pol.muita': 'Muita polícia',
  'carreira.pol.cola': 'Viatura na cola',
  'carreira.pol.normal': 'Polícia',
  'carreira.tr.leve': 'Trânsito leve',
  'carreira.tr.pesado': 'Trânsito pesado',
  'carreira.tr.normal': 'Trânsito normal',
  'carreira.tougeChip': 'Nitro infinito e vácuo',
  'carreira.vs': 'Contra {name}',
  'carreira.rivals': '{n} adversários',
  'carreira.tougeNote':
    'Touge: nitro infinito a corrida toda, para você e para os adversários. Cole atrás de um deles para pegar vácuo.',
  'carreira.prize.fuga': 'Vencer baixa 1 nível de procurado. Não dá ouro.',
  'carreira.prize.win': '{g} na 1ª vitória',
  'carreira.prize.stars': '{a} e {b} pelas estrelas',
  'carreira.prize.chap': '{g} final do capítulo',
  'carreira.prize.repStars': 'Repetir: {g} por vitória (hoje {a}/{b}) e o ouro das estrelas novas',
  'carreira.prize.rep': 'Repetir: {g} por vitória (hoje {a}/{b})',
  'carreira.req.ok': 'Carro no nível {need} de Desempenho · o {car} está no {have}',
  'carreira.req.no':
    'Precisa do carro no nível {need} de Desempenho · o {car} está no {have}. Melhore motor, indução, tanque, freios ou suspensão na Garagem.',
  'carreira.openGarage': 'Abrir a Garagem',
  'carreira.wantedNote': 'Procurado {n}: mais viaturas nesta fase. A corrida de fuga baixa o nível.',
  'carreira.wantedNoteHeli': 'Procurado {n}: mais viaturas e helicóptero nesta fase. A corrida de fuga baixa o nível.',
  'carreira.wantedTip': 'A cada {n} corridas o procurado sobe ({a}/{n}).',
  'carreira.lastUse': 'Último uso: se esgota nesta corrida',
  'carreira.noPart': 'Sem peça',
  'carreira.tapEquip': 'Toque para equipar',
  'carreira.race': 'Correr',
  'carreira.carLow': 'Carro abaixo do nível',
  'carreira.locked': 'Bloqueada',
});

const TRAFFIC = { lightBelow: 0.75, heavyAbove: 1.2 } as const;
const SLOTS = keysOf(CARREIRA_SLOTS);
const ESTRELAS_MAX = 3;

/** The player's car. Its level counts only while cars can be tuned. */
export interface CareerCar {
  readonly name: string;
  readonly level: number;
  /**
   * When false, faseLock lets any car start and levelHtml writes nothing about the level.
   */
  readonly counts: boolean;
}

/** Why a fase cannot start now, if it cannot. */
export function faseLock(fase: CarreiraFase, view: CarreiraEstado, car: CareerCar): 'locked' | 'carLow' | null {
  // The escape race has no place on the road, so it opens by the wanted level and not by the fases
  // won: at level 0 it is locked, from level 1 on it is open.
  const isOpen = fase.id === FUGA_ID ? view.procurado.lv >= 1 : faseLiberada(fase, view.fases);
  if (!isOpen) return 'locked';
  // Being locked comes first, so a weak car is named as the reason only for a fase that is
  // otherwise open. The level needed is itself enough: with a need of 5, level 4 is too low and
  // level 5 may start. A fase that names no level asks for 0.
  return car.counts && car.level < (fase.req.nivelCarro ?? 0) ? 'carLow' : null;
}

/**
 * Also used by the result panel, so gold looks the same before and after a run. The amount is
 * rounded to whole gold and always gets a plus sign; leaving out a prize of 0 is up to the caller.
 */
export function goldMark(amount: number): Markup {
  return html`<b class="amt">${COIN_ICON_HTML}+${fmtInt(Math.round(amount))}</b>`;
}

/**
 * The empty parts have to go before the numbering, or a missing first part would leave a dot at
 * the start. [a, false, b] becomes "a · b".
 */
const dotted = (parts: readonly HtmlValue[]): HtmlValue[] =>
  parts.filter(Boolean).map((part, i) => (i === 0 ? part : html` · ${part}`));

/**
 * Everything is drawn from the arguments, so a new state, car or error needs a new call. The
 * escape race differs in three places: it has its own kicker, a prize line that promises no gold,
 * and no tip about how the wanted level rises.
 */
export function faseSheetHtml(fase: CarreiraFase, view: CarreiraEstado, car: CareerCar, error: string): Markup {
  const isEscape = fase.id === FUGA_ID;
  const kicker = isEscape
    ? tr('carreira.fuga')
    : `${tr('carreira.phaseN', { n: faseIndex(fase) })} · ${missionName(fase)}`;
  // In the tip the names cross over: the text's {n} takes por, and its {a} takes n. With n 2 and
  // por 5 it ends in "(2/5)".
  const { n, por } = view.procurado;
  return html`${sheetHead(kicker, faseName(fase), closeButton())}
    <div class="cr-body">
      <p>${faseText(fase)}</p>
      <ul class="cr-facts">${factsOf(fase, view.procurado.lv)}</ul>
      ${goalsHtml(fase, view.fases[fase.id]?.e ?? 0)}
      ${fase.pista.touge && html`<p class="cr-note">${tr('carreira.tougeNote')}</p>`}
      <p class="cr-prize">${isEscape ? tr('carreira.prize.fuga') : prizeHtml(fase, view)}</p>
      ${levelHtml(fase, car)}
      ${procuradoHtml(fase, view)}
      ${fase.pecas && html`<div class="cr-slots">${SLOTS.map((slot) => slotHtml(slot, fase, view))}</div>`}
      ${!isEscape && html`<small class="cr-fine">${tr('carreira.wantedTip', { n: por, a: n })}</small>`}
    </div>
    <footer>
      ${error && html`<p class="cr-error" role="alert">${error}</p>`}
      ${startHtml(fase, faseLock(fase, view, car))}
    </footer>`;
}

/**
 * Only the button of a fase that can start has an act and an id. The value of the lock is also the
 * end of a text key, so a further kind of lock needs a text 'carreira.' plus its name.
 */
function startHtml({ id }: CarreiraFase, lock: ReturnType<typeof faseLock>): Markup {
  if (!lock) {
    return html`<button type="button" class="primary chev" id="cr-start" data-act="correr" data-fase="${id}">${tr('carreira.race')}</button>`;
  }
  return html`<button type="button" class="primary" disabled>${lock === 'locked' && icon('lock')}${tr(`carreira.${lock}`)}</button>`;
}

/**
 * The mode 'sem' does not settle it: if hasPolice says that the wanted level brings police all the
 * same, the fact reads as ordinary police. Any other mode except the pursuit is used as the end of
 * the key as it stands, so a new mode needs a text of its own.
 */
function policeKey(fase: CarreiraFase, procurado: number): TextEnd<'carreira.pol.'> {
  const { modo } = fase.policia;
  if (modo === 'perseguicao') return 'cola';
  return modo === 'sem' && hasPolice(fase, procurado) ? 'normal' : modo;
}

/**
 * Both limits themselves still count as normal: 0.74 is light, 0.75 and 1.2 are normal, 1.21 is
 * heavy.
 */
function trafficKey({ transito }: CarreiraFase): TextEnd<'carreira.tr.'> {
  if (transito < TRAFFIC.lightBelow) return 'leve';
  return transito > TRAFFIC.heavyAbove ? 'pesado' : 'normal';
}

function factsOf(fase: CarreiraFase, procurado: number): Markup[] {
  const { rivais, pista, meta } = fase;
  const fact = (text: string, kind = '') => html`<li class="${kind}">${text}</li>`;
  // A single rival is named and several are counted. Without rivals this is false, and the list
  // below leaves the fact out.
  const rivals =
    rivais.length === 1
      ? tr('carreira.vs', { name: rivais[0].nome })
      : rivais.length > 1 && tr('carreira.rivals', { n: rivais.length });
  return [
    fact(trackLine(fase)),
    fact(`${fmtNumber(meta / 1000)} km`),
    fact(tr(`carreira.pol.${policeKey(fase, procurado)}`)),
    fact(tr(`carreira.tr.${trafficKey(fase)}`)),
    ...(pista.touge ? [fact(tr('carreira.tougeChip'), 'is-touge')] : []),
    ...(rivals ? [fact(rivals)] : []),
  ];
}

function goalsHtml(fase: CarreiraFase, won: number): Markup {
  // Row 0 is the victory and rows 1 and 2 are the second and third estrela, so a row is won when
  // `won` is greater than its index: with 2 estrelas the first two rows are ticked.
  const rows = [fase.vitoria, ...fase.estrelas].map((goals, i) => {
    // An empty goal gives no row but keeps its index. Filtering it out beforehand would shift the
    // estrelas of the rows after it.
    if (goals.length === 0) return null;
    const line = goals.map((goal) => objectiveLine(fase, goal)).join(' + ');
    return html`<li class="${won > i && 'is-won'}">${estrelasHtml(i + 1, 'xs')}<span>${line}</span>${won > i && icon('ok')}</li>`;
  });
  return html`<ul class="cr-goals">${rows}</ul>`;
}

function prizeHtml(fase: CarreiraFase, { fases, repeteHoje, repeteDia }: CarreiraEstado): HtmlValue {
  const { vitoria, estrela2, estrela3, capitulo, peca, repete } = premiosOf(fase);
  const won = fases[fase.id]?.e ?? 0;
  // Once the fase is won, the prizes of the first victory give way to the pay for repeating it.
  // With 1 or 2 estrelas the text also mentions the gold for new ones; with all 3 there are none
  // left to win.
  if (won > 0) {
    const key = won < ESTRELAS_MAX ? 'carreira.prize.repStars' : 'carreira.prize.rep';
    return trHtml(key, { g: goldMark(repete), a: repeteHoje, b: repeteDia });
  }
  // Prizes that the fase does not have come out as false or empty here, and dotted drops them
  // together with their dots.
  return dotted([
    trHtml('carreira.prize.win', { g: goldMark(vitoria) }),
    estrela2 + estrela3 > 0 && trHtml('carreira.prize.stars', { a: goldMark(estrela2), b: goldMark(estrela3) }),
    capitulo > 0 && trHtml('carreira.prize.chap', { g: goldMark(capitulo) }),
    peca && html`<b>${partName(peca)}</b>`,
  ]);
}

/**
 * Uses the same limit as faseLock, so the hint and the button agree about the car. It does not ask
 * whether the fase is open, so a locked fase can show the hint as well.
 */
function levelHtml({ req }: CarreiraFase, { name, level, counts }: CareerCar): HtmlValue {
  const need = req.nivelCarro ?? 0;
  if (!counts || need === 0) return null;
  const params = { need, car: name, have: level };
  if (level >= need) return html`<p class="cr-note is-ok">${tr('carreira.req.ok', params)}</p>`;
  return html`<p class="cr-note is-low">${tr('carreira.req.no', params)}</p>
    <button type="button" class="btn" data-act="garagem">${icon('garage')}${tr('carreira.openGarage')}</button>`;
}

function procuradoHtml(fase: CarreiraFase, { procurado: { lv } }: CarreiraEstado): HtmlValue {
  // The note is left out when the player is not wanted, when the fase is a pursuit, whatever the
  // level, and when the level brings no police to this fase.
  if (lv < 1 || fase.policia.modo === 'perseguicao' || !hasPolice(fase, lv)) return null;
  // The level heliDe itself already brings the helicopter.
  const key = lv >= CARREIRA_PROCURADO.heliDe ? 'carreira.wantedNoteHeli' : 'carreira.wantedNote';
  return html`<p class="cr-note is-wanted">${icon('siren')}<span>${tr(key, { n: lv })}</span></p>`;
}

function slotHtml(slot: PartSlot, { id }: CarreiraFase, { pecas, eq }: CarreiraEstado): Markup {
  // A slot without an entry in eq, or with an id that none of the player's parts has, counts as
  // empty and invites the player to equip something.
  const part = pecas.find((owned) => owned.id === eq[slot]);
  // The text 'carreira.runsLeft' is registered by partsSheet, which is loaded because usesHtml is
  // imported from it.
  const state = part
    ? html`<b>${partName(part.t)}</b>${usesHtml(part)}
        <small class="${part.left === 1 && 'is-last'}">${part.left === 1 ? tr('carreira.lastUse') : tr('carreira.runsLeft', { a: part.left, b: part.max })}</small>`
    : html`<b>${tr('carreira.noPart')}</b><small>${tr('carreira.tapEquip')}</small>`;
  return html`<button type="button" data-act="slot" data-slot="${slot}" data-fase="${id}"><span class="kicker">${slotName(slot)}</span>${state}</button>`;
}
