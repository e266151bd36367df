/*
 * Drives chosen career phases headless, again and again, and logs how the police and the escapes
 * go in each run. MULS and IDS are comma-separated lists tried in every combination, and RUNS is
 * the number of repeats. The driver handed to drivePhase steers and notes the changes; leavePhase
 * follows each run before the next begins.
 */
import { test } from 'vitest';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { CARREIRA_PECAS } from '@/career/rules/careerTables';
import { EscapeDriver } from '../../tests/support/CareerDriver';
import { drivePhase, leavePhase } from '../../tests/support/careerRaces';
import { useHeadlessGame } from '../../tests/support/headlessGame';
const headless = useHeadlessGame({ params: { seed: process.env.SEED ?? '3' } });
test('trace', async () => {
  const { turbina, cilindro } = CARREIRA_PECAS;
  for (const mul of (process.env.MULS ?? '0.5').split(',').map(Number)) for (const id of (process.env.IDS ?? '').split(',')) {
    const phase = CARREIRA_FASES.find((f) => f.id === id)!;
    const hits: string[] = [];
    for (let n = 0; n < Number(process.env.RUNS ?? 3); n++) {
      const ev: string[] = [];
      let was = 'none', esc = 0;
      const r = await drivePhase(headless(), phase, { level: 25, fx: { ...turbina.efeito, ...cilindro.efeito }, police: { spawnMul: mul, heli: true }, driver: (game, fase) => {
        const d = new EscapeDriver(game, fase);
        // An entry is added only when the status or the number of escapes has changed since the
        // last look.
        return { drive() { d.drive(); const { police, run } = game; if (game.state !== 'running') return;
          if (process.env.HUNT && run.escapes === 0 && run.distance > 1950) { game.careerRun.crStart!.screen.finish('desistiu'); return; } if (police.status !== was || run.escapes !== esc) { ev.push(`${run.distance.toFixed(0)}m/${run.raceTime.toFixed(0)}s ${run.escapes !== esc ? 'ESC' : police.status}`); was = police.status; esc = run.escapes; } } };
      } });
      // Two fugas and a fim that begins with d give 2d. After runs 10, 20 and so on, the last ten
      // go to the file.
      hits.push(`${r.result.fugas}${r.result.fim[0]}`); if (n % 10 === 9) (await import('node:fs')).appendFileSync('/tmp/sr-hunt.txt', `${process.env.SEED} ${n + 1} ${hits.slice(-10).join(' ')}\n`);
      // With HUNT set, only runs with more than one of fugas are printed; otherwise the first
      // four.
      if (process.env.HUNT ? r.result.fugas > 1 : n < 4) console.log(id, mul, r.result.fim, r.result.d, r.result.t, 'fugas', r.result.fugas, '|', ev.join(' > '));
      leavePhase(headless());
    }
    console.log('SUM', id, mul, hits.join(' '));
  }
});
