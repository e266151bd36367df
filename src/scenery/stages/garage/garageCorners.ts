/** The showroom's floor plan: six corners side by side along x, one for each pane of the shop, and what stands there. */
import type { ShopPane } from '@/shop/showcase/showcaseState';

/** In metres. */
export const CORNER_SPACING = 7;

interface Corner {
  readonly index: number;
  readonly colour: number;
}

// biome-ignore format: a table
export const CORNERS: Readonly<Record<ShopPane, Corner>> = {
  destaques: { index: 0, colour: 0x8b3dff },
  diamantes: { index: 1, colour: 0x5fe3ff },
  carros:    { index: 2, colour: 0xff6b81 },
  visual:    { index: 3, colour: 0xc9a6ff },
  pacotes:   { index: 4, colour: 0xb46cff },
  passe:     { index: 5, colour: 0xf3c552 },
};

export const CORNER_COLOURS = Object.values(CORNERS).map(({ colour }) => colour);

export function cornerX(pane: ShopPane): number {
  return CORNERS[pane].index * CORNER_SPACING;
}

export function cornerAt(x: number): number {
  return Math.min(Math.max(Math.round(x / CORNER_SPACING), 0), CORNER_COLOURS.length - 1);
}

type Place = readonly [x: number, y: number, z: number];

/** Where the player's car stands, or its cover while there is none. */
export const CAR_PLACES = {
  turntable: { at: [0, 0.15, 0], yaw: 0.5 },
  lift: { at: [14, 1.28, -0.4], yaw: 0.2 },
} as const satisfies Record<string, { at: Place; yaw: number }>;

interface CornerProp {
  /** A top-level node of one of the two model files. */
  readonly model: string;
  readonly at: Place;
  readonly yaw?: number;
  readonly scale?: number;
  /** Of its lamps; by default the corner's own colour. */
  readonly glow?: number;
}

// biome-ignore format: a table
export const CORNER_PROPS: readonly CornerProp[] = [
  { model: 'giratoria',   at: [0, 0, 0] },
  { model: 'pedestal',    at: [7, 0, 0],            scale: 1.5 },
  { model: 'cofre_l',     at: [7, 0.2, 0],          yaw: 0.5,   scale: 1.5, glow: 0xffb02e },
  { model: 'elevador',    at: [14, 0, -0.4] },
  { model: 'ferramentas', at: [20.4, 0, -3.2] },
  { model: 'palete',      at: [28, 0, -0.6],        yaw: 0.15,  glow: 0xffffff },
  { model: 'pacote',      at: [27.45, 0.16, -0.85], yaw: 0.2,   scale: 1.1 },
  { model: 'pacote',      at: [28.6, 0.16, -0.45],  yaw: -0.25, scale: 1.1 },
  { model: 'pacote',      at: [28.05, 0.86, -0.6],  yaw: 0.6 },
  { model: 'presente',    at: [29.6, 0, 0.2],       yaw: -0.5 },
  { model: 'vip',         at: [35, 0, -0.6] },
];
