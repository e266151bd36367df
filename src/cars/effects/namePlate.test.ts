/*
 * Draws name plates on a real pixel buffer and judges them by the width the drawing answers and by
 * the pixels it leaves. Each plate gets a new canvas, so two of them can be compared byte for
 * byte, and a plate with no options serves as the measure for the others.
 */
import { expect, test } from 'vitest';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { drawNamePlate, type NamePlateOpts } from './namePlate';

installCanvas();

const BLUE = { from: '#0000ff', to: '#0000ff', ink: '#ffffff' };

function plate(opts: NamePlateOpts, name = 'Duda', height = 120) {
  const [image, context] = makeCanvas(420, height);
  const width = drawNamePlate({ image, needsUpdate: false }, name, opts, 'player');
  const { data } = context.getImageData(0, 0, 420, height);
  // Reads the alpha byte, the last of four for each pixel: (8, 84) is at 4 * (420 * 84 + 8) + 3 =
  // 141155.
  const inked = (x: number, y: number) => data[4 * (420 * y + x) + 3] > 0;
  return { width, inked, pixels: Buffer.from(data).toString('base64') };
}

test.each([
  ['a podium', { podium: { ...BLUE, place: 2 } }, 42],
  ['a fourth place', { podium: { ...BLUE, place: 4 } }, 0],
  ['the ticket as a chip', { chips: [{ ...BLUE, id: 'gt', label: 'GT' }] }, 0],
  ['a chip without a label', { chips: [{ ...BLUE, id: 'ceo', label: '' }] }, 28],
  ['a clan without a name', { clan: { text: '', color: '#ff0000', light: false } }, 24],
] satisfies [string, NamePlateOpts, number][])('%s widens the band by its room', (_, opts, room) => {
  // Subtracting the plain plate cancels the width of the name itself, leaving only the room the
  // option takes.
  expect(plate(opts).width - plate({}).width).toBeCloseTo(room);
});

test('a long name shrinks the band into the canvas, under a title of full size', () => {
  const { width, inked } = plate({ vip: true, gt: true, title: 'Rei da Serra' }, 'W'.repeat(30));
  expect(width).toBeCloseTo(412);
  // At height 84 the band is inked at 8 but leaves both edges of the canvas clear; in the middle,
  // 60 falls in the gap between band and title, and 8 hits the title.
  expect([inked(0, 84), inked(8, 84), inked(419, 84), inked(210, 60), inked(210, 8)]).toEqual([
    false,
    true,
    false,
    false,
    true,
  ]);
});

test('a silver name is never gold, and a low canvas has no title', () => {
  expect(plate({ vip: true }).pixels).not.toBe(plate({}).pixels);
  expect(plate({ vip: true, silver: true }).pixels).toBe(plate({ silver: true }).pixels);
  expect(plate({ vip: true, title: 'Rei' }, 'Duda', 72).pixels).toBe(plate({ vip: true }, 'Duda', 72).pixels);
});
