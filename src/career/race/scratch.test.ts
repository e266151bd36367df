/*
 * Drives escape races with an automatic driver, as often and on the phases that environment
 * variables ask for, and appends each outcome to a log for comparing police settings, without
 * checking the results itself.
 */
import { appendFileSync } from 'node:fs';
import { test } from 'vitest';
import { faseById } from '@/career/rules/phaseRules';
import { policeOf } from '../../../server/career/careerTuning';
import { EscapeDriver } from '../../../tests/support/CareerDriver';
import { drivePhase, leavePhase } from '../../../tests/support/careerRaces';
import { useHeadlessGame } from '../../../tests/support/headlessGame';

const headless = useHeadlessGame();
test('escapes', { timeout: 1_000_000 }, async () => {
  for (let i = 0; i < Number(process.env.N ?? 10); i++) {
    for (const id of (process.env.PHASES ?? 'c2-14').split(',')) {
      const fase = faseById(id)!;
      const { spawnMul, heli } = policeOf(fase, 0);
      const r = await drivePhase(headless(), fase, {
        level: 25,
        fx: { cruise: 0.03, boostAccel: 0.08, drain: -0.15, nitroGain: 0.1 },
        police: { spawnMul: spawnMul * Number(process.env.MUL ?? 1), heli },
        driver: (g, f) => new EscapeDriver(g, f),
      });
      // The folder has to exist beforehand, since appendFileSync creates a file but no
      // directories. Lines from earlier runs stay, and the logged multiplier includes MUL.
      appendFileSync('/tmp/kxbench/esc.log', `${id} mul${spawnMul * Number(process.env.MUL ?? 1)} ${r.result.fim} d${r.result.d} t${r.result.t} f${r.result.fugas} nm${r.result.raspoes}\n`);
      leavePhase(headless());
    }
  }
});
