/** A pull on the throttle and a lift, in the menu, with sound parts that need not be fitted or even owned. */
import { randRange } from '@/base/maths';
import { flameKitOf } from '@/cars/look/fittedSoundKit';
import { KIT_SLOT, soundKitSlot } from '@/cars/look/soundKits';
import { handleBangs } from '@/core/audio/engineEvents';
import { e2 } from '@/core/audio/soundParts';
import type { Game } from '@/core/Game';
import { BackfireGenerator } from '@/player/BackfireGenerator';
import type { BackfireFrame } from '@/player/backfire/bangs';
import { cancelPreview } from '@/sound/parts/partPreviews';
import { needEcu, type PartsFrame, prime, updateParts } from '@/sound/parts/SoundPartsAudio';
import { panelLook } from '../look/shownLook';

/** A whole kit gets a moment to load its sounds before the pull. */
const SECONDS = { kitLead: 0.3, pull: 1.1, afterKit: 2.3, afterEcu: 2.9 } as const;
const RPM = { idle: 0.15, from: 0.3, top: 0.95, fallPerSecond: 0.9, limiter: 0.84, atLift: 0.9 } as const;
/** This ECU shows off on the launch limiter, the others under nitro. */
const THREE_STEP = 'd';
/** The end of a nitro burn would cut this one's rattle to a third, so it is shown with a plain lift. */
const LONG_RATTLE = 'c';
const NO_PARTS = '00000';

export class EcuDemo {
  /** Seconds since the pull began; negative during the lead. */
  t: number;
  lifted = false;
  readonly frame: BackfireFrame = { throttle: false, gear: 1, rpm: 0, launch: false, boosting: false };
  readonly parts: PartsFrame;

  /** @param sx the code of a whole kit; empty for an ECU alone */
  constructor(
    readonly bf: BackfireGenerator,
    readonly sx: string,
  ) {
    this.t = sx ? -SECONDS.kitLead : 0;
    this.parts = { sx, active: true, mute: false, rpm: RPM.idle, pedal: 0, throttle: false, boosting: false };
  }
}

export function startEcuDemo(game: Game, ecu: string, sx = ''): void {
  stopEcuDemo(game);
  const parts = e2(game);
  needEcu(parts, ecu);
  const backfire = new BackfireGenerator(game.settings);
  backfire.ecu = ecu;
  game.kit.ecuDemo = new EcuDemo(backfire, sx);
  if (!sx) return;
  // A part that is being listened to would play on underneath.
  cancelPreview(parts);
  prime(parts, sx);
  parts.previewing = true;
  game.player.exhaust?.setFire(soundKitSlot(sx, KIT_SLOT.flame));
}

/** All the parts of a kit together. */
export function comboDemo(game: Game, sx: string | undefined): void {
  if (game.state === 'menu') startEcuDemo(game, soundKitSlot(sx, KIT_SLOT.ecu), sx || NO_PARTS);
}

export function stopEcuDemo(game: Game): void {
  const demo = game.kit.ecuDemo;
  game.kit.ecuDemo = null;
  if (!demo?.sx) return;
  cancelPreview(e2(game));
  game.player.exhaust?.setFire(flameKitOf(panelLook(game)));
}

/** Answers the revs for the engine's sound, or null while no demo plays. */
export function updateEcuDemo(game: Game, dt: number): number | null {
  const demo = game.kit.ecuDemo;
  if (!demo) return null;
  demo.t += dt;
  const rpm = demo.t < 0 ? RPM.idle : pullAndLift(game, demo, dt);
  if (demo.sx) soundKit(game, demo, rpm, dt);
  if (demo.t > SECONDS.pull + (demo.sx ? SECONDS.afterKit : SECONDS.afterEcu)) stopEcuDemo(game);
  return rpm;
}

function pullAndLift(game: Game, demo: EcuDemo, dt: number): number {
  const { frame, bf } = demo;
  frame.throttle = demo.t < SECONDS.pull;
  frame.launch = frame.throttle && bf.ecu === THREE_STEP;
  frame.boosting = frame.throttle && !frame.launch && bf.ecu !== LONG_RATTLE;
  const rpm = demoRpm(demo);
  frame.rpm = frame.throttle ? rpm : RPM.atLift;
  handleBangs(game, bf.update(dt, frame));
  return rpm;
}

function demoRpm({ t, frame }: EcuDemo): number {
  if (frame.launch) return randRange(RPM.limiter, 1);
  if (frame.throttle) return RPM.from + ((RPM.top - RPM.from) * t) / SECONDS.pull;
  return Math.max(RPM.idle, RPM.top - RPM.fallPerSecond * (t - SECONDS.pull));
}

function soundKit(game: Game, demo: EcuDemo, rpm: number, dt: number): void {
  const { parts, frame } = demo;
  parts.rpm = rpm;
  parts.pedal = Number(frame.throttle);
  parts.throttle = frame.throttle;
  parts.boosting = frame.throttle && !frame.launch;
  updateParts(e2(game), dt, parts);
  if (demo.lifted || demo.t < SECONDS.pull) return;
  demo.lifted = true;
  game.player.exhaust?.afterFire();
}
