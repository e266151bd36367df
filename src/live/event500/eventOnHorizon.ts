/** Brings the event into the game: its scene is built once, while there is nothing of it to see, and then fed. */
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { isLite, rq } from '@/core/graphics/GraphicsState';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { setE5Sky } from '@/scenery/sky/skyNight';
import { onIdle } from '@/shell/idleTasks';
import { playE5 } from '@/sound/cues/sceneCues';
import { e5State } from './event500State';

const BUILD = { idleWithinMs: 4000, withoutIdleMs: 1500, compileMs: 4000, retryMs: 30_000 } as const;
/** The road is on screen, with the player on it or watching. */
const ON_THE_ROAD: ReadonlySet<GameState> = new Set([
  'countdown',
  'running',
  'paused',
  'crashing',
  'busted',
  'spectating',
]);

/** Once a step. */
export function showEvent500(game: Game): void {
  const { event500, state, tick, rig, player, garage } = game;
  if (!event500.fx) {
    if (!event500.building) buildSoon(game);
    return;
  }
  const inRace = ON_THE_ROAD.has(state) && !garage.garageOpen;
  event500.fx.update(tick.liveDt, rig.camera, inRace, player.root.position.y);
}

function buildSoon(game: Game): void {
  const build = () => void buildScene(game);
  game.event500.building = true;
  if (e5State()) build();
  else onIdle(build, BUILD.idleWithinMs, BUILD.withoutIdleMs);
}

async function buildScene(game: Game): Promise<void> {
  const { event500, scene, renderer, world, audio, env } = game;
  try {
    const { Evento500Scene } = await import('./scene/Evento500Scene');
    const fx = new Evento500Scene(
      scene,
      rq(game) === 'low' || world.lowScenery || isLite(game),
      (cue, strength) => playE5(audio, cue, strength),
      (on) => setE5Sky(env, on),
    );
    // Its first look is another task's work.
    await sleep(0);
    fx.startWarm((object) => prepareObject(renderer, object, BUILD.compileMs, { level: 0, framewise: true }));
    event500.fx = fx;
  } catch (error) {
    console.warn('[evento500]', error);
    setTimeout(() => {
      event500.building = false;
    }, BUILD.retryMs);
  }
}
