/** What Halloween puts beside the road: pumpkins and their faces, dead trees, graves and mist. */
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  Object3D,
  PlaneGeometry,
  Quaternion,
  SphereGeometry,
  type Texture,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { seededRandom } from '@/base/seededGenerators';
import { fillDisc, fillPolygon, withStops } from '@/render/textures/brush';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { glowTexture } from '@/render/textures/glowTextures';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { groundLight, lit, unlit } from '@/scenery/kit/kitMaterials';
import { bulbShape, mergeable } from '../decorTools';

/**
 * The lowest point is 0.3 - 0.42 × 0.74 = -0.011, so a pumpkin sits slightly in the ground. Its
 * top is at 0.611, and the stem, which starts at 0.57, sinks into it.
 */
const PUMPKIN = { radius: 0.42, around: 12, ribs: 8, ribDepth: 0.07, squash: 0.74, centreY: 0.3 } as const;
/** Where a face hangs on a pumpkin of scale 1, and the candle's colour behind it. */
export const FACE = { forwardM: 0.36, y: 0.32, colour: [2.4, 1.35, 0.35] } as const;
/**
 * Both ground glows take these options. Only the purple one is also multiplied by the gain, which
 * brings its colour times opacity to 0.55 × gain = 0.5.
 */
const GLOW = { opacity: 0.55, layer: 2, purpleGain: 0.5 / 0.55 } as const;

function pumpkinShape(rings: number): BufferGeometry {
  const { radius, around, ribs, ribDepth, squash, centreY } = PUMPKIN;
  const shape = new SphereGeometry(radius, around, rings);
  const { position } = shape.attributes;
  for (let i = 0; i < position.count; i++) {
    const [x, z] = [position.getX(i), position.getZ(i)];
    // With 12 vertices around, cos(8a) is 1 at every quarter turn and -0.5 at the vertices
    // between, so the equator's radius is 0.449 or 0.405. Rib and squash work about the sphere's
    // own centre, so the lift to `centreY` has to come last.
    const rib = 1 + ribDepth * Math.cos(ribs * Math.atan2(z, x));
    position.setXYZ(i, x * rib, position.getY(i) * squash, z * rib);
  }
  // The sphere's original normals no longer fit once the vertices have moved.
  shape.computeVertexNormals();
  return shape.translate(0, centreY, 0);
}

/** Bent over the outermost ribs: a flat face would lie inside the pumpkin, with only the corners of its grin out. */
function faceShape(): BufferGeometry {
  const { radius, ribDepth, squash, centreY } = PUMPKIN;
  const shape = new PlaneGeometry(0.5, 0.31, 4, 2);
  const { position } = shape.attributes;
  for (let i = 0; i < position.count; i++) {
    // Undoes the squash: a height above the pumpkin's centre becomes the height on the round
    // sphere again.
    const up = (position.getY(i) + FACE.y - centreY) / squash;
    // The face bends over a sphere of radius 0.42 × 1.105 = 0.464, which is 0.015 outside the
    // highest rib. At a top corner x is 0.25 and `up` is 0.236, which leaves 0.097 under the root.
    // A much larger plane would make that negative and the vertices NaN.
    const skin = Math.sqrt((radius * (1 + 1.5 * ribDepth)) ** 2 - position.getX(i) ** 2 - up ** 2);
    // Relative to `forwardM`, where the face is hung: about 0.103 in the middle and -0.049 at the
    // top corners.
    position.setZ(i, skin - FACE.forwardM);
  }
  return shape;
}

function graveShape(): BufferGeometry {
  const slab = new BoxGeometry(0.62, 0.7, 0.16).translate(0, 0.35, 0);
  // The half from 90° to 270° has z at or below 0, and the quarter turn about x makes that side
  // the top. The radius is half the slab's width, so the edges meet, and the grave ends at 0.7 +
  // 0.31 = 1.01.
  const arch = new CylinderGeometry(0.31, 0.31, 0.16, 10, 1, false, Math.PI / 2, Math.PI);
  return mergeGeometries([slab, arch.rotateX(Math.PI / 2).translate(0, 0.7, 0)]);
}

interface Branch {
  from: Vector3;
  heading: Vector3;
  length: number;
  radius: number;
  /** 2 is the trunk, and 0 a twig. */
  depth: number;
}

/**
 * `heading` must have length 1 for `setFromUnitVectors`. `radii` runs from base to tip, the
 * reverse of the cylinder's arguments. Lifting by half the length first puts the base at the
 * origin, so the turn pivots there and the base lands on `from`.
 */
function limbShape(from: Vector3, heading: Vector3, length: number, radii: readonly [number, number], sides: number) {
  return new CylinderGeometry(radii[1], radii[0], length, sides, 1, true)
    .translate(0, length / 2, 0)
    .applyQuaternion(new Quaternion().setFromUnitVectors(Object3D.DEFAULT_UP, heading))
    .translate(from.x, from.y, from.z);
}

/** The trunk strives upward as it twists, and everything that grows from it droops. */
function deadTreeShape(seed: number): BufferGeometry {
  // One stream feeds the whole tree in the order of recursion, so an added or moved draw reshapes
  // all that grows after it.
  const random = seededRandom(seed);
  const limbs: BufferGeometry[] = [];

  // Bends `heading` in place, so callers pass a fresh vector, but clones `from`, so a caller may
  // hand over its own moving tip. A tree has 28 limbs: 4 in the trunk, then 4 branches of 2
  // segments, each with 2 twigs of 2.
  function grow({ from, heading, length, radius, depth }: Branch): void {
    const trunk = depth >= 2;
    const segments = trunk ? 4 : 2;
    const tip = from.clone();
    for (let k = 0; k < segments; k++) {
      heading.x += (random() - 0.5) * 0.7;
      heading.z += (random() - 0.5) * 0.7;
      heading.y += trunk ? 0.15 : -0.12;
      heading.normalize();
      const girth = radius * (1 - k / segments);
      // Base and tip. The trunk's first segment narrows from 0.26 to 0.26 × 0.75 × 0.9 + 0.01 =
      // 0.186, and its last ends at 0.01.
      const radii = [Math.max(0.012, girth), radius * (1 - (k + 1) / segments) * 0.9 + 0.01] as const;
      limbs.push(limbShape(tip, heading, length / segments, radii, trunk ? 5 : 3));
      tip.addScaledVector(heading, length / segments);
      if (!trunk || (k !== 1 && k !== 2)) continue;
      const angle = random() * 2 * Math.PI;
      const outward = new Vector3(Math.cos(angle), 0.55 + random() * 0.4, Math.sin(angle));
      const reach = length * (0.38 + random() * 0.12);
      grow({ from: tip, heading: outward, length: reach, radius: girth * 0.45, depth: depth - 1 });
    }
    // Depth falls by one with each call and a twig does not fork, which ends the recursion.
    for (let fork = 0; depth > 0 && fork < 2; fork++) {
      const angle = random() * 2 * Math.PI;
      const onward = new Vector3(0.9 * Math.cos(angle), 0.2, 0.9 * Math.sin(angle)).add(heading);
      grow({ from: tip, heading: onward, length: length * 0.45, radius: radius * 0.35, depth: depth - 1 });
    }
  }

  grow({ from: new Vector3(), heading: new Vector3(0.1, 1, 0.05), length: 4.6, radius: 0.26, depth: 2 });
  return mergeGeometries(limbs);
}

export function halloweenShapes() {
  return {
    pumpkin: pumpkinShape(6),
    pumpkinBig: pumpkinShape(8),
    stem: new CylinderGeometry(0.035, 0.06, 0.18, 5).translate(0, 0.66, 0),
    face: faceShape(),
    sheet: flatPlane(1, 1),
    bulb: mergeable(bulbShape()),
    tree: deadTreeShape(2030),
    tree2: deadTreeShape(20947),
    grave: graveShape(),
  };
}

export function faceTexture(): Texture {
  const [canvas, context] = makeCanvas(128, 80);
  Object.assign(context, { shadowColor: '#fff', shadowBlur: 6 });
  for (const x of [40, 88]) {
    fillPolygon(context, '#fff', [
      [x - 14, 34],
      [x, 12],
      [x + 14, 34],
    ]);
  }
  context.beginPath();
  context.moveTo(24, 48);
  // The upper lip: even points hang down to 58 and odd ones rise to 50, so the unfilled notches
  // read as teeth.
  for (const [tooth, x] of [36, 46, 56, 64, 72, 82, 92].entries()) context.lineTo(x, tooth % 2 ? 50 : 58);
  context.lineTo(104, 50);
  context.lineTo(104, 48);
  // A curve with this handle passes through (64, 78).
  context.quadraticCurveTo(64, 108, 24, 48);
  context.fill();
  return atlasTexture(canvas);
}

export function mistTexture(): Texture {
  const [canvas, context] = makeCanvas(128, 64);
  const random = seededRandom(12631);
  for (let blob = 0; blob < 18; blob++) {
    // Centres stay within x 18 to 110 and y 16 to 48, but a radius can reach 28, so the canvas
    // edge may cut a blob off.
    const [x, y, radius] = [18 + random() * 92, 16 + random() * 32, 10 + random() * 18];
    const fill = withStops(context.createRadialGradient(x, y, 0, x, y, radius), [
      [0, 'rgba(255,255,255,0.32)'],
      [1, 'rgba(255,255,255,0)'],
    ]);
    fillDisc(context, fill, x, y, radius);
  }
  return atlasTexture(canvas);
}

export function halloweenMaterials(faceMap: Texture, mistMap: Texture) {
  const face = unlit(FACE.colour, faceMap);
  const mist = unlit([0.5, 0.34, 0.82], mistMap);
  const glowP = groundLight([0.75, 0.25, 1.5], glowTexture(), GLOW);
  // Added light leaves the dark parts of the map invisible, and without depth writes these sheets
  // do not block what is drawn behind them later.
  face.setValues({ transparent: true, blending: AdditiveBlending, depthWrite: false });
  mist.setValues({ transparent: true, opacity: 0.5, depthWrite: false });
  glowP.color.multiplyScalar(GLOW.purpleGain);
  return {
    pumpkin: lit(0xd8641a, 0x5a1e00),
    stem: lit(0x33421a),
    face,
    glowO: groundLight([1.3, 0.55, 0.12], glowTexture(), GLOW),
    glowP,
    bulbO: unlit([3.2, 1.4, 0.25]),
    bulbP: unlit([1.5, 0.45, 3.2]),
    tree: lit(0x17121c),
    grave: lit(0x55535e, 0x0c0a12),
    mist,
  };
}

export type HalloweenPaint = keyof ReturnType<typeof halloweenMaterials>;
/**
 * Follows the keys of the returned object, so a shape added there is a valid name here at once.
 */
export type HalloweenShape = keyof ReturnType<typeof halloweenShapes>;
