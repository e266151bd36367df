/** The headlight colours a player steps through. The index travels in every car state online, so the order is fixed. */
import { Color } from 'three';

export const HEADLIGHT_COLORS: readonly { readonly name: string; readonly hex: number }[] = [
  { name: 'halógeno', hex: 0xfff1d6 },
  { name: 'xenon branco', hex: 0xe8f0ff },
  { name: 'azul gelo', hex: 0x8ec5ff },
  { name: 'amarelo', hex: 0xffcf5a },
  { name: 'roxo neon', hex: 0xc39bff },
  { name: 'verde neon', hex: 0x9dffb4 },
];

/** A lit lamp is paler than its beam, and brighter than white so that it blooms. */
const LIT_LAMP = { towardWhite: 0.25, gain: 2.6 } as const;
const WHITE = new Color(0xffffff);

/** Lights a lamp material in one of the colours; an unknown index is the halogen. */
export function setHeadlightColor(material: { color: Color }, index: number): void {
  const { hex } = HEADLIGHT_COLORS[index] ?? HEADLIGHT_COLORS[0];
  material.color.setHex(hex).lerp(WHITE, LIT_LAMP.towardWhite).multiplyScalar(LIT_LAMP.gain);
}
