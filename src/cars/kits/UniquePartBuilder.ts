/**
 * The workbench on which one car's factory parts are made, a slot at a time. Their triangles are gathered by material
 * and reach the car only when the slot is whole, so a kit of dozens of pieces is a handful of meshes.
 */
import { type BufferGeometry, type Material, Mesh } from 'three';
import type { BuildContext } from '@/cars/build/buildContext';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import { zoneMaterial } from '@/cars/build/steps/carFinishes';
import { nearOnly } from '@/cars/fittings/shapes/placing';
import type { Vec3 } from '@/cars/fittings/shapes/solids';
import { accentHex } from '@/cars/paint/bodyMaterials';
import { bareMat, CAR_MATS, coatedMat, perColor } from '@/cars/paint/carMaterials';
import type { UnicaSlot } from '@/cars/parts/factoryKits';
import { BodyProbes } from './BodyProbes';
import { type PartMesh, PartMeshBag } from './shapes/PartMesh';

// Both of these draw with programs that the car palette has compiled already.
const fogLensMat = coatedMat(0xe8edf2, 0.55, 0.08, { envMapIntensity: 1.6 });
const accentMat = perColor((hex) => bareMat(hex, 0.2, 0.4, { emissive: hex, emissiveIntensity: 0.2 }));

const TRIMS = {
  carbon: CAR_MATS.carbon,
  gloss: CAR_MATS.trimGloss,
  matte: CAR_MATS.trimMatte,
  grille: CAR_MATS.grille,
  dark: CAR_MATS.darkChrome,
  chrome: CAR_MATS.chrome,
  metal: CAR_MATS.metalLite,
  red: CAR_MATS.redLine,
  fogLens: fogLensMat,
} as const;

type FinishWord = keyof typeof TRIMS | 'paint' | 'accent';

/** What a piece is made of. With a star it takes the colour that the player chose for its slot, if there is one. */
export type Finish = FinishWord | `${FinishWord}*`;

const COLOUR_FIELDS = {
  wing: 'wingColor',
  bumperF: 'bumperFColor',
  bumperR: 'bumperRColor',
  skirts: 'skirtColor',
  hood: 'hoodColor',
} as const;

/** The share of a part's full segment count. */
const DETAIL = { high: 1, mid: 0.62, low: 0.36, micro: 0.36 } as const;

export class UniquePartBuilder {
  readonly body: BodyProbes;
  readonly hi: boolean;
  /** Louvres, ribs and bevels are left out. */
  readonly low: boolean;
  /** Set by the exhaust's recipe, and kept for the slots after it. */
  pipes: ExhaustOutlet[] | null = null;

  /** For pieces too small to be seen from afar. */
  private near = new PartMeshBag();
  /** For those that change the car's outline, and so stay on its far hull. */
  private outline = new PartMeshBag();
  private placed: Mesh[] = [];
  private inSilhouette = false;
  private slot: UnicaSlot = 'exhaust';

  constructor(readonly build: BuildContext) {
    this.body = new BodyProbes(build);
    this.hi = build.tier === 'high';
    this.low = build.tier === 'low';
  }

  /** The segment count at this car's detail. */
  n(full: number, least = 2): number {
    return Math.max(least, Math.round(full * DETAIL[this.build.tier]));
  }

  mat(finish: Finish): Material {
    const { look, finishes } = this.build;
    const word = finish.replace('*', '') as FinishWord;
    const own = word === 'paint' ? finishes.body : word === 'accent' ? accentMat(accentHex(look)) : TRIMS[word];
    if (word === finish || this.slot === 'exhaust') return own;
    return zoneMaterial(look[COLOUR_FIELDS[this.slot]], finishes.body, own);
  }

  /** Where the triangles of this finish go. */
  mesh(finish: Finish): PartMesh {
    return (this.inSilhouette ? this.outline : this.near).of(this.mat(finish));
  }

  /** What `step` draws is kept on the far hull. */
  silhouette<Result>(step: () => Result): Result {
    const before = this.inSilhouette;
    this.inSilhouette = true;
    try {
      return step();
    } finally {
      this.inSilhouette = before;
    }
  }

  /** Adds a finished geometry with its own normals. */
  put(geometry: BufferGeometry, finish: Finish, at: Vec3 = [0, 0, 0], pitch = 0): void {
    const mesh = new Mesh(geometry, this.mat(finish));
    mesh.position.set(...at);
    mesh.rotation.x = pitch;
    this.placed.push(this.inSilhouette ? mesh : nearOnly(mesh));
  }

  /** Starts a slot, and forgets whatever an unfinished one has left. */
  begin(slot: UnicaSlot): void {
    this.slot = slot;
    this.near = new PartMeshBag();
    this.outline = new PartMeshBag();
    this.placed = [];
  }

  /** Hangs the slot's pieces on the car. */
  flush(): void {
    for (const mesh of [...this.placed, ...this.outline.meshes(), ...this.near.meshes().map(nearOnly)]) {
      mesh.name = `kit:${this.slot}`;
      this.build.body.add(mesh);
    }
  }
}
