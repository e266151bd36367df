// What else rides along: the ghost of those who watch, the bubbles over a passenger, and the doll that drives a kart.
import {
  AmbientLight,
  Color,
  DirectionalLight,
  type Object3D,
  PerspectiveCamera,
  Scene as Stage,
  Vector3,
} from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { planSeats } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { dollLookFromSeed } from '@/cars/figures/dollLook';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { buildInterior } from '@/cockpit/interior/buildInterior';
import { factoryInterior } from '@/cockpit/interior/interiorChoice';
import { BUBBLE_GLYPHS } from '@/cockpit/passengers/bubbleFlights';
import { makeCarriolaDoll } from '@/cockpit/passengers/carriolaDoll';
import type { BubbleKind } from '@/cockpit/passengers/doll/dollRecords';
import { Passenger } from '@/cockpit/passengers/doll/Passenger';
import { updateDoll } from '@/cockpit/passengers/doll/updateDoll';
import { GhostRider } from '@/cockpit/passengers/GhostRider';
import { PassengerFx } from '@/cockpit/passengers/PassengerFx';
import { makeGrip } from '@/cockpit/passengers/wheelGrip';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { AVATAR_DEFAULTS } from '@/social/avatar/avatarRecord';
import type { Scene, SceneParams } from '../../scene';
import { plainRenderer } from '../../stage';

/**
 * Stages four small pictures, picked by the `show` parameter through the table at the end. Each
 * builder makes a fresh lit stage, puts a cabin or a kart on it, adds its rider and steps that
 * rider through simulated time in a plain loop. Only then does `shoot` render one frame, so the
 * picture shows a settled state and not the first pose. The ghost, bubble and driver pictures
 * share the cabin set-up, while the kart has a model of its own.
 */
const FRAME_S = 1 / 60;
const BURST = 5;
const ROAD = { speedK: 0.4 };

/**
 * One factor scales the background and both lights, so their balance stays the same. At 0.25 the
 * lamp has an intensity of 0.5 and the ambient light 0.4.
 */
function litStage(brightness: number): Stage {
  const stage = new Stage();
  stage.background = new Color(0x5a6472).multiplyScalar(brightness);
  const lamp = new DirectionalLight(0xfff2e0, 2 * brightness);
  lamp.position.set(-1, 2, -3);
  stage.add(new AmbientLight(0xffffff, 1.6 * brightness), lamp);
  return stage;
}

/** Looks at a point from a little to the middle of the car. */
function shoot(stage: Stage, at: Vector3, from: Vector3, fov: number, near = 0.05): PerspectiveCamera {
  const camera = new PerspectiveCamera(fov, innerWidth / innerHeight, near, 30);
  camera.position.copy(at).add(from);
  camera.lookAt(at);
  camera.updateMatrixWorld();
  plainRenderer().render(stage, camera);
  // `bubbles` needs the same view again after the render, to put its glyphs over the head that was
  // drawn.
  return camera;
}

/**
 * `runSync` finishes the sliced interior build before returning. The seats are planned from that
 * cabin's own layout, so they belong to the model that was built.
 */
function cabinOf(model: string, brightness: number) {
  const spec = CAR_SPECS[model];
  const cabin = runSync(buildInterior(spec, false, factoryInterior(spec), 'mid'));
  const stage = litStage(brightness);
  const root: Object3D = cabin.root;
  stage.add(root);
  return { stage, root, cabin, seats: planSeats(spec, cabin.layout).seats };
}

/**
 * Takes the seat at index 1, as `driver` fills index 0. `face` is a point 0.45 m above the hip of
 * that seat, and the camera aims at it.
 */
function frontSeat(model: string, brightness: number) {
  const { seats, ...place } = cabinOf(model, brightness);
  const seat = seats[1];
  return { ...place, seat, face: new Vector3(0, 0.45, 0).add(seat.hip) };
}

function ghost(params: SceneParams): unknown {
  const { stage, root, seat, face } = frontSeat(params.text('model', 'falke'), 0.25);
  const rider = new GhostRider(seat);
  root.add(rider.doll.rig.root);
  // Nothing has been rendered yet, so the world matrices are brought up to date by hand before the
  // rider's first update.
  root.updateMatrixWorld(true);
  rider.setCount(params.number('watchers', 1));
  for (let time = 0; time < 3; time += FRAME_S) rider.update(FRAME_S, ROAD, true);
  shoot(stage, face, new Vector3(-0.75, 0.1, -0.45), 62);
  return rider.gone;
}

async function bubbles(params: SceneParams): Promise<unknown> {
  const { stage, root, seat, face } = frontSeat(params.text('model', 'falke'), 1);
  const doll = new Passenger(dollLookFromSeed('carona|Ana'), seat);
  root.add(doll.rig.root);
  root.updateMatrixWorld(true);
  for (let time = 0; time < 1; time += FRAME_S) updateDoll(doll, FRAME_S, ROAD);
  const camera = shoot(stage, face, new Vector3(-0.75, 0.1, -0.45), 62);
  // The scene is reusable, so the layer of an earlier picture may still be in the page and would
  // show its bubbles too.
  document.getElementById('passenger-fx')?.remove();
  const layer = new PassengerFx();
  layer.setVisible(true);
  const wanted = params.text('kind', 'heart').split('+') as BubbleKind[];
  // `heart+note` asks for two kinds, and each one known to `BUBBLE_GLYPHS` emits five bubbles.
  // Words that are no key there are dropped.
  const kinds = wanted.filter((kind) => kind in BUBBLE_GLYPHS);
  for (const kind of kinds) layer.emit(kind, doll.rig.head.getWorldPosition(new Vector3()), camera, BURST);
  // Every animation in the document is stopped and set to the same time, so the picture does not
  // depend on how long the work before it took.
  for (const flight of document.getAnimations()) {
    flight.pause();
    flight.currentTime = params.number('ms', 500);
  }
  return layer.active;
}

/** From the driver's own eyes, or with `beside` from the next seat. */
function driver(params: SceneParams): unknown {
  const { stage, root, cabin, seats } = cabinOf(params.text('model', 'falke'), 1);
  const { eye, dy } = cabin.layout;
  const beside = params.flag('beside');
  const doll = new Passenger(dollLookFromSeed('piloto|Ana'), seats[0], undefined, 0, { headed: beside });
  doll.driverGrip = makeGrip(cabin.wheel, cabin.layout);
  // Turned before the matrices and the doll are updated, so every step of the doll sees the wheel
  // at its final angle.
  cabin.wheel.spin.rotation.z = (params.number('turn', 0) * Math.PI) / 180;
  root.add(doll.rig.root);
  root.updateMatrixWorld(true);
  for (let time = 0; time < 1; time += FRAME_S) updateDoll(doll, FRAME_S, ROAD);
  // Both views start from this point. Without `beside` the two offsets below cancel out, so the
  // camera sits exactly here and looks down and towards negative z. With `beside` it ends up 0.75
  // m to the side, 0.1 m lower and 0.15 m towards negative z.
  const head = new Vector3(eye.x, eye.y + dy, eye.z);
  if (beside) shoot(stage, head.clone().add(new Vector3(0, -0.25, -0.25)), new Vector3(0.75, 0.15, 0.1), 65);
  else shoot(stage, head.clone().add(new Vector3(0, -0.4, -0.5)), new Vector3(0, 0.4, 0.5), 75);
  return doll.broken;
}

function kart(params: SceneParams): unknown {
  takeLaunchSwitches({ passageiros: true });
  const stage = litStage(1);
  const model = buildPlayerModel({ ...LOOK_DEFAULTS, model: 'carriola' });
  stage.add(model.group);
  const steering = model.group.getObjectByName('carriola:volante');
  const doll = makeCarriolaDoll(AVATAR_DEFAULTS, steering as Parameters<typeof makeCarriolaDoll>[1]);
  // Checked before the model's own `carriola:piloto` is removed and before anything is rendered,
  // so this way out leaves no picture.
  if (!doll) return 'off';
  model.group.getObjectByName('carriola:piloto')?.removeFromParent();
  steering?.parent?.add(doll.root);
  model.group.updateMatrixWorld(true);
  // `shoot` adds this to the point it aims at, so the defaults put the camera at (-1.6, 1.7,
  // -1.4).
  const from = new Vector3(params.number('x', -1.6), 0.6, params.number('z', -1.6));
  for (let time = 0; time < 1; time += FRAME_S) doll.update(FRAME_S, 0.5, from);
  shoot(stage, new Vector3(0, 1.1, 0.2), from, 50);
  return 'driving';
}

const SHOWS = { ghost, bubbles, driver, kart };

export default {
  about:
    'show=ghost (watchers, model), bubbles (kind=heart+note, ms, model), driver (beside, turn of the wheel, model) or kart (x, z of the camera): who and what rides along beside the passengers',
  reusable: true,
  show: (params) => SHOWS[params.text<keyof typeof SHOWS>('show', 'ghost')](params),
} satisfies Scene;
