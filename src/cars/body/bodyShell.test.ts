/*
 * Builds one car's shell in a single synchronous run and compares its width queries just below and
 * above the belt, midway along the roof.
 */
import { expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { shellSpecOf } from '@/cars/build/plan/shellSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { buildBodyShell } from './bodyShell';

test("the cabin is the body's width below the belt, and above it no wider than the roof's edge", () => {
  const shell = runSync(buildBodyShell(shellSpecOf(planBody(CAR_SPECS.falke, 'low'))));
  const station = (shell.roofRear + shell.roofFront) / 2;
  const { yB, yEdge } = shell.slice(station);
  const atRoof = shell.flankHalfWidth(yEdge, station);
  // `halfWidth` takes z, hence the minus; both sides then reach the same `lowerHalfWidth` call, so
  // exact equality holds.
  expect(shell.cabinHalfWidth(yB - 0.1, station)).toBe(shell.halfWidth(yB - 0.1, -station));
  // Proves the flank is wider here, so that the next check really exercises the cap.
  expect(shell.flankHalfWidth(yB + 0.02, station)).toBeGreaterThan(atRoof + 0.05);
  expect(shell.cabinHalfWidth(yB + 0.02, station)).toBe(atRoof);
});
