/** What a car in the showroom reflects: three panels overhead, a strip of light on each wall and a violet ring below. */
import {
  BackSide,
  BoxGeometry,
  Color,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  RingGeometry,
  Scene,
  type Texture,
} from 'three';
import type { Studio3D } from '@/render/stage/Studio3D';
import { bakeEnv } from '@/render/surfaces/envMaps';

const TEXELS = 256;
const BACKGROUND = 0x030305;
/**
 * The room reaches 10 to each side and 5 up and down. The panels at 4.8, the strips 9.8 out and
 * the ring at -4.9 therefore lie just inside its faces; further out, its walls would hide them.
 */
const ROOM = { size: [20, 10, 20], colour: 0x07080a } as const;
/** Colours above 1 are light intensities. */
const PANELS = { width: 4, depth: 1.2, y: 4.8, z: [-3, 0, 3], colour: [6, 6, 6.4] } as const;
const STRIPS = { width: 6, height: 0.35, y: 2.2, out: 9.8, colour: [2.5, 2.6, 3.2] } as const;
const RING = { inner: 6, outer: 6.4, segments: 64, y: -4.9, colour: [1.1, 0.45, 3] } as const;

/**
 * Basic materials show their colour without any lamp, which this scene has none of. Both sides are
 * drawn, so it does not matter which way a plane is turned.
 */
const light = (colour: readonly number[]) =>
  new MeshBasicMaterial({ color: new Color().fromArray(colour), side: DoubleSide });

/** Belongs to the stage. */
export function garageEnvironment(stage: Studio3D): Texture {
  const room = new Scene();
  room.background = new Color(BACKGROUND);
  room.add(new Mesh(new BoxGeometry(...ROOM.size), new MeshBasicMaterial({ color: ROOM.colour, side: BackSide })));

  const overhead = light(PANELS.colour);
  for (const z of PANELS.z) {
    const panel = new Mesh(new PlaneGeometry(PANELS.width, PANELS.depth).rotateX(Math.PI / 2), overhead);
    panel.position.set(0, PANELS.y, z);
    room.add(panel);
  }
  const strip = light(STRIPS.colour);
  for (let wall = 0; wall < 4; wall++) {
    // The strip is moved out to the wall before it is turned, so each quarter turn about the
    // origin carries it to the next wall: `wall` 1 puts it at x = -9.8, z = 0.
    const shape = new PlaneGeometry(STRIPS.width, STRIPS.height).translate(0, STRIPS.y, -STRIPS.out);
    room.add(new Mesh(shape.rotateY((wall * Math.PI) / 2), strip));
  }
  const ring = new RingGeometry(RING.inner, RING.outer, RING.segments).rotateX(-Math.PI / 2).translate(0, RING.y, 0);
  room.add(new Mesh(ring, light(RING.colour)));
  return stage.tex(bakeEnv(stage.renderer, room, TEXELS));
}
