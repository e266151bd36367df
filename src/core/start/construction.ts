/** How the objects that need the canvas or the settings are made. */
import { elById } from '@/base/dom/elements';
import { setChromeEnv } from '@/cars/paint/specialPaints';
import { setLiteFog } from '@/cars/traffic/fogThinning';
import { showToast } from '@/hud/race/Notices';
import { InputHub } from '@/player/input/InputHub';
import { mountCar } from '@/player/model/carModelSlot';
import { PlayerCar } from '@/player/PlayerCar';
import { GameRenderer } from '@/render/GameRenderer';
import { gfxNow } from '@/render/quality/gfxOptions';
import { bakeNightEnv, bakeShowroomEnv, NIGHT_ENV } from '@/render/surfaces/envMaps';
import { WorldStreamer } from '@/road/world/WorldStreamer';
import { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { isTouchFirst } from '@/shell/device';
import { trHtml } from '@/shell/text/texts';
import { EnfeitesControls } from '../car/EnfeitesControls';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { roadAnisotropy } from '../graphics/applyOptions';
import { rq } from '../graphics/GraphicsState';

const CHROME_ENV = { lowTexels: 96, texels: 192 } as const;

const isLow = (game: Game): boolean => game.settings.quality === 'low';

export function createRenderer(game: Game): GameRenderer {
  setLiteFog(rq(game) === 'low');
  return new GameRenderer(game.canvas, rq(game), game.scene, game.rig.camera);
}

export function createSky(game: Game): SkyEnvironment {
  const { scene, renderer } = game;
  const texels = isLow(game) ? NIGHT_ENV.lowTexels : isTouchFirst() ? NIGHT_ENV.touchTexels : NIGHT_ENV.texels;
  scene.environmentIntensity = NIGHT_ENV.intensity;
  game.warm.envReady = bakeNightEnv(renderer.renderer, texels).then((map) => {
    scene.environment = map;
  });
  setChromeEnv(() => bakeShowroomEnv(renderer.renderer, isLow(game) ? CHROME_ENV.lowTexels : CHROME_ENV.texels));
  return new SkyEnvironment(scene, isLow(game));
}

export function createWorld(game: Game): WorldStreamer {
  return new WorldStreamer(game.route, isLow(game), roadAnisotropy(game));
}

export function createPlayer({ look }: Game): PlayerCar {
  const player = new PlayerCar();
  mountCar(player, look, { headlight: gfxNow.lights === 'on', deferred: true });
  return player;
}

export function createInput(game: Game): InputHub {
  const input = new InputHub(elById('controls'));
  input.onMultiCancel = () => {
    if (game.state !== 'running') return;
    showToast(game.hud, trHtml('race.threeFingers'));
    input.onMultiCancel = null;
  };
  return input;
}

export function createEnfeites(game: Game): EnfeitesControls {
  const { audio, player, settings } = game;
  return new EnfeitesControls({ audio, player, opts: settings, racing: () => isDriving(game) });
}
