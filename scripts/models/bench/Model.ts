// One thing that a script models: painted shapes in metres, and parts of its own that the game moves by their names.
import type { BufferGeometry } from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';

/** Roughness, metalness and the kind of surface, as `render/surfaces/pmatMaterial` reads them. */
export type Surface = readonly [roughness: number, metalness: number, kind: number];

// biome-ignore format: a table
export const SURFACES = {
  gloss:    [0.25, 0, 0],
  paint:    [0.5, 0.05, 0],
  chrome:   [0.16, 1, 1],
  steel:    [0.36, 0.9, 1],
  iron:     [0.6, 0.7, 1],
  wood:     [0.75, 0, 2],
  rubber:   [0.85, 0, 3],
  concrete: [0.9, 0, 4],
  glass:    [0.08, 0.1, 5],
  paper:    [0.85, 0, 6],
  plain:    [0.6, 0, 7],
  gold:     [0.24, 0.4, 7],
  gem:      [0.12, 0.1, 7],
} as const satisfies Record<string, Surface>;

export interface Finish {
  /** With several, the triangles take them in turn, two at a time. */
  colour: number | readonly number[];
  /** None for a lamp, which shines by itself. The game gives lamps their colour: theirs here is a shade of it. */
  surface?: Surface;
}

export interface Piece extends Finish {
  shape: BufferGeometry;
}

export const finish = (colour: Finish['colour'], surface: keyof typeof SURFACES): Finish => ({
  colour,
  surface: SURFACES[surface],
});

export const LAMP: Finish = { colour: 0xffffff };
export const DIM_LAMP: Finish = { colour: 0x9a9a9a };

export class Model {
  readonly pieces: Piece[] = [];
  readonly parts: Model[] = [];

  /**
   * @param pivot what the part turns about. Its shapes are placed like those of the whole model all the same.
   * @param moves a lid or a door, which must leave no shade behind on what it uncovers
   */
  constructor(
    readonly name: string,
    readonly pivot: Point = [0, 0, 0],
    readonly moves = true,
  ) {}

  add(shape: BufferGeometry, { colour, surface }: Finish, at: Point = [0, 0, 0]): this {
    this.pieces.push({ shape: shape.translate(...at), colour, surface });
    return this;
  }

  /** A part that the game moves. */
  part(name: string, pivot: Point): Model {
    return this.keep(new Model(name, pivot));
  }

  /** A part that has a name only to be found, or to be left out. */
  fixedPart(name: string): Model {
    return this.keep(new Model(name, undefined, false));
  }

  /** Adds what another model holds, once `place` has moved each of its shapes. */
  take({ pieces, parts }: Model, place: (shape: BufferGeometry) => void = () => {}): this {
    for (const piece of pieces) {
      place(piece.shape);
      this.pieces.push(piece);
    }
    for (const part of parts) this.take(part, place);
    return this;
  }

  /** Its own pieces, and those of the parts that stay in place. */
  fixedPieces(): Piece[] {
    return [...this.pieces, ...this.parts.filter(({ moves }) => !moves).flatMap((part) => part.fixedPieces())];
  }

  private keep(part: Model): Model {
    this.parts.push(part);
    return part;
  }
}
