// Weather and seasons in the real game, one picture after another in the same page. It takes the parameters of the
// scene `game` for the place, the date and the event; the tier is that of the first picture.
import { Mesh, Vector3 } from 'three';
import type { Game } from '@/core/Game';
import { toMenu } from '@/flow/run/returnToMenu';
import { WitherFx } from '@/live/wither/WitherFx';
import { snapRig } from '@/player/camera/CameraRig';
import { CriancasDecor } from '@/scenery/seasons/criancas/CriancasDecor';
import { HalloweenDecor } from '@/scenery/seasons/halloween/HalloweenDecor';
import { makeDecor } from '@/scenery/seasons/makeDecor';
import type { VisitSchedule } from '@/scenery/seasons/visits';
import { setA11y } from '@/shell/a11y/a11yState';
import { storeCalendar } from '../../game/calendar';
import { Drive } from '../../game/Drive';
import { enterRace } from '../../game/race';
import { type Scene, SceneParams } from '../../scene';

const SETTLED_RACE_S = 31;

function decorOf<Decor>({ season }: Game, kind: abstract new (...args: never[]) => Decor): Decor {
  if (season.decor instanceof kind) return season.decor;
  throw new Error('This moment belongs to another event.');
}

function summon({ run }: Game, { schedule }: { schedule: VisitSchedule }): void {
  run.raceTime = SETTLED_RACE_S;
  schedule.next = 0;
}

function jumpTo(game: Game, distance: number): void {
  game.worldDistance = game.run.distance = distance;
  snapRig(game.rig, game.player);
}

let wither: WitherFx | undefined;

/** Each ends a few frames early, for those that drawing the picture takes. */
const MOMENTS: Readonly<Record<string, (drive: Drive, game: Game) => Promise<void>>> = {
  async road(drive, { world }) {
    await drive.advance(1);
    // The road's shader samples leave after some drawn frames, and none has been drawn so far.
    while (world.warm.samples) await drive.frame(true);
  },
  async menu(drive, game) {
    game.canvas.style.zIndex = '';
    await drive.advance(3);
  },
  async rain(drive, game) {
    game.route.rains.splice(0, Infinity, [game.worldDistance - 1000, game.worldDistance + 1000]);
    game.weather.rainK = game.weather.roadWet = 1;
    await drive.advance(1);
  },
  async snow(drive, game) {
    if (!game.route.neve) throw new Error('The snow pass is switched off.');
    while (game.route.neves.length === 0) game.route.ensure(game.route.cursor);
    jumpTo(game, game.route.neves[0][0] + 500);
    await drive.advance(1.5);
  },
  async ghost(drive, game) {
    const { ghost } = decorOf(game, HalloweenDecor);
    summon(game, ghost);
    await drive.until(() => ghost.root.visible && ghost.root.position.z < -3, 5);
  },
  async witch(drive, game) {
    summon(game, decorOf(game, HalloweenDecor).moonWitch);
    await drive.advance(3.4);
  },
  async boo(drive, game) {
    const { peek } = decorOf(game, HalloweenDecor);
    summon(game, peek);
    await drive.advance(0.1);
    await drive.until(() => !peek.root.visible || peek.root.position.z > -24, 5);
  },
  async bats(drive, game) {
    game.run.raceTime = SETTLED_RACE_S;
    game.zone.tunnelK = 1;
    await drive.advance(1);
  },
  async rider(drive, game) {
    const riders = decorOf(game, HalloweenDecor).riders?.riders ?? [];
    const inView = ({ parent }: (typeof riders)[number]['mesh']) =>
      game.traffic.cars.some(
        ({ build, x, z }) => build.group === parent && Math.abs(z + 9) < 2 && Math.abs(x - game.player.x) > 3,
      );
    await drive.until(() => riders.some(({ mesh }) => inView(mesh)), 30);
  },
  lightning: (drive) => drive.until(({ env }) => env.weather.flash > 0.7, 45),
  async grin(drive, game) {
    await drive.advance(1);
    decorOf(game, HalloweenDecor).grin = 1;
  },
  async balloon(drive, game) {
    const { balloon } = decorOf(game, CriancasDecor);
    summon(game, balloon);
    await drive.until(() => balloon.root.visible && balloon.root.position.z > -55, 10);
  },
  async wither(drive, game) {
    await drive.advance(1);
    wither ??= new WitherFx(game.audio);
    while (wither.level < 1) wither.update(0.1, true);
    game.canvas.style.zIndex = '';
  },
};

/** `moment=road@pumpkin`: from the barrier, at the next piece of the decoration in that material. */
function lookAtVerge({ rig, world }: Game, paint: string): void {
  const spot = new Vector3();
  for (const { group } of world.chunks.values()) {
    const mesh = group.getObjectByName(paint);
    if (!(mesh instanceof Mesh) || group.position.z > 0) continue;
    spot.fromBufferAttribute(mesh.geometry.attributes.position, 0).add(group.position);
    break;
  }
  const pos = spot.clone().add(new Vector3(-1.6 * Math.sign(spot.x), 0.9, 4.5));
  rig.override = { pos, look: spot, fov: 50, hard: true };
}

let booted: Drive | undefined;

let reusable = true;

/**
 * `shot=halloween:witch:calm:tier=low` stands for an event, a moment and any further parameters at once, so that one
 * sheet can mix them freely. After a shot marked `last` the game boots anew, as another tier needs.
 */
function unpack({ query }: SceneParams): SceneParams {
  const [event, moment = 'road', ...more] = query.get('shot')?.split(/:(?!\d)/) ?? [];
  const packed = event ? [`event=${event}`, `moment=${moment}`, ...more] : [];
  return new SceneParams(new URLSearchParams([...packed, query].join('&')));
}

async function dress(drive: Drive, params: SceneParams): Promise<void> {
  const { game } = drive;
  wither?.reset();
  game.rig.override = null;
  game.canvas.style.zIndex = '9999';
  setA11y('photo', params.flag('calm'));
  setA11y('motion', params.flag('calm') ? 'on' : 'off');
  storeCalendar(params);
  game.season.makeDecor = makeDecor;
  toMenu(game);
  await drive.advance(0.1);
}

export default {
  about: `Weather and seasons in the real game: event, date, moment (${Object.keys(MOMENTS).join(', ')}), calm`,
  get reusable() {
    return reusable;
  },
  async show(packed) {
    const params = unpack(packed);
    reusable = !params.flag('last');
    booted ??= await Drive.boot(params);
    const { game } = booted;
    await dress(booted, params);
    if (params.text('moment', '') !== 'menu') await enterRace(booted, params);
    const [moment, close] = params.text('moment', 'road').split('@');
    await booted.advance(0.1);
    await MOMENTS[moment](booted, game);
    if (close) {
      game.player.speed = 0;
      lookAtVerge(game, close);
    }
    return booted.draw();
  },
} satisfies Scene;
