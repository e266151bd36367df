/** Sends the score of a solo run and tells the player what became of it: at its end, on leaving it, or much later. */
import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { BEST_FIELDS } from '@/core/run/localBests';
import { setOnlineResult } from '@/hud/end/gameOverSummary';
import { showToast } from '@/hud/race/Notices';
import { fmtDistance, fmtInt } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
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
import { keepGuestRun, type ScoreKind, takeGuestRuns } from './guestRun';
import { RUN_MAX_SECONDS } from './runRules';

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
  'race.rank.queued': '<strong>Sem internet</strong> · o resultado vai sozinho quando a conexão voltar',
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

type OutcomeKeys = Readonly<Record<'record' | 'sent' | 'queued' | 'refused', TextKey>>;

/** The toast for each outcome, by the occasion on which the score was sent. */
const TOASTS = {
  signedIn: {
    record: 'race.rank.newRec',
    sent: 'race.rank.sent',
    queued: 'race.rank.queued',
    refused: 'race.rank.notIn',
  },
  quit: {
    record: 'race.rec.savedOnline',
    sent: 'race.rec.saved',
    queued: 'race.rec.queued',
    refused: 'race.rec.notRanked',
  },
} as const satisfies Record<string, OutcomeKeys>;

interface SentScore {
  outcome: ScoreOutcome;
  /** What the summary says of it. */
  line: string;
}

function scoreOfRun({ run, account }: Game): Required<Score> {
  return { distance: run.distance, seconds: Math.max(1, run.raceTime), papers: account.runs.papers };
}

const kindOfRun = ({ dailyRun, runMode }: Game): ScoreKind => (dailyRun ? 'daily' : runMode);

function rankFailText(msg: string, key: TextKey = 'race.rankFail'): string {
  return msg === RUN_QUEUED_TEXT ? `⏳ ${tr('race.queued')}` : tr(key, { msg });
}

async function submit(game: Game, kind: ScoreKind, score: Score): Promise<SentScore> {
  if (kind === 'daily') return submitToday(game, score);
  const outcome = await (kind === 'chase' ? submitChase : submitSolo)(game.account, score);
  if (typeof outcome === 'string') return { outcome, line: rankFailText(outcome) };
  return { outcome, line: tr(outcome ? 'race.rank.newRecOnline' : 'race.rank.sentOnline') };
}

async function submitToday(game: Game, score: Score): Promise<SentScore> {
  const beatsRecord = Math.floor(score.distance) > game.bests.best;
  const standing = await submitDaily(game.account, score);
  if (typeof standing === 'string') {
    return { outcome: standing, line: rankFailText(standing, 'race.rankFailDaily') };
  }
  void refreshDaily(game);
  const { pos, players, record, best } = standing;
  const parts = [
    tr('race.res.dailyPos', { pos: fmtInt(pos), total: fmtInt(players) }),
    record ? tr('race.res.dailyBestToday') : tr('race.res.dailyBest', { m: fmtInt(best) }),
    pos > 0 && pos <= PRIZE_PLACES ? tr('race.res.dailyTop10') : '',
    beatsRecord ? tr('race.res.dailyOwn') : '',
  ];
  return { outcome: record, line: parts.join('') };
}

function outcomeToast(keys: OutcomeKeys, outcome: ScoreOutcome, { distance }: Score): Markup {
  if (typeof outcome === 'boolean') return trHtml(outcome ? keys.record : keys.sent, { d: fmtDistance(distance) });
  return trHtml(outcome === RUN_QUEUED_TEXT ? keys.queued : keys.refused, { text: outcome });
}

/** Writes the summary's result line, for as long as the summary is this run's. */
function lineOfRun(game: Game): (text: string) => void {
  const { run } = game;
  return (text) => game.run === run && setOnlineResult(game.hud, text);
}

/** For a run that has just ended. */
export async function sendRunScore(game: Game): Promise<void> {
  const kind = kindOfRun(game);
  const score = scoreOfRun(game);
  const say = lineOfRun(game);
  const isDaily = kind === 'daily';
  if (!runEarner(game.account)) {
    if (isDaily) say(tr('race.res.dailyLogin'));
    return keepGuestRun(game.standings, kind, score);
  }
  say(tr(isDaily ? 'race.res.dailySending' : 'race.res.sending'));
  say((await submit(game, kind, score)).line);
}

/** For a run that the player leaves, when it has beaten the device's record or the account's. */
export async function sendQuitScore(game: Game, isLocalRecord: boolean): Promise<void> {
  const { account, runMode, hud, standings } = game;
  const score = scoreOfRun(game);
  const accountBest = account.user?.[BEST_FIELDS[runMode]] ?? Infinity;
  if (!isLocalRecord && Math.floor(score.distance) <= accountBest) return;
  if (!runEarner(account)) return keepGuestRun(standings, runMode, score);
  showToast(hud, outcomeToast(TOASTS.quit, (await submit(game, runMode, score)).outcome, score));
}

/** As soon as there is an account to send them for. */
export function sendGuestRuns(game: Game): void {
  if (!game.account.user) return;
  for (const [kind, score] of takeGuestRuns(game.standings)) void sendGuestRun(game, kind, score);
}

async function sendGuestRun(game: Game, kind: ScoreKind, score: Score): Promise<void> {
  const say = lineOfRun(game);
  const { outcome, line } = await submit(game, kind, score);
  showToast(game.hud, outcomeToast(TOASTS.signedIn, outcome, score));
  if (kind === kindOfRun(game)) say(line);
}

/** A score or a report from the queue has had its answer. One that was there already is no news. */
export function tellSavedRun(
  { hud }: Game,
  { path, reply, body }: Exclude<LateAnswer, { path: '/api/lenda' | '/api/carreira' }>,
): void {
  if (!path.startsWith('/api/score') || (!reply.ok && reply.why === 'used')) return;
  const isRecord = 'record' in reply && reply.record;
  if (reply.ok) {
    showToast(hud, trHtml(isRecord ? 'race.rank.savedRec' : 'race.rank.savedSent'));
    return;
  }
  const limitS = RUN_MAX_SECONDS[path === '/api/score/free' ? 'free' : 'board'];
  // It has left the queue for good, so a fault of the server must not be worded as "waits for the connection".
  const text = runRejectText({ ...reply, net: false }, body.seconds, limitS);
  showToast(hud, trHtml('race.rank.savedFail', { text }));
}
