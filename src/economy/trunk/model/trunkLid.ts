/**
 * Cuts a lid from the shown car: a skin laid over the rear deck that swings up on the deck's front edge, with a dark
 * opening and a warm glow beneath it. The car's own meshes stay as they are.
 */
import {
  AdditiveBlending,
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  type Vector3Tuple,
} from 'three';
import { once } from '@/base/loading/once';
import { clamp, lerp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { radialTexture } from '@/render/textures/GradTex';
import { lidPaint } from './lidPaint';
import { type FoundDeck, findDeck, surfaceHeight, type TrunkDeck } from './trunkDeck';

/** A lid that swings on the shown car: cut from its body, or that of a case behind it. */
export interface TrunkLid {
  /** The hinge. Whatever swings with the lid hangs under it. */
  readonly pivot: Object3D;
  readonly deck: TrunkDeck;
  readonly openAngle: number;
  /** A rear wing stands above the deck. */
  readonly winged: boolean;
  readonly isCase: boolean;
  /** From 0, shut, to 1; what lies beyond is cut off. */
  setOpen(k: number): void;
  /** The body's height under a point of the car; −∞ beside it. */
  heightAt(x: number, z: number): number;
  /** Hides the opening and its glow for good: the interior takes their place. */
  hideBase(): void;
  dispose(): void;
}

export const LID_NAME = 'trunk-lid';
export const OPEN_ANGLE = 1.4;
export const LINING = { color: 0x2a2c31, roughness: 0.95, metalness: 0, side: DoubleSide } as const;

/** The shut lid's skin over the body. */
export const LID_LIFT_M = 0.014;
const SKIN = { rows: 25, columns: 13, rowsPerStation: 4, thicknessM: 0.03, missingDrop: 0.02 } as const;
const OPENING = { narrower: 0.86, liftM: 0.004, from: 0.015, emissive: 0.12 } as const;
const LAMP = { width: 0.1, depth: 0.035, below: 0.034, colour: [5, 4.2, 2.6] } as const;
const GLOW = { width: 1, depth: 0.8, liftM: 0.02, colour: [1.6, 1.25, 0.8], from: 0.08, opacity: 0.4 } as const;
const LIGHT = { from: 0.15, over: 0.6 } as const;

const lidGlowTexture = once(() =>
  radialTexture(64, [
    [0, 'rgba(255,230,190,1)'],
    [0.35, 'rgba(255,200,130,0.45)'],
    [1, 'rgba(255,170,90,0)'],
  ]),
);

/** A point of the deck, with how high the body is there. */
type DeckPoint = Vector3Tuple;

/** Row by row from the rear edge to the hinge, each from left to right. Null where the body has a hole. */
function deckGrid({ deck, tris }: FoundDeck): DeckPoint[] | null {
  const points: DeckPoint[] = [];
  for (let row = 0; row < SKIN.rows; row++) {
    const z = lerp(deck.zRear, deck.zFront, row / (SKIN.rows - 1));
    const station = Math.min(deck.hw.length - 2, Math.floor(row / SKIN.rowsPerStation));
    const half = lerp(deck.hw[station], deck.hw[station + 1], row / SKIN.rowsPerStation - station);
    const middle = surfaceHeight(tris, 0, z);
    for (let column = 0; column < SKIN.columns; column++) {
      const x = lerp(-half, half, column / (SKIN.columns - 1));
      const height = surfaceHeight(tris, x, z);
      const y = height > 0 ? height : middle - SKIN.missingDrop;
      if (!Number.isFinite(y)) return null;
      points.push([x, y, z]);
    }
  }
  return points;
}

function gridIndex(faceUp: boolean): number[] {
  const { rows, columns } = SKIN;
  const index: number[] = [];
  for (let row = 0; row + 1 < rows; row++) {
    for (let column = 0; column + 1 < columns; column++) {
      const n = row * columns + column;
      const corners = [n, n + 1, n + columns, n + 1, n + columns + 1, n + columns];
      index.push(...(faceUp ? corners : corners.reverse()));
    }
  }
  return index;
}

function surfaceOf(points: readonly DeckPoint[], index: number[]): BufferGeometry {
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(points.flat(), 3));
  geometry.setIndex(index).computeVertexNormals();
  return geometry;
}

/** The grid's outline, once round. */
function borderOf(points: readonly DeckPoint[]): DeckPoint[] {
  const { rows, columns } = SKIN;
  const rear = points.slice(0, columns);
  const front = points.slice(-columns).reverse();
  const side = (column: number) => Array.from({ length: rows - 2 }, (_, row) => points[(row + 1) * columns + column]);
  return [...rear, ...side(columns - 1), ...front, ...side(0).reverse()];
}

/** The lid's lower face, and the strips that close its edge. */
function liningOf(points: readonly DeckPoint[]): BufferGeometry {
  const lower = ([x, y, z]: DeckPoint): DeckPoint => [x, y - SKIN.thicknessM, z];
  const corners = points.map(lower);
  const index = gridIndex(false);
  const border = borderOf(points);
  for (const [n, from] of border.entries()) {
    const to = border[(n + 1) % border.length];
    const first = corners.length;
    corners.push(from, to, lower(to), lower(from));
    index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }
  return surfaceOf(corners, index);
}

const raised = (points: readonly DeckPoint[], liftM: number, widthShare = 1) =>
  points.map(([x, y, z]): DeckPoint => [x * widthShare, y + liftM, z]);

function glowing(colour: readonly [number, number, number]): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ transparent: true, opacity: 0 });
  material.color.setRGB(...colour);
  return material;
}

class CutLid implements TrunkLid {
  readonly pivot = new Group();
  readonly deck: TrunkDeck;
  readonly openAngle = OPEN_ANGLE;
  readonly winged: boolean;
  readonly isCase = false;
  private readonly own = new OwnedResources();
  private readonly lampMat = glowing(LAMP.colour);
  private readonly glowMat = glowing(GLOW.colour);
  private readonly openingMat = new MeshStandardMaterial({ color: 0x0a0a0d, roughness: 1, metalness: 0 });
  private readonly opening: Mesh;
  private readonly glow: Mesh;
  private k = -1;
  private hasBase = true;

  constructor(
    car: BuiltCar,
    private readonly found: FoundDeck,
    points: readonly DeckPoint[],
  ) {
    this.deck = found.deck;
    this.winged = found.winged;
    const { zFront } = found.deck;
    this.pivot.position.set(0, surfaceHeight(found.tris, 0, zFront) + LID_LIFT_M, zFront);
    const lidPoints = raised(points, LID_LIFT_M);
    this.addToLid(surfaceOf(lidPoints, gridIndex(true)), lidPaint(car));
    this.addToLid(liningOf(lidPoints), new MeshStandardMaterial(LINING));
    this.addLamp(lidPoints);

    this.openingMat.emissive.setRGB(0.6, 0.45, 0.22);
    this.opening = this.mesh(
      surfaceOf(raised(points, OPENING.liftM, OPENING.narrower), gridIndex(true)),
      this.openingMat,
    );
    this.glow = this.makeGlow();
    car.group.add(this.pivot, this.opening, this.glow);
    this.setOpen(0);
  }

  setOpen(openness: number): void {
    const k = clamp(openness, 0, 1);
    if (k === this.k) return;
    this.k = k;
    this.pivot.rotation.x = -k * OPEN_ANGLE;
    this.showBase();
    const light = clamp((k - LIGHT.from) / LIGHT.over, 0, 1);
    this.glowMat.opacity = GLOW.opacity * light;
    this.lampMat.opacity = light;
    this.openingMat.emissiveIntensity = OPENING.emissive * light;
  }

  heightAt(x: number, z: number): number {
    return surfaceHeight(this.found.tris, x, z);
  }

  hideBase(): void {
    this.hasBase = false;
    this.showBase();
  }

  dispose(): void {
    for (const node of [this.pivot, this.opening, this.glow]) node.removeFromParent();
    this.own.dispose();
  }

  private showBase(): void {
    this.opening.visible = this.hasBase && this.k > OPENING.from;
    this.glow.visible = this.hasBase && this.k > GLOW.from;
  }

  private mesh(geometry: BufferGeometry, material: Material): Mesh {
    this.own.geo.add(geometry);
    this.own.mat.add(material);
    return Object.assign(new Mesh(geometry, material), { name: LID_NAME, frustumCulled: false });
  }

  /** The shape keeps the car's own coordinates, by which some paints draw their patterns. */
  private addToLid(geometry: BufferGeometry, material: Material): void {
    const mesh = this.mesh(geometry, material);
    mesh.position.copy(this.pivot.position).negate();
    this.pivot.add(mesh);
  }

  private addLamp(points: readonly DeckPoint[]): void {
    const [x, y, z] = points[(points.length - 1) / 2];
    const quad = new PlaneGeometry(LAMP.width, LAMP.depth).rotateX(Math.PI / 2);
    this.addToLid(quad.translate(x, y - LAMP.below, z), this.lampMat);
  }

  private makeGlow(): Mesh {
    const { zRear, zFront, hw } = this.deck;
    this.glowMat.map = lidGlowTexture();
    this.glowMat.blending = AdditiveBlending;
    this.glowMat.depthWrite = false;
    const glow = this.mesh(new PlaneGeometry(GLOW.width, GLOW.depth).rotateX(-Math.PI / 2), this.glowMat);
    const z = (zRear + zFront) / 2;
    glow.position.set(0, this.heightAt(0, z) + GLOW.liftM, z);
    glow.scale.set(Math.max(0.5, 1.9 * hw[0]), 1, Math.max(0.4, 1.2 * (zRear - zFront)));
    return glow;
  }
}

/** Null when the body has no deck that could open. */
export function cutTrunkLid(car: BuiltCar): TrunkLid | null {
  const found = findDeck(car);
  const points = found && deckGrid(found);
  return found && points && new CutLid(car, found, points);
}
