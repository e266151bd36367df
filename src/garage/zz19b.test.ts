/*
 * Opens the garage and logs, every half second for sixteen rounds, how far the warming of the
 * neighbouring cars has come; it asserts nothing.
 */
import { test } from 'vitest';
import { appendFileSync } from 'node:fs';
import { hasBody } from '@/cars/body/bodyCache';
import { warmBudget } from '@/base/warmGate';
import { useHeadlessGame } from '../../tests/support/headlessGame';
import { openGarage } from './garageEntry';
import { modelBeside } from './look/neighbours';
const headless = useHeadlessGame({});
test('warm', async () => {
  const d = headless(); const {game}=d;
  await d.clock.runUntil(openGarage(game));
  for (let i=0;i<16;i++){ await d.advance(0.5);
   const j:any=game.garage.warmJob;
   // Wraps `next` to count the steps taken; the `w` mark keeps a job from being wrapped twice.
   if (j && !j.w){ j.w=1; const s=j.job.steps; const n=s.next.bind(s); j.n=0; s.next=()=>{j.n++; return n();} }
   appendFileSync('/tmp/r19b.log', JSON.stringify([i, j?.model, j?.n, j?.job.done, hasBody(modelBeside(game,1)),hasBody(modelBeside(game,-1)), warmBudget(2)])+'\n'); }
}, 100000);
