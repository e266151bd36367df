/** Keeps the current look on the device, and for every model the paint and parts that it last wore. */
import { asRecord, isRecord } from '@/base/fields';
import { readJson, readRecord, readText, writeJson, writeText } from '@/base/storage';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { lookParts } from '@/cars/owned/pageLooks';
import { type CarLook, LOOK_DEFAULTS, type LookParts, SAVED_LOOK_KEY } from './carLook';
import { sanitizeLook } from './sanitizeLook';

/** Its absence marks the first run on this device. */
const FIRST_RUN_KEY = 'tavexo.showcase.falke12';
export const LOOKS_BY_MODEL_KEY = 'corvena.paintBy';

let saveListener: ((look: CarLook) => void) | null = null;

/** The look to start with. It is valid, but not checked against what the player owns. */
export function loadLook(): CarLook {
  if (readText(FIRST_RUN_KEY)) return sanitizeLook(readJson(SAVED_LOOK_KEY), lookSwitches());
  writeText(FIRST_RUN_KEY, '1');
  writeJson(SAVED_LOOK_KEY, LOOK_DEFAULTS);
  return { ...LOOK_DEFAULTS };
}

export function saveLook(look: CarLook): void {
  writeJson(SAVED_LOOK_KEY, look);
  saveListener?.(look);
}

/** There is one listener; a later one replaces it. */
export function onLookSaved(listener: (look: CarLook) => void): void {
  saveListener = listener;
}

function partsOf({ wing, bumperF, skirts, bumperR, exhaust, hood, mirrors }: CarLook): LookParts {
  return { wing, bumperF, skirts, bumperR, exhaust, hood, mirrors };
}

export function rememberLook(look: CarLook): void {
  const { model, paint, wheels, stance } = look;
  const repaint = look.repaint === model ? model : '';
  const entry = { paint, wheels, stance, repaint, parts: partsOf(look) };
  writeJson(LOOKS_BY_MODEL_KEY, { ...readRecord(LOOKS_BY_MODEL_KEY), [model]: entry });
}

/** Null when nothing is remembered, or the model has since been switched off. */
function rememberedLook(model: string): CarLook | null {
  const entry = readRecord(LOOKS_BY_MODEL_KEY)[model];
  if (!isRecord(entry)) return null;
  const look = sanitizeLook({ ...asRecord(entry.parts), ...entry, model }, lookSwitches());
  return look.model === model ? look : null;
}

export function rememberedPaint(model: string): Pick<CarLook, 'paint' | 'wheels' | 'stance' | 'repaint'> | null {
  const look = rememberedLook(model);
  return look && { paint: look.paint, wheels: look.wheels, stance: look.stance, repaint: look.repaint };
}

/** All of it as it was, for when nobody can tell yet what the player may use. */
export function rememberedWhole(model: string): Partial<CarLook> | null {
  const look = rememberedLook(model);
  return look && { ...rememberedPaint(model), ...partsOf(look) };
}

/** Limited to what the player may use today. */
export function rememberedParts(model: string, vip: boolean, owned: OwnedList): LookParts | null {
  const look = rememberedLook(model);
  return look && lookParts(look, vip, owned);
}
