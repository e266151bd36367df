/**
 * The night around the road: fog, two lights, and everything in the sky. Highway, night theme, biome and weather are
 * independent inputs that may change in any order. This is the state; `skyAir`, `skyLights` and `skyNight` take those
 * inputs, and `skyColors` mixes what they come to.
 */
import { Color, DirectionalLight, FogExp2, Group, HemisphereLight, type Scene } from 'three';
import type { LendaKind } from '@/live/legend/legendRecords';
import type { GfxOptions } from '@/render/quality/gfxPresets';
import type { AmbienteLevel } from '@/scenery/ambiente';
import { onA11yChange } from '@/shell/a11y/a11yState';
import { LowSky, syncLowSky } from './objects/lowSky';
import { ShootingStars } from './objects/ShootingStars';
import {
  buildBright,
  buildDome,
  buildGround,
  buildHaze,
  buildMoon,
  buildStars,
  Skyline,
  type StarCloud,
} from './objects/skyObjects';
import { SkyFx } from './SkyFx';
import { mixFogColor } from './skyAir';
import { aimSkyColors, easeSkyColors, paintDome, SkyColors, type SkyTheme } from './skyColors';
import { LIGHTS } from './skyLights';
import { applyNight } from './skyNight';
import type { EventSky, NightSky, SkyTint } from './skyThemes';
import { PLAIN_NIGHT, STAR_SHARES, STARS } from './skyTuning';

/** Levels from 0 to 1, set by the game as the road and the weather change. */
class SkyWeather {
  rain = 0;
  /** Follows the rain: hides moon and stars, and greys the dome. */
  overcast = 0;
  mist = 0;
  /** The thick fog of a roadblock in the mountain pass. */
  dense = 0;
  tunnel = 0;
  /** Lightning. */
  flash = 0;
}

/** What a haunted road does to the night; `setLenda` writes it. */
class SkyLenda {
  /** How much denser the fog is. */
  lendaFog = 0;
  /** From 0 to 1: the false colours of a glitch. */
  lendaTint = 0;
  /** From 0 to 1: how far it has put out moon and stars. */
  lendaDark = 0;
  /** The lenda that is strong enough to put out moon and stars. */
  lendaHide: LendaKind | null = null;
}

export class SkyEnvironment {
  /** The root of every sky object; the game adds it to its scene once. */
  readonly group = new Group();
  readonly fog = new FogExp2(0);
  readonly background = new Color();
  readonly colors = new SkyColors();
  readonly weather = new SkyWeather();
  readonly lenda = new SkyLenda();
  /** Written by the game: the mountain highway is on screen. */
  serraSky = false;
  view: GfxOptions['view'];
  micro = false;

  readonly hemi = new HemisphereLight(LIGHTS.hemi.sky, LIGHTS.hemi.ground, LIGHTS.hemi.intensity);
  readonly moonLight = new DirectionalLight(PLAIN_NIGHT.moonLight.color, PLAIN_NIGHT.moonLight.intensity);
  studioBoost = false;
  /** Factors that a menu scene puts on the two lights, and how much of its sirens' colours is in the air. */
  readonly lobbyK = { hemi: 1, moon: 1, red: 0, blue: 0 };

  /** Tonight's theme and its effects. */
  night: NightSky | null = null;
  /** Tonight's theme is a holiday's or the server's choice, and so goes before `ev`, the sky of the running event. */
  nightOwn = false;
  ev: EventSky | null = null;
  /** The golden sky of the 500 km event, which goes before all of these. */
  e5Ev: SkyTint | null = null;
  /** What the viewers of a live have made of the sky. It goes before everything. */
  stEv: SkyTint | null = null;
  readonly skyFx = new SkyFx();
  readonly meteors = new ShootingStars();
  /** The sky of the biome being crossed, its weight from 0 to 1, and its effects. */
  bioCfg: NightSky | null = null;
  bioK = 0;
  readonly bioFx = new SkyFx();

  /** Dome, ground and small stars: what the merged sky of low quality stands in for. */
  readonly skyFull = new Group();
  readonly lowSky: LowSky | null;
  readonly skyMesh = buildDome();
  /** Whatever hangs on the dome, but for the biome's effects. */
  readonly hung = new Group();
  readonly moonSprite = buildMoon();
  readonly haze = buildHaze();
  readonly starsPts: StarCloud;
  readonly bright: StarCloud;
  readonly skyline: Skyline;

  /** `lowQ` is the low quality setting; it holds for the sky's whole life. */
  constructor(
    scene: Scene,
    readonly lowQ: boolean,
  ) {
    this.view = lowQ ? 'near' : 'mid';
    // These three draw from one generator, in this order.
    const counts = lowQ ? STARS.low : STARS.full;
    this.starsPts = buildStars(Math.round(STAR_SHARES.capacity * counts.small));
    this.bright = buildBright(counts.bright);
    this.skyline = new Skyline();

    this.moonLight.position.set(...LIGHTS.moonFrom);
    this.hung.add(this.moonSprite, this.meteors.group, this.skyFx.group);
    this.skyMesh.add(this.hung, this.bioFx.group);
    this.skyFull.add(this.skyMesh, buildGround(), this.starsPts);
    this.group.add(this.hemi, this.moonLight, this.skyFull, this.bright, this.skyline.mesh, this.haze);
    this.lowSky = lowQ ? new LowSky(this) : null;
    scene.fog = this.fog;
    scene.background = this.background;

    applyNight(this);
    paintDome(this);
    mixFogColor(this);
    onA11yChange(() => {
      if (this.night) applyNight(this);
    });
  }
}

/** Once per simulation step. */
export function updateSky(env: SkyEnvironment, dt: number): void {
  env.meteors.update(dt);
  env.skyFx.update(dt);
  env.bioFx.update(dt);
  easeSkyColors(env, dt);
  mixFogColor(env);
  if (env.lowSky) syncLowSky(env, env.lowSky);
}

/** The colours of the highway. They ease in over a few seconds unless `instant`. */
export function setSkyTheme(env: SkyEnvironment, theme: SkyTheme, instant = false): void {
  aimSkyColors(env, theme, instant);
}

export function setSkylineLevel({ skyline, group }: SkyEnvironment, level: AmbienteLevel): void {
  if (level === skyline.level) return;
  skyline.setLevel(level);
  if (level === 'off') group.remove(skyline.mesh);
  else group.add(skyline.mesh);
}
