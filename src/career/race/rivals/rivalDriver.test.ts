/*
 * Drives a single rival through made-up races at sixty steps a second, and checks how it deals
 * with traffic, closed lanes, the player and the finish. A step moves the clock, the player and
 * the cars and clears the shared records before the rival acts, so that it sees them all at the
 * same moment. After the step a callback can count touches or change the world, for example to
 * keep the player as fast as the rival. The test of cars standing nose to tail does without a race
 * and calls the rule for overlaps directly.
 */
import { describe, expect, test } from 'vitest';
import { seededRandom } from '@/base/seededGenerators';
import { laneX } from '@/track/tuning';
import { makeFase, makeRival } from '../../rules/phaseRecord';
import { RaceContext, type RaceObstacle, Racer, RacerObstacle } from './racerRecord';
import { stepRacer } from './rivalDriver';
import { leaveOverlaps } from './rivalOverlap';

const DT = 1 / 60;

/** A rival and the player on a road with the given cars, all of which keep their speed. */
function race({ meta = 20_000, largada = 0, cars = [] as RaceObstacle[] } = {}) {
  const fase = makeFase({
    id: 'x',
    cap: 1,
    n: 1,
    tipo: 'racha',
    nome: '',
    texto: '',
    seed: 7,
    pista: { rodovia: 0 },
    vitoria: [],
    meta,
    rivais: [makeRival('Rival', 'falke8', 'bom', largada, 0.7)],
  });
  const racer = new Racer(fase, 0, 1, null);
  racer.seed(1);
  // A new racer stands in lane 0 at x = 0. Lane, goal and `x` have to be moved together, or it
  // would begin with a lane change.
  racer.lane = racer.goal = 2;
  racer.x = laneX(2);
  const player = { x: laneX(0), speed: 60, boosting: false, width: 1.9, length: 4.3 };
  const ctx = new RaceContext();
  Object.assign(ctx, { player, meta });
  // The rival's own record is in the list too, so the rules under test have to leave it out.
  ctx.cars = [...cars, racer.obs];
  const step = () => {
    ctx.t += DT;
    ctx.pd += player.speed * DT;
    // Places are relative to the player, who stays at z = 0: a car slower than the player drifts
    // towards positive z, which is behind.
    for (const car of cars) Object.assign(car, { z: car.z + (player.speed - car.speed) * DT });
    Object.assign(ctx.playerObs, { x: player.x, speed: player.speed });
    // `stepRacer` only adds to the flashes and to the contact, so they are emptied before it runs.
    ctx.flash.length = 0;
    Object.assign(ctx.contato, { dx: 0, dv: 0, hit: false });
    stepRacer(racer, ctx, DT);
  };
  const run = (seconds: number, each = () => {}) => {
    for (let t = 0; t < seconds; t += DT) {
      step();
      each();
    }
  };
  return { racer, player, ctx, run };
}

const car = (lane: number, z: number, speed: number): RaceObstacle =>
  Object.assign(new RacerObstacle({ width: 2, length: 4.6 }), { x: laneX(lane), z, speed });

/** Endless traffic: what falls behind comes again ahead, in another lane, never closing the road. */
function crowd(seed: number) {
  const random = seededRandom(seed);
  const lanes = [0, 1, 2, 3];
  // Sixteen cars from z = -40 to -550, at 18 to 26 m/s. The seed makes a crowd the same in every
  // run.
  return Array.from({ length: 16 }, (_, i) => car(lanes[Math.floor(random() * 4)], -40 - 34 * i, 18 + 8 * random()));
}

describe('a rival in traffic', () => {
  test.each([1, 2, 3, 4, 5, 6])('finds its way through crowd %i without touching anybody', (seed) => {
    const cars = crowd(seed);
    const { racer, player, run } = race({ cars });
    let touches = 0;
    let slowest = Number.POSITIVE_INFINITY;
    run(60, () => {
      // The player stays beside it, so that it is always in sight and no ghost.
      player.speed = racer.v;
      for (const other of cars) {
        // A car at z = 61 goes to -539, close to where the crowd's last car began.
        if (other.z > 60) Object.assign(other, { z: other.z - 600 });
        // The half widths of both cars add up to 1.95 m and the half lengths to 4.45. The slightly
        // shorter 4.4 below does not count cars that merely stand end to end.
        const isBeside = Math.abs(other.x - racer.x) < 1.95;
        if (isBeside && Math.abs(other.z - racer.z) < 4.4) touches++;
      }
      slowest = Math.min(slowest, racer.v);
    });
    expect(touches).toBe(0);
    expect(racer.d).toBeGreaterThan(60 * 38);
    expect(slowest).toBeGreaterThan(10);
  });

  test('keeps out of the way of whoever comes against it on a narrow road', () => {
    // A negative speed means driving towards the rival. The three begin at z = -300, -500 and
    // -560.
    const oncoming = [0, 200, 260].map((z) => car(1, -300 - z, -20));
    const { racer, player, ctx, run } = race({ cars: [...oncoming, car(2, -150, 14)] });
    ctx.narrow = () => 3.8;
    let touches = 0;
    run(14, () => {
      player.speed = racer.v;
      for (const { x, z } of ctx.cars) {
        // The rival's own record has exactly its `x`, and is left out by that.
        if (x !== racer.x && Math.abs(x - racer.x) < 1.95 && Math.abs(z - racer.z) < 4.4) touches++;
      }
    });
    expect([touches, racer.d > 14 * 25]).toEqual([0, true]);
  });

  test('behind a closed road it slows down, and does not fall asleep there', () => {
    const cars = [0, 1, 2, 3].map((lane) => car(lane, -90, 20));
    const { racer, player, run } = race({ cars });
    player.speed = 20;
    run(15);
    expect(Math.abs(racer.v - 20)).toBeLessThan(2);
    // The car in lane 3 pulls away from the others at 25 m/s, which opens one lane.
    Object.assign(cars[3], { speed: 45 });
    run(8);
    expect(racer.d).toBeGreaterThan(-cars[0].z + 160);
  });
});

test('nose to tail, the rival behind gives way, and does not push the other into the car ahead', () => {
  const truck = car(1, -4, 20);
  // The places 0 and 1 say who is in front, and so who has to give way.
  const [first, second] = [0, 1].map((place) => Object.assign(new RacerObstacle(truck.build), { place, x: truck.x }));
  Object.assign(first, { z: 0, speed: 40 });
  Object.assign(second, { z: 4, speed: 40 });
  for (const rival of [first, second]) {
    const mover = { ...rival, ...truck.build };
    expect(leaveOverlaps([truck, first, second], mover, rival.x, rival)).toBe(true);
    // Written back before the other's turn: the first goes from 0 to 0.8, and the second must then
    // leave that new place, from 4 to 5.6.
    Object.assign(rival, { z: mover.z, speed: mover.speed });
  }
  expect([first.speed, second.speed]).toEqual([20, 20]);
  expect(first.z - truck.z).toBeCloseTo(4.8);
  expect(second.z - first.z).toBeCloseTo(4.8);
});

describe('a rival and the player', () => {
  test('it never moves over into a lane where the player is alongside', () => {
    const { racer, player, run } = race({ cars: [car(2, -40, 20)] });
    player.x = laneX(1);
    const lanes = new Set<number>();
    run(1.5, () => {
      player.speed = racer.v;
      lanes.add(racer.lane);
    });
    expect(lanes.has(1)).toBe(false);
  });

  test('far behind and in time for its own race, it closes up; far away it minds neither traffic nor player', () => {
    const { racer, player, ctx, run } = race({ largada: -100, cars: [car(2, 60, 10)] });
    player.speed = 40;
    run(3);
    expect(racer.v).toBeGreaterThan(player.speed + 10);
    // More than 280 m ahead the rival coasts. It drops its sideways speed at once and returns to
    // its lane at 9 m/s, so the 2 m are gone after about 0.22 s.
    racer.d = ctx.pd + 300;
    const centre = laneX(racer.lane);
    Object.assign(racer, { x: centre + 2, vx: 3 });
    run(0.5);
    expect([racer.vx, racer.x]).toEqual([0, centre]);
  });

  test('a hard touch pushes both aside, and a rival at the wall gets away from there', () => {
    const { racer, player, ctx, run } = race();
    Object.assign(racer, { lane: 3, goal: 3, x: laneX(3) + 0.75, v: 60 });
    player.x = racer.x - 1.2;
    // This runs exactly one step, so the contact is that of the first touch.
    run(DT);
    expect(ctx.contato).toMatchObject({ hit: true });
    expect(ctx.contato.dx).toBeLessThan(0);
    expect(Math.abs(racer.prensadoV)).toBe(5);
  });

  test('over the line it keeps its time, and flashes at nobody any more', () => {
    const { racer, ctx, run } = race({ meta: 300 });
    run(12);
    const { fin } = racer;
    expect(fin).toBeGreaterThan(4);
    run(1);
    // The list is emptied before every step, so its length tells of the last one alone.
    expect([racer.fin, ctx.flash.length]).toEqual([fin, 0]);
  });
});
