/** Paints a player's licence plate in one of six styles. Cars with the same text and style share one material. */
import { Color, type Material, MeshBasicMaterial, MeshStandardMaterial } from 'three';
import { CountedCache } from '@/base/collections/CountedCache';
import { materialMarks } from '@/render/marks';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';

export const PLATE_W = 512;
export const PLATE_H = 160;

type Context = CanvasRenderingContext2D;

interface PlateLettering {
  readonly ink: string;
  readonly textY?: number;
  readonly textPx?: number;
  readonly glow?: string;
}

interface PlateDesign extends PlateLettering {
  readonly background: string;
  readonly frame: string;
  readonly radius: number;
  readonly band?: { readonly color: string; readonly text: string; readonly ink: string; readonly height: number };
  readonly ornament?: (context: Context) => void;
}

const FONT = '"Barlow Condensed", "Arial Narrow", sans-serif';
const FONT_FACES = ['800 96px "Barlow Condensed"', '700 20px "Barlow Condensed"'];
const BLANK_TEXT = 'CORVENA';
const FRAME = { inset: 2, lineWidth: 6 } as const;
const BAND = { inset: 6, textShare: 0.62 } as const;
const TEXT = { ink: '#16181c', y: 100, px: 96, maxWidth: 452, glowBlurs: [22, 8] } as const;
const LIT_PLATE = { roughness: 0.45, metalness: 0.1 } as const;
/** Brighter than white, so that the neon plate blooms. */
const NEON_GAIN = 1.6;
const MERCOSUL_BAND = { color: '#1f4db8', text: 'BRASIL', ink: '#ffffff', height: 34 } as const;

const DESIGNS = new Map<string, PlateDesign>(
  Object.entries({
    mercosul: {
      background: '#f1f3f5',
      frame: '#1d2430',
      radius: 14,
      band: MERCOSUL_BAND,
      ink: TEXT.ink,
      ornament: drawFlagAndCountry,
    },
    preta: {
      background: '#0e0f11',
      frame: '#b9bec6',
      radius: 14,
      band: { color: '#0e0f11', text: 'COLEÇÃO', ink: '#8d939c', height: 28 },
      ink: '#d9dde3',
    },
    antiga: {
      background: '#c4c8ce',
      frame: '#2a2d33',
      radius: 8,
      band: { color: '#c4c8ce', text: 'CORVENA · BR', ink: '#2a2d33', height: 30 },
      ink: '#1d2026',
    },
    jdm: {
      background: '#f4f4ec',
      frame: '#2a6e3b',
      radius: 10,
      band: { color: '#f4f4ec', text: 'CORVENA 500', ink: '#1d6b35', height: 30 },
      ink: '#1d6b35',
    },
    eua: { background: '#f7f7f4', frame: '#2c3140', radius: 18, ink: '#1d3a8a', ornament: drawScriptName },
    neon: {
      background: '#07060b',
      frame: '#8b3dff',
      radius: 16,
      ink: '#f3e8ff',
      glow: '#b56bff',
      textY: 96,
      textPx: 100,
    },
  }),
);

type PlateMaterial = MeshBasicMaterial | MeshStandardMaterial;

const IDLE_KEPT = 4;

/** By style and text. A stranger's plate goes with the last car that wears it. */
const materials = new CountedCache<PlateMaterial>(IDLE_KEPT, (material) => {
  material.map?.dispose();
  material.dispose();
});

function write(context: Context, text: string, font: string, ink: string, x: number, y: number): void {
  context.font = font;
  context.fillStyle = ink;
  context.fillText(text, x, y);
}

function drawFlagAndCountry(context: Context): void {
  context.fillStyle = '#1e9e4a';
  context.fillRect(454, 12, 34, 22);
  context.fillStyle = '#ffd21f';
  context.beginPath();
  context.moveTo(471, 14);
  context.lineTo(486, 23);
  context.lineTo(471, 32);
  context.lineTo(456, 23);
  context.fill();
  write(context, 'BR', '800 15px "Barlow Condensed", sans-serif', MERCOSUL_BAND.ink, 38, 23);
}

function drawScriptName(context: Context): void {
  write(context, 'Corvena', 'italic 700 34px "Brush Script MT", "Segoe Script", cursive', '#c8102e', PLATE_W / 2, 30);
}

function drawBlank(context: Context, { background, frame, radius, band, ornament }: PlateDesign): void {
  context.beginPath();
  context.roundRect(FRAME.inset, FRAME.inset, PLATE_W - 2 * FRAME.inset, PLATE_H - 2 * FRAME.inset, radius);
  context.fillStyle = background;
  context.fill();
  context.strokeStyle = frame;
  context.lineWidth = FRAME.lineWidth;
  context.stroke();
  if (band) {
    context.fillStyle = band.color;
    context.fillRect(BAND.inset, BAND.inset, PLATE_W - 2 * BAND.inset, band.height);
    const font = `700 ${Math.round(band.height * BAND.textShare)}px ${FONT}`;
    write(context, band.text, font, band.ink, PLATE_W / 2, BAND.inset + band.height / 2 + 1);
  }
  ornament?.(context);
}

function drawLettering(
  context: Context,
  text: string,
  { ink, glow, textY = TEXT.y, textPx = TEXT.px }: PlateLettering,
): void {
  context.font = `800 ${textPx}px ${FONT}`;
  context.fillStyle = ink;
  context.translate(PLATE_W / 2, textY);
  context.scale(Math.min(1, TEXT.maxWidth / context.measureText(text).width), 1);
  if (glow) context.shadowColor = glow;
  for (const blur of glow ? TEXT.glowBlurs : [0]) {
    context.shadowBlur = blur;
    context.fillText(text, 0, 0);
  }
}

/** An unknown style is bare lettering. */
export function drawPlate(context: Context, text: string, style: string): void {
  const design = DESIGNS.get(style);
  context.save();
  context.clearRect(0, 0, PLATE_W, PLATE_H);
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  if (design) drawBlank(context, design);
  drawLettering(context, text || BLANK_TEXT, design ?? { ink: TEXT.ink });
  context.restore();
}

/** Resolves once the plate's typeface has loaded or failed. */
export async function plateFontsReady(): Promise<void> {
  await Promise.allSettled(FONT_FACES.map((face) => document.fonts?.load(face)));
}

function paintMaterial(text: string, style: string): PlateMaterial {
  const [canvas, context] = makeCanvas(PLATE_W, PLATE_H);
  drawPlate(context, text, style);
  const map = atlasTexture(canvas);
  // The first drawing may have had only a fallback font.
  void plateFontsReady().then(() => {
    drawPlate(context, text, style);
    map.needsUpdate = true;
  });
  const material =
    style === 'neon'
      ? new MeshBasicMaterial({ map, color: new Color().setScalar(NEON_GAIN) })
      : new MeshStandardMaterial({ map, ...LIT_PLATE });
  // A batch of one plate would only cost memory.
  materialMarks(material).noBatch = true;
  return material;
}

/** Whoever asks for a plate calls `release` once, when the car is gone. */
export function acquirePlate(text: string, style: string): { material: Material; release: () => void } {
  const key = `${style}|${text}`;
  return { material: materials.acquire(key, () => paintMaterial(text, style)), release: () => materials.release(key) };
}
