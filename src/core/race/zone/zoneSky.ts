/** What a biome does to the air: its own sky, the mist of the long descent, and the night of the snow pass. */
import { Color } from 'three';
import type { Game } from '@/core/Game';
import type { LendaKind } from '@/live/legend/legendRecords';
import { biomeSkyKey, SNOW_PASS_COLOURS, themeWithBiomeSky } from '@/scenery/sky/biomeSky';
import { setSkyTheme } from '@/scenery/sky/SkyEnvironment';
import { setSkyMist } from '@/scenery/sky/skyAir';
import type { SkyTheme } from '@/scenery/sky/skyColors';
import { setBiomeSky } from '@/scenery/sky/skyNight';
import { SNOW_SKY } from '@/scenery/sky/skyThemes';
import type { BiomeId, HighwayTheme, RouteSegment } from '@/track/routeModel';

/** A smaller change of the snow is not worth painting the sky again. */
const SNOW_STEP = 0.002;

const from = new Color();
const to = new Color();

export class ZoneSky {
  /** The highway and the biome whose sky is up. */
  highway: HighwayTheme | null = null;
  skyBiome: BiomeId | null = null;
  /** The lenda whose colours are over it. */
  lendaSky: LendaKind | null = null;
  /** The snow that the sky was last painted for, and the highway's theme under it. */
  neveSkyK = 0;
  neveTheme: HighwayTheme | null = null;
  readonly snowColours = { ...SNOW_PASS_COLOURS };
}

export function resetZoneSky({ zone, env }: Game): void {
  zone.sky.skyBiome = null;
  zone.sky.neveSkyK = 0;
  setBiomeSky(env, null);
}

/** After the highway has set its own colours. */
export function updateZoneSky(game: Game, segment: RouteSegment, highwayTheme: HighwayTheme): void {
  const { env, route, worldDistance } = game;
  const { sky } = game.zone;
  const biome = biomeSkyKey(segment.biome);
  const lendas = game.lenda.inst;
  const lenda = lendas?.skyKey ?? null;
  setSkyMist(env, route.mistAt(worldDistance));
  const lendaTurns = lenda !== sky.lendaSky;
  if (biome !== sky.skyBiome || lendaTurns || highwayTheme !== sky.highway) {
    sky.highway = highwayTheme;
    sky.skyBiome = biome;
    sky.lendaSky = lenda;
    const theme = themeInside(biome, highwayTheme);
    setSkyTheme(env, lendas?.skyTheme(theme) ?? theme);
  }
  followSnow(game, route.neveAt(worldDistance), highwayTheme, lendaTurns);
}

function themeInside(biome: BiomeId | null, theme: HighwayTheme): HighwayTheme {
  return biome ? themeWithBiomeSky(biome, theme) : theme;
}

/** Under a lenda only the snow's own lights show; its colours come back when the lenda has gone (`lendaTurns`). */
function followSnow({ zone: { sky }, env }: Game, snow: number, highwayTheme: HighwayTheme, lendaTurns: boolean): void {
  const change = Math.abs(snow - sky.neveSkyK);
  const settled = change > 0 && (snow === 0 || snow === 1);
  const returns = lendaTurns && snow > 0;
  if (!returns && change <= SNOW_STEP && !settled && (snow === 0 || highwayTheme === sky.neveTheme)) return;
  sky.neveSkyK = snow;
  sky.neveTheme = highwayTheme;
  const theme = themeInside(sky.skyBiome, highwayTheme);
  if (!sky.lendaSky) setSkyTheme(env, snow > 0 ? underSnow(sky, theme, snow) : theme, !lendaTurns);
  setBiomeSky(env, snow > 0 ? SNOW_SKY : null, snow);
}

function underSnow({ snowColours }: ZoneSky, theme: SkyTheme, snow: number): SkyTheme {
  const { fog, skyTop, skyHorizon } = SNOW_PASS_COLOURS;
  snowColours.fog = blend(theme.fog, fog, snow);
  snowColours.skyTop = blend(theme.skyTop, skyTop, snow);
  snowColours.skyHorizon = blend(theme.skyHorizon, skyHorizon, snow);
  return snowColours;
}

function blend(a: number, b: number, share: number): number {
  return from.setHex(a).lerp(to.setHex(b), share).getHex();
}
