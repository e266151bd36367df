// The player's car on the road after a scripted moment of driving, seen through the game's own camera.
import { Scene as Stage } from 'three';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { normalizePerf } from '@/cars/upgrades/carPerf';
import { CameraRig, setCrash, setStyle, snapRig, updateRig } from '@/player/camera/CameraRig';
import type { CamStyle } from '@/player/camera/cameraStyles';
import type { CamView } from '@/player/camera/chasePose';
import { setShowroom } from '@/player/camera/showroomOrbit';
import { crashCar } from '@/player/carCrash';
import { setFarolClaridade, setFlash } from '@/player/carLights';
import { resetCar, updateCar } from '@/player/carPhysics';
import { setUpgrades } from '@/player/carPower';
import { DriftModel } from '@/player/drift/DriftModel';
import type { DriveInput } from '@/player/input/DriveInput';
import { flushLook, mountCar, setLook } from '@/player/model/carModelSlot';
import { PlayerCar } from '@/player/PlayerCar';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { sampleBend } from '@/render/bend/worldBend';
import { GameRenderer, renderFrame } from '@/render/GameRenderer';
import { resizeRenderer } from '@/render/renderQuality';
import { bakeNightEnv, NIGHT_ENV } from '@/render/surfaces/envMaps';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { setTheme } from '@/road/world/roadLook';
import { resetWorld, updateWorld, WorldStreamer } from '@/road/world/WorldStreamer';
import { SkyEnvironment, setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import type { Scene } from '../../scene';
import { stageCanvas } from '../../stage';

/**
 * Drives the player's car through one second of a chosen moment on a fixed stretch of road and
 * renders it through the game's camera rig. Stage, car and rig are built once and shared by all
 * pictures. Each `show` therefore sets look, view and style anew, and `play` resets the car and
 * the rig before it steps them. Steps have a fixed length, so real time plays no part in how far
 * the car gets.
 */
const DRIVE = { distanceM: 200, speed: 55, startX: -3.5, seconds: 1, dt: 1 / 60 } as const;

/** The keys held during each moment. */
const MOMENTS = {
  cruise: {},
  nitro: { boost: true },
  brake: { brake: true },
  flash: {},
  assist: { steer: 1, boost: true },
  drift: { steer: 1, boost: true },
  back: {},
  crash: {},
  showroom: {},
} satisfies Record<string, Partial<DriveInput>>;

type Moment = keyof typeof MOMENTS;

/**
 * Holds the promise and not the finished stage, so a second call during the build waits for the
 * same one instead of building another.
 */
let stage: ReturnType<typeof buildStage> | undefined;

export default {
  about: `The player's car and camera: view, style, model, paint, moment (${Object.keys(MOMENTS).join(', ')})`,
  reusable: true,
  async show(params) {
    stage ??= buildStage();
    const { car, renderer, rig } = await stage;
    setLook(car, { ...LOOK_DEFAULTS, model: params.text('model', 'aero'), paint: params.text('paint', 'red') });
    // The car was mounted with `deferred`, so the look is flushed here, before the moment is
    // played and drawn.
    flushLook(car);
    rig.view = params.text<CamView>('view', 'far');
    setStyle(rig, params.text<CamStyle>('style', 'normal'));
    play(car, rig, params.text<Moment>('moment', 'cruise'));
    renderFrame(renderer);
    return { kmh: Math.round(car.speed * 3.6), fov: Math.round(rig.fov) };
  },
} satisfies Scene;

/**
 * Car and rig still carry the last picture's state. Whatever a moment may change is set here for
 * every moment, not just for the one that uses it.
 */
function play(car: PlayerCar, rig: CameraRig, moment: Moment): void {
  const drifts = moment === 'assist' || moment === 'drift';
  // Everything but the two drifting moments passes null, which drops the drift tyre of an earlier
  // picture. `assist` and `drift` share tyre and keys, and only `drift` also gets a `DriftModel`.
  setUpgrades(car, normalizePerf(drifts ? { tire: 'drift', tireOwn: ['drift'] } : null));
  car.drift2 = moment === 'drift' ? new DriftModel() : null;
  resetCar(car);
  // Comes after `resetCar`, so that the reset cannot undo the starting speed and lane. 55 m/s is
  // 198 km/h.
  Object.assign(car, { speed: DRIVE.speed, x: DRIVE.startX });
  Object.assign(rig, { lookBack: moment === 'back', crashK: 0, crashSide: null });
  setShowroom(rig, moment === 'showroom');
  // Follows the placing of the car and the setting of the rig's flags, so the camera snaps to this
  // moment and not to the previous one.
  snapRig(rig, car);
  // The crash starts before the steps below, so the second that they simulate plays it out. Car
  // and camera get the same side, -1.
  if (moment === 'crash') {
    crashCar(car, -1);
    setCrash(rig, -1);
  }
  // The moment's keys are spread last and win over the defaults. Those it does not name keep
  // theirs, so `brake` holds the throttle as well.
  const input = { steer: 0, throttle: true, brake: false, boost: false, ...MOMENTS[moment] };
  for (let time = 0; time < DRIVE.seconds; time += DRIVE.dt) {
    updateCar(car, DRIVE.dt, input, DRIVE.speed, true);
    updateRig(rig, DRIVE.dt, car, Number(car.boosting));
  }
  // Switched off first in every moment. This clears a flash left by the last picture, and lets
  // `flash` go from off to on each time.
  setFlash(car, false);
  setFlash(car, moment === 'flash');
}

async function buildStage() {
  installWorldBend();
  const scene = new Stage();
  const rig = new CameraRig(innerWidth / innerHeight);
  const renderer = new GameRenderer(stageCanvas(), 'high', scene, rig.camera);
  const route = new RouteGenerator({ seed: 1, biomes: false });
  const [sky, world, car] = [new SkyEnvironment(scene, false), new WorldStreamer(route, false, 8), new PlayerCar()];
  // Theme, world and bend are all taken at the same 200 m, so that they fit together.
  const { theme } = route.highwayAt(DRIVE.distanceM);
  resizeRenderer(renderer, innerWidth, innerHeight);
  resetWorld(world, route);
  setTheme(world, theme, true);
  updateWorld(world, DRIVE.distanceM, 0);
  // Bound because the methods are handed over as bare functions and would otherwise lose their
  // route.
  sampleBend(route.curvatureAt.bind(route), route.hillAt.bind(route), DRIVE.distanceM);
  setSkyTheme(sky, theme, true);
  updateSky(sky, 0);
  mountCar(car, LOOK_DEFAULTS, { headlight: true, deferred: true });
  // Reads the look of the world, so it has to come after `setTheme`, and after the car is mounted.
  setFarolClaridade(car, world.look.clara);
  scene.add(sky.group, world.group, car.root);
  scene.environment = await bakeNightEnv(renderer.renderer, 64);
  scene.environmentIntensity = NIGHT_ENV.intensity;
  return { car, renderer, rig };
}
