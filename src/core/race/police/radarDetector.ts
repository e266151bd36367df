/** The detector on the dashboard, which beeps faster the nearer the police are, and the speed cameras that call them. */
import { lerp, msToKmh } from '@/base/maths';
import type { Game } from '@/core/Game';
import { isPlayedOut } from '@/core/gameQueries';
import { DETECTOR_STATES, RUN_STATES } from '@/core/gameStates';
import { radarCue } from '@/hud/a11yCues';
import { hitFlash } from '@/hud/race/Notices';
import { setDetector } from '@/hud/race/RaceWidgets';
import { radarCatches, radarCrossed } from '@/road/signs/radarPlan';
import { tr } from '@/shell/text/texts';
import { playDetector, playDetectorAlert } from '@/sound/cues/gameCues';
import { ONLINE_RADAR, RACHA_TUNING } from '@/track/tuning';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { soundAlarm } from './pursuit';
import { roadblockAfter } from './roadblocks';

/** In metres. A police car behind counts as twice as far away. */
const RANGE = { police: 600, behindFactor: 2, roadblock: 800, roadblockPassed: 10 } as const;
/** Seconds: after the first alert, and between beeps at the edge of the range and at the source. */
const BEEP = { afterAlert: 0.35, farthest: 0.95, nearest: 0.1 } as const;
const CAUGHT = { policeZ: 30, policeSpeedShare: 0.8 } as const;

export class DetectorState {
  /** Something is in range, and the first alert has sounded. */
  detWasAlert = false;
  /** Seconds until the next beep. */
  detTimer = 0;
}

/** From 1 at the source to 0 at the edge of the range, and below that beyond it. */
function policeSignal({ traffic }: Game): number {
  let signal = 0;
  for (let i = 0; i < traffic.cars.length; i++) {
    const { kind, z } = traffic.cars[i];
    if (kind === 'police') signal = Math.max(signal, 1 - (z < 0 ? -z : RANGE.behindFactor * z) / RANGE.police);
  }
  return signal;
}

function roadblockSignal(game: Game): number {
  const { worldDistance } = game;
  const ahead = roadblockAfter(game, worldDistance - RANGE.roadblockPassed) - worldDistance;
  return Math.min(1, 1 - ahead / RANGE.roadblock);
}

function beep({ detector, audio }: Game, band: 'K' | 'Ka', strength: number, dt: number): void {
  if (!detector.detWasAlert) {
    playDetectorAlert(audio);
    detector.detTimer = BEEP.afterAlert;
  }
  detector.detTimer -= dt;
  if (detector.detTimer > 0) return;
  playDetector(audio, band, strength);
  radarCue(band);
  detector.detTimer = lerp(BEEP.farthest, BEEP.nearest, strength);
}

export function updateDetector(game: Game, dt: number): void {
  const { settings, state, detector } = game;
  const listening = settings.detector && DETECTOR_STATES.has(state) && !isPlayedOut(game);
  const police = listening ? policeSignal(game) : 0;
  const strength = listening ? Math.max(police, roadblockSignal(game)) : 0;
  const band = strength <= 0 ? null : strength > police ? 'K' : 'Ka';
  if (band) beep(game, band, strength, dt);
  detector.detWasAlert = band !== null;
  setDetector(game.hud, settings.detector && RUN_STATES.has(state), band, strength);
}

/** Only a camera passed in this very step can fire, so none fires twice. */
export function updateRachaRadar(game: Game): void {
  const { run, player, police, worldDistance, online } = game;
  const previous = run.rachaWd;
  run.rachaWd = worldDistance;
  if (previous <= 0 || radarCrossed(run.rachaRadars, previous, worldDistance) < 0) return;
  const limit = online.mode === 'racha' ? RACHA_TUNING.radarSpeed : ONLINE_RADAR.speed;
  if (!radarCatches(player.speed, game.powers.lightsOff, police.status !== 'none', player.crashed, limit)) return;

  startPursuit(
    police,
    spawnAt(game.traffic, 'police', player.x, CAUGHT.policeZ, CAUGHT.policeSpeedShare * player.speed),
  );
  const kmh = Math.round(msToKmh(player.speed));
  hitFlash(game.hud);
  soundAlarm(game, tr('race.cop.radar'), tr('race.cop.radarCaught', { kmh }));
  playDetectorAlert(game.audio);
}
