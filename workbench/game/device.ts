// Makes the game believe that it runs on a given device, with given settings and a given car.
import { readRecord, readText, writeJson, writeText } from '@/base/storage';
import { replaceLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { ONBOARD_KEY, saveOnboardState, veteranState } from '@/coach/onboardState';
import type { Game } from '@/core/Game';
import { applyEngineSound } from '@/garage/look/engineKits';
import { setLook } from '@/player/model/carModelSlot';
import { setGfxUltra, setMicro, setUltraCapable } from '@/render/quality/gfxOptions';
import { GAME_VERSION } from '@/shell/buildSettings';
import { SETTINGS_KEY } from '@/shell/settings/settings';
import { VERSION_MARKS } from '@/shell/settings/settingsFields';
import type { SceneParams } from '../scene';

const QUALITY_OF_TIER = {
  micro: 'low',
  low: 'low',
  medium: 'medium',
  high: 'high',
  ultra: 'high',
  extreme: 'high',
} as const;

const tierOf = (params: SceneParams) => params.text<keyof typeof QUALITY_OF_TIER>('tier', 'medium');

/** The parameters that begin with a prefix, as a record: `set.camera=soft`, `set.threeStep=false`. */
function fieldsOf(params: SceneParams, prefix: string): Record<string, unknown> {
  const fields = [...params.query].filter(([key]) => key.startsWith(prefix));
  const parsed = (text: string): unknown =>
    /^(true|false|-?[1-9][\d.]*|0|0\.\d+)$/.test(text) ? JSON.parse(text) : text;
  return Object.fromEntries(fields.map(([key, text]) => [key.slice(prefix.length), parsed(text)]));
}

/** Before the boot. The device is wiped unless it is to `remember` the visit before, and coached only when `fresh`. */
export function storeSettings(params: SceneParams): void {
  if (!params.flag('remember')) localStorage.clear();
  const usual = { quality: QUALITY_OF_TIER[tierOf(params)], qualityAuto: false, tips: params.flag('fresh') };
  writeJson(SETTINGS_KEY, { ...readRecord(SETTINGS_KEY), ...VERSION_MARKS, ...usual, ...fieldsOf(params, 'set.') });
  if (!params.flag('fresh') && !readText(ONBOARD_KEY)) saveOnboardState(veteranState());
  if (!params.flag('fresh')) writeText('corvena.offerAuto', '1');
  if (params.flag('fresh') && !params.flag('starter')) writeJson('corvena.starter', { model: 'falke8', built: true });
  for (const [name, text] of Object.entries(fieldsOf(params, 'store.'))) writeText(`corvena.${name}`, String(text));
  if (params.flag('picked', true)) writeText('corvena.gfxPicked', 'auto');
  if (params.flag('newsSeen', true)) writeText('corvena.newsSeen', GAME_VERSION);
}

/** After the boot. The look need not be owned. */
export function poseAsDevice(game: Game, params: SceneParams): void {
  const tier = tierOf(params);
  setMicro(tier === 'micro' ? 'on' : 'off');
  setUltraCapable(true);
  setGfxUltra(tier === 'ultra' || tier === 'extreme' ? tier : 'off');
  replaceLook(game.look, sanitizeLook({ ...game.look, ...fieldsOf(params, 'look.') }, lookSwitches()));
  setLook(game.player, game.look);
  applyEngineSound(game);
}
