/** The night look that the stages share, and a shadow map that is drawn again only when something in it has moved. */
import {
  Color,
  DirectionalLight,
  FogExp2,
  HemisphereLight,
  InstancedMesh,
  Material,
  type Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PCFShadowMap,
  type Vector3Like,
} from 'three';
import type { Studio3D } from './Studio3D';
import { stageMarks } from './stageMarks';

export const STAGE_NIGHT = 0x07060b;
/**
 * Squared exponential fog: at 20 units (0.042 * 20)² is about 0.71, which leaves roughly half of a
 * surface's own colour.
 */
const FOG_DENSITY = 0.042;
const HEMISPHERE = { sky: 0x9a8cd8, ground: 0x261c2e, intensity: 1.6, onLow: 1.85 } as const;
// biome-ignore format: a table
const LIGHTS = {
  key:  { colour: 0xffe0bc, intensity: 1.9,  from: [3, 6.5, 5.5] },
  fill: { colour: 0x6f9cff, intensity: 0.55, from: [-6, 1.5, 3] },
  rim:  { colour: 0x9b5cff, intensity: 1.5,  from: [-2, 5, -7] },
} as const;
/** Distances are in radii of the shadowed area. */
const SHADOW = {
  mapSize: 2048,
  lightAt: 3,
  near: 0.5,
  far: 6,
  bias: -0.0004,
  normalBias: 0.004,
  blur: 5,
  blurSamples: 16,
} as const;

function directional({ colour, intensity, from }: (typeof LIGHTS)[keyof typeof LIGHTS]): DirectionalLight {
  const light = new DirectionalLight(colour, intensity);
  // The target starts at the origin, so this position only gives a direction; its length does not
  // affect the brightness.
  light.position.fromArray(from);
  return light;
}

/** Answers the lights that an owner may animate. */
export function lightNight(stage: Studio3D, fogDensity = FOG_DENSITY) {
  const { scene, low } = stage;
  if (!stage.opts.transparent) {
    scene.background = new Color(STAGE_NIGHT);
    scene.fog = new FogExp2(STAGE_NIGHT, fogDensity);
  }
  const hemi = new HemisphereLight(HEMISPHERE.sky, HEMISPHERE.ground, low ? HEMISPHERE.onLow : HEMISPHERE.intensity);
  const [key, fill, rim] = [LIGHTS.key, LIGHTS.fill, LIGHTS.rim].map(directional);
  scene.add(hemi, key);
  // On a low stage the rim light is still returned, so owners need no special case, but it is not
  // in the scene and animating it shows nothing.
  if (low) rim.intensity = 0;
  else scene.add(fill, rim);
  stage.key = key;
  return { hemi, key, rim };
}

/** Shadows within `radius` of `centre`, from the key light of `lightNight`. A low stage has none. */
export function castShadows(
  stage: Studio3D,
  centre: Vector3Like,
  radius: number,
  mapSize: number = SHADOW.mapSize,
): void {
  const { key, renderer, scene } = stage;
  // The key light comes from `lightNight`, so that has to run first; without it this call does
  // nothing.
  if (stage.low || !key) return;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = PCFShadowMap;
  // With automatic updates off, the map is redrawn only after `needsUpdate` is set, here or in
  // `checkShadows`.
  renderer.shadowMap.autoUpdate = false;
  renderer.shadowMap.needsUpdate = true;
  stage.shadowSig.clear();

  key.castShadow = true;
  // Keeps the light's direction and changes only its distance. The old target must be subtracted
  // before it is moved below, or a second call with another centre would tilt the light. For a
  // radius of 2 the light stands 6 from the centre, with the depth range running from 1 to 12.
  key.position
    .sub(key.target.position)
    .setLength(SHADOW.lightAt * radius)
    .add(centre);
  key.target.position.copy(centre);
  // Outside the scene graph the target's world matrix would not follow its new position, and the
  // light would aim at the old spot.
  if (!key.target.parent) scene.add(key.target);

  const { shadow } = key;
  const box = { left: -radius, right: radius, bottom: -radius, top: radius };
  Object.assign(shadow.camera, box, { near: SHADOW.near * radius, far: SHADOW.far * radius }).updateProjectionMatrix();
  shadow.mapSize.set(mapSize, mapSize);
  shadow.bias = SHADOW.bias;
  // This offset is in world units, so it grows with the area that each texel covers.
  shadow.normalBias = SHADOW.normalBias * radius;
  shadow.radius = SHADOW.blur;
  shadow.blurSamples = SHADOW.blurSamples;
  shadow.needsUpdate = true;
  stage.shadowOn = stage.dirty = true;
}

/**
 * Overwrites both flags whenever it runs, so an owner has to use the `noShadow` mark instead of
 * setting them. A mesh with an array of materials counts as not solid.
 */
function markShadow(object: Object3D): void {
  if (!(object instanceof Mesh)) return;
  const { material } = object;
  const isSolid = material instanceof Material && !(material instanceof MeshBasicMaterial) && !material.transparent;
  object.castShadow = object.receiveShadow = isSolid && !stageMarks(object).noShadow;
}

/**
 * Has to run before `checkShadows`, because the signature includes only meshes that cast. A
 * material turning transparent thus drops out and causes a redraw.
 */
export function markShadows({ scene }: Studio3D): void {
  scene.traverse(markShadow);
}

/** Every number that the shadow map depends on, written over those of the frame before. */
export class ShadowSignature {
  private readonly values: number[] = [];
  private written = 0;
  private differs = false;

  /**
   * With no old values left, the next update is bound to report a change.
   */
  clear(): void {
    this.values.length = 0;
  }

  /** Answers whether anything has changed since the last time. */
  update(scene: Object3D, key: DirectionalLight): boolean {
    const { camera, mapSize } = key.shadow;
    this.written = 0;
    this.differs = false;
    this.writeMatrix(key.matrixWorld).writeMatrix(key.target.matrixWorld);
    this.write(camera.left).write(camera.right).write(camera.top).write(camera.bottom);
    this.write(camera.near).write(camera.far).write(mapSize.width);
    scene.traverseVisible(this.writeCaster);
    // Catches casters lost from the end, where all that was written still matches. The light takes
    // 39 numbers and a plain mesh 18, so going from two meshes to one writes 57 over 75.
    const shorter = this.written < this.values.length;
    this.values.length = this.written;
    return this.differs || shorter;
  }

  private write(value: number): this {
    // Past the old end this compares with undefined, so an added caster counts as a change. There
    // is no early exit, since the remaining values must still be stored for the next frame.
    if (this.values[this.written] !== value) this.differs = true;
    this.values[this.written++] = value;
    return this;
  }

  private writeMatrix({ elements }: Matrix4): this {
    for (let i = 0; i < elements.length; i++) this.write(elements[i]);
    return this;
  }

  /**
   * An arrow function, because `traverseVisible` calls it without a receiver. Hidden subtrees are
   * not visited, so hiding a caster changes the signature too.
   */
  private readonly writeCaster = (object: Object3D): void => {
    if (!(object instanceof Mesh && object.castShadow)) return;
    this.write(object.id).write(object.geometry.id).writeMatrix(object.matrixWorld);
    // Instances are not compared one by one: moving them counts only once
    // `instanceMatrix.needsUpdate` has raised the version.
    if (object instanceof InstancedMesh) this.write(object.count).write(object.instanceMatrix.version);
  };
}

export function checkShadows({ key, scene, shadowSig, renderer }: Studio3D): void {
  if (!key) return;
  // The signature reads world matrices before the renderer would refresh them, so without this a
  // move would be noticed a frame late.
  scene.updateMatrixWorld();
  if (shadowSig.update(scene, key)) renderer.shadowMap.needsUpdate = true;
}
