/** The shape of a car's straps: a loop of fabric and a buckle at each mount, with what the shader needs to swing them. */
import { BoxGeometry, BufferGeometry, Float32BufferAttribute } from 'three';
import { CM, STRAP_WIDTH_M, type TowMount } from './towFit';

/** How far the two runs of the loop stand off the body, and the bend that joins them. */
const LOOP = { outerM: 0.02, outerBellyM: 0.01, innerM: 0.0077, innerBellyM: 0.004, bendM: 0.011 } as const;
/** `across` are shares of the width; the full strap has a darker hem. */
const DETAIL = {
  full: { run: 6, bend: 5, across: [-0.5, -0.36, 0.36, 0.5], shades: [0.62, 1, 1, 0.62] },
  lite: { run: 3, bend: 2, across: [-0.5, 0.5], shades: [1, 1] },
} as const;
const CLEARANCE = { gapM: 0.01, easesPerCm: 0.005 } as const;
const TURNED_RAD = 0.38;
const SWAY_POWER = 1.15;
const BUCKLE = { widthM: 0.054, aboveM: 0.014, belowM: 0.022, sunkM: 0.008, proudM: 0.0105 } as const;
const BUCKLE_SHADE = [0.09, 0.09, 0.1] as const;
const SWING_REACH_M = 0.3;

type Detail = (typeof DETAIL)[keyof typeof DETAIL];
type ProfilePoint = [drop: number, out: number];

/** Down the outside, round the bottom and up the inside. */
function towLoopProfile(length: number, { run, bend }: Detail): ProfilePoint[] {
  const straight = length - LOOP.bendM;
  const shares = Array.from({ length: run + 1 }, (_, i) => i / run);
  const angles = Array.from({ length: bend - 1 }, (_, i) => ((i + 1) / bend) * Math.PI);
  const outer = (a: number) => LOOP.outerM + LOOP.outerBellyM * Math.sin(0.85 * Math.PI * a) + LOOP.bendM * a;
  return [
    ...shares.map((a): ProfilePoint => [a * straight, outer(a)]),
    ...angles.map(
      (a): ProfilePoint => [straight + LOOP.bendM * Math.sin(a), LOOP.outerM + LOOP.bendM * (1 + Math.cos(a))],
    ),
    ...shares
      .reverse()
      .map((a): ProfilePoint => [a * straight, LOOP.innerM + LOOP.innerBellyM * Math.sin(Math.PI * a)]),
  ];
}

/** How far the loop must give way at each centimetre below the mount, easing into every bulge from above. */
function pushOuts({ surf, o, z }: TowMount): number[] {
  const pushes = surf.map((extent) => Math.max(0, extent + CLEARANCE.gapM - (o * z + LOOP.innerM)));
  for (let cm = pushes.length - 2; cm >= 0; cm--)
    pushes[cm] = Math.max(pushes[cm], pushes[cm + 1] - CLEARANCE.easesPerCm);
  return pushes;
}

class StrapLists {
  readonly position: number[] = [];
  readonly color: number[] = [];
  /** The mount, and how much of the swing reaches the vertex: below 0 at the front. */
  readonly pivot: number[] = [];
  /** Metres along the fabric, and the share across it. */
  readonly strip: number[] = [];
  readonly corners: number[] = [];

  get vertices(): number {
    return this.position.length / 3;
  }

  toGeometry(): BufferGeometry {
    const geometry = new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute(this.position, 3))
      .setAttribute('color', new Float32BufferAttribute(this.color, 3))
      .setAttribute('aPivot', new Float32BufferAttribute(this.pivot, 4))
      .setAttribute('aStrip', new Float32BufferAttribute(this.strip, 2))
      .setIndex(this.corners);
    geometry.computeBoundingSphere();
    if (geometry.boundingSphere) geometry.boundingSphere.radius += SWING_REACH_M;
    return geometry;
  }
}

function addLoop(lists: StrapLists, { x, y, z, o, len }: TowMount, pushes: readonly number[], detail: Detail): void {
  const turn = TURNED_RAD * (x > 0 ? 1 : -1) * -o;
  const columns = detail.across.length;
  let walked = 0;
  towLoopProfile(len, detail).forEach(([drop, out], row, profile) => {
    if (row > 0) walked += Math.hypot(drop - profile[row - 1][0], out - profile[row - 1][1]);
    const rowZ = z + o * (out + pushes[Math.round(drop / CM)]);
    detail.across.forEach((share, column) => {
      const [here, shade, aside] = [lists.vertices, detail.shades[column], share * STRAP_WIDTH_M];
      lists.position.push(x + aside * Math.cos(turn), y - drop, rowZ + aside * Math.sin(turn));
      lists.color.push(shade, shade, shade);
      lists.pivot.push(x, y, z, o * Math.min(1, drop / len) ** SWAY_POWER);
      lists.strip.push(walked, share);
      const above = here - columns;
      if (row > 0 && column > 0) lists.corners.push(above - 1, above, here, above - 1, here, here - 1);
    });
  });
}

function addBuckle(lists: StrapLists, { x, y, z, o }: TowMount, pushM: number): void {
  const depth = BUCKLE.sunkM + BUCKLE.proudM + pushM;
  const box = new BoxGeometry(BUCKLE.widthM, BUCKLE.aboveM + BUCKLE.belowM, depth);
  box.translate(x, y + (BUCKLE.aboveM - BUCKLE.belowM) / 2, z + o * (depth / 2 - BUCKLE.sunkM));
  for (const corner of box.index?.array ?? []) lists.corners.push(lists.vertices + corner);
  lists.position.push(...box.attributes.position.array);
  for (let vertex = 0; vertex < box.attributes.position.count; vertex++) {
    lists.color.push(...BUCKLE_SHADE);
    lists.pivot.push(x, y, z, 0);
    lists.strip.push(0, 0);
  }
}

export function buildTowGeometry(mounts: readonly TowMount[], lite: boolean): BufferGeometry {
  const lists = new StrapLists();
  for (const mount of mounts) {
    const pushes = pushOuts(mount);
    addLoop(lists, mount, pushes, lite ? DETAIL.lite : DETAIL.full);
    addBuckle(lists, mount, pushes[0]);
  }
  return lists.toGeometry();
}
