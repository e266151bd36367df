// A computer driver in a race. The relay drives it itself, and judges it by the rules that hold for everybody.
import { gridSlotX } from '@/online/startGrid';
import type { ServerFrame } from '../frames/serverFrames';
import type { RaceRoad } from './RaceRoad';
import type { Racer } from './Racer';
import { SelfDrivingCar, type Temper } from './SelfDrivingCar';

export class ComputerDriver {
  private readonly car: SelfDrivingCar;

  constructor(
    readonly racer: Racer,
    road: RaceRoad,
    temper: Temper,
  ) {
    const x = gridSlotX(racer.car.entry.slot);
    this.car = new SelfDrivingCar(road, { d: racer.startD, x, seconds: 0 }, temper);
  }

  /** Drives up to this time of the race, and answers what the players are told. */
  driveTo(seconds: number, goal: number): ServerFrame<'state'> {
    const { racer, car } = this;
    car.driveTo(seconds, () => {
      racer.d = car.bot.d;
      if (car.bot.st === 'crash') racer.end('crash', car.seconds);
      else if (goal > 0 && racer.driven >= goal) racer.finish(goal, car.seconds);
      return racer.reason === null;
    });
    const st = racer.reason === 'finish' ? 'finish' : car.bot.st;
    return { t: 'state', id: racer.car.entry.id, ...car.state, st };
  }
}
