/**
 * The canvas of an atlas of signs. Fitting all their lettering takes up to a second on a weak phone, so it is painted a
 * sign at a time ahead of its use, or at once when somebody needs it.
 */
import type { Texture } from 'three';
import { kitCanvas, kitCanvasTexture } from './kitCanvas';

interface Painting {
  canvas: HTMLCanvasElement;
  /** Null once every sign is painted, or when the platform gives nothing to paint on. */
  steps: Iterator<void> | null;
}

export class SignSheet {
  private made: Texture | null = null;
  private painting: Painting | null = null;

  /** `paint` yields between two signs. */
  constructor(
    private readonly px: number,
    private readonly paint: (ctx: CanvasRenderingContext2D) => Iterator<void>,
  ) {}

  get texture(): Texture {
    const take = () => this.takePainting();
    this.made ??= kitCanvasTexture(take(), false, take);
    return this.made;
  }

  /** Paints at least one sign, then goes on while there is time. True when nothing is left to wait for. */
  paintWhile(hasTime: () => boolean): boolean {
    return this.made !== null || typeof document === 'undefined' || this.paintOn(hasTime);
  }

  private paintOn(hasTime: () => boolean): boolean {
    this.painting ??= this.begin();
    const { painting } = this;
    while (painting.steps) {
      if (painting.steps.next().done) painting.steps = null;
      else if (!hasTime()) return false;
    }
    return true;
  }

  private begin(): Painting {
    const [canvas, ctx] = kitCanvas(this.px, this.px);
    return { canvas, steps: ctx && this.paint(ctx) };
  }

  /** All of it: what has been painted so far, and the rest. */
  private takePainting(): HTMLCanvasElement {
    this.paintOn(() => true);
    const { canvas } = this.painting ?? this.begin();
    this.painting = null;
    return canvas;
  }
}
