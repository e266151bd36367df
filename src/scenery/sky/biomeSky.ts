/** The sky of each biome, and the highway's theme as it looks from inside one. */
import type { BiomeId, HighwayTheme } from '@/track/routeModel';
import type { SkyTheme } from './skyColors';

export const BIOME_SKIES: Readonly<Record<BiomeId, SkyTheme>> = {
  velmir: { fog: 0x150c14, skyTop: 0x040309, skyHorizon: 0x3e1d26 },
  marginal: { fog: 0x0b0f17, skyTop: 0x030509, skyHorizon: 0x223046 },
  orla: { fog: 0x0a1428, skyTop: 0x020610, skyHorizon: 0x1f3a5a },
  monumental: { fog: 0x0d1528, skyTop: 0x040916, skyHorizon: 0x2d4170 },
  serra: { fog: 0x07110d, skyTop: 0x020604, skyHorizon: 0x152c25 },
  neve: { fog: 0x070b13, skyTop: 0x010208, skyHorizon: 0x0b1424 },
  // Moonlit mist: against a black one the forest has no outline.
  descida: { fog: 0x142124, skyTop: 0x03070a, skyHorizon: 0x2a4046 },
  tunel: { fog: 0x0c0f16, skyTop: 0x030409, skyHorizon: 0x1b2232 },
  ponte: { fog: 0x0a1020, skyTop: 0x02040c, skyHorizon: 0x24304e },
};

/** The snow pass is not among them: its sky is blended in by the depth of the snow. */
const SKY_BIOMES: ReadonlySet<BiomeId> = new Set(['serra', 'descida', 'tunel', 'ponte', 'velmir']);

/** The biome itself when it changes the sky, else null. */
export function biomeSkyKey(biome: BiomeId | null | undefined): BiomeId | null {
  return biome && SKY_BIOMES.has(biome) ? biome : null;
}

/** The avenue lies inside the city: it thickens the air, and keeps the highway's sky. */
function biomeSky(biome: BiomeId): Partial<SkyTheme> {
  return biome === 'velmir' ? { fog: BIOME_SKIES.velmir.fog } : BIOME_SKIES[biome];
}

const merged = new Map<string, HighwayTheme>();

/** One record for each pair, so that whoever holds it can tell that nothing changed. */
export function themeWithBiomeSky(biome: BiomeId, theme: HighwayTheme): HighwayTheme {
  const key = `${biome}|${theme.name}`;
  const overlaid = merged.get(key) ?? { ...theme, ...biomeSky(biome) };
  merged.set(key, overlaid);
  return overlaid;
}
