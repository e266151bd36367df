/** Joins the tips to the game: what in a race calls for which tip, and what a change of screen means for them. */
import type { TipMoment } from '@/core/Commands';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import type { ScreenName } from '@/hud/HudSlots';
import type { Tips } from './Tips';
import type { RaceTip } from './tipsTexts';

/** Long enough for the popup of the moment to be read; the way to escape waits for the tip before it too. */
const WAIT_S = { police: 1.6, chaseMode: 1.8, escape: 1.6, escapeAfterTip: 8.6 } as const;
const HEAVY_RAIN = 0.4;
const COMBO_WORTH_A_TIP = 3;

/** What is asked for at every step while it holds. */
const STANDING_TIPS: readonly { id: RaceTip; forced?: boolean; holds(game: Game): boolean }[] = [
  { id: 'autobahn', forced: true, holds: ({ zone }) => zone.autobahn },
  { id: 'rain', holds: ({ weather }) => weather.rainK > HEAVY_RAIN },
  { id: 'brake', holds: ({ onb, run }) => onb.races >= 1 && run.raceTime > 35 },
  { id: 'lights', holds: ({ onb, run, online }) => onb.races >= 3 && run.raceTime > 20 && !online.match },
  { id: 'lookback', holds: ({ onb, run }) => onb.races >= 4 && run.raceTime > 50 },
  { id: 'draft', holds: ({ player }) => player.draftSpeed > 0 },
  { id: 'combo', holds: ({ run }) => run.combo >= COMBO_WORTH_A_TIP && run.comboTimer > 0 },
];

/** Whoever switches the tips back on wants to see them again. */
export function applyTipsSetting({ settings, tips }: Game): void {
  if (settings.tips) tips.reset();
}

export function tipsOnShow({ tips, state, onb }: Game, screen: ScreenName): void {
  if (screen === 'menu' && state === 'menu' && !onb.fresh) tips.menuVisit(onb.races);
  else tips.leaveMenu();
  if (screen !== 'race') tips.hideRace();
}

/** The coach of a first run has the floor alone, a haunted road wants silence, and nobody reads a benchmark's run. */
function tip(game: Game, id: RaceTip, forced = false): void {
  if (isDriving(game) && !game.onb.active && !game.hud.quiet && !game.treino.bench) game.tips.race(id, forced);
}

export function stepTips(game: Game, dt: number): void {
  game.tips.update(dt);
  if (game.state !== 'running') return;
  if (game.tips.waiting.length > 0) showWaitingTip(game);
  for (let nth = 0; nth < STANDING_TIPS.length; nth++) {
    const { id, forced, holds } = STANDING_TIPS[nth];
    if (!game.tips.has(id) && holds(game)) tip(game, id, forced);
  }
}

function showWaitingTip(game: Game): void {
  const { waiting, clock } = game.tips;
  if (waiting[0].at > clock) return;
  const [{ id }] = waiting.splice(0, 1);
  if (id !== 'escape' || game.police.status === 'pursuit') tip(game, id, true);
}

export function tipMoment(game: Game, moment: TipMoment): void {
  const { tips } = game;
  if (game.onb.active) return;
  if (moment === 'blitz') tip(game, 'blitz', true);
  else if (moment === 'chaseMode') tipLater(tips, 'chaseMode', WAIT_S.chaseMode);
  else policeTips(tips, moment === 'radar' && !tips.tipsSeenPolice ? 'radar' : 'police');
  tips.tipsSeenPolice ||= moment === 'radar' || moment === 'pursuit';
}

function policeTips(tips: Tips, first: RaceTip): void {
  tipLater(tips, first, WAIT_S.police);
  tipLater(tips, 'escape', tips.has('police') && tips.has(first) ? WAIT_S.escape : WAIT_S.escapeAfterTip);
}

function tipLater(tips: Tips, id: RaceTip, seconds: number): void {
  if (tips.has(id)) return;
  tips.waiting.push({ id, at: tips.clock + seconds });
  tips.waiting.sort((a, b) => a.at - b.at);
}
