/** How each region of the map looks: its ground, its shoulders, the colour of its night and of its lamps. */
import type { RegionKey, RegionName } from '../rules/mapRegions';

/** `futuro` is the land beyond the last fase, where a chapter has only been announced. */
export type LandKey = RegionKey | 'futuro';

export interface Shoulder {
  readonly colour: number;
  readonly width: number;
}

export interface RegionLook {
  /** What its label on the map says. */
  readonly nome: RegionName | '';
  /** Left and right of the road. */
  readonly ground: readonly [number, number];
  readonly shoulders: readonly [Shoulder | null, Shoulder | null];
  /** Sky and fog. */
  readonly night: number;
  readonly lamp: number;
}

const shoulder = (colour: number, width: number): Shoulder => ({ colour, width });
const bothSides = (colour: number, width: number) => [shoulder(colour, width), shoulder(colour, width)] as const;
const NONE = [null, null] as const;

// biome-ignore format: a table
export const REGION_LOOKS: Readonly<Record<LandKey, RegionLook>> = {
  aurora:    { nome: 'Aurora', ground: [0x2a2c31, 0x2a2c31], shoulders: NONE, night: 0x0b1226, lamp: 0xffb35c },
  litoranea: { nome: 'Litorânea', ground: [0x2e2a24, 0x2a2c31], shoulders: [shoulder(0x77736c, 4.2), null], night: 0x0c1a34, lamp: 0xbcd8ff },
  expressa:  { nome: 'Expressa', ground: [0x2a2a32, 0x2a2a32], shoulders: NONE, night: 0x170c28, lamp: 0xa8d0ff },
  capital:   { nome: 'Capital', ground: [0x2b2a30, 0x2b2a30], shoulders: NONE, night: 0x150d24, lamp: 0xffd9a0 },
  serra:     { nome: 'Serra', ground: [0x1c2f1d, 0x1c2f1d], shoulders: bothSides(0x34502c, 3), night: 0x0b1914, lamp: 0xffc06a },
  neve:      { nome: 'Passo Gelado', ground: [0xb9c4d4, 0xb9c4d4], shoulders: bothSides(0xeef3fa, 3.6), night: 0x121c30, lamp: 0xd8e6ff },
  terror:    { nome: 'Neblina', ground: [0x26100f, 0x26100f], shoulders: bothSides(0x3a2420, 3), night: 0x1c0709, lamp: 0xff6a4a },
  glitch:    { nome: 'Glitch', ground: [0x1a0d2c, 0x1a0d2c], shoulders: bothSides(0x3c1a66, 2), night: 0x16072c, lamp: 0xff3ddc },
  futuro:    { nome: '', ground: [0x0b0b0e, 0x0b0b0e], shoulders: bothSides(0x17181c, 2), night: 0x060608, lamp: 0 },
};
