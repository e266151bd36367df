/**
 * The result of a career run, over the road on which it ended: first by the game's own judgement, and with what the server
 * has decided and paid as soon as that is known.
 */
import type { CareerAnswer, CareerReply } from '@/account/api/career';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { fmtDec2, fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { estrelasHtml } from '../../careerMarks';
import type { GoldReason, WornPart } from '../../careerRecords';
import type { CarreiraTentativa } from '../../race/careerAttempt';
import type { CarreiraFase, CarreiraResultado, CarreiraVeredito } from '../../rules/phaseRecord';
import { FUGA_ID, faseIndex, objetivoOk } from '../../rules/phaseRules';
import { faseName, nitroText, objectiveLine, partName, placeText } from '../careerNames';
import { usesHtml } from './partsSheet';
import { goldMark } from './phaseSheet';
import { sheetHead } from './sheetHead';

registerTexts({
  'carreira.fugaRun': 'Corrida de fuga',
  'carreira.escaped': 'Escapou!',
  'carreira.win': 'Vitória!',
  'carreira.lose': 'Não foi dessa vez',
  'carreira.objOk': 'Objetivo cumprido',
  'carreira.objNo': 'Objetivo não cumprido',
  'carreira.why.bateu': 'Bateu',
  'carreira.why.preso': 'Preso pela polícia',
  'carreira.why.desistiu': 'Desistiu',
  'carreira.st.time': 'Tempo',
  'carreira.st.dist': 'Distância',
  'carreira.st.nm': 'Raspões',
  'carreira.st.nitro': 'Nitro',
  'carreira.checking': 'Conferindo com o servidor…',
  'carreira.offline': 'Sem internet: o resultado vai sozinho quando a conexão voltar.',
  'carreira.notAccepted': 'O resultado não foi aceito.',
  'carreira.refused': 'O resultado não foi aceito pelo servidor (números fora do possível).',
  'carreira.noStart': 'A largada não chegou ao servidor: a corrida não contou e nenhuma peça foi gasta.',
  'carreira.rw.vitoria': '1ª vitória',
  'carreira.rw.estrela2': '2ª estrela',
  'carreira.rw.estrela3': '3ª estrela',
  'carreira.rw.capitulo': 'Final do capítulo',
  'carreira.rw.repete': 'Repetição',
  'carreira.newPart': 'Peça nova',
  'carreira.wantedBtn': 'Procurado',
  'carreira.level': 'nível {n}',
  'carreira.noGold': 'Sem ouro novo desta vez (repetição do dia já no teto ou estrelas já ganhas).',
  'carreira.parts': 'Peças',
  'carreira.spent': 'Esgotada',
  'carreira.nextPhase': 'Próxima fase',
  'carreira.retry': 'Tentar de novo',
  'carreira.map': 'Mapa',
});

/**
 * The reasons that have a text of their own. Whatever else the server sends, a reason added later
 * included, is labelled as a repetition.
 */
const GOLD_REASONS: ReadonlySet<GoldReason> = new Set(['vitoria', 'estrela2', 'estrela3', 'capitulo']);

export interface RunOutcome {
  readonly attempt: CarreiraTentativa;
  readonly run: CarreiraResultado;
  /** By the game itself. */
  readonly verdict: CarreiraVeredito;
  /** Null while the server is being asked. */
  readonly answer: CareerAnswer | null;
}

/**
 * Says only that the server gave a reply. The run may still have been refused in it, or not
 * counted for want of a start.
 */
type Settled = CareerReply & { ok: true };

/**
 * Meant to be drawn once with a null answer and again when the answer is there. The texts for the
 * fase's number and for retrying depend on imports and registrations alone, so both drawings
 * differ only by the answer.
 */
export function resultHtml(outcome: RunOutcome): Markup {
  const { attempt, run, verdict, answer } = outcome;
  const { fase } = attempt;
  // A failed request leaves this null, so the game's own verdict stays on the panel and just the
  // note about the rewards changes.
  const settled = answer?.ok ? answer : null;
  // A reply outranks the game's verdict, and one without venceu counts as lost even if the game
  // saw a victory. Missing estrelas count as 0 in the same way, but a missing place falls back to
  // the game's.
  const won = settled ? settled.venceu === true : verdict.venceu;
  const estrelas = settled ? (settled.estrelas ?? 0) : verdict.estrelas;
  const place = settled?.pos ?? verdict.pos;
  const isEscape = fase.id === FUGA_ID;
  const kicker = isEscape
    ? tr('carreira.fugaRun')
    : `${tr('carreira.phaseN', { n: faseIndex(fase) })} · ${faseName(fase)}`;
  const title = won ? tr(isEscape ? 'carreira.escaped' : 'carreira.win') : tr('carreira.lose');
  return html`<div class="cr-verdict ${won ? 'win' : 'lose'}">
      ${sheetHead(kicker, title, html``)}
      <p>${howItWent(outcome, won, place)}</p>
      ${!isEscape && estrelasHtml(estrelas, 'lg')}
    </div>
    <div class="cr-body">
      <dl class="cr-figures">${statsOf(run, fase)}</dl>
      <div class="cr-rewards" data-spoken>${answer ? outcomeHtml(answer, won) : noteHtml(tr('carreira.checking'))}</div>
      ${wearHtml(attempt.pecas, settled)}
    </div>
    <footer>${actionsHtml(fase.id, settled)}</footer>`;
}

/** Whoever came in well enough is told what else was missing. */
function howItWent({ attempt: { fase }, run }: RunOutcome, won: boolean, place: number): string {
  // A run that broke off is explained by how it ended, and its goals are not looked at. The values
  // of fim other than 'chegou' are ends of text keys, so each needs its text.
  if (!won && run.fim !== 'chegou') return tr(`carreira.why.${run.fim}`);
  const missed = won ? [] : fase.vitoria.filter((goal) => !objetivoOk(goal, run, place));
  // A missed place is left to the line with the place, which says it better. First with 3.97 s of
  // nitro where 4 are wanted reads as the missed goal; second with the same nitro reads "2º de 2".
  if (missed.length > 0 && !missed.some(({ k }) => k === 'pos')) {
    return `${tr('carreira.objNo')} · ${missed.map((goal) => objectiveLine(fase, goal)).join(' + ')}`;
  }
  if (fase.rivais.length > 0) return placeText(fase, place);
  // Without rivals there is no place to tell, so the line just says whether the goal was met.
  return tr(won ? 'carreira.objOk' : 'carreira.objNo');
}

/**
 * The distance is cut off at the length of the fase, since a run may be measured a little past the
 * finish: 5012.6 m of 5000 shows as 5000. The first entry of each pair is the end of a text key.
 */
function statsOf({ t, d, raspoes, nitro }: CarreiraResultado, fase: CarreiraFase): Markup[] {
  const stats = [
    ['time', `${fmtDec2(t)} s`],
    ['dist', `${fmtInt(Math.round(Math.min(d, fase.meta)))} m`],
    ['nm', fmtInt(raspoes)],
    ['nitro', `${nitroText(fase, nitro)} s`],
  ] as const;
  return stats.map(([key, value]) => html`<div><dt>${tr(`carreira.st.${key}`)}</dt><dd>${value}</dd></div>`);
}

const noteHtml = (text: string): Markup => html`<p class="cr-note">${text}</p>`;

/**
 * The order matters: a failed request, a refusal and a missing start each explain why there is
 * nothing to pay, so they come before the rewards. The note about no new gold is only for a
 * victory; a lost run without rewards gets no line.
 */
function outcomeHtml(answer: CareerAnswer, won: boolean): HtmlValue {
  if (!answer.ok) return noteHtml(answer.net ? tr('carreira.offline') : answer.error || tr('carreira.notAccepted'));
  if (answer.recusada) return noteHtml(tr('carreira.refused'));
  if (answer.semLargada) return noteHtml(tr('carreira.noStart'));
  const lines = rewardLines(answer);
  if (lines.length > 0) return html`<ul>${lines}</ul>`;
  return won && noteHtml(tr('carreira.noGold'));
}

/**
 * Fields that the reply leaves out add no line. After an escape the wanted level is shown as it
 * now stands, and a missing level counts as 0.
 */
function rewardLines({ partes = [], peca, fugiu, procurado = 0 }: Settled): Markup[] {
  const line = (label: string, value: HtmlValue) => html`<li><span>${label}</span>${value}</li>`;
  return [
    ...partes.map(([why, gold]) => line(tr(`carreira.rw.${GOLD_REASONS.has(why) ? why : 'repete'}`), goldMark(gold))),
    ...(peca ? [line(tr('carreira.newPart'), html`<b>${partName(peca.t)}</b>`)] : []),
    ...(fugiu ? [line(tr('carreira.wantedBtn'), html`<b>${tr('carreira.level', { n: procurado })}</b>`)] : []),
  ];
}

/** Until the server has said so, each part is taken to have lost one use. */
function wearHtml(worn: readonly WornPart[], settled: Settled | null): HtmlValue {
  // The guess turns 3 uses left into 2 and never goes below 0. The server's list replaces it as a
  // whole, even when empty, and then the heading goes as well.
  const parts = settled?.gastas ?? worn.map((part) => ({ ...part, left: Math.max(0, part.left - 1) }));
  if (parts.length === 0) return null;
  const rows = parts.map((part) => {
    const { t, left, max } = part;
    const state =
      left === 0 ? html`<b class="is-last">${tr('carreira.spent')}</b>` : html`${usesHtml(part)}<b>${left}/${max}</b>`;
    return html`<li><span>${partName(t)}</span>${state}</li>`;
  });
  return html`<h3>${tr('carreira.parts')}</h3><ul class="cr-wear">${rows}</ul>`;
}

/** "Back" presses the way to the map. Whom the police no longer looks for has nothing to escape from again. */
function actionsHtml(fase: string, settled: Settled | null): Markup {
  // Only a reply can name the next fase. Until then retrying is the main button; once there is a
  // next fase, that one takes over and retrying becomes a plain button.
  const next = settled?.proxima;
  // The level has to be exactly 0: a reply without one does not count as free, and the escape can
  // be run again.
  const isFree = settled?.fugiu && settled.procurado === 0;
  const go =
    next &&
    html`<button type="button" class="primary chev" data-act="run-next" data-fase="${next}">${tr('carreira.nextPhase')}</button>`;
  const again =
    !isFree &&
    html`<button type="button" class="${next ? 'btn' : 'primary chev'}" data-act="run-next" data-fase="${fase}">${tr('carreira.retry')}</button>`;
  return html`${go}${again}
    <button type="button" class="btn" id="cr-result-close" data-act="run-map" data-fase="${fase}">${tr('carreira.map')}</button>`;
}
