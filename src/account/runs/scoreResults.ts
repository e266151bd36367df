/** Sends the score of a solo run and tells the player what became of it: at its end, on leaving it, or much later. */
import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { BEST_FIELDS } from '@/core/run/localBests';
import { setOnlineResult } from '@/hud/end/gameOverSummary';
import { showToast } from '@/hud/race/Notices';
import { fmtDistance, fmtInt } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { RunPapers } from '../client/RunPosts';
import type { LateAnswer } from '../client/retryQueue';
import {
  RUN_QUEUED_TEXT,
  runEarner,
  runRejectText,
  type Score,
  type ScoreOutcome,
  submitChase,
  submitDaily,
  submitSolo,
} from '../client/runReports';
import { refreshDaily } from '../daily/dailyCard';
import { PRIZE_PLACES } from '../ranking/boards';

registerTexts({
  'race.queued': 'Sem internet agora: o resultado ficou guardado e entra no ranking sozinho quando a conexão voltar.',
  'race.rankFail': 'Não entrou no ranking: {msg}',
  'race.rankFailDaily': 'Não entrou no desafio: {msg}',
  'race.res.sending': 'Enviando ao ranking online…',
  'race.res.dailyLogin': 'Entre na sua conta para entrar no Desafio do dia',
  'race.res.dailySending': 'Enviando ao Desafio do dia…',
  'race.res.dailyPos': 'Desafio do dia: você está em {pos}º de {total}',
  'race.res.dailyBestToday': ' · seu melhor de hoje!',
  'race.res.dailyBest': ' · seu melhor: {m} m',
  'race.res.dailyOwn': ' · o Desafio tem ranking próprio e não muda o seu Recorde',
  'race.rank.newRecOnline': 'Novo recorde no ranking online!',
  'race.rank.sentOnline': 'Resultado enviado ao ranking online',
  'race.rank.notIn': '<strong>Não entrou no ranking</strong> · {text}',
  'race.rank.newRec': '<strong>Novo recorde</strong> · sua corrida entrou no ranking',
  'race.rank.sent': '<strong>Corrida enviada</strong> ao ranking',
  'race.rank.savedRec': '<strong>Recorde enviado</strong> · a corrida guardada entrou no ranking',
  'race.rank.savedSent': '<strong>Corrida guardada enviada</strong> ao ranking',
  'race.rank.savedFail': '<strong>Corrida guardada não entrou no ranking</strong> · {text}',
  'race.rec.queued': '<strong>Sem internet</strong> · o recorde vai sozinho quando a conexão voltar',
  'race.rec.notRanked': '<strong>Recorde fora do ranking</strong> · {text}',
  'race.rec.savedOnline': '<strong>Recorde salvo</strong> · {d} no ranking online',
  'race.rec.saved': '<strong>Recorde salvo</strong> · {d}',
});
registerTexts(
  { 'race.res.dailyTop10': ' · se terminar o dia no top {top}, o prêmio cai no Correio depois da meia-noite' },
  { top: PRIZE_PLACES },
);

type OutcomeKeys = Readonly<Record<'record' | 'sent' | 'refused', TextKey>>;

/** The toast for each outcome, by the occasion on which the score was sent. */
const TOASTS = {
  signedIn: { record: 'race.rank.newRec', sent: 'race.rank.sent', refused: 'race.rank.notIn' },
  saved: { record: 'race.rank.savedRec', sent: 'race.rank.savedSent', refused: 'race.rank.savedFail' },
  quit: { record: 'race.rec.savedOnline', sent: 'race.rec.saved', refused: 'race.rec.notRanked' },
} as const satisfies Record<string, OutcomeKeys>;

type LateScore = Extract<LateAnswer, { path: `/api/score${string}` }>;
type Distance = Pick<Score, 'distance'>;
type Standing = Exclude<Awaited<ReturnType<typeof submitDaily>>, string>;

interface SentScore {
  outcome: ScoreOutcome;
  /** What the summary says of it. */
  line: string;
}

function rankFailText(msg: string, key: TextKey = 'race.rankFail'): string {
  return msg === RUN_QUEUED_TEXT ? `⏳ ${tr('race.queued')}` : tr(key, { msg });
}

async function submit(game: Game, papers = game.account.runs.papers): Promise<SentScore> {
  const { run, account, dailyRun, runMode } = game;
  const score = { distance: run.distance, seconds: Math.max(1, run.raceTime), papers };
  if (dailyRun) return submitToday(game, score);
  const outcome = await (runMode === 'chase' ? submitChase : submitSolo)(account, score);
  return { outcome, line: lineOfScore(outcome) };
}

function lineOfScore(outcome: ScoreOutcome): string {
  if (typeof outcome === 'string') return rankFailText(outcome);
  return tr(outcome ? 'race.rank.newRecOnline' : 'race.rank.sentOnline');
}

async function submitToday(game: Game, score: Score): Promise<SentScore> {
  const standing = await submitDaily(game.account, score);
  if (typeof standing === 'string') {
    return { outcome: standing, line: rankFailText(standing, 'race.rankFailDaily') };
  }
  return { outcome: standing.record, line: lineOfStanding(game, standing, score) };
}

function lineOfStanding(game: Game, { pos, players, record, best, over }: Standing, { distance }: Distance): string {
  void refreshDaily(game);
  const parts = [
    tr('race.res.dailyPos', { pos: fmtInt(pos), total: fmtInt(players) }),
    record ? tr('race.res.dailyBestToday') : tr('race.res.dailyBest', { m: fmtInt(best) }),
    pos > 0 && pos <= PRIZE_PLACES && !over ? tr('race.res.dailyTop10') : '',
    Math.floor(distance) > game.bests.best ? tr('race.res.dailyOwn') : '',
  ];
  return parts.join('');
}

function outcomeToast(keys: OutcomeKeys, outcome: ScoreOutcome, { distance }: Distance): Markup {
  if (typeof outcome === 'boolean') return trHtml(outcome ? keys.record : keys.sent, { d: fmtDistance(distance) });
  return trHtml(outcome === RUN_QUEUED_TEXT ? 'race.rec.queued' : keys.refused, { text: outcome });
}

/** For a run that has just ended. A guest's waits for the account that they may yet sign in to. */
export async function sendRunScore(game: Game): Promise<void> {
  const { run, hud, account, dailyRun } = game;
  const sent = submit(game);
  if (!runEarner(account)) {
    if (dailyRun) setOnlineResult(hud, tr('race.res.dailyLogin'));
    return;
  }
  setOnlineResult(hud, tr(dailyRun ? 'race.res.dailySending' : 'race.res.sending'));
  const { line } = await sent;
  if (game.run === run) setOnlineResult(hud, line);
}

/** For a run that may still go on. */
export const reserveScore = (game: Game, papers: RunPapers): unknown => submit(game, papers);

/** For a run that the player leaves, when it has beaten the device's record or the account's. */
export async function sendQuitScore(game: Game, isLocalRecord: boolean): Promise<void> {
  const { account, runMode, hud, run } = game;
  const { distance } = run;
  const accountBest = account.user?.[BEST_FIELDS[runMode]] ?? Infinity;
  if (!isLocalRecord && Math.floor(distance) <= accountBest) return;
  const isKnown = runEarner(account) !== null;
  const { outcome } = await submit(game);
  if (isKnown) showToast(hud, outcomeToast(TOASTS.quit, outcome, { distance }));
}

/** A score from the queue has had its answer. One that was there already is no news. */
export async function tellSavedScore(game: Game, { reply, body, wasGuests }: LateScore): Promise<void> {
  const { hud, account } = game;
  if (!reply.ok && reply.why === 'used') return;
  // It has left the queue for good, so a fault of the server must not be worded as "waits for the connection".
  const outcome = reply.ok ? reply.record : runRejectText({ ...reply, net: false });
  showToast(hud, outcomeToast(TOASTS[wasGuests ? 'signedIn' : 'saved'], outcome, body));
  // The summary of that run may still be open.
  if ((await account.runs.papers.ticket) !== body.ticket) return;
  setOnlineResult(hud, reply.ok && 'pos' in reply ? lineOfStanding(game, reply, body) : lineOfScore(outcome));
}
