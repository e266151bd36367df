/**
 * One texture for every store, direction and warning sign beside the road, so that all of them merge into one mesh.
 * It is painted a cell at a time: in idle moments, against a deadline, or at once when somebody needs it.
 */
import { type BufferGeometry, PlaneGeometry, type Texture } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { LruMap } from '@/base/collections/LruMap';
import { fillPolygon, fillRect, strokeBorder } from '@/render/textures/brush';
import { onIdle } from '@/shell/idleTasks';
import { kitGeometry } from './geometryCache';
import { fitFont, paintText } from './kitCanvas';
import { remapUv } from './kitGeometry';
import { SignSheet } from './SignSheet';

/** Cells 0 to 7. */
export const STORE_SIGNS = [
  { name: 'PADARIA LUAR', fill: '#7a1f1f' },
  { name: 'FARMÁCIA VIDA', fill: '#0f5a3a' },
  { name: 'PIZZARIA CORVENA', fill: '#8a3a12' },
  { name: 'MERCADINHO CERRADO', fill: '#1c3f7a' },
  { name: 'ÓTICA FOCO', fill: '#2a2a2a' },
  { name: 'BAR DO ZÉ', fill: '#6a1a4a' },
  { name: 'AUTO PEÇAS TRIÂNGULO', fill: '#14506a' },
  { name: 'SORVETERIA IPÊ', fill: '#7a5a10' },
] as const;

/** Cells 8 to 11. */
export const DIRECTION_SIGNS = [
  { name: 'CENTRO', arrow: '↑' },
  { name: 'ZONA LESTE', arrow: '→' },
  { name: 'PONTE DO RIO', arrow: '↗' },
  { name: 'RODOVIA AURORA', arrow: '↑' },
] as const;

export const SIGN_CELL = { bus: 12, warn300: 13, warn150: 14, chevron: 15 } as const;

const ATLAS = { px: 1024, columns: 2, rows: 8 } as const;
const CELL = { width: 512, height: 128 } as const;
const IDLE = { timeoutMs: 3000, spareMs: 6, timerMs: 200, timerSliceMs: 4 } as const;
const WARNING = { yellow: '#f2c200', ink: '#111' } as const;
const CACHED_PLANES = 256;
/** In metres. A cell's left margin, which no shop's name reaches, lends the sheet its colour; in shares of the cell. */
const POSTER = {
  width: 1.46,
  height: 1.5,
  nameOut: 0.02,
  margin: { from: 0.01, span: 0.02, fromV: 0.2, spanV: 0.6 },
} as const;

type Context = CanvasRenderingContext2D;

const fillCell = (ctx: Context, fill: string) => fillRect(ctx, fill, 0, 0, CELL.width, CELL.height);

function paintStore(ctx: Context, { name, fill }: (typeof STORE_SIGNS)[number]): void {
  fillCell(ctx, fill);
  fillRect(ctx, 'rgba(255,255,255,0.12)', 0, 0, CELL.width, 10);
  paintText(ctx, name, { x: 256, y: 68, color: '#fff4dc', px: 70, weight: 800, maxWidth: 470 });
}

function paintDirection(ctx: Context, { name, arrow }: (typeof DIRECTION_SIGNS)[number]): void {
  const color = '#f2f2f2';
  fillCell(ctx, '#0d6b3a');
  strokeBorder(ctx, { ...CELL, color, line: 6, inset: 8 });
  paintText(ctx, name, { x: 36, y: 68, color, px: 64, weight: 800, maxWidth: 360, align: 'left' });
  paintText(ctx, arrow, { x: 450, y: 66, color, px: 80, weight: 800 });
}

function paintBusLane(ctx: Context): void {
  fillCell(ctx, '#5a1712');
  paintText(ctx, 'ÔNIBUS', { x: 256, y: 70, color: '#f0c419', px: 110, weight: 900, maxWidth: 480 });
}

function paintShoulderEnd(ctx: Context, distance: string): void {
  const color = WARNING.ink;
  fillCell(ctx, WARNING.yellow);
  strokeBorder(ctx, { ...CELL, color, line: 8, inset: 8 });
  const px = fitFont(ctx, 'ACOSTAMENTO', { px: 44, weight: 900, maxWidth: 290 });
  paintText(ctx, 'FIM DO', { x: 28, y: 44, color, px, weight: 900, align: 'left' });
  paintText(ctx, 'ACOSTAMENTO', { x: 28, y: 88, color, px, weight: 900, align: 'left' });
  paintText(ctx, distance, { x: 488, y: 68, color, px: 56, weight: 900, maxWidth: 160, align: 'right' });
}

function paintChevrons(ctx: Context): void {
  fillCell(ctx, WARNING.ink);
  for (let x = 70; x < CELL.width; x += 120) {
    // biome-ignore format: the corners of one chevron
    fillPolygon(ctx, WARNING.yellow, [[x + 50, 14], [x + 10, 64], [x + 50, 114], [x + 80, 114], [x + 40, 64], [x + 80, 14]]);
  }
}

/** Paints the atlas, yielding before each cell. */
function* signAtlasSteps(ctx: Context): Generator<void, void> {
  const painters = [
    ...STORE_SIGNS.map((sign) => () => paintStore(ctx, sign)),
    ...DIRECTION_SIGNS.map((sign) => () => paintDirection(ctx, sign)),
    () => paintBusLane(ctx),
    () => paintShoulderEnd(ctx, '300 m'),
    () => paintShoulderEnd(ctx, '150 m'),
    () => paintChevrons(ctx),
  ];
  for (const [cell, paint] of painters.entries()) {
    yield;
    ctx.setTransform(1, 0, 0, 1, (cell % ATLAS.columns) * CELL.width, Math.floor(cell / ATLAS.columns) * CELL.height);
    paint();
  }
}

const signs = new SignSheet(ATLAS.px, signAtlasSteps);

export const signAtlasTexture = (): Texture => signs.texture;

/** Paints until `deadlineMs` on the page clock. True when nothing is left to wait for. */
export function paintSignAtlasUntil(deadlineMs: number): boolean {
  return signs.paintWhile(() => performance.now() < deadlineMs);
}

/** Paints the atlas in the page's idle moments, so that the first sign on the road costs nothing. */
export function paintSignAtlasIdle(): void {
  const paintSlice = (idle?: IdleDeadline) => {
    const endMs = performance.now() + IDLE.timerSliceMs;
    const hasTime = () => (idle ? idle.timeRemaining() > IDLE.spareMs : performance.now() < endMs);
    if (!signs.paintWhile(hasTime)) paintSignAtlasIdle();
  };
  onIdle(paintSlice, IDLE.timeoutMs, IDLE.timerMs);
}

const planes = new LruMap<string, BufferGeometry>(CACHED_PLANES);

/** A rectangle facing +z that shows one cell. It is shared: clone it before transforming it. */
export function signAtlasPlane(cell: number, width: number, height: number, flip = false): BufferGeometry {
  const key = `${cell}:${width}:${height}:${flip}`;
  const cached = planes.get(key);
  if (cached) return cached;
  const u0 = ((cell % ATLAS.columns) + (flip ? 1 : 0)) / ATLAS.columns;
  const v0 = 1 - (Math.floor(cell / ATLAS.columns) + 1) / ATLAS.rows;
  const plane = remapUv(new PlaneGeometry(width, height), (flip ? -1 : 1) / ATLAS.columns, 1 / ATLAS.rows, u0, v0);
  planes.set(key, plane);
  return plane;
}

/** The poster of a store, facing +z: its name across a sheet in the colour of its sign. */
export function storePoster(cell: number): BufferGeometry {
  return kitGeometry(`poster:${cell}`, () => {
    const { width, height, nameOut, margin } = POSTER;
    const name = signAtlasPlane(cell, width, width / 4);
    const { uv } = name.attributes;
    const [u0, v0] = [uv.getX(2), uv.getY(2)];
    const [cellU, cellV] = [1 / ATLAS.columns, 1 / ATLAS.rows];
    const sheet = remapUv(
      new PlaneGeometry(width, height),
      cellU * margin.span,
      cellV * margin.spanV,
      u0 + cellU * margin.from,
      v0 + cellV * margin.fromV,
    );
    return mergeGeometries([sheet, name.clone().translate(0, 0, nameOut)]);
  });
}
