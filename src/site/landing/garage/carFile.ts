/**
 * The files of the 3D garage, which are gzipped whatever server hands them out. Each holds the length of its head, the
 * head as JSON, and the meshes that the head lists: first the vertices of a mesh, then the corners of its triangles. A
 * part's file ends with the numbers of the body's triangles that the part takes the place of. All numbers have the byte
 * order of every phone and PC.
 */

/** Position in tenths of a millimetre (3 × 16 bits), finish (8), a free byte, normal (3 × 8), a free byte. */
export const VERTEX = { bytes: 12, finishAt: 6, normalAt: 8, perMetre: 10_000 } as const;
/** What the shader has room for. */
export const MOST_FINISHES = 40;

type Triple = readonly [number, number, number];

/** What the garage may recolour. */
export type FinishRole = 'paint' | 'glass' | 'rim' | 'caliper';

export interface Finish {
  /** Linear; above 1 for what is lit. */
  colour: Triple;
  metal: number;
  rough: number;
  coat: number;
  opacity: number;
  /** Shines by itself. */
  lit?: boolean;
  role?: FinishRole;
}

export type MeshName = 'body' | 'calipers' | 'wheelLeft' | 'wheelRight';

export interface CarShape {
  length: number;
  width: number;
  /** Front left, front right, rear left, rear right; and the radius. */
  wheels: readonly Triple[];
  wheelR: number;
  /** The middle of the right head lamp and of the right tail lamp, and the laser's dot. */
  head: Triple;
  tail: Triple;
  laser: Triple;
}

export interface CarHead {
  finishes: readonly Finish[];
  meshes: readonly { name: MeshName; vertices: number; triangles: number }[];
  /** How many triangles of the body a part takes the place of. */
  replaces: number;
  /** Of whole cars. */
  shape?: CarShape;
  /** Of whole cars, by id; "stock" is the car's own. */
  paints?: Readonly<Record<string, Finish>>;
  /** Where the flames come out, of whole cars and exhausts. */
  pipes?: readonly Triple[];
  /** A part that is only a colour. */
  caliper?: Triple;
}

export interface CarMesh {
  name: MeshName;
  vertices: Uint8Array<ArrayBuffer>;
  corners: Uint32Array<ArrayBuffer>;
}

export interface CarFile {
  head: CarHead;
  meshes: CarMesh[];
  replaces: Uint32Array<ArrayBuffer>;
}

export function readCarFile(bytes: ArrayBuffer): CarFile {
  const [headBytes] = new Uint32Array(bytes, 0, 1);
  let at = 4 + headBytes;
  const head: CarHead = JSON.parse(new TextDecoder().decode(new Uint8Array(bytes, 4, headBytes)));
  const meshes = head.meshes.map(({ name, vertices, triangles }) => {
    const mesh = {
      name,
      vertices: new Uint8Array(bytes, at, vertices * VERTEX.bytes),
      corners: new Uint32Array(bytes, at + vertices * VERTEX.bytes, 3 * triangles),
    };
    at += vertices * VERTEX.bytes + 12 * triangles;
    return mesh;
  });
  return { head, meshes, replaces: new Uint32Array(bytes, at, head.replaces) };
}

export async function fetchCarFile(address: string): Promise<CarFile> {
  const answer = await fetch(address);
  if (!(answer.ok && answer.body)) throw new Error(`${address}: ${answer.status}`);
  const unpacked = answer.body.pipeThrough(new DecompressionStream('gzip'));
  return readCarFile(await new Response(unpacked).arrayBuffer());
}
