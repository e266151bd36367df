// Cars from the driver's eye, side by side, each with its own body around it.
import { Matrix4, type Object3D, PerspectiveCamera, type Scene as Stage } from 'three';
import { once } from '@/base/loading/once';
import { runSync } from '@/base/loading/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { planSeats } from '@/cars/cabin/seatPlan';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { buildInterior } from '@/cockpit/interior/buildInterior';
import { joinSurfaces } from '@/cockpit/interior/finish/joinSurfaces';
import { factoryInterior, type InteriorPick } from '@/cockpit/interior/interiorChoice';
import type { CabinDetail, InteriorParts } from '@/cockpit/interior/interiorRecords';
import { buildKartInterior } from '@/cockpit/interior/kartInterior';
import { lightenInterior } from '@/cockpit/interior/lightCabin';
import { buildRearBench } from '@/cockpit/interior/parts/rearBench';
import { aimCabinLight, clearGlows, setGlow } from '@/cockpit/materials/cabinLight';
import { BodyFlattener } from '@/cockpit/view/BodyFlattener';
import { renderFrame } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { type SkyEnvironment, setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import type { Scene, SceneParams } from '../../scene';
import { addKitRoad } from '../../scenery/kitViews';
import { nightStage } from '../../scenery/nightStage';
import { drawIntoCell } from '../../stage';

/**
 * Half of a lane 3.6 wide, whose lines addKitRoad draws at 0 and 3.6.
 */
const LANE_X = 1.8;
const RED = 0xf03a3a;
const worldMaterials = once(() => new WorldMaterials(4, false));

const DETAILS: Readonly<Record<RenderTier, CabinDetail>> = { high: 'high', medium: 'mid', low: 'low' };
/** Turns of the head, in degrees: up is positive, right is negative. */
const LOOKS = {
  ahead: [0, 0],
  right: [-8, -55],
  left: [-8, 55],
  down: [-45, -10],
  up: [30, -10],
  /** From the dashboard, at the seats. */
  seats: [-18, 180],
} as const;

/** A lit road with the car in the middle of a lane. */
function highway(env: SkyEnvironment): Object3D {
  setSkyTheme(env, HIGHWAY_THEMES[0], true);
  updateSky(env, 0);
  const builder = new ChunkBuilder({ zStep: 48 });
  addKitRoad(builder, worldMaterials(), true);
  const road = builder.build();
  // The road is moved and not the car. The cabin can so stay at the origin, which is what the
  // identity matrix in `lightCabin` relies on.
  road.position.x = -LANE_X;
  return road;
}

function cabinOf(spec: CarSpec, detail: CabinDetail, params: SceneParams): InteriorParts {
  // Laid over the factory interior, so it need name only what differs. Text that is not valid JSON
  // throws. A kart takes neither these picks nor `lowered`.
  const picks: InteriorPick = JSON.parse(params.text('choice', '{}'));
  const steps = isCarriola(spec.id)
    ? buildKartInterior(detail)
    : buildInterior(spec, params.flag('lowered'), { ...factoryInterior(spec), ...picks }, detail);
  // The builders hand back work in steps; here it is run to its end at once.
  const cabin = runSync(steps);
  // `micro` comes first: a lightened cabin does not go through joinSurfaces, so `joined` has no
  // say then.
  if (params.flag('micro')) lightenInterior(cabin);
  else if (params.flag('joined', true)) runSync(joinSurfaces(cabin));
  return cabin;
}

/** Where the game's own camera is when nothing moves. */
function sitDown(camera: PerspectiveCamera, { layout }: InteriorParts, aspect: number, look: keyof typeof LOOKS): void {
  const tall = aspect < 1;
  const { eye, dy } = layout;
  const [pitch, yaw] = LOOKS[look];
  // On an upright screen the eye goes 0.025 up and 0.05 back, as the cabin's front is towards
  // negative z.
  camera.position.set(eye.x, eye.y + dy + (tall ? 0.025 : 0), eye.z + (tall ? 0.05 : 0));
  // Replaces the driver's place: the camera goes to the middle of the car, at the rear of the
  // dashboard, and the yaw of 180 turns it to face the seats.
  if (look === 'seats') camera.position.set(0, eye.y + dy, layout.dashRearZ);
  const rest = tall ? -0.15 : aspect > 1.9 ? -0.13 : -0.1;
  // The resting pitch is in radians and the look in degrees. For `right` at aspect 1.5 the pitch
  // is -0.1 - 0.14 = -0.24 and the yaw -0.96. The order YXZ turns the head before it nods, so the
  // horizon does not tilt.
  camera.rotation.set(rest + (pitch * Math.PI) / 180, (yaw * Math.PI) / 180, 0, 'YXZ');
  camera.aspect = aspect;
  // The field of view is the vertical one, so an upright screen needs a larger angle to show
  // enough to the sides, and a very wide one makes do with less.
  camera.fov = tall ? 92 : aspect > 1.9 ? 53 : 57;
  camera.updateProjectionMatrix();
  camera.updateMatrixWorld();
}

/** With its body as the driver sees it, and the bench that passengers bring. Answers how to take it all away again. */
function parkCar(stage: Stage, spec: CarSpec, detail: CabinDetail, params: SceneParams) {
  const cabin = cabinOf(spec, detail, params);
  const { layout, root } = cabin;
  stage.add(root);
  const rearSeat = planSeats(spec, layout).seats.find(({ role }) => role === 'rearL');
  // Falsy when the plan has no left rear seat or the bench was not asked for, hence the checks
  // before it is added and disposed of. It hangs in the cabin's root and leaves the scene with it.
  const bench = rearSeat && params.flag('bench') && buildRearBench(layout, rearSeat.hip.z, rearSeat.hip.y, RED);
  if (bench) root.add(bench.group);
  // The sanitiser may put another model in place of one that is switched off, so the asked model
  // is set again after it.
  const look = { ...sanitizeLook({ ...spec.signature, model: spec.id }, lookSwitches()), model: spec.id };
  const car = params.flag('body', true) ? buildPlayerModel(look, 'low') : null;
  const body = new BodyFlattener();
  if (car) {
    stage.add(car.group);
    car.glow.visible = car.reflection.visible = false;
    body.apply(car, layout);
  }
  // To be called after the picture is drawn and before the next car is parked, since they stand in
  // the same spot. What the flattener did to the body is undone first, while the car still exists;
  // its geometry goes last. With body=0 there is no car to remove.
  const leave = (): void => {
    body.restore();
    root.removeFromParent();
    if (bench) bench.dispose();
    cabin.dispose();
    car?.group.removeFromParent();
    if (car) disposeCarModel(car);
  };
  return { cabin, leave };
}

function lightCabin({ glows }: InteriorParts, camera: PerspectiveCamera): void {
  aimCabinLight(new Matrix4(), camera);
  // The glow slots are shared by the cabins. Without clearing, a cabin with fewer glows would keep
  // the surplus ones of the cabin before it.
  clearGlows();
  for (const [slot, { a, b, radius, color, k }] of glows.entries()) setGlow(slot, a, b, radius, color, k);
}

function modelsAskedFor(params: SceneParams): string[] {
  const listed = params.text('models', '').split('+').filter(Boolean);
  const from = params.number('from', 0);
  // Names that are listed win over `from` and `count`. Otherwise a slice in catalogue order is
  // taken: from=50 and count=10 give the cars 50 to 59, or fewer where the catalogue ends.
  return listed.length > 0 ? listed : Object.keys(CAR_SPECS).slice(from, from + params.number('count', 25));
}

export default {
  about:
    `Cars from the driver's eye: models, or from and count; columns, tier, look (${Object.keys(LOOKS).join(', ')}), ` +
    'lowered, micro, bench, choice (JSON of the interior), body=0, joined=0 (each surface drawn by itself)',
  reusable: true,
  async show(params) {
    // Awaited first because the cars are then built synchronously and cannot wait for a loader
    // halfway.
    await Promise.all([loadSimplifier(), loadUniqueParts()]);
    const tier = params.text<RenderTier>('tier', 'high');
    const { renderer, env } = await nightStage(tier);
    const { scene, renderer: engine } = renderer;
    scene.add(highway(env));

    const models = modelsAskedFor(params);
    // As near to a square as whole cells allow: 25 cars make 5 by 5, and 7 cars make 3 columns and
    // 3 rows.
    const columns = params.number('columns', Math.ceil(Math.sqrt(models.length)));
    const rows = Math.ceil(models.length / columns);
    // One car is drawn as the game draws it; many go without its effects.
    const alone = models.length === 1;
    // renderFrame is given no camera and draws with the renderer's own, so a single car has to use
    // that one. The near plane set next takes effect when `sitDown` updates the projection.
    const camera = alone ? renderer.camera : new PerspectiveCamera(57, 1, 0.15, 900);
    camera.near = 0.15;
    engine.setRenderTarget(null);
    // Only one car is in the scene at a time: it is parked, drawn into its cell and taken away
    // before the next. The sky and the road stay for the whole sheet.
    for (const [nth, model] of models.entries()) {
      const { cabin, leave } = parkCar(scene, CAR_SPECS[model], DETAILS[tier], params);
      const aspect = alone ? innerWidth / innerHeight : drawIntoCell(engine, nth, columns, rows);
      sitDown(camera, cabin, aspect, params.text<keyof typeof LOOKS>('look', 'ahead'));
      lightCabin(cabin, camera);
      if (alone) renderFrame(renderer);
      else engine.render(scene, camera);
      leave();
    }
    // The renderer is kept for the next picture, which must not be cut down to the last cell of
    // this one.
    engine.setScissorTest(false);
    return models.join(' ');
  },
} satisfies Scene;
