/** The five turbochargers of the visible kit. The shaft lies along x, with the compressor's inlet towards +x. */
import { type BufferGeometry, DoubleSide, Float32BufferAttribute, type Material, RepeatWrapping, Vector3 } from 'three';
import { lerp } from '@/base/maths';
import { evenly, pointAlong, solid } from '@/cars/fittings/shapes/solids';
import { boxAt } from '@/cars/geometry/shapes/strippedShapes';
import { bareMat } from '@/cars/paint/carMaterials';
import { paintedTexture } from '@/cars/paint/paintedTexture';
import { colouredMetal, FINISHES, type Finish, type KitBench, kitMaterial } from './kitPieces';

/** The housing's radius at size 1. */
export const HOUSING_RADIUS = 0.42;
/**
 * The spiral turns through 1.85π, just short of a full circle, while its distance from the shaft
 * grows from 0.82 to 1.10 of the volute's radius. It takes 80 % of the tube's steps: 16 of 20, or
 * 10 of 12 when reduced.
 */
const SPIRAL = { turn: 1.85 * Math.PI, share: 0.8, from: 0.82, growth: 0.28 } as const;
const SCALES = { sizePx: 256, rowPx: 16, columnPx: 24, radiusPx: 13 } as const;

export interface TurboRecipe {
  size: number;
  /** `scales` is snakeskin. */
  compressor: Finish | 'scales';
  turbine: Finish;
  lip: Finish;
  wastegate?: Finish;
  /** Where along its shaft's normal each turbo of the kind stands. */
  offsets: readonly number[];
}

const { bright, brushed, castIron, blackTurbine, blackWastegate } = FINISHES;

// biome-ignore format: one turbo a line
export const TURBO_RECIPES = {
  kaze: { size: 0.82, compressor: bright, turbine: castIron, lip: colouredMetal(0x1f7bff), offsets: [0] },
  ryu: { size: 1.12, compressor: brushed, turbine: castIron, lip: colouredMetal(0xe0222e), wastegate: colouredMetal(0xe0222e), offsets: [0] },
  falke: { size: 0.7, compressor: bright, turbine: castIron, lip: [0x6f7fb8, 1, 0.28], offsets: [-0.48, 0.48] },
  stallion: { size: 1.42, compressor: bright, turbine: [0xc89b3c, 0.8, 0.4], lip: [0xd8b04a, 1, 0.22], wastegate: bright, offsets: [0] },
  cascavel: { size: 1.1, compressor: 'scales', turbine: blackTurbine, lip: [0xc9a227, 1, 0.25], wastegate: blackWastegate, offsets: [0] },
} as const satisfies Record<string, TurboRecipe>;

/** Where pipes join a turbo. */
export interface TurboPorts {
  /**
   * Distances are in the turbo's own frame, measured from the origin on its shaft. The inlet's
   * mouth lies at 0.97 of the housing's radius, which is about 0.407 at size 1.
   */
  inletX: number;
  inletRadius: number;
  outlet: Vector3;
  outletDirection: Vector3;
}

/**
 * Lengths are in the same units as the housing's radius, already multiplied by the turbo's size.
 * The start angle is in radians, measured round the shaft from +y towards +z.
 */
interface Volute {
  radius: number;
  /** The tube's own radius at its start and at its end. */
  bore: readonly [number, number];
  straight: number;
  startAngle: number;
}

/**
 * Painted on first use and then shared by each turbo that asks for it, so a change to this
 * material shows on all of them.
 */
let snakeskin: Material | undefined;

function paintScales(pen: CanvasRenderingContext2D): void {
  const { sizePx, rowPx, columnPx, radiusPx } = SCALES;
  pen.fillStyle = '#0c0c0d';
  pen.fillRect(0, 0, sizePx, sizePx);
  // Rows and columns begin outside the canvas, so that scales cut by its edges are painted too.
  // Odd rows shift by half a column, 12 px; row -1 shifts as well, since its remainder of -1 is
  // truthy.
  for (let y = -rowPx; y <= sizePx + rowPx; y += rowPx) {
    for (let x = -rowPx + ((y / rowPx) % 2 ? columnPx / 2 : 0); x <= sizePx + rowPx; x += columnPx) {
      const shade = pen.createRadialGradient(x, y, 2, x, y, radiusPx + 1);
      shade.addColorStop(0, '#4a4844');
      shade.addColorStop(0.7, '#1a1a1a');
      shade.addColorStop(1, '#000000');
      pen.fillStyle = shade;
      pen.beginPath();
      // On a canvas, where y points down, the arc from 0 to π is the lower half of the disc. At a
      // radius of 13 px on a pitch of 24 px, neighbours in a row overlap by 2 px.
      pen.arc(x, y, radiusPx, 0, Math.PI);
      pen.fill();
    }
  }
}

function snakeskinMat(): Material {
  if (snakeskin) return snakeskin;
  const map = paintedTexture(SCALES.sizePx, SCALES.sizePx, 8, paintScales);
  // The tube's u runs well past 1, so the texture has to wrap. The assignment returns the map
  // itself, so the repeat is set on the same texture.
  if (map) Object.assign(map, { wrapS: RepeatWrapping, wrapT: RepeatWrapping }).repeat.set(2, 2);
  snakeskin = bareMat(0x6a6a6a, 0.55, 0.42, { map, bumpMap: map, bumpScale: 2 });
  return snakeskin;
}

/** A tube that spirals out round the x axis and then runs straight on. Answers it, its end, and its direction there. */
function voluteTube({ reduced }: KitBench, { radius, bore, straight, startAngle }: Volute) {
  const [steps, sides] = reduced ? [12, 6] : [20, 8];
  const spiral = evenly(0, 1, Math.round(SPIRAL.share * steps)).map((share) => {
    const [angle, out] = [startAngle + share * SPIRAL.turn, radius * (SPIRAL.from + SPIRAL.growth * share)];
    return { centre: new Vector3(0, out * Math.cos(angle), out * Math.sin(angle)), bore: lerp(...bore, share) };
  });
  // The last chord of the spiral stands in for its tangent, so the straight piece carries on
  // without a kink. Its length comes out as the unit vector that the outlet's flange is later
  // turned to.
  const [before, last] = spiral.slice(-2);
  const direction = last.centre.clone().sub(before.centre).normalize();
  const end = last.centre.clone().addScaledVector(direction, straight);
  const path = [...spiral, { centre: end, bore: bore[1] }];
  const rings = path.map(({ centre, bore: r }, i) => {
    // The tangent is taken from the neighbours on both sides. At either end the index is clamped,
    // so that ring uses the single chord it has.
    const along = path[Math.min(i + 1, path.length - 1)].centre
      .clone()
      .sub(path[Math.max(i - 1, 0)].centre)
      .normalize();
    // The path lies in the plane x = 0, so a quarter turn of the tangent within that plane,
    // together with the x axis, spans the ring's own plane.
    const across = new Vector3(0, along.z, -along.y);
    // The first angle is dropped because 0 and 2π are the same point; exactly `sides` points are
    // left in each ring.
    const angles = evenly(0, 2 * Math.PI, sides).slice(1);
    return angles.map((a) =>
      centre
        .clone()
        .addScaledVector(across, r * Math.cos(a))
        .setX(r * Math.sin(a))
        .toArray(),
    );
  });
  const tube = solid(rings);
  // Vertex v is taken to be point v % sides of ring floor(v / sides), so this depends on `solid`
  // keeping the rings' order and point count. In full detail there are 18 rings, and u reaches 6 ×
  // 17 / 20 = 5.1.
  const uvs = Array.from({ length: tube.attributes.position.count }, (_, v) => [
    (6 * Math.floor(v / sides)) / steps,
    (v % sides) / sides,
  ]);
  return { tube: tube.setAttribute('uv', new Float32BufferAttribute(uvs.flat(), 2)), end, direction };
}

/**
 * Turns what stood along +y to point along +x. It changes the geometry it is given and hands the
 * same one back, so it must be applied just once.
 */
function alongShaft(geometry: BufferGeometry): BufferGeometry {
  return geometry.rotateZ(-Math.PI / 2);
}

function addHotSide(bench: KitBench, { size, turbine }: TurboRecipe): void {
  const r = HOUSING_RADIUS * size;
  // The turbine drum covers -0.9 r to -0.5 r. The brushed middle piece fills -0.5 r to 0, where
  // the compressor's housing begins.
  const [width, x] = [0.4 * r, -0.7 * r];
  const volute = voluteTube(bench, {
    radius: 0.8 * r,
    bore: [0.18 * r, 0.36 * r],
    straight: 0.45 * r,
    startAngle: 2.2,
  });
  bench.add(alongShaft(bench.drum(0.36 * r, 0.5 * r, 32)), brushed, [-0.25 * r, 0, 0]);
  bench.add(alongShaft(bench.drum(0.82 * r, width, 48)), turbine, [x, 0, 0]);
  bench.add(volute.tube, turbine, [x, 0, 0]);
  bench.add(boxAt(0.06 * size, 1.2 * r, 1.2 * r), turbine, [x - width / 2 - 0.03 * size, 0, 0]);
  if (bench.reduced) return;
  // The plate's outer face lies 0.06 × size behind the drum. The hole sits 0.002 × size further
  // out, so that the two surfaces don't flicker through each other.
  bench.add(bench.disc(0.38 * r).rotateZ(Math.PI / 2), FINISHES.hole, [x - width / 2 - 0.062 * size, 0, 0]);
  bench.add(bench.drum(0.035 * size, 0.3 * r, 12), bright, [-0.25 * r, 0.42 * r, 0]);
}

function addWastegate(bench: KitBench, size: number, finish: Finish): void {
  const r = HOUSING_RADIUS * size;
  const [x, y, z] = [0.15 * r, -0.55 * r, 1.05 * r];
  bench.add(bench.drum(0.32 * r, 0.3 * r, 32).rotateX(Math.PI / 2), finish, [x, y, z]);
  if (bench.reduced) return;
  bench.add(bench.drum(0.2 * r, 0.12 * r, 32, 0.32 * r).rotateX(-Math.PI / 2), finish, [x, y, z - 0.2 * r]);
  // The rod reaches from the wastegate back to x = -0.85 r, which is within the turbine's span
  // along the shaft.
  bench.add(boxAt(r, 0.02 * size, 0.02 * size), bright, [x - 0.5 * r, y, z]);
}

export function addTurbo(bench: KitBench, recipe: TurboRecipe): TurboPorts {
  const { size, compressor, lip, wastegate } = recipe;
  const r = HOUSING_RADIUS * size;
  const [width, inletRadius, inletLength] = [0.42 * r, 0.6 * r, 0.55 * r];
  // A reduced kit takes a plain finish in place of the scales, so the snakeskin is not painted for
  // its sake.
  const housing = compressor !== 'scales' ? compressor : bench.reduced ? blackTurbine : snakeskinMat();
  const { tube, end, direction } = voluteTube(bench, {
    radius: r,
    bore: [0.2 * r, 0.42 * r],
    straight: 0.9 * r,
    startAngle: -0.4,
  });
  // `setX` changes `end` in place, so `outlet` is that same vector, moved from the plane of the
  // path to the housing. The tube is shifted by the same x, which keeps the flange and the
  // returned port on its end.
  const outlet = end.setX(0.45 * width);
  bench.add(alongShaft(bench.drum(0.98 * r, width, 56)), housing, [width / 2, 0, 0]);
  bench.add(tube, housing, [outlet.x, 0, 0]);
  bench.add(pointAlong(bench.drum(0.5 * r, 0.05 * size, 32), direction), lip, outlet.toArray());

  const inlet = alongShaft(bench.tube(inletRadius, inletLength, 48));
  // The inlet is an open tube, so both of its sides must be drawn for the inside to show.
  bench.add(inlet, kitMaterial(FINISHES.inletAlloy, DoubleSide), [width + inletLength / 2, 0, 0]);
  if (!bench.reduced) {
    bench.add(alongShaft(bench.ring(inletRadius, 0.035 * size)), lip, [width + inletLength, 0, 0]);
    bench.add(alongShaft(bench.drum(1.06 * inletRadius, 0.04 * size, 48)), lip, [width + 0.55 * inletLength, 0, 0]);
  }
  addHotSide(bench, recipe);
  if (wastegate) addWastegate(bench, size, wastegate);
  return { inletX: width + inletLength, inletRadius, outlet, outletDirection: direction };
}
