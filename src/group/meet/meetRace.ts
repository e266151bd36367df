/** A heat of the meet as the player drives it: laps and drift time are counted, and spins together bring fireworks. */
import type { Game } from '@/core/Game';
import { findRemote } from '@/online/cars/remoteStates';
import { qnLap } from '@/online/relay/roomLinks';
import { rolledM } from '@/online/startGrid';
import { driftScore, driftSpinning } from '@/player/drift/driftArming';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { a11yState } from '@/shell/a11y/a11yState';
import type { MeetMatch } from './meetRecords';
import { detach, frameVenue, openSky, setZones, useVenue } from './meetVenues';
import type { QuintaGlue } from './QuintaGlue';

const FIREWORKS = { everyS: 3.5, spinners: 2, mostOthers: 3 } as const;
/** Slower than this, in m/s, nobody can tell when the line was crossed within a step. */
const LEAST_SPEED = 1;

/** At the start of a heat, once its road is laid. */
export function raceStart(game: Game): void {
  const { qnGlue: glue, mp, route, online, screens } = game;
  const { match } = online;
  if (!match?.qn) return;
  const { qn } = match;
  glue.lapK = 0;
  glue.lapT0 = 0;
  glue.lapTimes = [];
  glue.fogosCd = 0;
  glue.pinned = false;
  glue.fogos?.clear();
  glue.cams?.cut();
  mp.stream.qnExtra = qn.drift && !match.wt ? { z: 0, p: 0 } : null;
  glue.off = rolledM(0, route.circuit !== null);
  const trial = { prova: qn.prova, goal: match.goal || qn.goal };
  setZones(glue, trial);
  openSky(route, trial, glue.off);
  if (!useVenue(game, trial)) {
    void glue.kit.load().then(() => {
      if (online.match === match) useVenue(game, trial);
    });
  }
  if (!match.wt && qn.kind !== 'tempo') screens.meet.ui.raceHud(qn);
}

/** One step of a running heat, after the car has moved. Answers whether it has driven all that there is to drive. */
export function raceStep(game: Game): boolean {
  const { online, mp, player, run, screens } = game;
  const heat = online.match?.qn;
  if (!heat || online.mpOut) return false;
  const extra = mp.stream.qnExtra;
  if (extra) {
    extra.z = driftSpinning(player) ? 1 : 0;
    extra.p = driftScore(player);
  }
  if (heat.kind === 'voltas') return stepLaps(game, heat);
  if (heat.kind !== 'drift') return false;
  screens.meet.inst?.strip.raceTick(run.raceTime, 0, extra?.p ?? 0);
  return heat.dur !== undefined && run.raceTime >= heat.dur / 1000;
}

function stepLaps({ qnGlue: glue, run, player, mp, screens }: Game, { lap = 0, laps = 0 }: MeetMatch): boolean {
  if (lap === 0 || laps === 0) return false;
  const { distance, raceTime } = run;
  const driven = Math.min(laps, Math.floor(distance / lap));
  while (glue.lapK < driven) {
    const time = closeLap(glue, lap, distance, player.speed, raceTime);
    qnLap(mp, glue.lapK, time, distance);
    screens.meet.inst?.strip.lapDone(glue.lapK, laps, glue.lapTimes);
  }
  screens.meet.inst?.strip.raceTick(raceTime - glue.lapT0, glue.lapK, 0);
  return glue.lapK >= laps;
}

type LapCount = Pick<QuintaGlue, 'lapK' | 'lapT0' | 'lapTimes'>;

/** The car is past the next line. Answers the seconds of the lap, to the moment at which it crossed. */
export function closeLap(count: LapCount, lap: number, distance: number, speed: number, raceTime: number): number {
  count.lapK++;
  const sinceLine = speed > LEAST_SPEED ? Math.max(0, distance - count.lapK * lap) / speed : 0;
  const end = Math.max(count.lapT0, raceTime - sinceLine);
  const time = end - count.lapT0;
  count.lapT0 = end;
  count.lapTimes.push(time);
  return time;
}

/** Over the line: the points of a drift that is still going on count too. */
export function closeDrift({ mp, player }: Game): number {
  const { qnExtra } = mp.stream;
  if (!qnExtra) return 0;
  qnExtra.z = 0;
  qnExtra.p = driftScore(player, true);
  return qnExtra.p;
}

/** The player has left the heat. */
export function raceEnd({ qnGlue: glue, mp, screens }: Game): void {
  glue.fogos?.clear();
  glue.cams?.cut();
  glue.pinned = false;
  mp.stream.qnExtra = null;
  screens.meet.inst?.raceHud(null);
}

/** After an upshift in the drag, which is won by shifting at the right moment. */
export function shiftNote({ online, cambio, screens }: Game): void {
  if (online.match?.qn?.prova !== 'drag' || online.watchOnly) return;
  screens.meet.inst?.strip.shiftNote(cambio.upshift);
}

/** Every step, in every state of the game. */
export function stepMeet(game: Game): void {
  const { qnGlue: glue, online, state, tick } = game;
  if (glue.backdrop.on || (online.match?.qn && state !== 'menu')) {
    frameVenue(game, tick.liveDt);
    if (online.match?.qn?.drift) fireOverSpinners(game);
    glue.fogos?.update(tick.liveDt, game.worldDistance - glue.off, a11yState.photo, a11yState.reduceMotion);
  } else if (glue.venue && !glue.sala) {
    detach(glue);
  }
}

/** Whoever spins a donut together with somebody else gets a rocket. */
function fireOverSpinners(game: Game): void {
  const { qnGlue: glue, online, mp, run, player, remotes, state, tick } = game;
  const { spinning } = glue;
  glue.fogosCd = Math.max(0, glue.fogosCd - tick.liveDt);
  spinning.length = 0;
  for (const [id, spins] of mp.stream.qnZ) if (spins && id !== online.match?.id) spinning.push(id);
  const isSpinning = state === 'running' && driftSpinning(player);
  if (spinning.length + Number(isSpinning) < FIREWORKS.spinners || glue.fogosCd > 0) return;
  const fogos = fireworksOf(game);
  if (!fogos) return;
  glue.fogosCd = FIREWORKS.everyS;
  if (isSpinning) fogos.launch(run.distance, player.x);
  for (const id of spinning.slice(0, FIREWORKS.mostOthers)) {
    const car = findRemote(remotes, id);
    if (car) fogos.launch(car.showD, car.showX);
  }
}

function fireworksOf({ qnGlue: glue, renderer, scene }: Game) {
  if (!glue.kit.module) return null;
  if (!glue.fogos) {
    glue.fogos = new glue.kit.module.ZeroFireworks();
    void prepareObject(renderer, glue.fogos.points);
  }
  if (!glue.fogos.points.parent) scene.add(glue.fogos.points);
  return glue.fogos;
}
