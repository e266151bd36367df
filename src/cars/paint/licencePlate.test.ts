import { MeshBasicMaterial, MeshStandardMaterial } from 'three';
import { expect, test } from 'vitest';
import { PLATE_STYLES } from '@/cars/look/plateText';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { acquirePlate, drawPlate, PLATE_H, PLATE_W } from './licencePlate';

installCanvas();

/** The bytes of a canvas on which the texts were drawn one after the other. */
function painted(style: string, ...texts: string[]): Buffer {
  const [, context] = makeCanvas(PLATE_W, PLATE_H);
  for (const text of texts) drawPlate(context, text, style);
  return Buffer.from(context.getImageData(0, 0, PLATE_W, PLATE_H).data);
}

function letteringWidth(text: string): number {
  const bytes = painted('bare', text);
  const inked = Array.from({ length: PLATE_W }, (_, x) => x).filter((x) => bytes[(100 * PLATE_W + x) * 4 + 3] > 0);
  return Math.max(...inked) - Math.min(...inked);
}

test('cars with the same plate share it, and only the neon one glows', () => {
  const { material } = acquirePlate('RIO', 'jdm');
  expect(acquirePlate('RIO', 'jdm').material).toBe(material);
  expect(material).toBeInstanceOf(MeshStandardMaterial);
  expect(acquirePlate('RIO', 'neon').material).toBeInstanceOf(MeshBasicMaterial);
});

test('however many strangers come and go, only the plates that cars wear and a few more are kept', () => {
  const worn = acquirePlate('EU', 'jdm');
  const disposed: string[] = [];
  for (let nth = 0; nth < 20; nth++) {
    const { material, release } = acquirePlate(`P${nth}`, 'jdm');
    material.addEventListener('dispose', () => disposed.push(`P${nth}`));
    release();
  }
  expect(disposed.length).toBeGreaterThan(12);
  expect(disposed[0]).toBe('P0');
  expect(acquirePlate('EU', 'jdm').material).toBe(worn.material);
});

test('every style has a frame, reads CORVENA when blank, and can be drawn again when the font arrives', () => {
  for (const { id } of PLATE_STYLES) {
    const blank = painted(id, '');
    expect(blank[(2 * PLATE_W + PLATE_W / 2) * 4 + 3], id).toBe(255);
    expect(painted(id, 'WMWMWMW', 'CORVENA').equals(blank), id).toBe(true);
  }
});

test('wide lettering is narrowed to the plate, and short lettering is not stretched', () => {
  expect(letteringWidth('W'.repeat(12))).toBeGreaterThan(400);
  expect(letteringWidth('W'.repeat(12))).toBeLessThanOrEqual(452);
  expect(letteringWidth('HI')).toBeLessThan(150);
});
