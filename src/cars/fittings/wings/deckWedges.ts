/** The spoilers that lie on the body: lips and ducktails on the boot lid, and plates on the roof's edge. */
import type { BufferGeometry } from 'three';
import { clamp, lerp } from '@/base/maths';
import { evenly } from '@/cars/fittings/shapes/solids';
import { type Deck, median } from './Deck';
import { drapeOnSurface } from './wingFooting';
import { slab, wedge } from './wingShapes';

const WEDGES = {
  lip: { widthShare: 0.68, chord: 0.17, height: 0.035, fromTailM: 0.12 },
  duck: { widthShare: 0.8, chord: 0.28, height: 0.075, fromTailM: 0.16 },
} as const;
/** A boot lid shorter than `shortest` of the chord sends the wedge to the roof; one under `whole` shortens it. */
const FIT = { shortest: 0.6, whole: 0.95, roofShare: 0.43, bowM: 0.1, overhangM: 0.012 } as const;

const ROOF_PLATES = {
  roof: { chord: 0.24, thickness: 0.035, droop: 0.12, widthShare: 0.82 },
  roofLip: { chord: 0.22, thickness: 0.03, droop: 0.06, widthShare: 0.78 },
  roof2: { chord: 0.24, thickness: 0.03, droop: 0.12, widthShare: 0.82 },
} as const;
const ON_ROOF_SHARE = 0.45;

/** Where a wedge lies, and its size once it has been fitted there. */
interface Seat {
  edge(x: number): number;
  /** How much flat body there is ahead of a point. */
  flat(x: number, z: number): number;
  half: number;
  chord: number;
  height: number;
}

function seatWedge(deck: Deck, kind: keyof typeof WEDGES, tailZ: number): Seat {
  const { widthShare, chord, height, fromTailM } = WEDGES[kind];
  const { width, cabinWidth } = deck.spec;
  const startZ = tailZ - fromTailM - chord / 2;
  const ownSlope = Math.max(0, median(deck.slopes(0, startZ, 0.04)));
  const lidEdge = (x: number) => deck.deckEnd(Math.round(x / 0.02) * 0.02, startZ, chord + 0.25, ownSlope + 0.15);
  const flat = (x: number, z: number) => deck.flatAhead(x, z - 0.03, chord - 0.02, 0.25, ownSlope + 0.25) + 0.03;
  const halfAt = (edgeZ: number, length: number, limit: number) =>
    deck.usableHalf(
      [edgeZ - length + 0.01, edgeZ - length / 2, edgeZ - 0.02],
      Math.min(limit, (widthShare * width) / 2),
    );

  const room = flat(0, lidEdge(0)) / chord;
  // A hatchback's rear window is flat too, but no place for a spoiler.
  if (room < FIT.shortest || -lidEdge(0) + 0.1 > deck.spec.cabin[0][0]) {
    const half = halfAt(deck.roofEdge(0), chord, FIT.roofShare * width * cabinWidth);
    return { edge: (x) => deck.roofEdge(x), flat, half, chord, height };
  }
  const share = Math.min(1, room / FIT.whole);
  const half = halfAt(lidEdge(0), share * chord, Infinity);
  return {
    edge: lidEdge,
    flat,
    half,
    chord: share * chord,
    height: height * Math.max(FIT.shortest, share) + deck.lidLip,
  };
}

/** The parabola that the edge follows best: by how much it runs ahead of its middle, per x². */
function bowOf({ edge, half }: Seat): number {
  const xs = [0.35, 0.65, 0.95].map((share) => share * half);
  const pull = xs.reduce((sum, x) => sum - clamp(edge(x) - edge(0), -0.15, 0.03) * x ** 2, 0);
  return clamp(pull / xs.reduce((sum, x) => sum + x ** 4, 0), 0, FIT.bowM / half ** 2);
}

export function deckWedge(deck: Deck, kind: keyof typeof WEDGES, tailZ: number): BufferGeometry {
  const seat = seatWedge(deck, kind, tailZ);
  const { edge, flat, half, chord, height } = seat;
  const bow = bowOf(seat);
  const xs = evenly(0, half, 5);
  const middleZ = Math.max(edge(0) - 0.08, Math.min(...xs.map((x) => edge(x) + bow * x ** 2)));
  const line = (x: number) => Math.min(middleZ - bow * x ** 2, edge(x));
  const depths = xs.map((x) => clamp(flat(x, line(x)) / chord, 0.3, 1));
  const depthAt = (x: number) => {
    const at = Math.min(Math.abs(x) / half, 0.999) * (xs.length - 1);
    return lerp(depths[Math.floor(at)], depths[Math.floor(at) + 1], at % 1);
  };
  return drapeOnSurface(deck, wedge([2 * half, height, chord]), {
    edge: (x) => line(x) + 0.004,
    droop: 0,
    half: half + FIT.overhangM,
    place(x, y, z) {
      const depth = depthAt(x);
      const noseSink = 0.008 * Math.max(0, 1 - (z + chord / 2) / (0.35 * chord));
      return [x, y * (0.6 + 0.4 * depth) - noseSink, middleZ + FIT.overhangM - (chord / 2 - z) * depth - bow * x ** 2];
    },
  });
}

export function roofSpoiler(deck: Deck, kind: keyof typeof ROOF_PLATES): BufferGeometry[] {
  const { chord, thickness, droop, widthShare } = ROOF_PLATES[kind];
  const edgeZ = deck.roofEdge(0);
  const frontZ = edgeZ - ON_ROOF_SHARE * chord;
  const limit = (widthShare * deck.spec.width * deck.spec.cabinWidth) / 2;
  const half = deck.usableHalf([frontZ + 0.01, edgeZ - 0.2 * chord, edgeZ - 0.01], limit);
  const drape = (shape: BufferGeometry, length: number, at: { x?: number; y?: number; z?: number; droop?: number }) =>
    drapeOnSurface(deck, shape, {
      edge: (x) => deck.roofEdge(x),
      droop: at.droop ?? droop,
      half: half - 0.005,
      place(x, y, z) {
        // Thin at the front, so that a piece grows out of the roof instead of standing on it like a plank.
        const rise = lerp(0.2, 1, Math.min(1, 1.5 * (z / length + 0.5)));
        return [x + (at.x ?? 0), y * rise + (at.y ?? 0), z + frontZ + length / 2 + (at.z ?? 0)];
      },
    });
  const plate = drape(slab([2 * half, thickness, chord], 6, 3), chord, {});
  if (kind !== 'roof2') return [plate];
  return [
    plate,
    drape(slab([1.94 * half, 0.028, 0.2], 6, 2), 0.2, { y: 0.06, z: 0.12, droop: 0.26 }),
    ...[-0.97, 0.97].map((share) => drape(slab([0.025, 0.1, 0.26], 1, 3), 0.26, { x: share * half })),
  ];
}
