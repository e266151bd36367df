/** Reports a finished run, and shows on its summary what it brought. A feature adds what it has to show of the answer. */
import { accountLevel } from '@/account/accountLevel';
import { reservePapers } from '@/account/client/retryQueue';
import { guestRun, postRunReport, runEarner } from '@/account/client/runReports';
import { lastTicket } from '@/account/client/runTickets';
import { paintMenuAccount } from '@/account/menuAccountLabels';
import { type ReportedMode, RUN_MIN_SECONDS, SOLO_MODES } from '@/account/runs/runRules';
import { reserveScore } from '@/account/runs/scoreResults';
import { html, type Markup } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { hasSummaryOf } from '@/core/gameQueries';
import { isRanked } from '@/core/run/localBests';
import type { RunMode } from '@/core/run/RunState';
import { figuresOf, type RunFigures } from '@/core/runSummary';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { containersOn, luckShown } from '@/economy/luckGate';
import { askForContainers } from '@/economy/trunk/containerWatch';
import { flyCoins } from '@/economy/wallet/flyCoins';
import { setCoinsLine } from '@/hud/end/gameOverSummary';
import { showToast } from '@/hud/race/Notices';
import { e5End } from '@/live/event500/runTicks';
import { achievementToast } from '@/progress/achievements/achievementToast';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { tellEventMissions } from '../limitedEvents';
import { showGoal } from './goldGoal';
import { clearClimb, showXpStrip, tellOfJourney } from './runClimb';

registerTexts({
  'race.end.gold': '<b>+{gold}</b> de ouro pela corrida',
  'race.end.goldToast': '<strong>+{gold} de ouro</strong> pela corrida',
  'race.end.medal': '<strong>Medalha de {km} km!</strong> · já está no seu perfil',
  'race.end.mission': '<strong>Missão concluída:</strong> {name} · resgate no Passe',
  'race.end.cone': '<strong>+1 cone</strong> · troque nos Prêmios de Mérito',
  'race.end.spin': '<strong>+1 giro grátis</strong> · Giro Livre · gire no menu',
  'race.end.milestone': '<strong>{runs} corridas!</strong> · +{gems} diamantes de presente',
  'race.end.guestSaved': '<b>+{gold}</b> guardado. ',
  'race.end.guestWait': 'Você tem <b>{gold}</b> de ouro esperando: crie sua conta para pegar',
});

type Report<Mode = ReportedMode> = RunFigures & { mode: Mode; model: string; free: boolean };

type RunRewards = NonNullable<Awaited<ReturnType<typeof postRunReport>>>;

/** The share of the screen's height from which the coins fly. */
const COINS_FROM_HEIGHT = 0.28;
/** Few toasts show at a time, and what has ended the run may be the first of them. */
const TOAST_EVERY_MS = 1200;

/** A guest earns nothing online, so without an account only solo runs are sent. */
export async function reportRun(game: Game, mode: ReportedMode, figures: RunFigures): Promise<void> {
  const { run, hud, account } = game;
  e5End(game, figures.distance);
  setCoinsLine(hud, null);
  clearClimb();
  if (figures.seconds < RUN_MIN_SECONDS) return;
  const report = reportOf(game, mode, figures);
  const stillShown = () => hasSummaryOf(game, run);
  if (runEarner(account)) await reportForPlayer(game, report, stillShown);
  else if (isOneOf(mode, SOLO_MODES)) await reportForGuest(game, { ...report, mode }, stillShown);
}

/** Writes down what the run has brought, while its end may still be undone: the page may not live to tell it. */
export function reserveResults(game: Game): void {
  const { account, run, runMode, live, lenda } = game;
  // One that is still missing is asked for here, so that the run keeps it if it goes on.
  void lastTicket(account, account.runs.papers);
  const papers = reservePapers(account);
  lenda.inst?.settle(papers.due);
  void postRunReport(account, { ...reportOf(game, runMode, figuresOf(run)), lvg: live.inst?.caught, papers });
  if (isRanked(game)) reserveScore(game, papers);
}

function reportOf<Mode extends ReportedMode>({ look, online }: Game, mode: Mode, figures: RunFigures) {
  const { distance, boostTime } = figures;
  const whole = { distance: Math.max(0, Math.floor(distance)), boostTime: Math.floor(boostTime) };
  return { ...figures, ...whole, mode, model: look.model, free: online.mode === 'free' };
}

/** The summary stops asking for an account once there is one. */
export function dropGuestLine({ account, hud }: Game): void {
  if (account.user && hud.resultLines.coins.querySelector('.go-waiting')) setCoinsLine(hud, null);
}

async function reportForPlayer(game: Game, report: Report, stillShown: () => boolean): Promise<void> {
  const { account, live } = game;
  const levelBefore = accountLevel(account.user);
  // Online the results come first, and the next life in free roam does not wait for them.
  const hasSummary = isOneOf(report.mode, SOLO_MODES);
  const onSummary = () => hasSummary && stillShown();
  const inView = () => onSummary() && game.state === 'gameover';
  const rewards = await postRunReport(account, { ...report, lvg: live.inst?.takeCaught() });
  void tellOfJourney(game, rewards?.j10?.got ?? [], onSummary);
  if (!rewards) return;
  if (rewards.live.length > 0) void live.ui.showLines(rewards.live);
  const { container, gold } = rewards;
  const containerLine = container && containersOn() ? await tellOfContainer(game, container) : null;
  toastRewards(game, rewards, hasSummary ? 0 : gold, inView);
  if (!onSummary()) return;
  if (container && containerLine) game.backdrop.container = container.r;
  void showGoal(game);
  void showXpStrip(game, levelBefore, stillShown);
  await showEarnings(game, gold, containerLine, inView);
}

/** One after the other. The gold is among them only where no summary counts it. */
function toastRewards(game: Game, rewards: RunRewards, gold: number, inView: () => boolean): void {
  const { ach, kmMedal, ready, evReady, freeSpin, milestone } = rewards;
  let told = 0;
  const toast = (message: Markup) => void setTimeout(showToast, TOAST_EVERY_MS * told++, game.hud, message);
  void achievementToast(toast, ach, { account: game.account, alive: inView });
  if (kmMedal > 0) toast(trHtml('race.end.medal', { km: fmtInt(kmMedal) }));
  for (const name of ready) toast(trHtml('race.end.mission', { name }));
  tellEventMissions(game, evReady);
  if (freeSpin && luckShown()) toast(trHtml(switchOn('merito') ? 'race.end.cone' : 'race.end.spin'));
  if (milestone) {
    toast(trHtml('race.end.milestone', { runs: fmtInt(milestone.runs), gems: gemsHtml(milestone.gems) }));
  }
  if (gold > 0) toast(trHtml('race.end.goldToast', { gold: goldHtml(gold) }));
}

/** Answers what the summary says of it. */
async function tellOfContainer(game: Game, container: { r: string; name: string }): Promise<Markup | null> {
  void askForContainers(game, true);
  const words = await import('@/economy/containers/containerIcons').catch(() => null);
  if (!words) return null;
  showToast(game.hud, words.trunkRewardToast(container));
  return words.trunkRewardLine(container);
}

async function showEarnings(
  { hud }: Game,
  gold: number,
  containerLine: Markup | null,
  inView: () => boolean,
): Promise<void> {
  if (gold <= 0 && !containerLine) return;
  const goldLine = gold > 0 && trHtml('race.end.gold', { gold: goldHtml(gold) });
  setCoinsLine(hud, html`${goldLine}${containerLine}`);
  const from = { x: innerWidth / 2, y: innerHeight * COINS_FROM_HEIGHT };
  await flyCoins({ gold, from, to: hud.resultLines.coins.querySelector('b') }, inView);
}

async function reportForGuest(game: Game, report: Report<RunMode>, stillShown: () => boolean): Promise<void> {
  const { mode, distance, seconds, nearMisses } = report;
  const { papers } = game.account.runs;
  const earned = await guestRun(game.account, { mode, distance, seconds, nearMisses });
  // On a bad line it waits for the account that the guest may yet sign in to, as the score does.
  if (!earned) void postRunReport(game.account, { ...report, papers });
  if (!earned || earned.pending === 0 || game.account.user) return;
  paintMenuAccount(game);
  if (!stillShown() || !game.onb.popupsAllowed) return;
  const saved = earned.gold > 0 && trHtml('race.end.guestSaved', { gold: goldHtml(earned.gold) });
  const waiting = trHtml('race.end.guestWait', { gold: goldHtml(earned.pending) });
  setCoinsLine(game.hud, html`<span class="go-waiting">${saved}${waiting}</span>`);
}
