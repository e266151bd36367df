/** The surfaces of one cabin, from what the player chose for it. */
import type { Color } from 'three';
import { scaleColour } from '@/base/cssColor';
import { interiorMaterial, ledMaterial, threadMaterial } from '../materials/interiorMaterials';
import type { InteriorChoice, TrimKind } from './interiorChoice';
import type { CabinPalette } from './interiorContext';

/**
 * Wood alone has a second colour; the other trims leave `color2` undefined.
 */
const TRIMS: Readonly<Record<TrimKind, { color: number; color2?: number }>> = {
  carbon: { color: 0x2b2e34 },
  alu: { color: 0xb9bec6 },
  wood: { color: 0x2a160c, color2: 0x4a2a16 },
  piano: { color: 0x040405 },
};
/** The dashboard is darker than the seats, or the windscreen would mirror it. */
const DASH = { shade: 0.72, roughness: 0.46 } as const;
/**
 * Light strips never go fully dark: a `ledK` of 0.75 gives 2.6 × 0.75 = 1.95, while 0 is raised to
 * 0.15 and gives 0.39.
 */
const LED = { gain: 2.6, leastK: 0.15 } as const;

/**
 * Merging goes by material object, so each entry used in a cabin costs about one draw, and two
 * entries with like colours are still drawn apart.
 */
export function cabinPalette(choice: InteriorChoice, ledColor: Color): CabinPalette {
  const { leather: hide, insert, insertColor, stitch, trim, ledK } = choice;
  // Kept in a variable because a leather shell reuses this very object, which lets shell and seats
  // merge into one mesh.
  const leather = interiorMaterial('leather', { color: hide });
  // The insert gets the stitch colour as its second colour, so a new `stitch` reaches both the
  // insert and the thread.
  return {
    leather,
    insert: interiorMaterial(insert, { color: insertColor, color2: stitch }),
    trim: interiorMaterial(trim, TRIMS[trim]),
    plastic: interiorMaterial('plastic', { color: 0x1b1c1f }),
    dashLeather: interiorMaterial('leather', { color: scaleColour(hide, DASH.shade), roughness: DASH.roughness }),
    darkPlastic: interiorMaterial('plastic', { color: 0x101114, roughness: 0.6 }),
    headliner: interiorMaterial('headliner', { color: choice.headliner }),
    carpet: interiorMaterial('carpet', { color: choice.carpet }),
    piano: interiorMaterial('piano', { color: 0x040405 }),
    alu: interiorMaterial('alu', { color: 0xc4c9d1 }),
    grille: interiorMaterial('grille', { color: 0x3a3d44 }),
    shell: choice.shell === 'carbon' ? interiorMaterial('carbon', { color: 0x30333a }) : leather,
    thread: threadMaterial(stitch),
    led: ledMaterial(ledColor, LED.gain * Math.max(LED.leastK, ledK)),
  };
}
