/** The weather at the car: it follows the route's rain and snow, eased, lets them fall, and wets the road and the sky. */
import { clamp, damp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { gfxNow } from '@/render/quality/gfxOptions';
import { setWet } from '@/road/world/roadLook';
import { setSkyRain } from '@/scenery/sky/skyAir';
import { RainFx } from '@/scenery/weather/RainFx';
import { SnowFx } from '@/scenery/weather/SnowFx';

const EASING_RATE = { rain: 1.5, snow: 6 } as const;
/** Seconds from dry to fully wet, and back. */
const ROAD = { soaksIn: 8, driesIn: 90, wetUnderSnow: 0.55 } as const;

/** In a fase of the career that has rain, from its start to its end. */
const PHASE_RAIN = 0.85;

const RAIN_DROPS = { low: 160, usual: 420 } as const;

export class WeatherState {
  readonly rain: RainFx;
  /** Made for the first road that has any. */
  snow: SnowFx | null = null;
  /** These three go from 0 to 1. */
  rainK = 0;
  snowK = 0;
  /** The water standing on the road, which outlasts the rain. Only kept where reflections can show it. */
  roadWet = 0;

  constructor(low: boolean) {
    this.rain = new RainFx(low ? RAIN_DROPS.low : RAIN_DROPS.usual);
  }
}

export function ensureSnow({ weather, settings, scene }: Game): SnowFx {
  weather.snow ??= new SnowFx(settings.quality === 'low');
  scene.add(weather.snow.points);
  return weather.snow;
}

export function resetWeather({ weather }: Game): void {
  weather.rainK = weather.snowK = weather.roadWet = 0;
}

export function updateWeather(game: Game, dt: number): void {
  const { weather, route, worldDistance, careerRun } = game;
  const rain = careerRun.crStart?.fase.pista.chuva ? PHASE_RAIN : route.rainAt(worldDistance);
  weather.rainK = damp(weather.rainK, rain, EASING_RATE.rain, dt);
  weather.snowK = damp(weather.snowK, route.neveAt(worldDistance), EASING_RATE.snow, dt);
  setSkyRain(game.env, weather.rainK);
  setWet(game.world, Math.max(wetRoad(game, dt), ROAD.wetUnderSnow * weather.snowK));
  letFall(game, dt);
}

function letFall({ weather, zone, player, powers }: Game, dt: number): void {
  const outdoors = 1 - zone.tunnelK;
  weather.rain.update(dt, weather.rainK * outdoors, player.speed);
  weather.snow?.update(dt, weather.snowK * outdoors, player.speed, player.x, !powers.lightsOff);
}

/** Answers how wet the asphalt looks. */
function wetRoad({ weather, renderer, zone }: Game, dt: number): number {
  const soaked = clamp(weather.rainK, weather.roadWet - dt / ROAD.driesIn, weather.roadWet + dt / ROAD.soaksIn);
  weather.roadWet = gfxNow.ssr === 'off' ? 0 : soaked;
  renderer.roadWet = weather.roadWet * (1 - zone.tunnelK);
  return Math.max(weather.rainK, weather.roadWet);
}
