/** The crystals on the rock: a crown, and one more cluster for every 50 km that the leader has driven. */
import { InstancedMesh, LatheGeometry, type Material, Matrix4, Quaternion, Vector2, Vector3 } from 'three';
import type { Random } from '@/base/seededGenerators';
import { E5_RUN } from '../event500Records';
import { play } from './cues';
import type { Evento500Scene } from './Evento500Scene';
import { clamp01, E5_SCENE, overshootEase, type Rgb, ROCK, shadeFacets } from './goldShapes';
import { emit, rocks } from './particles';

const LAST_CLUSTER = (E5_RUN.toM - E5_RUN.fromM) / E5_SCENE.clusterM;
const CROWN = 0;
const CROWN_HEIGHTS = [130, 96, 84, 72] as const;
const OTHERS = { count: 3, lowCount: 2, height: 48, heightSpread: 34 } as const;
/** Clusters stand around the rock by the golden angle. */
const AROUND = { turn: 2.39996, from: 0.4 } as const;
const SPREAD = { anchor: 70, anchorHeight: 50, lean: 0.7, offset: 22 } as const;
const PROFILE = [
  [0, -0.08],
  [0.42, 0.04],
  [0.5, 0.68],
  [0, 1],
] as const;
const BRIGHT: Rgb = [1.6, 1.25, 0.6];
const DIM: Rgb = [1.25, 0.88, 0.32];
/** In seconds. Clusters that were there before the player looked have a head start, the first ones the most. */
const GROWTH = { takes: 0.7, watchedFor: 0.8, headStart: 0.7, headStartStep: 0.09 } as const;
const BREAKING_OUT = {
  stones: 4,
  throw: { speed: 60, up: 160, size: 7 },
  sparks: 22,
  burst: { speed: 140, up: 120, color: [1.3, 0.95, 0.4], life: 1.1 },
} as const;

interface Crystal {
  cl: number;
  pos: Vector3;
  q: Quaternion;
  w: number;
  h: number;
}

const UP = new Vector3(0, 1, 0);
const matrix = new Matrix4();
const size = new Vector3();
/** The share of its size that each cluster has reached. */
const grown = new Array<number>(LAST_CLUSTER + 1).fill(0);

export class Crystals {
  readonly crystals: readonly Crystal[];
  readonly crys: InstancedMesh;
  /** For each cluster the seconds since it broke out of the rock; below 0 it has not. */
  readonly sprout = new Array<number>(LAST_CLUSTER + 1).fill(-1);

  constructor(material: Material, low: boolean, random: Random) {
    this.crystals = Array.from(this.sprout, (_, cluster) => makeCluster(cluster, low, random)).flat();
    const shape = new LatheGeometry(
      PROFILE.map(([x, y]) => new Vector2(x, y)),
      6,
    );
    const facets = shadeFacets(shape, (facet) => (facet % 2 ? BRIGHT : DIM));
    this.crys = new InstancedMesh(facets, material, this.crystals.length);
    this.crys.frustumCulled = false;
  }
}

function makeCluster(cluster: number, low: boolean, random: Random): Crystal[] {
  const around = AROUND.turn * cluster + AROUND.from;
  const above = cluster === CROWN ? Math.PI / 2 : 0.35 + 0.6 * random();
  const out = new Vector3(Math.cos(above) * Math.cos(around), Math.sin(above), Math.cos(above) * Math.sin(around));
  const anchor = new Vector3(SPREAD.anchor, SPREAD.anchorHeight, SPREAD.anchor).multiply(out);
  anchor.y += ROCK.raised;
  const off = (reach: number) => (random() - 0.5) * reach;
  const count = cluster === CROWN ? CROWN_HEIGHTS.length - Number(low) : low ? OTHERS.lowCount : OTHERS.count;
  return Array.from({ length: count }, (_, i) => {
    const h = cluster === CROWN ? CROWN_HEIGHTS[i] : OTHERS.height + OTHERS.heightSpread * random();
    const axis = new Vector3(out.x + off(SPREAD.lean), out.y + 0.7, out.z + off(SPREAD.lean)).normalize();
    const pos = new Vector3(anchor.x + off(SPREAD.offset), anchor.y, anchor.z + off(SPREAD.offset));
    return { cl: cluster, pos, q: new Quaternion().setFromUnitVectors(UP, axis), w: h * (0.26 + 0.08 * random()), h };
  });
}

/** Only the crown is there, and it has yet to grow. */
export function resetCrystals(crystals: Crystals): void {
  crystals.sprout.fill(-1);
  crystals.sprout[CROWN] = 0;
  placeCrystals(crystals, grown.fill(0));
}

/** Lets the clusters break out that belong to a leader's distance: with noise, or as if they had done so before. */
export function sproutTo(scene: Evento500Scene, distance: number, how: 'loudly' | 'quietly'): void {
  const isQuiet = how === 'quietly';
  const { sprout, crystals } = scene.crystals;
  const last = Math.min(LAST_CLUSTER, Math.floor((distance - E5_RUN.fromM) / E5_SCENE.clusterM));
  for (let cluster = 1; cluster <= last; cluster++) {
    if (sprout[cluster] >= 0) continue;
    // From the eighth on this is no head start: they wait until they may break out with noise.
    sprout[cluster] = isQuiet ? GROWTH.headStart - GROWTH.headStartStep * cluster : 0;
    if (isQuiet) continue;
    for (const { cl, pos } of crystals) {
      if (cl !== cluster) continue;
      breakOut(scene, pos);
      break;
    }
  }
}

function breakOut(scene: Evento500Scene, { x, y, z }: Vector3): void {
  const { grow } = scene;
  const { stones, throw: thrown, sparks, burst } = BREAKING_OUT;
  rocks(scene, stones, x * grow, y * grow, z * grow, thrown);
  emit(scene, sparks, x * grow, y * grow, z * grow, burst);
  play(scene, 'crack', 0.5);
  play(scene, 'chime');
}

/** Whoever comes to the race later finds the clusters as they are by then. */
export function finishGrowing({ sprout }: Crystals): void {
  for (const [cluster, age] of sprout.entries()) if (age >= 0) sprout[cluster] = GROWTH.watchedFor;
}

export function growCrystals({ crystals, phase, pt }: Evento500Scene, dt: number): void {
  const { sprout } = crystals;
  let moves = phase === 'emerge' || phase === 'boom' || phase === 'crumble';
  const left = phase === 'crumble' ? 1 - clamp01(pt / 2) : 1;
  for (let cluster = 0; cluster < sprout.length; cluster++) {
    if (sprout[cluster] >= 0 && sprout[cluster] <= GROWTH.watchedFor) {
      sprout[cluster] += dt;
      moves = true;
    }
    const age = sprout[cluster] / GROWTH.takes;
    const share = cluster === CROWN && phase === 'emerge' ? (pt - 1.1) / 0.8 : age;
    grown[cluster] = sprout[cluster] < 0 ? 0 : left * overshootEase(clamp01(share));
  }
  if (moves) placeCrystals(crystals, grown);
}

function placeCrystals({ crystals, crys }: Crystals, shares: readonly number[]): void {
  for (let i = 0; i < crystals.length; i++) {
    const { cl, pos, q, w, h } = crystals[i];
    const share = shares[cl];
    crys.setMatrixAt(i, matrix.compose(pos, q, size.set(w * share, h * Math.max(0.001, share), w * share)));
  }
  crys.instanceMatrix.needsUpdate = true;
}
