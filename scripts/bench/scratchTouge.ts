/*
 * Drives each career phase named in `IDS` with a scripted driver, then prints the result and a
 * trace of the race. Sampling rides on the driver's own `drive`, so the lines show the player and
 * the racers at the same moment.
 */
import { test } from 'vitest';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { CareerDriver, PatientDriver } from '../../tests/support/CareerDriver';
import { drivePhase, leavePhase } from '../../tests/support/careerRaces';
import { useHeadlessGame } from '../../tests/support/headlessGame';
const headless = useHeadlessGame({ params: { seed: '3' } });
test('trace', async () => {
  for (const id of (process.env.IDS ?? 'c6-10').split(',')) {
    const phase = CARREIRA_FASES.find((f) => f.id === id)!;
    const lines: string[] = [];
    const r = await drivePhase(headless(), phase, { police: { spawnMul: 1, heli: false }, driver: (game, fase) => {
      // Any non-empty `PATIENT` picks the patient driver, even `0`.
      const d = process.env.PATIENT ? new PatientDriver(game, fase) : new CareerDriver(game, fase);
      let at = 0;
      // Steers on every call but samples at most once per second of race time: after a line at
      // 12.3 the next waits for 13.3.
      return { drive() { d.drive(); const { run, player, rivals, careerRun } = game; if (game.state !== 'running' || run.raceTime < at) return; at = run.raceTime + 1;
        const rac = careerRun.crStart!.run.racers;
        // Racers' distances are relative to the player, so 15 means 15 ahead; a positive `lag`
        // means behind the plan.
        lines.push([run.raceTime.toFixed(1), 'P', run.distance.toFixed(0), player.speed.toFixed(1), player.x.toFixed(1), player.boosting ? 'N' : '-', (d as any).mode, 'nar', (rivals.narrow?.(0) ?? 99).toFixed(1), ...rac.flatMap((q) => ['R', (q.d - run.distance).toFixed(0), q.v.toFixed(1), q.x.toFixed(1), q.modo, q.aperto ? 'sq' : '', q.ia.alvo.toFixed(0), 'lag' + (q.plan.d - q.d).toFixed(0)])].join(' ')); } };
    }});
    console.log(id, JSON.stringify(r.result)); console.log(lines.join('\n'));
    leavePhase(headless());
  }
});
