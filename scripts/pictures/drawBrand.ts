// Draws the logo, the icons, the link preview and the share card's picture into public/, and writes the manifest.
// Run it with `npx tsx scripts/pictures/drawBrand.ts` after a change, and commit what it writes. It needs ffmpeg.
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { type Canvas, createCanvas, GlobalFonts } from '@napi-rs/canvas';
import { ROOT, writePublicFile as write } from '../projectFiles';
import { COLOURS, LOGO, lean, paintLaneLine, paintLogo, paintWord } from './logo';
import { paintNightRoad } from './nightRoad';

const HOME_SCREEN_SIZES = [192, 512];
const TAGLINE_FONT = 'node_modules/@fontsource/barlow-condensed/files/barlow-condensed-latin-600-normal.woff2';

function logo(): Canvas {
  const canvas = createCanvas(LOGO.width, LOGO.height);
  paintLogo(canvas.getContext('2d'));
  return canvas;
}

/** Flat colours weigh half as much without any loss. The canvas's own encoder always loses some. */
function losslessWebp(canvas: Canvas): Buffer {
  const codec = ['-c:v', 'libwebp', '-pix_fmt', 'bgra', '-lossless', '1', '-compression_level', '6', '-f', 'webp', '-'];
  return execFileSync('ffmpeg', ['-loglevel', 'error', '-i', '-', ...codec], { input: canvas.encodeSync('png') });
}

/** The logo's first letter on the game's violet. `share` is the mark's height: launchers crop the rest as they like. */
function icon(size: number, share: number, ground: string = COLOURS.neon): Canvas {
  const mark = { width: 82, height: 126 };
  const canvas = createCanvas(size, size);
  const brush = canvas.getContext('2d');
  brush.fillStyle = ground;
  brush.fillRect(0, 0, size, size);
  const scale = (size * share) / mark.height;
  brush.setTransform(scale, 0, 0, scale, size / 2, size / 2);
  lean(brush, 0);
  brush.translate(-mark.width / 2, -mark.height / 2);
  paintLaneLine(brush, paintWord(brush, 'C'), 2);
  return canvas;
}

function linkPreview(): Canvas {
  GlobalFonts.registerFromPath(join(ROOT, TAGLINE_FONT), 'Tagline');
  const canvas = createCanvas(1200, 630);
  const brush = canvas.getContext('2d');
  paintNightRoad(brush, canvas.width, canvas.height);
  const shade = brush.createLinearGradient(0, 440, 0, 550);
  shade.addColorStop(0, `${COLOURS.asphalt}00`);
  shade.addColorStop(1, `${COLOURS.asphalt}e6`);
  brush.fillStyle = shade;
  brush.fillRect(0, 0, canvas.width, canvas.height);
  brush.shadowColor = COLOURS.asphalt;
  brush.shadowBlur = 18;
  brush.drawImage(logo(), (canvas.width - LOGO.width) / 2, 40);
  brush.font = '44px Tagline';
  brush.textAlign = 'center';
  brush.fillStyle = COLOURS.paint;
  brush.fillText('Corrida noturna numa rodovia sem fim', canvas.width / 2, 572);
  return canvas;
}

/** The upper part of the card that a player shares, which writes over its lower half. */
function shareBackdrop(): Canvas {
  const canvas = createCanvas(1080, 972);
  const brush = canvas.getContext('2d');
  paintNightRoad(brush, canvas.width, canvas.height);
  brush.shadowColor = COLOURS.asphalt;
  brush.shadowBlur = 18;
  brush.drawImage(logo(), (canvas.width - LOGO.width) / 2, 90);
  return canvas;
}

function manifest(): string {
  const icons = HOME_SCREEN_SIZES.map((size) => ({
    src: `icons/icon-${size}.png`,
    sizes: `${size}x${size}`,
    type: 'image/png',
    purpose: 'any maskable',
  }));
  const app = { name: 'Corvena', short_name: 'Corvena', lang: 'pt-BR', start_url: './', display: 'fullscreen' };
  return `${JSON.stringify({ ...app, background_color: COLOURS.asphalt, theme_color: COLOURS.asphalt, icons }, null, 2)}\n`;
}

write('logo-corvena.webp', losslessWebp(logo()));
write('icons/favicon.png', icon(64, 0.8).encodeSync('png'));
write('icons/touch-180.png', icon(180, 0.62).encodeSync('png'));
for (const size of HOME_SCREEN_SIZES) write(`icons/icon-${size}.png`, icon(size, 0.54).encodeSync('png'));
// A phone's status bar shows only the outline of a notification's badge.
write('icons/badge-96.png', icon(96, 0.8, 'transparent').encodeSync('png'));
write('link-preview.jpg', linkPreview().encodeSync('jpeg', 86));
write('og.jpg', shareBackdrop().encodeSync('jpeg', 86));
write('manifest.webmanifest', manifest());
