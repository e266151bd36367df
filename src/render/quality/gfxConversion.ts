/**
 * The presets were once heavier. This converts a device's records from those days, once: whoever had chosen a look
 * keeps that look, and everyone else gets the lighter presets.
 */
import { isOneOf, oneOf } from '@/base/fields';
import { readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { isTouchFirst } from '@/shell/device';
import { loadGfx, saveGfx } from '@/shell/settings/preferences';
import { SETTINGS_KEY } from '@/shell/settings/settings';
import { storedQuality, VERSION_MARKS } from '@/shell/settings/settingsFields';
import {
  differingKeys,
  GFX_KEYS,
  type GfxOptions,
  gfxPreset,
  ULTRA_LEVELS,
  type UltraLevel,
  withOverrides,
} from './gfxPresets';

export const ULTRA_LEVEL_KEY = 'corvena.gfxTier2';
const EARLIER_LEVEL_KEY = 'corvena.gfxTier';
const CONVERTED = { key: 'corvena.gfxNiveis', mark: '2' } as const;

/** When a write fails the mark stays unset, and the next start tries again. */
export function convertEarlierGfx(): void {
  if (readText(CONVERTED.key) === CONVERTED.mark || !convertRecords()) return;
  removeKey(EARLIER_LEVEL_KEY);
  writeText(CONVERTED.key, CONVERTED.mark);
}

/** Answers whether everything that had to be written was. */
function convertRecords(): boolean {
  const settings = readRecord(SETTINGS_KEY);
  const earlierTier = storedQuality(settings);
  if (earlierTier === null || earlierTier === 'low') return true;

  const prefs = loadGfx();
  const earlierLevel = earlierTier === 'high' ? oneOf(readText(EARLIER_LEVEL_KEY), ULTRA_LEVELS, 'off') : 'off';
  const preset = earlierPreset(earlierTier, earlierLevel);
  const look = withOverrides(preset, prefs.o, true);
  const customised = settings.qualityAuto === false && differingKeys(look, preset).length > 0;

  const level = earlierTier === 'high' ? levelThatKeepsTheLook(earlierLevel, customised) : 'off';
  const isTodaysHigh = customised && differingKeys(look, gfxPreset('high')).length === 0;
  const tier = isTodaysHigh ? 'high' : earlierTier;
  const overridden = customised || level !== 'off' ? differingKeys(look, gfxPreset(tier, level)) : [];
  prefs.o = Object.fromEntries([
    ...Object.entries(prefs.o).filter(([key]) => !isOneOf(key, GFX_KEYS)),
    ...overridden.map((key) => [key, look[key]]),
  ]);

  return (
    saveGfx(prefs) &&
    (level === 'off' || writeText(ULTRA_LEVEL_KEY, level)) &&
    (tier === earlierTier || writeJson(SETTINGS_KEY, { ...settings, quality: tier, qv: VERSION_MARKS.qv }))
  );
}

function levelThatKeepsTheLook(earlierLevel: UltraLevel, customised: boolean): UltraLevel {
  if (earlierLevel !== 'off') return 'extreme';
  return customised ? 'ultra' : 'off';
}

/** Each earlier preset is close to the one that now stands a step above it. */
function earlierPreset(tier: 'medium' | 'high', level: UltraLevel): GfxOptions {
  if (tier === 'medium') return { ...gfxPreset('high'), aa: isTouchFirst() ? '2' : '4', event: 'full' };
  if (level === 'off') return gfxPreset('high', 'ultra');
  const extreme = gfxPreset('high', 'extreme');
  return level === 'ultra' ? extreme : { ...extreme, scale: '150', ssr: 'hq' };
}
