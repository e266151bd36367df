// The effects of the real game, one after another in the same page: trails, flames, and the moments that make sparks
// and smoke. It takes the parameters of the scene `game` for the place and the tier.
import { Vector3, type Vector3Tuple } from 'three';
import { normalizePerf } from '@/cars/upgrades/carPerf';
import { clearRoad } from '@/core/run/clearRoad';
import { changeState } from '@/core/stateChange';
import { crash } from '@/flow/run/crash';
import { snapRig } from '@/player/camera/CameraRig';
import { setNitroStyle, showNitro } from '@/player/carExhaust';
import { setUpgrades } from '@/player/carPower';
import { setA11y } from '@/shell/a11y/a11yState';
import { laneX } from '@/track/tuning';
import { Drive } from '../../game/Drive';
import { enterRace } from '../../game/race';
import type { Scene, SceneParams } from '../../scene';

const KEYS = { gas: 'KeyW', brake: 'KeyS', left: 'KeyA', right: 'KeyD', nitro: 'Space' } as const;
const CRUISE_SPEED = 55;
/** Where the camera stands and what it looks at, from the car. Without a view it is the game's own. */
const VIEWS: Readonly<Record<string, { eye: Vector3Tuple; target: Vector3Tuple } | undefined>> = {
  pipes: { eye: [-2.4, 1.1, 5.2], target: [0, 0.45, 2.6] },
  wake: { eye: [-5.5, 3, 10], target: [0, 0.3, 3.6] },
};
const VIEW_FOV = 45;

/** Holds these keys, and no others, for a while. */
function press(drive: Drive, seconds: number, ...held: (keyof typeof KEYS)[]): Promise<void> {
  const down: string[] = held.map((key) => KEYS[key]);
  for (const code of Object.values(KEYS)) {
    dispatchEvent(new KeyboardEvent(down.includes(code) ? 'keydown' : 'keyup', { code }));
  }
  return drive.advance(seconds);
}

async function holdBurnout(drive: Drive): Promise<void> {
  drive.game.player.speed = 11;
  await press(drive, 1.6, 'brake', 'nitro');
}

/** Each ends a few frames early, for those that drawing the picture takes. */
const MOMENTS: Readonly<Record<string, (drive: Drive, params: SceneParams) => Promise<void>>> = {
  cruise: (drive) => press(drive, 1.2, 'gas'),
  async nitro(drive) {
    await press(drive, 1.2, 'gas', 'nitro');
    drive.game.effects.trail.burst(-1);
  },
  /** The nitro flame at a crawl, where what it sheds stays in view. */
  async flame(drive) {
    showNitro(drive.game.player);
    await press(drive, 0.8);
  },
  async bang(drive) {
    await press(drive, 0.5, 'gas');
    drive.game.player.exhaust?.bang(1, true, 2);
  },
  async crash(drive, params) {
    await press(drive, 0.3, 'gas');
    crash(drive.game, { x: drive.game.player.x + 1.4, z: -3.5 });
    await drive.advance(params.number('after', 0.3));
  },
  async scrape(drive) {
    drive.keepClearAt = null;
    await press(drive, 1.6, 'gas', 'right');
  },
  brake: (drive) => press(drive, 0.6, 'brake'),
  burnout: holdBurnout,
  async launch(drive) {
    await holdBurnout(drive);
    await press(drive, 0.4, 'nitro');
  },
  async drift(drive) {
    setUpgrades(drive.game.player, normalizePerf({ tire: 'drift', tireOwn: ['drift'] }));
    drive.keepClearAt = null;
    drive.game.player.speed = 34;
    await press(drive, 0.4, 'nitro', 'right');
    await press(drive, 0.6, 'nitro', 'left');
  },
};

let booted: Drive | undefined;

async function racing(params: SceneParams): Promise<Drive> {
  if (booted) return booted;
  booted = await Drive.boot(params);
  await enterRace(booted, params);
  // The car changes into its race copy, and takes the look's trail, before any is tried on.
  await booted.draw();
  await booted.advance(1);
  booted.game.canvas.style.zIndex = '9999';
  return booted;
}

function setBack(drive: Drive, params: SceneParams): void {
  const { game } = drive;
  const { player } = game;
  clearRoad(game);
  changeState(game, 'running');
  player.x = drive.keepClearAt = laneX(params.number('lane', 2));
  player.speed = params.number('speed', CRUISE_SPEED);
  player.boost = 1;
  game.rig.override = null;
  snapRig(game.rig, player);

  setA11y('photo', params.flag('calm'));
  setA11y('motion', params.flag('calm') ? 'on' : 'off');
  setNitroStyle(player, true, params.text('nitro', 'blue'));
  player.exhaust?.setFire(params.text('flame', '0'));
  if (player.model) game.effects.trail.attach(params.text('trail', 'off'), player.model);
}

function lookFrom({ game: { rig, player } }: Drive, viewName: string): void {
  const view = VIEWS[viewName];
  const fromCar = (offset: Vector3Tuple) => new Vector3(...offset).add(player.root.position);
  if (view) rig.override = { pos: fromCar(view.eye), look: fromCar(view.target), fov: VIEW_FOV, hard: true };
}

export default {
  about: `Effects in the real game: moment (${Object.keys(MOMENTS).join(', ')}), trail, flame (a to m), nitro, speed, view, calm`,
  reusable: true,
  async show(params) {
    const drive = await racing(params);
    setBack(drive, params);
    await MOMENTS[params.text('moment', 'nitro')](drive, params);
    lookFrom(drive, params.text('view', ''));
    return drive.draw();
  },
} satisfies Scene;
