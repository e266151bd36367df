/** The sky of each biome, and the highway's theme as it looks from inside one. */
import type { BiomeId, HighwayTheme } from '@/track/routeModel';
import type { SkyTheme } from './skyColors';

/** What a biome changes in the highway's sky, or null. */
const BIOME_SKIES: Readonly<Record<BiomeId, Partial<SkyTheme> | null>> = {
  // Inside the city it thickens the air alone.
  velmir: { fog: 0x150c14 },
  marginal: null,
  orla: null,
  monumental: null,
  serra: { fog: 0x07110d, skyTop: 0x020604, skyHorizon: 0x152c25 },
  // `SNOW_PASS_COLOURS` come with the snow instead.
  neve: null,
  // Half as light, the upper half of the picture would be one black, without mountains or lamp posts.
  descida: { fog: 0x101a18, skyTop: 0x040806, skyHorizon: 0x243430 },
  tunel: { fog: 0x0c0f16, skyTop: 0x030409, skyHorizon: 0x1b2232 },
  ponte: { fog: 0x0a1020, skyTop: 0x02040c, skyHorizon: 0x24304e },
};

/** Blended in by the depth of the snow. */
export const SNOW_PASS_COLOURS: SkyTheme = { fog: 0x070b13, skyTop: 0x010208, skyHorizon: 0x0b1424 };

/** The biome itself when it changes the sky, else null. */
export function biomeSkyKey(biome: BiomeId | null | undefined): BiomeId | null {
  return biome && BIOME_SKIES[biome] ? biome : null;
}

const merged = new Map<string, HighwayTheme>();

/** One record for each pair, so that whoever holds it can tell that nothing changed. */
export function themeWithBiomeSky(biome: BiomeId, theme: HighwayTheme): HighwayTheme {
  const key = `${biome}|${theme.name}`;
  const overlaid = merged.get(key) ?? { ...theme, ...BIOME_SKIES[biome] };
  merged.set(key, overlaid);
  return overlaid;
}
