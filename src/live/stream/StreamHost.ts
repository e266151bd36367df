/** What the runtime of a live sees of the game, and what it may do to it. */
import type { Object3D, Scene } from 'three';
import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { rq } from '@/core/graphics/GraphicsState';
import { showToast } from '@/hud/race/Notices';
import { addBoost } from '@/player/carNitro';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { setStreamerSky } from '@/scenery/sky/skyNight';
import type { SkyTint } from '@/scenery/sky/skyThemes';
import { heliOn } from '@/shell/launch/launchSwitches';
import { distanceRamp } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { type LiveCallAnswer, liveCall, liveCalm } from '@/traffic/police/liveCommands';
import { fireworkBoom } from '../mods/liveCues';

export interface StreamHost {
  readonly scene: Scene;
  readonly skyGroup: Object3D;
  setSky(sky: SkyTint | null): void;
  /** A trail behind the player's car in the place of its own; null gives that back. */
  lendTrail(id: string | null): void;
  /** Compiles its shaders before anybody sees it. */
  prepare(object: Object3D): void;
  boom(): void;
  cars(): readonly TrafficVehicle[];
  /** Metres of road that have passed under the car. */
  distance(): number;
  /** The device draws little. */
  isLow(): boolean;
  /** Names may hang over cars. */
  namesAllowed(): boolean;
  addNitro(bottles: number): void;
  policeCall(): LiveCallAnswer;
  policeCalm(): void;
  policeChasing(): boolean;
  procBlitz(): boolean;
  /** Answers whether there is a helicopter to come. */
  heliSummon(): boolean;
  toast(message: Markup): void;
}

export function streamHost(game: Game): StreamHost {
  const { env, effects, player, police, traffic } = game;
  return {
    scene: game.scene,
    skyGroup: env.group,
    setSky: (sky) => setStreamerSky(env, sky),
    lendTrail(id) {
      effects.trail.lent = id;
    },
    prepare: (object) => void prepareObject(game.renderer, object),
    boom: () => fireworkBoom(game.audio),
    cars: () => traffic.cars,
    distance: () => game.worldDistance,
    isLow: () => rq(game) === 'low',
    namesAllowed: () => game.settings.tagShow !== 'none',
    addNitro: (bottles) => addBoost(player, bottles),
    policeCall: () => liveCall(police, traffic, player, distanceRamp(game.run.distance)),
    policeCalm: () => void liveCalm(police, traffic),
    policeChasing: () => police.status === 'pursuit',
    procBlitz: () => game.commands.procBlitz(),
    heliSummon() {
      if (heliOn()) game.heli?.summon();
      return heliOn() && game.heli !== null;
    },
    toast: (message) => showToast(game.hud, message),
  };
}
