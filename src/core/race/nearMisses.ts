/** The "raspão": passing a car by a hand's width fills the nitro, and doing it again quickly builds a combo. */
import { nearMiss } from '@/hud/race/Notices';
import { addKick } from '@/player/camera/cameraShake';
import { addBoost } from '@/player/carNitro';
import { rumble } from '@/player/input/pad/GamepadReader';
import { vibrate } from '@/shell/device';
import { playNearMiss } from '@/sound/cues/gameCues';
import { NEAR_MISS_TUNING, NITRO_TUNING } from '@/track/tuning';
import type { NearMiss } from '@/traffic/looks/trafficTypes';
import { markSound } from '../effects/replayMarks';
import type { Game } from '../Game';

const GRAZE = {
  kickDeg: 3.5,
  vibrationMs: 15,
  rumble: { strong: 0.15, weak: 0.5, ms: 110 },
} as const;

/**
 * Call it in each step, even with no grazes: the combo's timer runs down here, before the new
 * grazes are judged against it.
 */
export function scoreNearMisses(game: Game, grazes: readonly NearMiss[]): void {
  const { run, player, powers } = game;
  run.comboTimer -= game.tick.dt;
  for (let i = 0; i < grazes.length; i++) {
    // With the combo at 2 and time left, a graze makes it 3; with the timer at or below zero it
    // starts again at 1. Each graze refills the timer, so a second one in the same step is judged
    // against a full window.
    run.combo = run.comboTimer > 0 ? run.combo + 1 : 1;
    run.bestCombo = Math.max(run.bestCombo, run.combo);
    run.comboTimer = NEAR_MISS_TUNING.comboWindow;
    run.nearMisses++;
    addBoost(
      player,
      NITRO_TUNING.nearMissGain * player.perf.nitroGain * (powers.lightsOff ? NITRO_TUNING.lightsOffGain : 1),
    );
    // A quiet HUD skips only the show: the combo, the count and the nitro have been credited by
    // now.
    if (!game.hud.quiet) celebrate(game, grazes[i]);
  }
}

function celebrate(game: Game, { side }: NearMiss): void {
  const { hud, audio, input, rig, run, effects } = game;
  nearMiss(hud, run.combo);
  effects.trail.burst(side);
  playNearMiss(audio, side, run.combo);
  markSound(game, 'nearMiss', side, run.combo);
  rumble(input.pad, GRAZE.rumble);
  addKick(rig, GRAZE.kickDeg);
  vibrate(GRAZE.vibrationMs);
}
