/** The picture of a run that a player passes on, and the ways to pass it: share sheet, clipboard or download. */
import { copyText, downloadFile } from '@/base/dom/handOver';
import type { RunMode } from '@/core/run/RunState';
import { inAppShell, isStoreBuild } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';
import { fmtDistance } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';

// The names in braces must match the keys passed to tr() below: carro, host, dist and url.
registerTexts({
  'lobby.sc.record': 'NOVO RECORDE',
  'lobby.sc.chase': 'FUGA DA POLÍCIA',
  'lobby.sc.run': 'MINHA CORRIDA',
  'lobby.sc.car': 'de {carro} no Corvena',
  'lobby.sc.dare': 'ME PASSA?',
  'lobby.sc.app': 'Corvena · grátis no celular',
  'lobby.sc.web': '{host} · grátis no celular',
  'lobby.sc.text': 'Fiz {dist} no Corvena 🏁 Me passa? {url}',
});

export interface ShareRequest {
  distance: number;
  mode: RunMode;
  record: boolean;
  /** The car's name. */
  car: string;
  url: string;
}

/**
 * 'shared' and 'cancelled' come from the share sheet. 'copied' is the outcome inside the app's
 * shell, 'downloaded' the one elsewhere.
 */
export type ShareOutcome = 'shared' | 'cancelled' | 'copied' | 'downloaded' | 'error';

type Brush = CanvasRenderingContext2D;

const CARD = { width: 1080, height: 1350, pictureHeight: 972, quality: 0.9 } as const;
const MIDDLE = CARD.width / 2;
const PICTURE_URL = './og.jpg?v=7';
const FILE_NAME = 'corvena-recorde.jpg';
const TITLE = 'Corvena';
const COLOURS = { night: '#08090a', neon: '#8b3dff', gold: '#f3c552', onGold: '#2a1c00', white: '#ffffff' } as const;
/**
 * `nearlyDarkAt` is a share of the way from `fromY` to the bottom edge: 472.5 + 0.45 * 877.5 puts
 * it at about y 867, above the baseline of the large figure.
 */
const FADE = { fromY: 472.5, nearlyDarkAt: 0.45 } as const;
const GLOW = { y: 1053, inner: 50, outer: 700 } as const;
const LABEL_BOX = { top: 742.5, height: 64, padding: 24 } as const;
/**
 * The figure is centred on 480, left of the card's middle at 540, to leave room for the unit on
 * its right.
 */
const FIGURE = { x: 480, blur: 40, unitGap: 10 } as const;

const display = (px: number): string => `italic 800 ${px}px 'Barlow Condensed', 'Arial Narrow', sans-serif`;
const body = (px: number): string => `500 ${px}px 'Barlow', 'Segoe UI', sans-serif`;
const neon = (alpha: number): string => `rgba(139,61,255,${alpha})`;

/** `y` is the baseline. */
const LINES = {
  label: { font: display(44), colour: COLOURS.white, y: 790.5 },
  figure: { font: display(230), colour: COLOURS.white, y: 1032.5 },
  unit: { font: display(90), colour: '#b690ff', y: 1032.5 },
  car: { font: body(40), colour: '#cfc9d9', y: 1102.5 },
  dare: { font: display(76), colour: COLOURS.gold, y: 1212.5 },
  footer: { font: body(34), colour: '#a8a3b3', y: 1300 },
} as const;

/** Never throws: a card that cannot be drawn or shared answers 'error'. */
export async function shareRecord(request: ShareRequest): Promise<ShareOutcome> {
  // A drawing that throws and a canvas that yields no blob both end up as null here.
  const card = await drawRecordCard(request).catch(() => null);
  if (!card) return 'error';
  const text = tr('lobby.sc.text', { dist: fmtDistance(request.distance), url: request.url });
  const file = new File([card], FILE_NAME, { type: card.type });
  const outcome = await tryShareSheet(file, text, request.url);
  if (outcome) return outcome;
  // An app's web view has nowhere to download to.
  if (inAppShell()) return (await copyText(text)) ? 'copied' : 'error';
  if (!downloadFile(file)) return 'error';
  // The file has already been handed over, so the outcome stays 'downloaded' whether or not the
  // text reaches the clipboard.
  await copyText(text);
  return 'downloaded';
}

/** Null where there is no share sheet, or it failed. */
async function tryShareSheet(file: File, text: string, url: string): Promise<ShareOutcome | null> {
  if (!navigator.share) return null;
  try {
    const files = [file];
    // Files go along only if the browser says it can share them; where canShare is missing, the
    // link goes instead. With files the separate url is left out, but the text carries it anyway.
    await navigator.share({ title: TITLE, text, ...(navigator.canShare?.({ files }) ? { files } : { url }) });
    return 'shared';
  } catch (error) {
    // The sheet rejects with AbortError when the player closes it. That must not fall through to a
    // download nobody asked for; any other error returns null and lets the next way be tried.
    return (error as Error).name === 'AbortError' ? 'cancelled' : null;
  }
}

export async function drawRecordCard(request: ShareRequest): Promise<Blob | null> {
  const canvas = Object.assign(document.createElement('canvas'), { width: CARD.width, height: CARD.height });
  const brush = canvas.getContext('2d');
  if (!brush) return null;
  // Neither a picture nor a font that fails to load stops the card: the picture becomes null and
  // the fonts are merely settled.
  const [picture] = await Promise.all([loadPicture(), loadFonts()]);
  paintGround(brush, picture);
  brush.textAlign = 'center';
  paintLabel(brush, request);
  paintDistance(brush, request.distance);
  write(brush, LINES.car, tr('lobby.sc.car', { carro: request.car }));
  write(brush, LINES.dare, tr('lobby.sc.dare'));
  write(brush, LINES.footer, footerText());
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', CARD.quality));
}

function loadPicture(): Promise<HTMLImageElement | null> {
  const image = Object.assign(new Image(), { src: PICTURE_URL });
  return image.decode().then(
    () => image,
    () => null,
  );
}

/** A canvas does not wait for a font that the page has not used yet. */
function loadFonts(): Promise<unknown> {
  // One line of each family is enough: the display lines share one weight and style, the body
  // lines another, and the size does not change which face is loaded.
  return Promise.allSettled([LINES.figure, LINES.car].map(({ font }) => document.fonts.load(font)));
}

function paintGround(brush: Brush, picture: HTMLImageElement | null): void {
  // Each call paints over the whole card, so the order is the layering: night, picture, fade,
  // glow. The text must come after all four.
  const cover = (fill: string | CanvasGradient): void => {
    brush.fillStyle = fill;
    brush.fillRect(0, 0, CARD.width, CARD.height);
  };
  cover(COLOURS.night);
  if (picture) {
    // The larger ratio covers both the full width and the 972 px of height. A picture of 1200 x
    // 630 gives 0.9 and 1.543; at 1.543 it is about 1851 px wide, and some 386 px are cut off at
    // either side.
    const scale = Math.max(CARD.width / picture.width, CARD.pictureHeight / picture.height);
    brush.drawImage(picture, MIDDLE - (picture.width * scale) / 2, 0, picture.width * scale, picture.height * scale);
  }
  const fade = brush.createLinearGradient(0, FADE.fromY, 0, CARD.height);
  fade.addColorStop(0, 'rgba(8,9,10,0)');
  fade.addColorStop(FADE.nearlyDarkAt, 'rgba(8,9,10,0.92)');
  fade.addColorStop(1, COLOURS.night);
  cover(fade);
  const glow = brush.createRadialGradient(MIDDLE, GLOW.y, GLOW.inner, MIDDLE, GLOW.y, GLOW.outer);
  glow.addColorStop(0, neon(0.35));
  glow.addColorStop(1, neon(0));
  cover(glow);
}

function paintLabel(brush: Brush, { record, mode }: ShareRequest): void {
  const usual = mode === 'chase' ? 'lobby.sc.chase' : 'lobby.sc.run';
  const label = tr(record ? 'lobby.sc.record' : usual);
  // measureText uses the brush's current font, so this must be set before the box is sized.
  brush.font = LINES.label.font;
  const width = brush.measureText(label).width + 2 * LABEL_BOX.padding;
  brush.fillStyle = record ? COLOURS.gold : COLOURS.neon;
  brush.fillRect(MIDDLE - width / 2, LABEL_BOX.top, width, LABEL_BOX.height);
  write(brush, record ? { ...LINES.label, colour: COLOURS.onGold } : LINES.label, label);
}

/** The very figure that the summary shows. */
function paintDistance(brush: Brush, distance: number): void {
  // Relies on fmtDistance putting an ordinary space between the number and its unit.
  const [figure, unit] = fmtDistance(distance).split(' ');
  // The shadow and the left alignment must not leak into the centred lines written afterwards;
  // restore() drops both.
  brush.save();
  brush.shadowColor = neon(0.8);
  brush.shadowBlur = FIGURE.blur;
  write(brush, LINES.figure, figure, FIGURE.x);
  // Measured while the figure's font is still set. The text is centred on x, so half its width
  // leads to its right edge: a figure 400 px wide ends at 680, and the unit starts at 690.
  const rightEdge = FIGURE.x + brush.measureText(figure).width / 2;
  brush.shadowColor = 'transparent';
  brush.textAlign = 'left';
  write(brush, LINES.unit, unit, rightEdge + FIGURE.unitGap);
  brush.restore();
}

function footerText(): string {
  // The page's address serves as the base, so a relative site address also yields a host name.
  return isStoreBuild()
    ? tr('lobby.sc.app')
    : tr('lobby.sc.web', { host: new URL(siteUrl(''), location.href).hostname });
}

function write(brush: Brush, line: { font: string; colour: string; y: number }, text: string, x = MIDDLE): void {
  brush.font = line.font;
  brush.fillStyle = line.colour;
  brush.fillText(text, x, line.y);
}
