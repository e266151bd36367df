/*
 * Checks how signs are painted in steps, shared, evicted and fitted, and where radar signs land.
 * The cache and the half-size switch live in the module, so they carry over from one test to the
 * next.
 */
import { Group, MeshBasicMaterial } from 'three';
import { expect, test, vi } from 'vitest';
import { placeRadars } from '@/road/signs/radarSigns';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { acquireSign, guideSign, plainSign, releaseSign, setSignHalfRes, signMaterialWithin } from './signCache';
import { fitSignFont, makeCanvas2d } from './signPainters';

installCanvas();

/**
 * The page's clock is already beyond this, so each call paints exactly one step.
 */
const PAST = -1;

test('a sign begun within a budget is finished on the same surface', () => {
  const surfaces = vi.spyOn(document, 'createElement');
  expect(signMaterialWithin({ k: 'r', kind: 'unlimited' }, PAST)).toBeNull();
  // The round painter pauses before it makes its canvas.
  expect(surfaces).not.toHaveBeenCalled();

  const spec = { k: 'g', l1: 'Campinas', l2: '12 km', arrow: 'right' } as const;
  expect(signMaterialWithin(spec, PAST)).toBeNull();
  const sign = guideSign(spec.l1, spec.l2, spec.arrow);
  expect(signMaterialWithin(spec, PAST)).toBe(sign);
  expect(surfaces).toHaveBeenCalledTimes(1);

  // Half size is part of the key, so the same text is painted anew.
  setSignHalfRes(true);
  expect(guideSign(spec.l1, spec.l2, spec.arrow).map?.image).toMatchObject({ width: 512, height: 128 });
});

test('only guide signs that no chunk shows are evicted, oldest release first', () => {
  const panel = plainSign('DEVAGAR');
  const shared = guideSign('Shared');
  const signs = Array.from({ length: 10 }, (_, exit) => guideSign(`Exit ${exit}`));
  const freed: unknown[] = [];
  for (const sign of [panel, shared, ...signs]) {
    sign.map?.addEventListener('dispose', () => freed.push(sign));
    acquireSign(sign);
  }
  acquireSign(shared);
  for (const sign of [panel, shared, ...[...signs].reverse()]) releaseSign(sign);
  // The panel is ignored and `shared` still has one use. Of the unused signs the last eight
  // released stay, 7 down to 0, so 9 goes first and then 8.
  expect(freed).toEqual([signs[9], signs[8]]);
  expect(guideSign('Exit 7')).toBe(signs[7]);
  expect(guideSign('Exit 9')).not.toBe(signs[9]);
});

test('a text that never fits stops shrinking at 12 px', () => {
  const [, context] = makeCanvas2d(8, 8);
  // One pause for each size from 64 down to 14; 12 is returned, and spreading drops a returned
  // value.
  expect([...fitSignFont(context, 'W'.repeat(500), 460, 64)]).toHaveLength(26);
  expect(context.font).toContain('12px');
});

test('a radar and its two warnings land in their chunks, off the road as wide as it is there', () => {
  const plain = new MeshBasicMaterial();
  const placed = Array.from({ length: 30 }, (_, index) => {
    const chunk = new Group();
    placeRadars(chunk, index, [1000], { metal: plain, dark: plain, bright: plain }, (at) => (at < 800 ? 4 : 2));
    return chunk.children.map(({ position }) => [index, position.x, position.z]);
  });
  // At 48 to a chunk, these are 14 × 48 + 28 = 700, then 900, and the radar at 1000. The first
  // stands 2 further out, as the width there is 4 instead of 2.
  expect(placed.flat()).toEqual([
    [14, 13, -28],
    [18, 11, -36],
    [20, 0, -40],
  ]);
});
