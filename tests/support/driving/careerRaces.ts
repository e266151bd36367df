// Drives fases of the career in the real game, and keeps an eye on the rivals meanwhile.
import { CarreiraRivais } from '@/career/race/CarreiraRivais';
import type { CarreiraFase, CarreiraResultado } from '@/career/rules/phaseRecord';
import { withCarro } from '@/career/rules/phaseRules';
import type { Game } from '@/core/Game';
import { setUpgrades } from '@/player/carPower';
import type { Drive } from '../../../workbench/game/Drive';
import { CareerDriver } from './CareerDriver';

const UPGRADES = ['motor', 'ind', 'tank', 'brakes', 'susp'] as const;
/** Seen by the player: not further away than this, and in the picture. */
const IN_SIGHT_M = 150;
const MOST_S = 420;
/** A car that overlaps by less is being pushed away. */
const OVERLAP_M = 0.25;

export interface RaceReport {
  result: CarreiraResultado;
  fase: CarreiraFase;
  run: CarreiraRivais;
  attacks: number;
  passes: number;
  givenUp: number;
  /** Times that the lead between the player and a rival changed. */
  leadChanges: number;
  /** Steps in which a rival in sight stood inside another car. */
  overlaps: number;
  /** Positions or speeds that were no numbers. */
  nowhere: number;
  /** The longest time that a rival crept along below 12 m/s, in seconds. */
  longestStuck: number;
  stepMs: number[];
}

export interface RaceOptions {
  /** Of the player's car; the one that the fase asks for without it. */
  level?: number;
  fx?: Record<string, number>;
  driver?: (game: Game, fase: CarreiraFase) => { drive(): void };
  police?: { spawnMul: number; heli: boolean };
  onMenu?: () => void;
}

const onScreen = (racer: CarreiraRivais['racers'][number]): boolean =>
  !racer.oculto && racer.z > -IN_SIGHT_M && racer.z < IN_SIGHT_M / 3;

function overlapsOf({ racers, game }: CarreiraRivais): number {
  let overlaps = 0;
  for (const racer of racers) {
    if (!onScreen(racer)) continue;
    const { build } = racer.obs;
    const others = [...game.traffic.cars, ...racers.filter((other) => other !== racer).map(({ obs }) => obs)];
    for (const other of others) {
      const across = (other.build.width + build.width) / 2 - Math.abs(other.x - racer.x);
      const along = (other.build.length + build.length) / 2 - Math.abs(other.z - racer.z);
      if (across > OVERLAP_M && along > OVERLAP_M) overlaps++;
    }
  }
  return overlaps;
}

/** A fase whose rivals stand ready, and which has not begun. */
export class FaseRun {
  readonly run: CarreiraRivais;
  /** How it ended; null until then. */
  end: CarreiraResultado['fim'] | null = null;

  constructor(
    private readonly game: Game,
    readonly fase: CarreiraFase,
    private readonly options: RaceOptions,
  ) {
    this.run = new CarreiraRivais(game);
  }

  begin(): boolean {
    const { fase, run, options } = this;
    const { modo, heli = false } = fase.policia;
    return this.game.commands.beginCareer({
      fase,
      run,
      tentativa: 'test',
      procurado: 0,
      pecas: [],
      kicker: 'Carreira',
      fx: options.fx ?? {},
      policia: { modo, heli, spawnMul: 1, ...options.police },
      screen: {
        go() {},
        finish: (end) => {
          this.end = end;
        },
        onMenu: () => {
          run.clear();
          options.onMenu?.();
        },
        retry() {},
      },
    });
  }
}

export async function prepareFase(drive: Drive, fase: CarreiraFase, options: RaceOptions = {}) {
  const prepared = new FaseRun(drive.game, withCarro(fase, levelOf(fase, options)), options);
  await drive.clock.runUntil(prepared.run.prepare(prepared.fase));
  return prepared;
}

const levelOf = (fase: CarreiraFase, { level }: RaceOptions): number => level ?? fase.req.nivelCarro ?? 0;

/** The parts of the car get their levels in turn. */
function tuneCar({ player }: Game, level: number): void {
  const each = Math.floor(level / UPGRADES.length);
  const levels = Object.fromEntries(UPGRADES.map((key, i) => [key, each + Number(i < level % UPGRADES.length)]));
  setUpgrades(player, { ...player.power.levels, ...levels });
}

export async function driveFase(drive: Drive, fase: CarreiraFase, options: RaceOptions = {}): Promise<RaceReport> {
  const { game } = drive;
  const prepared = await prepareFase(drive, fase, options);
  const { run } = prepared;
  if (!prepared.begin()) throw new Error(`Phase ${fase.id} did not start in state ${game.state}.`);
  await drive.until(({ state }) => state === 'countdown', 5);
  tuneCar(game, levelOf(fase, options));

  const driver = (options.driver ?? ((...args) => new CareerDriver(...args)))(game, prepared.fase);
  const report = { leadChanges: 0, overlaps: 0, nowhere: 0, longestStuck: 0, stepMs: [] as number[] };
  const stuck = run.racers.map(() => 0);
  const ahead = run.racers.map(({ d }) => d > 0);
  for (let frames = MOST_S * 60; prepared.end === null; frames--) {
    if (frames <= 0) throw new Error(`Phase ${fase.id} never ended: ${game.state} at ${game.run.distance} m.`);
    driver.drive();
    report.stepMs.push(await drive.frame());
    if (game.state !== 'running') continue;
    report.overlaps += overlapsOf(run);
    run.racers.forEach((racer, i) => {
      if (!Number.isFinite(racer.d + racer.v + racer.x + racer.vx)) report.nowhere++;
      stuck[i] = racer.v < 12 ? stuck[i] + 1 / 60 : 0;
      report.longestStuck = Math.max(report.longestStuck, stuck[i]);
      const isAhead = racer.d > game.run.distance;
      if (isAhead !== ahead[i]) report.leadChanges++;
      ahead[i] = isAhead;
    });
  }
  const sum = (of: 'attacks' | 'passes' | 'givenUp') => run.racers.reduce((total, { stats }) => total + stats[of], 0);
  return {
    result: run.result(prepared.end),
    fase: prepared.fase,
    run,
    ...report,
    attacks: sum('attacks'),
    passes: sum('passes'),
    givenUp: sum('givenUp'),
  };
}

/** Back to the menu, with nothing of the fase left on the road. */
export function leaveFase({ game }: Drive): void {
  game.commands.toMenu();
}
