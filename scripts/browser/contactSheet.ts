// Lays many pictures side by side on one labelled sheet, so that they can be judged at a glance.
import { createCanvas, loadImage } from '@napi-rs/canvas';

export interface Picture {
  label: string;
  png: Buffer;
}

const SHEET = { widestPx: 2000, gapPx: 4, labelPx: 18, ground: '#15161a', ink: '#e8e8ee' } as const;

/** Without a number of columns the sheet comes out about square. */
export async function contactSheet(pictures: readonly Picture[], wantedColumns?: number): Promise<Buffer> {
  const images = await Promise.all(pictures.map((picture) => loadImage(picture.png)));
  const columns = wantedColumns || Math.ceil(Math.sqrt(images.length));
  const widest = Math.max(...images.map((image) => image.width));
  const scale = Math.min(1, SHEET.widestPx / (columns * widest));
  const cellWidth = Math.ceil(widest * scale) + SHEET.gapPx;
  const cellHeight = Math.ceil(Math.max(...images.map((image) => image.height)) * scale) + SHEET.labelPx;

  const sheet = createCanvas(columns * cellWidth, Math.ceil(images.length / columns) * cellHeight);
  const pen = sheet.getContext('2d');
  pen.fillStyle = SHEET.ground;
  pen.fillRect(0, 0, sheet.width, sheet.height);
  pen.fillStyle = SHEET.ink;
  pen.font = '13px sans-serif';
  pen.textBaseline = 'middle';
  pen.imageSmoothingQuality = 'high';
  images.forEach((image, index) => {
    const x = (index % columns) * cellWidth;
    const y = Math.floor(index / columns) * cellHeight;
    pen.fillText(pictures[index].label, x + SHEET.gapPx, y + SHEET.labelPx / 2);
    pen.drawImage(image, x, y + SHEET.labelPx, image.width * scale, image.height * scale);
  });
  return sheet.encode('png');
}
