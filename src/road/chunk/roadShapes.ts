/** The shapes of the road itself that are not boxes: asphalt, sloping ground, the rail beam, sign posts. */
import { BoxGeometry, type BufferGeometry, CylinderGeometry, PlaneGeometry } from 'three';
import { lerp } from '@/base/maths';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { flatPlane, indexedGeometry, remapUv, roadStrip } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { LANE_WIDTH } from '@/track/tuning';

/** Metres of road that one repeat of the asphalt texture covers. */
export const ASPHALT_REPEAT = { across: 2 * LANE_WIDTH, along: 8 } as const;
/** The ground under a chunk: its width and how often its texture repeats. */
export const GROUND = { width: 600, repeatAcross: 50, repeatAlong: 4, y: -0.06 } as const;
/** The z of the middle of a chunk. */
export const MID_Z = -CHUNK_LENGTH / 2;

/** Shared by every sign and never freed: 1 m high, and 1 m square. Meshes scale them. */
export const POST_BOX = new BoxGeometry(0.12, 1, 0.12);
export const PANEL_BOX = new BoxGeometry(1, 1, 0.05);

type Outline = readonly (readonly [x: number, y: number])[];

/** Cross-sections of the guard rail, clockwise; the two waves face +x, where they catch the headlights. */
// biome-ignore format: one outline per line
const RAIL_OUTLINES: Record<'fine' | 'coarse', Outline> = {
  fine: [[-0.04, 0.16], [0.04, 0.11], [0.04, 0.06], [-0.025, 0], [0.04, -0.06], [0.04, -0.11], [-0.04, -0.16]],
  coarse: [[-0.04, 0.16], [0.04, 0], [-0.04, -0.16]],
};

/** An upright tube without ends, for poles and trunks. */
export function openTube(radiusTop: number, radiusFoot: number, height: number, sides: number): BufferGeometry {
  return kitGeometry(
    `tube|${radiusTop}|${radiusFoot}|${height}|${sides}`,
    () => new CylinderGeometry(radiusTop, radiusFoot, height, sides, 1, true),
  );
}

/** A flat rectangle for the streak that a light draws along the asphalt. */
export function lightStreak(width: number, length: number): BufferGeometry {
  return kitGeometry(`streak|${width}|${length}`, () => flatPlane(width, length));
}

/** One chunk of asphalt centred on its origin; the far end may be narrower or wider. */
export function asphaltPlane(halfWidth: number, farHalfWidth = halfWidth): BufferGeometry {
  return roadStrip(-halfWidth, halfWidth, -farHalfWidth, farHalfWidth).translate(0, 0, -MID_Z);
}

/** A flat quad from the near `z0` to the far `z1` whose texture lines up with the asphalt's. */
export function flatQuad(x0: number, x1: number, z0: number, z1: number): BufferGeometry {
  return roadStrip(x0, x1, x0, x1, 0, z0, z1);
}

/** The ground of a chunk that falls into a valley or climbs out of it, centred on its origin. */
export function rampPlane(nearY: number, farY: number): BufferGeometry {
  const plane = new PlaneGeometry(GROUND.width, CHUNK_LENGTH, 1, 6).rotateX(-Math.PI / 2);
  const { position } = plane.attributes;
  for (let i = 0; i < position.count; i++) {
    position.setY(i, lerp(nearY, farY, 0.5 - position.getZ(i) / CHUNK_LENGTH));
  }
  plane.computeVertexNormals();
  return remapUv(plane, GROUND.repeatAcross, GROUND.repeatAlong);
}

/** A gabled roof with its eaves at y = 0 and its ridge along z: a prism of radius 0.5 and length 1, scaled. */
export function roofPrism(scaleX: number, scaleY: number, scaleZ: number): BufferGeometry {
  return kitGeometry(`roof|${scaleX}|${scaleY}|${scaleZ}`, () => {
    const prism = new CylinderGeometry(0.5, 0.5, 1, 3)
      .rotateX(Math.PI / 2)
      .rotateZ(Math.PI)
      .translate(0, 0.25, 0);
    const roof = prism.toNonIndexed().scale(scaleX, scaleY, scaleZ);
    roof.computeVertexNormals();
    return roof.setIndex([...Array(roof.attributes.position.count).keys()]);
  });
}

/** The corrugated beam of a guard rail, centred on its origin, with its face toward +x. */
export function guardRailBeam(length = CHUNK_LENGTH): BufferGeometry {
  return kitGeometry(`rail|${length}`, () => extrude(RAIL_OUTLINES.fine, length));
}

export function guardRailBeamLow(length = CHUNK_LENGTH): BufferGeometry {
  return kitGeometry(`railLow|${length}`, () => extrude(RAIL_OUTLINES.coarse, length));
}

/** One flat-shaded strip along z per edge of a closed outline. */
function extrude(outline: Outline, length: number): BufferGeometry {
  const positions = outline.flatMap((corner, edge) => {
    const next = outline[(edge + 1) % outline.length];
    return [length / 2, -length / 2].flatMap((z) => [...corner, z, ...next, z]);
  });
  const uvs = outline.flatMap(() => [0, 0, 1, 0, 0, 1, 1, 1]);
  const index = outline.flatMap((_, edge) => [0, 1, 2, 2, 1, 3].map((corner) => 4 * edge + corner));
  return indexedGeometry(positions, uvs, index);
}
