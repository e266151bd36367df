// What the other players' cars cost: a whole room that arrives at once, and strangers who come and go for hours.
import { setMpLiteAuto } from '@/render/quality/gfxOptions';
import type { SceneParams } from '../../scene';
import { realNow } from '../BenchClock';
import type { Drive } from '../Drive';
import { FullRoom, stranger } from '../FullRoom';
import { enterRace } from '../race';
import { heldBy, programWatch } from './measurements';

const FRAME_S = 1 / 60;
const OTHERS = 15;
const ARRIVAL_S = 20;
/** They come by fives, and stay until they are built and compiled, and the one in the way has been seen fading. */
const VISIT = { players: 5, mostS: 10, seenS: 0.25 } as const;

/** Names the programs that a draw had to compile, and so held up its frame. */
export function watchDraws(drive: Drive): string[] {
  const engine = drive.game.renderer.renderer;
  const { render } = engine;
  const { late, look } = programWatch(drive);
  const held: string[] = [];
  engine.render = (...args) => {
    look();
    const ready = late.length;
    render.apply(engine, args);
    look();
    held.push(...late.slice(ready));
  };
  return held;
}

/** Fifteen cars arrive in the middle of a race, one of them in the player's place. */
export async function roomArrival(drive: Drive, params: SceneParams) {
  const { game } = drive;
  const { remotes } = game;
  setMpLiteAuto(params.flag('lite'));
  game.settings.othersFade = '50';
  await enterRace(drive, params, true);
  drive.clock.realWithinFrame = true;
  const late = watchDraws(drive);
  const room = new FullRoom(
    game,
    Array.from({ length: OTHERS }, (_, nth) => stranger(nth)),
  );
  drive.beforeFrame = () => room.report(FRAME_S);
  const seen = { drawn: 0, faded: 0, built: 0, ms: [] as number[] };
  for (let frame = 0; frame < ARRIVAL_S / FRAME_S; frame++) {
    const startedAt = realNow();
    await drive.frame(true);
    seen.ms.push(realNow() - startedAt);
    seen.drawn = Math.max(seen.drawn, remotes.cars.filter(({ group }) => group.visible).length);
    seen.faded ||= Number(remotes.fades.any);
  }
  seen.built = remotes.cars.filter(({ pending }) => !pending).length;
  return { ...seen, late };
}

/** What is held after so many strangers, no two of them alike, and again after as many more. */
export async function resourcesOverStrangers(drive: Drive, params: SceneParams) {
  const { game } = drive;
  const { remotes } = game;
  const half = params.number('strangers', 600) / 2;
  game.settings.othersFade = '50';
  await enterRace(drive, params);
  drive.stopRoad();
  game.traffic.densityScale = 0;
  const room = new FullRoom(game, []);
  drive.beforeFrame = () => room.report(FRAME_S);
  let met = 0;
  const meet = async () => {
    const visitors = Array.from({ length: VISIT.players }, () => stranger(met++));
    for (const visitor of visitors) room.join(visitor);
    await drive.until(() => remotes.cars.every(({ pending }) => !pending), VISIT.mostS);
    await drive.play(VISIT.seenS);
    for (const { id } of visitors) room.leave(id);
  };
  const heldAfter = async (strangers: number) => {
    for (let count = 0; count < strangers; count += VISIT.players) await meet();
    await drive.play(2);
    // What a first collection finalises only goes with the second.
    for (let pass = 0; pass < 2; pass++) (globalThis as { gc?: () => void }).gc?.();
    const { memory } = performance as Performance & { memory?: { usedJSHeapSize: number } };
    return { ...heldBy(drive), heapMb: (memory?.usedJSHeapSize ?? 0) / 2 ** 20 };
  };
  return { before: await heldAfter(half), after: await heldAfter(half) };
}
