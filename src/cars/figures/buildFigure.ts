/**
 * Builds a person from their look, on a seat: two skinned meshes on a few dozen joints, ready to be posed. They face −z,
 * their left is −x, and the pelvis is at the root.
 */
import { Color, DoubleSide, Group, Mesh, Skeleton, type SkinnedMesh } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { addArm, armBones } from './body/figureArms';
import { addHips, addLeg, legBones } from './body/figureLegs';
import { addOutfit, addTorso } from './body/figureOutfits';
import { type Outfit, outfitOf, SIDES } from './body/figureOutline';
import type { DollLook } from './dollLook';
import { FigureDraft } from './FigureDraft';
import type { FigureRig } from './FigureRig';
import { addProps } from './figureProps';
import { limb } from './figureShapes';
import { restEyelids } from './head/eyes';
import { bareFace, headSteps } from './head/figureHead';
import { restMouth } from './head/mouth';
import { seatLeg } from './legPose';
import { MatKit } from './MatKit';

export interface FigureOptions {
  /** The player's own body, seen from its eyes: it has no head. */
  driver?: boolean;
  /** From the seat down to where the feet rest. */
  hipToFloor?: number;
}

/**
 * Set on the joint of the head, so whatever hangs from it grows too. The driver's headless body
 * keeps 1.
 */
const HEAD_SCALE = 1.12;
/** From the pelvis to the joint of the head. */
const HEAD_Y = 0.635;
const SEAT_M = 0.25;

/**
 * Runs all the steps at once and blocks until the figure is done. Callers that have to keep frames
 * flowing run `figureSteps` themselves.
 */
export function buildFigure(look: DollLook, options?: FigureOptions): FigureRig {
  return runSync(figureSteps(look, options));
}

/** In steps, for they take longer than a frame has to spare. */
export function* figureSteps(
  look: DollLook,
  { driver = false, hipToFloor = SEAT_M }: FigureOptions = {},
): Generator<void, FigureRig> {
  const outfit = outfitOf(look);
  const draft = new FigureDraft();
  const root = new Group();
  root.name = 'passenger:root';
  const body = new Group();
  root.add(body);
  const headScale = driver ? 1 : HEAD_SCALE;
  // The joints come first, because every piece that follows is laid on one of them.
  const joints = addJoints(draft, outfit, body, headScale);
  const { neck, head, legL, legR, armL, armR } = joints;
  // `yield*` passes the pauses of the inner steps on to whoever runs this generator and then hands
  // back their result.
  const loose = yield* addBody(draft, outfit, joints);
  // `hairTop` is split off because the props and the height need it, while the rest of the face
  // goes into the rig as it is.
  const { hairTop, ...face } = driver ? bareFace(draft, head) : yield* headSteps(draft, outfit, neck, head);

  const kit = new MatKit();
  const skinMat = kit.std(look.skin, { rough: 0.72, emi: 0.34, rim: 0.2 });
  const clothMat = kit.vc({ rough: 0.78, emi: 0.32, rim: 0.2, side: DoubleSide });
  // This has to follow the last joint: the skeleton copies the list of bones and, given no
  // inverses, takes their current world matrices as the rest pose.
  const skeleton = new Skeleton(draft.bones);
  const meshes = draft.finish(skinMat, clothMat, skeleton);
  // The meshes hang on the root beside `body`, which holds the joints, and not beneath it.
  root.add(...meshes);
  yield;
  // The legs bend only now that the skeleton exists. Bent earlier, the seated pose could become
  // the rest pose that the skinning starts from. The same goes for the lids and mouth below.
  seatLeg(legL, hipToFloor);
  // Both legs get the same drop to the floor, so the result of one is enough for `seatedFoot`.
  const seatedFoot = seatLeg(legR, hipToFloor);
  restEyelids(face.eyeL);
  restEyelids(face.eyeR);
  restMouth(face.mouth);
  const props = addProps(kit, look.accentColor, { handL: armL.hand, handR: armR.hand, head, hairTop });
  // The rig hands out this very array, and `dispose` reads it only when called. Whatever is pushed
  // into it later is therefore released with the figure.
  const disposables: { dispose(): void }[] = [];
  return {
    root,
    body,
    ...joints,
    ...loose,
    ...face,
    ...props,
    skinMat,
    skinBase: new Color(look.skin),
    height: HEAD_Y + hairTop * headScale,
    seatedFoot,
    meshes,
    triangles: meshes.reduce((sum, { geometry }) => sum + (geometry.index?.count ?? 0) / 3, 0),
    disposables,
    kit,
    // The list is spread at the time of the call, so late additions to `disposables` are included.
    dispose: () => disposeFigure(root, meshes, [...disposables, kit, skeleton]),
  };
}

type Joints = ReturnType<typeof addJoints>;

/**
 * Parents are made before their children, as each joint needs the one it hangs from. The heights
 * 0.1, 0.46 and 0.075 add up to the 0.635 of `HEAD_Y`, so a change to one of them has to be
 * carried over there.
 */
function addJoints(draft: FigureDraft, outfit: Outfit, body: Group, headScale: number) {
  const pelvis = draft.bone('pelvis', body);
  const [legL, legR] = SIDES.map((side) => legBones(draft, outfit, side, pelvis));
  const waist = draft.bone('waist', pelvis, [0, 0.1, 0.02]);
  const chest = draft.bone('chest', waist);
  const neck = draft.bone('neck', chest, [0, 0.46, -0.004]);
  // The scale sits on this joint and leaves the neck alone. `height` applies the same factor to
  // `hairTop`.
  const head = draft.bone('head', neck, [0, 0.075, -0.012], [0, 0, 0], [headScale, headScale, headScale]);
  const [armL, armR] = SIDES.map((side) => armBones(draft, outfit, side, chest));
  return { pelvis, waist, chest, neck, head, legL, legR, armL, armR };
}

/** All below the head. Answers what hangs loose from the clothes. */
function* addBody(draft: FigureDraft, outfit: Outfit, { pelvis, chest, neck, legL, legR, armL, armR }: Joints) {
  // `part` holds until it is set again, which is why it goes back to 'torso' after the neck.
  draft.part = 'pelvis';
  addHips(draft, outfit, pelvis);
  draft.part = 'legs';
  addLeg(draft, outfit, -1, legL);
  addLeg(draft, outfit, 1, legR);
  yield;
  draft.part = 'torso';
  addTorso(draft, outfit, chest);
  draft.part = 'neck';
  draft.skin(limb(0.16, 0.04, 0.05, { sides: 10 }), neck, [0, 0.072, 0]);
  draft.part = 'torso';
  const loose = addOutfit(draft, outfit, chest);
  yield;
  addArm(draft, outfit, -1, armL);
  addArm(draft, outfit, 1, armR);
  yield;
  return loose;
}

/**
 * Frees the geometries first, then the other things it is given. Materials aren't looked for on
 * the meshes: they have to come in through `others`, as the kit does.
 */
function disposeFigure(root: Group, meshes: readonly SkinnedMesh[], others: readonly { dispose(): void }[]): void {
  // A set, because the skinned meshes also turn up in the walk below and shared geometries would
  // come up more than once. Starting from `meshes` covers them even if they were taken off the
  // root.
  const shapes = new Set(meshes.map(({ geometry }) => geometry));
  root.traverse((object) => {
    if (object instanceof Mesh) shapes.add(object.geometry);
  });
  for (const owned of [...shapes, ...others]) owned.dispose();
}
