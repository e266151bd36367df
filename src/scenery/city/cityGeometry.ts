/** The avenue's round shapes, each built once, and the list that builds the heavy ones while the menu is shown. */
import { type BufferGeometry, CylinderGeometry } from 'three';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry, remapUv } from '@/scenery/kit/kitGeometry';
import { frondCrown } from '@/scenery/props/treeCrowns';

/** An elliptic drum standing on y = 0. Its texture repeats every `repeatM` metres, around and up. */
interface Oval {
  rx: number;
  rz: number;
  height: number;
  repeatM: number;
  sides: number;
  capped?: boolean;
}

export const TEATRO_SHELLS = {
  hall: { rx: 17, rz: 17, height: 16, repeatM: 9, sides: 48 },
  roof: { rx: 17.4, rz: 17.4, height: 0.6, repeatM: 9, sides: 48, capped: true },
  band: { rx: 17.05, rz: 17.05, height: 0.25, repeatM: 9, sides: 48 },
  foyer: { rx: 9, rz: 7, height: 6.5, repeatM: 9, sides: 32, capped: true },
} as const satisfies Record<string, Oval>;

export const TOWER_SHELLS = {
  shaft: { rx: 15, rz: 11, height: 92, repeatM: 16, sides: 36 },
  cornice: { rx: 15.4, rz: 11.4, height: 1.2, repeatM: 16, sides: 36, capped: true },
  top: { rx: 9, rz: 6.5, height: 6, repeatM: 16, sides: 28, capped: true },
  neonRing: { rx: 15.5, rz: 11.5, height: 0.35, repeatM: 16, sides: 36 },
} as const satisfies Record<string, Oval>;

/** Palms come in quarter metres, so that the whole avenue needs no more than 25 trunks. */
export const PALM_HEIGHTS = { lowestM: 9, stepM: 0.25, warmSteps: 5, perWarmStep: 5 } as const;

export function ovalShell({ rx, rz, height, repeatM, sides, capped = false }: Oval): BufferGeometry {
  return kitGeometry(`oval:${rx}:${rz}:${height}:${repeatM}:${sides}:${capped}`, () => {
    const perimeter = Math.PI * (3 * (rx + rz) - Math.sqrt((3 * rx + rz) * (rx + 3 * rz)));
    const drum = new CylinderGeometry(1, 1, height, sides, 1, !capped).scale(rx, 1, rz).translate(0, height / 2, 0);
    return remapUv(drum, perimeter / repeatM, height / repeatM);
  });
}

/** The smooth trunk of an imperial palm, with a swollen foot and a slight belly, centred on the origin. */
export function imperialTrunk(height: number): BufferGeometry {
  return kitGeometry(`imperialTrunk:${height}`, () => {
    const trunk = new CylinderGeometry(0.2, 0.3, height, 9, 6, true);
    const position = trunk.getAttribute('position');
    for (let i = 0; i < position.count; i++) {
      const t = position.getY(i) / height + 0.5;
      const swell = 1 + 0.45 * Math.max(0, 1 - 6 * t) ** 2 + 0.06 * Math.sin(Math.PI * t);
      position.setX(i, position.getX(i) * swell);
      position.setZ(i, position.getZ(i) * swell);
    }
    return trunk;
  });
}

export function palmCrownshaft(): BufferGeometry {
  return kitGeometry('crownshaft', () => new CylinderGeometry(0.21, 0.24, 2, 9, 1, true));
}

/** A 5 m arrow lying on the road and pointing ahead. */
export function roadArrowGeometry(): BufferGeometry {
  return kitGeometry('roadArrow', () => {
    // biome-ignore format: the four corners of the shaft, then the three of the head, as x and z
    const outline = [[-0.15, 2.5], [0.15, 2.5], [-0.15, -0.9], [0.15, -0.9], [-0.5, -0.9], [0.5, -0.9], [0, -2.5]];
    const positions = outline.flatMap(([x, z]) => [x, 0, z]);
    return indexedGeometry(positions, outline.flat(), [0, 1, 2, 2, 1, 3, 4, 5, 6]);
  });
}

function* buildAvenueShapes(): Generator<void, void> {
  const { lowestM, stepM, warmSteps, perWarmStep } = PALM_HEIGHTS;
  for (const near of [true, false]) {
    frondCrown(near);
    yield;
  }
  for (let step = 0; step < warmSteps; step++) {
    for (let i = 0; i < perWarmStep; i++) imperialTrunk(lowestM + stepM * (step * perWarmStep + i));
    yield;
  }
  for (const shell of Object.values(TEATRO_SHELLS)) ovalShell(shell);
  yield;
  for (const shell of Object.values(TOWER_SHELLS)) ovalShell(shell);
}

let warmUp: Generator<void, void> | null = null;

/** Builds the next few of the avenue's shapes. True once all of them exist. */
export function velmirGeoStep(): boolean {
  warmUp ??= buildAvenueShapes();
  return warmUp.next().done === true;
}
