/** The two recorders of a player's driving: when they start, what they are fed each step, and where their records go. */
import { botSkill, botStyle, metricasRun } from '@/account/api/telemetry';
import type { Game } from '@/core/Game';
import { isPlainRun } from '@/core/gameQueries';
import { DrivingView } from '@/core/race/DrivingView';
import { iaFlags } from '@/online/aiOpponents';
import type { RecordingMode } from '@/player/recorders/drivingSample';
import { SkillRecorder } from '@/player/recorders/SkillRecorder';
import { type StyleMetricsHost, StyleRecorder, type StyleRun, shrinkStyle } from '@/player/recorders/StyleRecorder';
import { bumpStyleSamples, styleMetricsOn, styleSampleDay, styleUploadMaxBytes } from '@/player/recorders/styleMetrics';
import { styleRecordingOn } from '@/player/recorders/styleSetting';
import { switchOn } from '@/shell/launch/launchSwitches';
import { laneX } from '@/track/tuning';
import type { NearMiss } from '@/traffic/looks/trafficTypes';
import { syncCarInfo } from '@/traffic/schedule/trafficYields';

/** A trace is packed and sent after the crash has had the frames to itself. */
const STYLE_SEND_DELAY_MS = 1200;
/** Of these runs the server wants a trace for its bots, whoever is in the day's sample. */
const TRACED_MODES: readonly RecordingMode[] = ['livre', 'recorde'];

export class RunRecording {
  styleRec: StyleRecorder | null = null;
  /** Whether to trace this run has been decided. */
  styleChecked = false;
  /** The day whose metrics sample the trace belongs to, if it does. */
  styleDia: string | null = null;
  skillRec: SkillRecorder | null = null;
  /** Profiles sent by this page. */
  skillN = 0;
  readonly view = new DrivingView();
}

/** How a recording ends: against a car or something else, over the line, with the match, or by leaving. */
type Ending = 'hitCar' | 'crashed' | 'finish' | 'end' | 'left';

const ONLINE_MODES = { free: 'livre', racha: 'racha', finish: 'chegada', survival: 'sobrev' } as const;

function skillMode(game: Game): RecordingMode | null {
  const { runMode, dailyRun, online } = game;
  if (online.match?.rk) return 'rk';
  if (online.match?.cl) return 'classico';
  if (online.mode) return ONLINE_MODES[online.mode];
  return runMode === 'classic' && !dailyRun && isPlainRun(game) ? 'recorde' : null;
}

/** At the start of a run, or of a life in free roam: whether it is traced is decided anew. */
export function resetRecording(game: Game, ending: Ending = 'left'): void {
  endRecording(game, ending);
  game.recording.styleChecked = false;
}

/** One step of a running race. */
export function recordStep(game: Game, grazes: readonly NearMiss[]): void {
  const { recording } = game;
  if (!recording.styleChecked) startStyle(game);
  if (!recording.skillRec) startSkill(game);
  const { styleRec, skillRec, view } = recording;
  if (!styleRec && !skillRec) return;

  const now = view.sample(game, grazes.length);
  styleRec?.frame(now);
  for (const { clearance } of grazes) styleRec?.clear(clearance);
  skillRec?.frame(now, view.carsAround(game), view.rivals(game));
}

/** A car of the shared traffic makes way for the player's headlights. */
export function recordYield(game: Game, { id, dir }: { id: number; dir: number }): void {
  const { skillRec, view } = game.recording;
  const car = skillRec && syncCarInfo(game.traffic, id);
  if (car) skillRec.yielded(-car.z, laneX(car.lane + dir), view.rivals(game));
}

function startStyle(game: Game): void {
  const { recording, run, player, account } = game;
  if (!switchOn('botsHumanos') && !styleMetricsOn()) return;
  recording.styleChecked = true;
  const mode = skillMode(game);
  if (!mode || !account.user || !styleRecordingOn()) return;
  recording.styleDia = styleSampleDay(account.user.name, mode);
  if (recording.styleDia) recording.styleRec = new StyleRecorder(mode, run.distance, player.x, metricsHost(game));
  else if (botsWant(mode)) recording.styleRec = new StyleRecorder(mode, run.distance, player.x);
}

function botsWant(mode: RecordingMode): boolean {
  return switchOn('botsHumanos') && TRACED_MODES.includes(mode);
}

function metricsHost(game: Game): StyleMetricsHost {
  return {
    bio() {
      const { biome, type } = game.route.segmentAt(game.worldDistance);
      return biome ?? type;
    },
    ahead: (x) => game.recording.view.carAhead(game, x),
    pc: game.player.perf.cruise,
  };
}

function startSkill(game: Game): void {
  const { recording, run, player, account, look } = game;
  const modo = skillMode(game);
  if (!modo || !account.user || !iaFlags().perfil) return;
  const fino = styleMetricsOn() && styleRecordingOn();
  const context = { modo, carro: look.model, perfCruise: player.perf.cruise, fino };
  recording.skillRec = new SkillRecorder(context, run.distance, player.x);
}

/** Closes and sends what is being recorded. Call it while the car still has the speed of its crash. */
export function endRecording(game: Game, ending: Ending): void {
  const { recording, player } = game;
  const { styleRec, skillRec, styleDia } = recording;
  recording.styleRec = recording.skillRec = recording.styleDia = null;
  if (ending === 'finish' || ending === 'end') skillRec?.finish(ending);
  else if (ending !== 'left') skillRec?.crash(ending === 'hitCar', player.speed);
  if (skillRec) skillSend(game, skillRec);
  const trace = styleRec && closeTrace(styleRec, ending, player.speed);
  if (trace) setTimeout(() => styleSend(game, trace, styleDia), STYLE_SEND_DELAY_MS);
}

function closeTrace(trace: StyleRecorder, ending: Ending, speed: number): StyleRun | null {
  if (ending === 'left') return trace.end();
  if (ending === 'finish' || ending === 'end') return trace.finish();
  return trace.crash(ending === 'hitCar', speed);
}

/** Everybody's profiles of a match carry the same key. */
function skillSend({ recording, account, online: { match } }: Game, recorder: SkillRecorder): void {
  const summary = recorder.summary();
  const key = match ? `m${match.id}x${match.seed}` : 's';
  if (summary) botSkill(account, summary, `${key}-${Date.now().toString(36)}-${++recording.skillN}`);
}

/** A sample that cannot be cut to its budget goes nowhere. */
function styleSend({ account }: Game, trace: StyleRun, day: string | null): void {
  if (day) {
    if (!shrinkStyle(trace, styleUploadMaxBytes())) return;
    bumpStyleSamples(day);
    metricasRun(account, trace, day);
  }
  if (botsWant(trace.modo)) botStyle(account, trace);
}
