/** What a look does to the front of the car's top: the hood raised or gone, the engine, a blower, the intake kit. */
import { type BufferGeometry, Group, type Material, Mesh, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { addMesh, type BuildContext, surfaceY } from '@/cars/build/buildContext';
import { isHoodOpen } from '@/cars/fittings/shapes/hoodState';
import { nearOnly, onBothSides, panelOf } from '@/cars/fittings/shapes/placing';
import { rod } from '@/cars/fittings/shapes/solids';
import { lookFilterCode, lookKitColors, lookTurboCode, lookTurboLevel } from '@/cars/look/fittedSoundKit';
import { accentMatOf, baySkinMat, bayUndersideMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { type BayExtent, bayExtent, type EngineBay, engineBayOf } from './engineBay';
import { blowerShapes, engineShapes } from './engineShapes';
import { addFrontExhaust } from './hoodExhausts';
import { buildIntakeKit } from './intakeKit';

/** Hardware is drawn for a car this wide, and an engine for a bay this wide and long. */
const DRAWN_FOR_M = { car: 1.95, bayWidth: 0.75, bayLength: 0.9, kitLength: 1.05 } as const;
/**
 * `highestM` limits how far the front edge rises, and `widestRad` the angle. `strutAt` is the
 * share of the hood's length, counted from the hinge, at which the struts hold it.
 */
const HINGE = {
  pastScreenBaseM: 0.04,
  highestM: 1.1,
  widestRad: 1,
  skinM: 0.006,
  strutAt: 0.6,
  strutR: 0.008,
} as const;
/**
 * `slopeOverM` is how far ahead and behind the kit's centre the hood is measured for its tilt.
 */
const KIT = { overBayFloorM: 0.2, slopeOverM: 0.16, steepestRad: 0.35, sunkM: 0.008 } as const;

/**
 * The children keep the order of `pieces`, on which `raiseHood` relies to find the underside. The
 * group starts at the body's origin, so geometry in the body's frame needs no move.
 */
function addGroup({ body }: BuildContext, pieces: readonly (readonly [BufferGeometry, Material])[]): Group {
  const group = new Group().add(...pieces.map(([geometry, material]) => new Mesh(geometry, material)));
  body.add(group);
  return group;
}

function addEngine(build: BuildContext, { frontZ, rearZ }: BayExtent, bay: EngineBay): void {
  addMesh(build, bay.geo, baySkinMat);
  if (bay.under) nearOnly(addMesh(build, bay.under, bayUndersideMat));
  const { block, covers, chrome, dark } = engineShapes();
  const engine = addGroup(build, [
    [block, CAR_MATS.darkChrome],
    [covers, accentMatOf(build.look)],
    [chrome, CAR_MATS.chrome],
    [dark, CAR_MATS.grille],
  ]);
  // Width and height share one scale, so the engine keeps its shape from the front. A half width
  // of 0.4 m gives (0.8 - 0.08) / 0.75 = 0.96.
  const size = clamp((2 * bay.hw - 0.08) / DRAWN_FOR_M.bayWidth, 0.7, 1.15);
  engine.position.set(0, bay.floor, (frontZ + rearZ) / 2 + 0.04);
  // The length is scaled by itself, to fill long and short bays alike: a bay of 1 m gives 0.94 /
  // 0.9, about 1.04.
  engine.scale.set(size, size, clamp((rearZ - frontZ - 0.06) / DRAWN_FOR_M.bayLength, 0.55, 1.1));
}

/** Swings the hood up round its rear edge, onto two struts. */
function raiseHood(build: BuildContext, hood: BufferGeometry, { frontZ, rearZ }: BayExtent, bay: EngineBay): void {
  const hingeZ = rearZ + HINGE.pastScreenBaseM;
  const hinge = new Vector3(0, surfaceY(build, 0, hingeZ), hingeZ);
  const length = hingeZ - frontZ;
  const lid = addGroup(build, [
    [hood, build.finishes.hood],
    [hood, bayUndersideMat],
  ]);
  // The hood's vertices are in the body's frame. Putting the group at the hinge and moving each
  // skin back by the same amount leaves the hood in place, but makes it turn about the hinge and
  // not about the car's origin.
  lid.position.copy(hinge);
  // A long hood opens less: 1.3 m gives asin(1.1 / 1.6), about 0.76 rad, while 1 m would give just
  // over 1 rad and is capped. The inner minimum keeps the arcsine defined for short hoods.
  lid.rotation.x = Math.min(HINGE.widestRad, Math.asin(Math.min(1, HINGE.highestM / Math.max(0.5, length + 0.3))));
  for (const skin of lid.children) skin.position.sub(hinge);
  // Both skins share one geometry. Without this drop they would coincide and flicker through each
  // other.
  lid.children[1].position.y -= HINGE.skinM;

  const [x, reach] = [Math.max(0.15, bay.hw - 0.05), HINGE.strutAt * length];
  // Takes a point just under the closed hood and turns it about the hinge with the lid's own
  // rotation, so that the strut's top meets the raised hood. The rotation must therefore be set
  // first.
  const top = new Vector3(x, surfaceY(build, x, hingeZ - reach) - 0.01, hingeZ - reach)
    .sub(hinge)
    .applyEuler(lid.rotation)
    .add(hinge);
  onBothSides(
    addMesh(build, rod([x, bay.floor + 0.02, hingeZ - 0.8 * reach], top.toArray(), HINGE.strutR, 6), CAR_MATS.chrome),
  );
}

function* openHood(build: BuildContext, extent: BayExtent): Generator<void, EngineBay> {
  // The bay is worked out while the hood panel is still on the body; the panel comes off only
  // after that.
  const bay = yield* engineBayOf(build, extent);
  yield;
  addEngine(build, extent, bay);
  // The panel goes for every open hood, but only the look `open` hangs it up again. For the
  // others, or a car without such a panel, nothing is raised.
  const hood = panelOf(build, 'hood')?.removeFromParent();
  if (hood && build.look.hood === 'open') raiseHood(build, hood.geometry, extent, bay);
  return bay;
}

function addBlower(build: BuildContext, { frontZ, rearZ }: BayExtent): void {
  const { chrome, dark } = blowerShapes();
  const z = rearZ + 0.45 * (frontZ - rearZ);
  const blower = addGroup(build, [
    [chrome, CAR_MATS.chrome],
    [dark, CAR_MATS.grille],
  ]);
  // Stands on the lowest of three heights along half a metre, and 3 cm deeper, so that its base
  // does not float where the hood slopes away.
  blower.position.set(0, Math.min(...[-0.25, 0, 0.25].map((dz) => surfaceY(build, 0, z + dz))) - 0.03, z);
  blower.scale.setScalar(clamp(build.spec.width / DRAWN_FOR_M.car, 0.85, 1.05));
}

function* addIntakeKit(
  build: BuildContext,
  { frontZ, rearZ }: BayExtent,
  bay: EngineBay | null,
): Generator<void, void> {
  const { spec, look, tier, options } = build;
  const colors = lookKitColors(look);
  const order = {
    level: lookTurboLevel(look),
    turboCode: lookTurboCode(look),
    filterCode: lookFilterCode(look),
    filterColor: colors.filter,
    turboColor: colors.turbo,
  };
  // The geometries and materials come from a shared store, but each call wraps them in new meshes,
  // so flags set on a mesh stay with this car.
  const piecesAt = (reduced: boolean) =>
    buildIntakeKit({ ...order, reduced }).map(({ geo, mat }) => [geo, mat] as const);
  const kit = addGroup(build, piecesAt(tier === 'low'));
  kit.name = 'turboAparente';

  // The kit stands on the side of negative x, further out beside a blower, and a fifth further
  // again over an open bay: at a width of 1.9 m without a blower, 0.323 m becomes 0.388 m.
  const x = -(look.hood === 'blower' ? Math.max(0.42, 0.24 * spec.width) : 0.17 * spec.width) * (bay ? 1.2 : 1);
  const z = (frontZ + rearZ) / 2;
  // Over an open bay there is no hood to lie on, so all three heights are equal and the kit stays
  // level.
  const [ahead, middle, behind] = [-KIT.slopeOverM, 0, KIT.slopeOverM].map((dz) =>
    bay ? bay.floor + KIT.overBayFloorM : surfaceY(build, x, z + dz),
  );
  // On a hump the mean of the two ends is the lower value, in a hollow the middle is. Taking the
  // lower one and sinking it by 8 mm keeps the foot from floating.
  kit.position.set(x, Math.min(middle, (ahead + behind) / 2) - KIT.sunkM, z);
  // A hood that is 3 cm lower ahead than behind gives atan(-0.03 / 0.32), about -0.09 rad, which
  // dips the kit's nose to match.
  kit.rotation.x = clamp(Math.atan2(ahead - behind, 2 * KIT.slopeOverM), -KIT.steepestRad, KIT.steepestRad);
  kit.scale.setScalar(
    clamp(Math.min(spec.width / DRAWN_FOR_M.car, (rearZ - frontZ) / DRAWN_FOR_M.kitLength), 0.75, 1.05),
  );

  // A low tier already has the reduced pieces, so a second set for the distance would gain
  // nothing.
  if (!options.far || tier === 'low') return;
  yield;
  // Has to come before the reduced pieces join the group, or they would be marked for near views
  // as well.
  for (const piece of kit.children) piece.userData.nearOnly = true;
  for (const [geometry, material] of piecesAt(true)) {
    kit.add(Object.assign(new Mesh(geometry, material), { visible: false, userData: { farOnly: true } }));
  }
}

export function* addHoodHardware(build: BuildContext): Generator<void, void> {
  const { look } = build;
  const extent = bayExtent(build);
  // The hood is opened before anything else is added. A closed one leaves `bay` null, which tells
  // the intake kit to rest on the hood and not above the bay's floor.
  const bay = isHoodOpen(look) ? yield* openHood(build, extent) : null;
  if (look.hood === 'blower') addBlower(build, extent);
  addFrontExhaust(build, extent);
  // The intake kit's builder raises level 0 to 1, so a look without a kit has to stop here.
  if (lookTurboLevel(look) === 0) return;
  yield;
  yield* addIntakeKit(build, extent, bay);
}
