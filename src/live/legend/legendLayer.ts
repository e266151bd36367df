/** Joins the lendas to the game: what they see of a run, and what they may do to it. */
import { type Material, Mesh, type Object3D } from 'three';
import { lenda } from '@/account/client/runReports';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { glitchEnd } from '@/online/relay/clientMessages';
import { setLightDim, setLightsOff } from '@/player/carLights';
import { warmSample } from '@/render/batch/gameBatchers';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { setCursed } from '@/road/world/roadLook';
import { setLenda } from '@/scenery/sky/legendSky';
import { a11yState } from '@/shell/a11y/a11yState';
import { liveGraph } from '@/sound/contextLife';
import { duckMusic } from '@/sound/music/MusicMixer';
import { cough, setCarDuck } from '@/sound/soundCore';
import { LendaDirector, type LendaHost } from './LendaDirector';

/** Without a driver that compiles in the background: one program a frame. */
const PREPARE_MS = 3000;

export function createLendas(game: Game): LendaDirector {
  return new LendaDirector(lendaHost(game));
}

/**
 * Apart from `scene`, each member is a function, so settings, traffic and audio are read at the
 * moment of the call. The objects unpacked from `game` here are kept as long as the host, so
 * replacing one of them on `game` later would go unnoticed.
 */
function lendaHost(game: Game): LendaHost {
  const { account, audio, player, powers, settings, world } = game;
  return {
    scene: game.scene,
    calm: () => a11yState.photo || a11yState.reduceMotion,
    low: () => settings.quality === 'low' || world.lowScenery,
    isRoofed: (d) => isRoofed(game, d),
    ticket: () => account.runs.papers.ticket,
    loggedIn: () => account.loggedIn,
    api: (act, ticket, due) => lenda(account, act, ticket, due),
    toast: (message) => showToast(game.hud, message),
    setLenda: (kind, amount, curse) => setLenda(game.env, kind, amount, curse),
    curseTunnels: (k) => setCursed(world, k),
    // A power can keep the lights off too: when a lenda passes false, they still stay off if
    // `powers.lightsOff` holds at this call.
    lightsFail: (dark) => setLightsOff(player, dark || powers.lightsOff),
    lightDim: (level) => setLightDim(player, level),
    cough: (ms) => cough(audio, ms),
    cars: () => game.traffic.cars,
    prepare: (object) => prepareObject(game.renderer, object, PREPARE_MS, { framewise: true }),
    warmGhosts: (material) => warmGhosts(game, material),
    mpEnd: (key, gems) => glitchEnd(game.mp, key, gems),
    context: () => audio.context,
    output: () => liveGraph(audio)?.buses.fx ?? null,
    duckMusic: (level) => duckMusic(game.music, level),
    carDuck: (level) => setCarDuck(audio, level),
    radioOn: () => settings.policeRadio && settings.sound,
  };
}

/**
 * `d` is the run's distance, and the route has its own: with a `wdOffset` of 2000, 500 is looked
 * up at 2500. `ensure` comes before `segmentAt`, since scenery asks about road well ahead of the
 * player.
 */
function isRoofed({ route, run }: Game, d: number): boolean {
  const at = d + run.wdOffset;
  route.ensure(at);
  return route.segmentAt(at).type === 'tunnel';
}

/** Opens the batches that ghostly traffic is drawn with, from one car of each kind on the road. */
function warmGhosts({ traffic, batches }: Game, material: Material): void {
  const kinds = new Set<string>();
  for (const { kind, build } of traffic.cars) {
    // A hidden or detached car is passed over before its kind is noted, so a later one of that
    // kind can still be the sample.
    if (kinds.has(kind) || !build.group.visible || !build.group.parent) continue;
    kinds.add(kind);
    dressedIn(material, build.group, () => warmSample(batches.traffic, build.group));
  }
}

/**
 * `action` has to finish before it returns, as the meshes get their own materials back right after
 * it. A list of materials is swapped for a new one of equal length, because geometry groups pick
 * by index, and the original list stays untouched for the way back.
 */
function dressedIn(material: Material, car: Object3D, action: () => void): void {
  const worn = new Map<Mesh, Mesh['material']>();
  car.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    worn.set(node, node.material);
    node.material = Array.isArray(node.material) ? node.material.map(() => material) : material;
  });
  action();
  for (const [mesh, own] of worn) mesh.material = own;
}
