/**
 * The night petrol station beside the finish of the weekly meet's sprint, with the arch over the line. Its forecourt
 * is the yard where the players park.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  type Texture,
  Vector3,
} from 'three';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { bannerTexture } from './bannerTexture';
import { litMaterial, mergeParts, poolMaterial, solidMaterial } from './postoMaterials';
import { POSTO_CURB_Z, postoLit, postoPools, postoSolids } from './postoParts';
import { paintAsphalt, paintPostoAtlas } from './postoTextures';
import { finishSolid } from './propGeometry';
import { type PitSlot, POSTO_AFTER, type VenueSet } from './VenueSet';

/** Across the road from its centre: to the right edge, and to the left one. */
type RoadEdges = readonly [right: number, left: number];

const USUAL_EDGES: RoadEdges = [ROAD_HALF_WIDTH + 1.4, ROAD_HALF_WIDTH + 1.4];
const GROUND = { width: 46, depth: 38, at: [0, 0.03, -8.5], repeats: [9, 7] } as const;
/** The concrete is painted for a surface that reflects the night. Without reflections it would be black. */
const PLAIN_GROUND_GAIN = 7;
const ARCH = { bannerY: 6.6, bannerHeight: 1.6, postWidth: 0.35, postHeight: 7.4, overhangM: 1.2 } as const;
const BANNER_BOX_PX = 200;
/** Between the edge of the road and the curb. */
const VERGE_M = 1.6;
/** Metres behind the camera and before it. */
const SHOWN = { yard: [-200, 420], arch: [-160, 420] } as const;

/** The areas, in the order in which they fill up. */
const AREA = { forecourt: 0, pumps: 1, store: 2, sides: 3 } as const;

function row(count: number, from: number, step: number): number[] {
  return Array.from({ length: count }, (_, place) => from + step * place);
}

function places(area: number, xs: readonly number[], zs: readonly number[]) {
  return xs.flatMap((x) => zs.map((z) => ({ area, x, z })));
}

/** Each area fills up from its middle outward. Nobody parks dead straight. */
export function postoSlots(): PitSlot[] {
  const pumpXs = [-7.8, -2.2, 2.2, 7.8].map((x) => 0.93 * x);
  return [
    ...places(AREA.store, row(6, -6.25, 2.5), [-16.9]),
    ...places(AREA.pumps, pumpXs, [-11.3, -7.1]),
    ...[-1.2, 4.2].flatMap((z) => places(AREA.forecourt, row(8, -12.2, 3.5), [z])),
    ...places(AREA.sides, [-14.5, 14.5], row(3, -15.5, 4.2)),
  ]
    .map((place, n) => ({ ...place, ry: ((37 * n) % 7) * 0.03 - 0.09 }))
    .sort((a, b) => a.area - b.area || Math.abs(a.x) - Math.abs(b.x) || a.z - b.z)
    .map(({ x, z, ry }) => ({ x, z, ry }));
}

export class PostinhoSet implements VenueSet {
  readonly kind = 'posto';
  /** Its x runs back along the road, and its +z to the road's centre. */
  readonly root = new Group();
  readonly yard = this.root;
  readonly arch = new Group();
  readonly objects = [this.root, this.arch];
  readonly slots = postoSlots();
  readonly yardCenter = new Vector3(0, 0, 0.5);
  /** The road distance of the finish line. */
  goal = 1000;
  /** Asks the route for the road's edges at a distance. */
  edges: (d: number) => RoadEdges = () => USUAL_EDGES;

  private readonly owned = new OwnedResources();
  private readonly banner: Mesh;
  private readonly posts: readonly [left: Mesh, right: Mesh];

  constructor(readonly tier: VenueTier) {
    this.root.name = 'quinta-postinho';
    this.root.rotation.y = -Math.PI / 2;
    this.buildStation();
    this.banner = this.buildBanner();
    this.posts = this.buildPosts();
    this.arch.add(this.banner, ...this.posts);
    for (const object of this.objects) {
      for (const mesh of object.children) mesh.frustumCulled = false;
    }
  }

  yardD(_d: number): number {
    return this.goal + POSTO_AFTER;
  }

  frame(d: number): void {
    const yardD = this.yardD(d);
    const [right, left] = this.edges(yardD);
    this.placeYard(yardD - d, right);
    this.placeArch(this.goal - d, right, left);
  }

  dispose(): void {
    for (const object of this.objects) object.removeFromParent();
    this.owned.dispose();
  }

  private placeYard(aheadM: number, right: number): void {
    const { root } = this;
    root.visible = isWithin(SHOWN.yard, aheadM);
    if (root.visible) root.position.set(right + VERGE_M + POSTO_CURB_Z, 0, -aheadM);
  }

  private placeArch(aheadM: number, right: number, left: number): void {
    const { arch, banner, posts } = this;
    arch.visible = isWithin(SHOWN.arch, aheadM);
    if (!arch.visible) return;
    const span = right + left + ARCH.overhangM;
    arch.position.set((right - left) / 2, 0, -aheadM);
    banner.scale.x = span;
    posts[0].position.x = -span / 2;
    posts[1].position.x = span / 2;
  }

  private buildStation(): void {
    const rich = isRich(this.tier);
    const atlas = this.keep(paintPostoAtlas());
    const map = this.keep(paintAsphalt());
    map.repeat.set(...GROUND.repeats);
    const ground = rich
      ? new MeshStandardMaterial({ color: 0x5c6068, map, roughness: 0.35 })
      : new MeshLambertMaterial({ color: new Color(0x6a6e76).multiplyScalar(PLAIN_GROUND_GAIN), map });
    const plane = new PlaneGeometry(GROUND.width, GROUND.depth).rotateX(-Math.PI / 2).translate(...GROUND.at);
    this.root.add(
      this.mesh(plane, ground),
      this.mesh(finishSolid(mergeParts(postoSolids().flatMap((build) => build()))), solidMaterial(rich)),
      this.mesh(finishSolid(mergeParts(postoLit())), litMaterial(atlas)),
      Object.assign(this.mesh(mergeParts(postoPools()), poolMaterial(atlas)), {
        renderOrder: 2,
      }),
    );
  }

  private buildBanner(): Mesh {
    const map = this.keep(bannerTexture(['CHEGADA'], BANNER_BOX_PX));
    const material = new MeshBasicMaterial({ map, side: DoubleSide });
    const banner = this.mesh(new PlaneGeometry(1, ARCH.bannerHeight), material);
    banner.name = 'banner';
    banner.position.y = ARCH.bannerY;
    return banner;
  }

  private buildPosts(): [Mesh, Mesh] {
    const { postWidth, postHeight } = ARCH;
    const shape = new BoxGeometry(postWidth, postHeight, postWidth);
    const material = new MeshLambertMaterial({ color: 0x2a2c33 });
    const post = (name: string): Mesh => {
      const mesh = this.mesh(shape, material);
      mesh.name = name;
      mesh.position.y = postHeight / 2;
      return mesh;
    };
    return [post('pl'), post('pr')];
  }

  private mesh(geometry: BufferGeometry, material: Material): Mesh {
    this.owned.geo.add(geometry);
    this.owned.mat.add(material);
    return new Mesh(geometry, material);
  }

  private keep<Kind extends Texture>(texture: Kind): Kind {
    this.owned.tex.add(texture);
    return texture;
  }
}

function isWithin([from, to]: readonly [number, number], aheadM: number): boolean {
  return aheadM > from && aheadM < to;
}
