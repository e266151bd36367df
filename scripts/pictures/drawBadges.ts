// Draws the badges that lead to the app stores, in both languages of the landing page, into public/badges/. They are
// drawings of our own. Run it with `npx tsx scripts/pictures/drawBadges.ts` after a change, and commit what it writes.
import { join } from 'node:path';
import { createCanvas, GlobalFonts, Path2D, type SKRSContext2D, SvgExportFlag } from '@napi-rs/canvas';
import { ROOT, writePublicFile } from '../projectFiles';
import { COLOURS } from './logo';

const FONTS = 'node_modules/@fontsource/barlow-condensed/files/barlow-condensed-latin';
const SIZE = { width: 376, height: 112 } as const;
const FACE = '#0b0c0d';

/** A tenth of a pixel is as fine as anybody sees. */
const LONG_FRACTIONS = /(\.\d)\d+/g;

/** On a grid of 24 units. */
const PHONE =
  'M8 2h8a2 2 0 0 1 2 2v16a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2zM12 6.5v8M8.8 11.6l3.2 3.2 3.2-3.2M10.5 19h3';
const TRIANGLE = 'M5 3.2v17.6L20 12zM5 3.2l10 11.7M5 20.8l10-11.7';

const BADGES = {
  'app-store-en.svg': { icon: PHONE, line: 'Download on the', name: 'App Store' },
  'app-store-pt.svg': { icon: PHONE, line: 'Baixar na', name: 'App Store' },
  'google-play-en.png': { icon: TRIANGLE, line: 'Get it on', name: 'Google Play' },
  'google-play-pt.png': { icon: TRIANGLE, line: 'Disponível no', name: 'Google Play' },
};

function paintBadge(brush: SKRSContext2D, { icon, line, name }: (typeof BADGES)['app-store-en.svg']): void {
  brush.beginPath();
  brush.roundRect(2, 2, SIZE.width - 4, SIZE.height - 4, 16);
  brush.fillStyle = FACE;
  brush.fill();
  brush.strokeStyle = COLOURS.paint;
  brush.lineWidth = 2.5;
  brush.stroke();
  brush.fillStyle = COLOURS.paint;
  brush.font = '30px BadgeLine';
  brush.fillText(line, 106, 42);
  brush.font = '50px BadgeName';
  brush.fillText(name, 105, 88);
  brush.translate(20, 20);
  brush.scale(3, 3);
  brush.lineWidth = 1.8;
  brush.lineCap = brush.lineJoin = 'round';
  brush.stroke(new Path2D(icon));
}

GlobalFonts.registerFromPath(join(ROOT, `${FONTS}-600-normal.woff2`), 'BadgeLine');
GlobalFonts.registerFromPath(join(ROOT, `${FONTS}-700-normal.woff2`), 'BadgeName');
for (const [file, badge] of Object.entries(BADGES)) {
  if (file.endsWith('.svg')) {
    const canvas = createCanvas(SIZE.width, SIZE.height, SvgExportFlag.ConvertTextToPaths);
    paintBadge(canvas.getContext('2d'), badge);
    const drawing = canvas.getContent().toString();
    writePublicFile(`badges/${file}`, drawing.replace(LONG_FRACTIONS, '$1'));
  } else {
    const canvas = createCanvas(SIZE.width, SIZE.height);
    paintBadge(canvas.getContext('2d'), badge);
    writePublicFile(`badges/${file}`, await canvas.encode('png'));
  }
}
