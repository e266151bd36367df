/** The glitch trail's coloured rectangles on the road, which blink and jump sideways together. */
import { Color, Matrix4, PlaneGeometry } from 'three';
import { randRange } from '@/base/maths';
import { Instances, Ring } from '@/render/effects/pools/Instances';
import { a11yState } from '@/shell/a11y/a11yState';
import { trailMaterial } from './trailMaterial';

const MOST_BLOCKS = 70;
const BLOCK_Y = 0.032;
/** In so many frames, so many of the blocks drop out. */
const BLINK = { frames: 0.15, blocks: 0.5 } as const;

class GlitchBlock {
  x = 0;
  z = 0;
  /** Across and along the road. */
  w = 0;
  l = 0;
  age = 0;
  life = 0;
  readonly c = new Color();
}

const matrix = new Matrix4();
const shade = new Color();

export class GlitchBlocks {
  /** How far all of them have jumped to the side. */
  glitchX = 0;
  private readonly blocks = new Ring(MOST_BLOCKS, () => new GlitchBlock());
  private readonly instances = new Instances(
    new PlaneGeometry().rotateX(-Math.PI / 2),
    trailMaterial(new Color(1, 1, 1)),
    MOST_BLOCKS,
    { tinted: true },
  );
  readonly mesh = this.instances.mesh;

  lay(x: number, z: number, colour: Color): void {
    const block = this.blocks.take();
    block.x = x;
    block.z = z;
    block.w = randRange(0.1, 0.8);
    block.l = randRange(0.08, 0.58);
    block.age = 0;
    block.life = randRange(0.35, 0.75);
    block.c.copy(colour);
  }

  update(dt: number, scroll: number, brightness: number): void {
    const blinking = !a11yState.photo && Math.random() < BLINK.frames;
    for (let slot = 0; slot < MOST_BLOCKS; slot++) {
      const block = this.blocks.slots[slot];
      block.age += dt;
      if (block.age >= block.life) continue;
      block.z += scroll * dt;
      if (blinking && Math.random() < BLINK.blocks) continue;
      matrix.makeScale(block.w, 1, block.l).setPosition(block.x + this.glitchX, BLOCK_Y, block.z);
      this.instances.add(matrix, shade.copy(block.c).multiplyScalar((1 - block.age / block.life) * brightness));
    }
    this.instances.commit();
  }

  clear(): void {
    for (const block of this.blocks.slots) block.life = 0;
    this.instances.commit();
  }
}
