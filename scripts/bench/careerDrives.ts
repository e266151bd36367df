// Drives a share of the career's phases in the whole game, which only the tests' runner can boot in Node: the benchmark
// `career` starts several of these side by side. What it saw goes into a file, a line for each run.
import { appendFileSync } from 'node:fs';
import { test } from 'vitest';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { judgeRun } from '@/career/rules/phaseRules';
import { rivalTimes } from '@/career/rules/rivalStrength';
import { drivePhase, leavePhase } from '../../tests/support/careerRaces';
import { useHeadlessGame } from '../../tests/support/headlessGame';
import type { DrivenPhase } from './figures/career';

const { CAREER_SHARE = '0/1', CAREER_RUNS = '1', CAREER_FILE = '', CAREER_PHASES = '' } = process.env;
const [share, shares] = CAREER_SHARE.split('/').map(Number);
const wanted = CAREER_PHASES ? CAREER_PHASES.split(',') : null;

const headless = useHeadlessGame({ params: { seed: String(share + 1) } });

test('its share of the phases', async () => {
  const phases = CARREIRA_FASES.filter(({ id }, i) => (wanted ? wanted.includes(id) : true) && i % shares === share);
  for (const phase of phases) {
    // Whoever has three stars has nothing left to show.
    for (let run = 0, stars = 0; run < Number(CAREER_RUNS) && stars < 3; run++) {
      const report = await drivePhase(headless(), phase);
      const verdict = judgeRun(report.fase, report.result);
      stars = Math.max(stars, verdict.estrelas);
      const alone = rivalTimes(report.fase);
      const steps = report.stepMs.sort((a, b) => a - b);
      const line: DrivenPhase = {
        id: phase.id,
        tipo: phase.tipo,
        won: verdict.venceu,
        stars: verdict.estrelas,
        end: report.result.fim,
        time: report.result.t,
        late: report.result.fim === 'chegou' ? (report.result.rivais ?? []).map((time, i) => time / alone[i]) : [],
        attacks: report.attacks,
        passes: report.passes,
        leadChanges: report.leadChanges,
        overlaps: report.overlaps,
        nowhere: report.nowhere,
        longestStuck: report.longestStuck,
        stepMs: steps[steps.length >> 1],
        rivals: phase.rivais.length,
      };
      appendFileSync(CAREER_FILE, `${JSON.stringify(line)}\n`);
      leavePhase(headless());
    }
  }
});
