/** Collects flat faces with a colour at each corner, for things that carry their own light. */
import { BufferGeometry, Float32BufferAttribute, type Vector3Tuple } from 'three';

/** Linear red, green and blue. */
export type Tint = readonly [red: number, green: number, blue: number];

const TWO_TRIANGLES = [0, 1, 2, 0, 2, 3] as const;

export class ColouredFaces {
  private readonly positions: number[] = [];
  private readonly colours: number[] = [];

  /** @param shade one brightness, or one for each corner */
  quad(corners: readonly Vector3Tuple[], colour: Tint, shade: number | readonly number[] = 1): void {
    for (const corner of TWO_TRIANGLES) {
      const brightness = typeof shade === 'number' ? shade : shade[corner];
      this.positions.push(...corners[corner]);
      this.colours.push(...colour.map((channel) => channel * brightness));
    }
  }

  geometry(): BufferGeometry {
    return new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute(this.positions, 3))
      .setAttribute('color', new Float32BufferAttribute(this.colours, 3));
  }
}
