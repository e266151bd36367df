/**
 * Which materials a car's flames wear, and how their colours move: its nitro colour, or the fire style that overrides it.
 */
import { Color, type MeshBasicMaterial } from 'three';
import { a11yState } from '@/shell/a11y/a11yState';
import {
  ensureFlameParts,
  FIRE_OPACITY,
  type FlameStyle,
  flameMaterial,
  NITRO_CORE_FIRE_OPACITY,
  NITRO_FLAME_OPACITY,
} from './flameStyles';
import { isRankChallColor, NITRO_GLOW, rainbowNitroColor } from './nitroColors';

/**
 * Seconds for one full turn of the hue, the factor that lifts it above 1, and the row `setNitro`
 * borrows because `NITRO_GLOW` has none for `rgb`.
 */
const RAINBOW = { turnS: 1.6, glow: 3, restsAt: 'red' } as const;
const CHALLENGE = { opacity: 0.73, coreShare: 0.45, coreWhite: 0.12 } as const;

interface FireMaterials {
  readonly fireOutside: MeshBasicMaterial;
  readonly fireCore: MeshBasicMaterial;
  readonly nitroCore: MeshBasicMaterial;
}

/**
 * At 0.4 s the hue stands at 0.4 / 1.6 = 0.25 of a turn; at 1.6 s it is back at red.
 */
function turnHue(colour: Color, timeS: number): void {
  colour.setHSL((timeS / RAINBOW.turnS) % 1, 1, 0.5).multiplyScalar(RAINBOW.glow);
}

/** How far an animated style stands toward its second colour. Lightning becomes a slow swell for those who asked. */
function swing(anim: FlameStyle['anim'], timeS: number): number {
  if (anim === 'pulse') return 0.5 + 0.5 * Math.sin(5.2 * timeS);
  if (a11yState.photo || a11yState.reduceMotion) return 0.5 + 0.5 * Math.sin(2 * timeS);
  // The product of two unrelated sines, cut off at zero, gives irregular flashes with dark gaps
  // between them.
  return Math.max(0, Math.sin(41 * timeS) * Math.sin(17.3 * timeS));
}

export class FlameColours {
  style: FlameStyle | null = null;
  readonly nitroOutside = flameMaterial(new Color(...NITRO_GLOW.blue), NITRO_FLAME_OPACITY);
  private nitroId = 'blue';
  private challenge = false;
  /** The car's own materials, made for its first style. */
  private styled: FireMaterials | null = null;

  /**
   * Without a style this falls back to the materials shared by every car, so nothing may write a
   * colour through it unless a style is set.
   */
  get fire(): FireMaterials {
    return this.style && this.styled ? this.styled : ensureFlameParts();
  }

  get nitroCore(): MeshBasicMaterial {
    return this.challenge && !this.style ? ensureFlameParts().challengeCore : this.fire.nitroCore;
  }

  setStyle(style: FlameStyle | null): void {
    this.style = style;
    // `style` is already null here, so `setNitro` gets past its own check and puts back the colour
    // that the style had painted over.
    if (!style) {
      this.setNitro(this.nitroId);
      return;
    }
    // Made once and kept when the style goes; a later style only recolours them, which is why the
    // colours are copied below.
    this.styled ??= {
      fireOutside: flameMaterial(style.outside, FIRE_OPACITY),
      fireCore: flameMaterial(style.core, FIRE_OPACITY),
      nitroCore: flameMaterial(style.core, NITRO_CORE_FIRE_OPACITY),
    };
    for (const outside of [this.styled.fireOutside, this.nitroOutside]) outside.color.copy(style.outside);
    for (const core of [this.styled.fireCore, this.styled.nitroCore]) core.color.copy(style.core);
  }

  /** While a style is set, the colour is only remembered. */
  setNitro(id: string): void {
    this.nitroId = id;
    if (this.style) return;
    this.challenge = isRankChallColor(id);
    const row = id === 'rgb' ? RAINBOW.restsAt : id;
    // An unknown id falls back to blue, and `hasOwn` keeps inherited names such as `constructor`
    // from passing as rows.
    this.nitroOutside.color.fromArray(Object.hasOwn(NITRO_GLOW, row) ? NITRO_GLOW[row] : NITRO_GLOW.blue);
  }

  /** Called while any flame shows. */
  animate(timeS: number, brightness: number): void {
    const { nitroOutside, style } = this;
    nitroOutside.opacity = NITRO_FLAME_OPACITY * brightness * (this.challenge ? CHALLENGE.opacity : 1);
    if (this.challenge) {
      const core = ensureFlameParts().challengeCore.color;
      // The glow is written into the outer flame's colour and copied from there, so the scaling
      // below touches the core alone. At 0 s, red is 1.15 outside and 1.15 × 0.45 + 0.12 ≈ 0.64 in
      // the core.
      core.copy(rainbowNitroColor(timeS, nitroOutside.color));
      core.multiplyScalar(CHALLENGE.coreShare).addScalar(CHALLENGE.coreWhite);
    } else if (!style && this.nitroId === 'rgb') {
      turnHue(nitroOutside.color, timeS);
    }

    if (!style?.anim) return;
    const { color } = this.fire.fireOutside;
    // The result lands in the car's own material; the style's colours are only read, as other cars
    // may wear the same style.
    if (style.second) color.lerpColors(style.outside, style.second, swing(style.anim, timeS));
    else turnHue(color, timeS);
    nitroOutside.color.copy(color);
  }

  dispose(): void {
    this.nitroOutside.dispose();
    // The shared parts are left alone, since other cars still draw with them.
    for (const material of Object.values(this.styled ?? {})) material.dispose();
  }
}
