// One measured number of the benchmark, and the small statistics that the measuring modules share.

export interface Figure {
  name: string;
  value: number;
  unit: string;
  /** The most that the game may spend, where it has a budget. */
  budget?: number;
}

/** The default export of every module in `figures`. */
export type Measure = () => Figure[] | Promise<Figure[]>;

/** The value that `share` (0 to 1) of the samples do not exceed. */
export function percentile(samples: ArrayLike<number>, share: number): number {
  const sorted = Float64Array.from(samples).sort();
  return sorted[Math.min(sorted.length - 1, Math.floor(share * sorted.length))];
}

/** The milliseconds that each of `count` calls took. */
export function timeEach(count: number, work: (index: number) => void): Float64Array {
  const samples = new Float64Array(count);
  for (let index = 0; index < count; index++) {
    const start = performance.now();
    work(index);
    samples[index] = performance.now() - start;
  }
  return samples;
}

const shown = (value: number): string =>
  value.toLocaleString('en-US', Math.abs(value) < 100 ? { maximumSignificantDigits: 3 } : { maximumFractionDigits: 0 });

export function figureTable(title: string, figures: readonly Figure[]): string {
  const nameWidth = Math.max(...figures.map((figure) => figure.name.length));
  const rows = figures.map(({ name, value, unit, budget }) => {
    const verdict = budget === undefined ? '' : `${value > budget ? 'OVER' : 'within'} ${shown(budget)}`;
    return `  ${name.padEnd(nameWidth)}  ${shown(value).padStart(9)} ${unit.padEnd(10)} ${verdict}`.trimEnd();
  });
  return [title, ...rows, ''].join('\n');
}
