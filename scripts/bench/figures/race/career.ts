// All fases of the career, driven several times each by a good driver in a car of the level asked: `npm run bench --
// career`. It takes some minutes. CAREER_RUNS says how often a fase is tried, CAREER_PHASES which ones ("c1-01,c2-14"),
// CAREER_STARS after how many estrelas a fase is done. With CAREER_NEWCOMER=average (or clumsy, or good) somebody drives
// who plays for the first time; CAREER_PHASES=c1-01,c1-02 CAREER_RUNS=30 then shows how many tries a win takes.
import { mkdtempSync, readFileSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Figure, type Measure, percentile } from '../../figure';
import { runHeadless } from '../../headlessPrograms';

const USUAL_RUNS = '5';

/** One run of a fase by the benchmark's driver. Times in seconds. */
export interface DrivenFase {
  id: string;
  tipo: string;
  won: boolean;
  estrelas: number;
  end: string;
  time: number;
  /** How much later than alone each rival came in, as a factor. */
  late: number[];
  attacks: number;
  passes: number;
  leadChanges: number;
  overlaps: number;
  nowhere: number;
  longestStuck: number;
  stepMs: number;
  rivals: number;
}

async function driveThem(file: string): Promise<DrivenFase[]> {
  const shares = Math.max(1, Math.floor(Number(process.env.CAREER_PROCESSES) || availableParallelism() / 2));
  const shared = { CAREER_RUNS: USUAL_RUNS, ...process.env, CAREER_FILE: file } as Record<string, string>;
  const runs = Array.from({ length: shares }, (_, share) => ({ ...shared, CAREER_SHARE: `${share}/${shares}` }));
  await runHeadless('scripts/bench/careerDrives.ts', runs);
  return readFileSync(file, 'utf8')
    .split('\n')
    .filter(Boolean)
    .map((line) => JSON.parse(line));
}

function listUnwon(runs: readonly DrivenFase[]): void {
  const estrelas = new Map<string, number>();
  for (const { id, estrelas: won } of runs) estrelas.set(id, Math.max(estrelas.get(id) ?? 0, won));
  for (const wanted of [1, 2, 3]) {
    const missed = [...estrelas].filter(([, best]) => best < wanted).map(([id]) => id);
    console.log(`  without ${wanted === 1 ? 'a win' : `${wanted} stars`}: ${missed.join(' ') || 'none'}`);
  }
}

/** A newcomer who has won makes way for the next one. */
function listTries(runs: readonly DrivenFase[]): void {
  for (const fase of new Set(runs.map(({ id }) => id))) {
    const own = runs.filter(({ id }) => id === fase);
    const tries = own.length / own.filter(({ won }) => won).length;
    console.log(`  ${fase}: ${tries.toFixed(1)} tries for a win`);
  }
}

export default (async () => {
  const runs = await driveThem(join(mkdtempSync(join(tmpdir(), 'career-')), 'runs.jsonl'));
  if (process.env.CAREER_NEWCOMER) listTries(runs);
  else listUnwon(runs);
  const sum = (of: (run: DrivenFase) => number) => runs.reduce((total, run) => total + of(run), 0);
  const fases = new Set(runs.map(({ id }) => id)).size;
  const won = new Set(runs.filter((run) => run.won).map(({ id }) => id)).size;
  const late = runs.flatMap((run) => run.late);
  const crowded = runs.filter(({ rivals }) => rivals === 4).map(({ stepMs }) => stepMs);
  const figures: Figure[] = [
    { name: 'phases driven', value: fases, unit: '' },
    { name: 'phases won', value: won, unit: '' },
    { name: 'runs', value: runs.length, unit: '' },
    { name: 'runs won', value: sum((run) => Number(run.won)), unit: '' },
    { name: 'rival at no position', value: sum(({ nowhere }) => nowhere), unit: 'steps', budget: 0 },
    { name: 'rival stuck, longest', value: Math.max(...runs.map((run) => run.longestStuck)), unit: 's', budget: 5 },
    { name: 'rival inside a car, in sight', value: sum(({ overlaps }) => overlaps), unit: 'steps', budget: 0 },
    { name: 'attacks', value: sum(({ attacks }) => attacks), unit: '' },
    { name: 'attacks that passed', value: sum(({ passes }) => passes), unit: '' },
    { name: 'changes of the lead', value: sum(({ leadChanges }) => leadChanges), unit: '' },
  ];
  if (late.length > 0) {
    figures.push(
      { name: "rivals' time against the road alone, median", value: percentile(late, 0.5), unit: '×' },
      { name: 'the same, 90 %', value: percentile(late, 0.9), unit: '×' },
    );
  }
  const step = { name: 'frame of a race with four rivals, median', unit: 'ms', budget: 2 };
  if (crowded.length > 0) figures.push({ ...step, value: percentile(crowded, 0.5) });
  return figures;
}) satisfies Measure;
