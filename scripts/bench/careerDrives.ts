// Drives a share of the career's fases in the whole game, which only the tests' runner can boot in Node: the benchmark
// `career` starts several of these side by side. What it saw goes into a file, a line for each run.
import { appendFileSync } from 'node:fs';
import { test } from 'vitest';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { CARREIRA_PECAS } from '@/career/rules/careerTables';
import type { CarreiraFase } from '@/career/rules/phaseRecord';
import { judgeRun, withAdapt } from '@/career/rules/phaseRules';
import { rivalTimes } from '@/career/rules/rivalStrength';
import { adaptOf, policeOf } from '../../server/career/careerTuning';
import { CareerDriver, PatientDriver } from '../../tests/support/driving/CareerDriver';
import { driveFase, leaveFase, type RaceOptions } from '../../tests/support/driving/careerRaces';
import { EscapeDriver } from '../../tests/support/driving/EscapeDriver';
import { NewcomerDriver, type NewcomerSkill } from '../../tests/support/driving/NewcomerDriver';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import type { DrivenFase } from './figures/race/career';

const {
  CAREER_SHARE = '0/1',
  CAREER_RUNS = '1',
  CAREER_FILE = '',
  CAREER_PHASES = '',
  CAREER_STARS = '3',
  CAREER_NEWCOMER = '',
} = process.env;
const [share, shares] = CAREER_SHARE.split('/').map(Number);
const wanted = CAREER_PHASES ? CAREER_PHASES.split(',') : null;

/** From this try on, or where the police have to be shaken off, the driver comes with the best car and both parts. */
const BEST_CAR_FROM_RUN = 4;

/** A daring and a patient driver take turns; another one is made for escapes. */
function optionsFor(fase: CarreiraFase, run: number): RaceOptions {
  if (CAREER_NEWCOMER) {
    const skill = CAREER_NEWCOMER as NewcomerSkill;
    return { police: policeOf(fase, 0), driver: (game, driven) => new NewcomerDriver(game, driven, skill, run) };
  }
  const isEscape = fase.vitoria.some(({ k }) => k === 'fugas');
  const Driver = isEscape ? EscapeDriver : run % 2 === 0 ? CareerDriver : PatientDriver;
  const options: RaceOptions = { police: policeOf(fase, 0), driver: (game, driven) => new Driver(game, driven) };
  if (!isEscape && run < BEST_CAR_FROM_RUN) return options;
  const { turbina, cilindro } = CARREIRA_PECAS;
  return { ...options, fx: { ...turbina.efeito, ...cilindro.efeito }, level: 25 };
}

const headless = useHeadlessGame({ params: { seed: String(share + 1) } });

test('its share of the fases', async () => {
  const fases = CARREIRA_FASES.filter(({ id }, i) => (wanted ? wanted.includes(id) : true) && i % shares === share);
  for (const fase of fases) {
    // Whoever has the estrelas asked for has nothing left to show. A newcomer who has won makes way for the next one.
    let losses = 0;
    for (let run = 0, estrelas = 0; run < Number(CAREER_RUNS) && estrelas < Number(CAREER_STARS); run++) {
      // As the server has it: the rivals go easier on whoever keeps losing.
      const eased = withAdapt(fase, adaptOf(fase, { stars: estrelas, losses, triples: 0 }));
      const report = await driveFase(headless(), eased, optionsFor(fase, run));
      const verdict = judgeRun(report.fase, report.result);
      if (!CAREER_NEWCOMER) estrelas = Math.max(estrelas, verdict.estrelas);
      losses = verdict.venceu ? 0 : losses + 1;
      const alone = rivalTimes(report.fase);
      const steps = report.stepMs.sort((a, b) => a - b);
      const line: DrivenFase = {
        id: fase.id,
        tipo: fase.tipo,
        won: verdict.venceu,
        estrelas: verdict.estrelas,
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
        rivals: fase.rivais.length,
      };
      appendFileSync(CAREER_FILE, `${JSON.stringify(line)}\n`);
      leaveFase(headless());
    }
  }
});
