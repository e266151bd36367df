/**
 * Makes the parts of the game that need the canvas, the settings or one another, each before the first one that needs
 * it. No frame runs until `start`.
 */
import { elById } from '@/base/dom/elements';
import { sleep } from '@/base/frames';
import { setChromeEnv } from '@/cars/paint/specialPaints';
import { setLiteFog } from '@/cars/traffic/fogThinning';
import { showToast } from '@/hud/race/Notices';
import { InputHub } from '@/player/input/InputHub';
import { mountCar } from '@/player/model/carModelSlot';
import { PlayerCar } from '@/player/PlayerCar';
import { GameRenderer } from '@/render/GameRenderer';
import { gfxNow } from '@/render/quality/gfxOptions';
import { bakeNightEnv, bakeShowroomEnv, LOW_ENV_TEXELS, NIGHT_ENV } from '@/render/surfaces/envMaps';
import { WorldStreamer } from '@/road/world/WorldStreamer';
import { paintStreet } from '@/scenery/city/StreetKit';
import { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { isTouchFirst } from '@/shell/device';
import { trHtml } from '@/shell/text/texts';
import { createAudio } from '../audio/createAudio';
import { createCopRadio } from '../audio/policeRadio';
import { EnfeitesControls } from '../car/EnfeitesControls';
import { RaceEffects } from '../effects/RaceEffects';
import type { Features } from '../Features';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { roadAnisotropy } from '../graphics/applyOptions';
import { rq } from '../graphics/GraphicsState';
import { settleQuality } from '../graphics/graphicsChanges';
import { WeatherState } from '../race/zone/weather';
import { Batches } from './sceneWiring';

const CHROME_ENV_TEXELS = 192;

/**
 * Reads the quality in the settings, while the renderer and the lite fog are given rq(game)
 * instead.
 */
const isLow = (game: Game): boolean => game.settings.quality === 'low';

/** Between the long steps the boot screen gets to move. */
export async function furnishGame(game: Game, createFeatures: (game: Game) => Features): Promise<void> {
  // Writes the parts onto the game object itself, so every later factory finds them there.
  // Partial<Game> lets the compiler accept an incomplete set, and nothing checks that a part has
  // been added before a factory reads it: the order of the calls below is the only guarantee.
  const add = (parts: Partial<Game>) => Object.assign(game, parts);
  add({ renderer: createRenderer(game) });
  settleQuality(game);
  await sleep(0);
  add({ env: createSky(game) });
  await sleep(0);
  paintStreet(isLow(game));
  await sleep(0);
  add({ world: createWorld(game) });
  await sleep(0);
  add({ player: createPlayer(game) });
  add({ effects: new RaceEffects(isLow(game)), weather: new WeatherState(isLow(game)) });
  // Batches reads game.world in its constructor, so the world has to be added before this.
  add({ batches: new Batches(game), audio: createAudio(game) });
  // A separate add, because the values of an object literal are worked out before Object.assign
  // runs: the radio and the enfeites read game.audio, which would still be missing if they were
  // made in the call above.
  add({ copRadio: createCopRadio(game.audio, game.music), enfeites: createEnfeites(game), input: createInput(game) });
  add(createFeatures(game));
}

function createRenderer(game: Game): GameRenderer {
  setLiteFog(rq(game) === 'low');
  return new GameRenderer(game.canvas, rq(game), game.scene, game.rig.camera);
}

function createSky(game: Game): SkyEnvironment {
  // The intensity is set at once, but the environment map that it scales arrives later, when
  // bakeNight is through.
  game.scene.environmentIntensity = NIGHT_ENV.intensity;
  bakeReflections(game);
  return new SkyEnvironment(game.scene, isLow(game));
}

/** What the surfaces of the game reflect. */
function bakeReflections(game: Game): void {
  const { renderer } = game.renderer;
  // Not awaited. The promise is kept for whoever needs the finished reflections, and since
  // bakeNight sleeps before it bakes, the rest of createSky runs first.
  game.warm.envReady = bakeNight(game);
  // The quality is asked when the callback runs, not here, so a bake after a change of quality
  // gets the matching size: LOW_ENV_TEXELS on low, otherwise 192.
  setChromeEnv(() => bakeShowroomEnv(renderer, isLow(game) ? LOW_ENV_TEXELS : CHROME_ENV_TEXELS));
}

async function bakeNight(game: Game): Promise<void> {
  // Low quality is tested first, so a touch device on low gets LOW_ENV_TEXELS, and touchTexels
  // only on a higher quality.
  const texels = isLow(game) ? LOW_ENV_TEXELS : isTouchFirst() ? NIGHT_ENV.touchTexels : NIGHT_ENV.texels;
  await sleep(0);
  game.scene.environment = await bakeNightEnv(game.renderer.renderer, texels);
}

function createWorld(game: Game): WorldStreamer {
  return new WorldStreamer(game.route, isLow(game), roadAnisotropy(game));
}

function createPlayer({ look }: Game): PlayerCar {
  const player = new PlayerCar();
  mountCar(player, look, { headlight: gfxNow.lights === 'on', deferred: true });
  return player;
}

function createInput(game: Game): InputHub {
  const input = new InputHub(elById('controls'));
  // The hint is shown once: after the toast the handler removes itself. A cancel outside a running
  // race returns before that, so it does not use the hint up.
  input.onMultiCancel = () => {
    if (game.state !== 'running') return;
    showToast(game.hud, trHtml('race.threeFingers'));
    input.onMultiCancel = null;
  };
  return input;
}

function createEnfeites(game: Game): EnfeitesControls {
  const { audio, player, settings } = game;
  return new EnfeitesControls({ audio, player, opts: settings, racing: () => isDriving(game) });
}
