/** The keys in force. Whoever reads the keyboard asks here instead of comparing codes, so every key can be changed. */
import { isShortcut } from '@/base/dom/shortcuts';
import { loadKeyBinds, saveKeyBinds } from '@/shell/settings/preferences';
import { registerTexts, tr } from '@/shell/text/texts';
import { keyName } from './keyNames';
import {
  actionLabel,
  KEY_ACTION_IDS,
  KEY_ACTIONS,
  type KeyAction,
  type KeyPair,
  reservedKeyReason,
} from './keys/keyActions';
import {
  contextsOverlap,
  defaultKeyMap,
  hasClash,
  hasDefaultKeys,
  KEY_SLOTS,
  type KeyMap,
  type KeySlot,
  keylessAction,
  keyMapFromStored,
  keyMatches,
  keysClash,
  moveLoneKeysUp,
} from './keys/keyMap';

registerTexts({
  'ctl.onlyKey': '{key} é a única tecla de {acao}. Dê outra tecla para {acao} antes.',
  'ctl.clash': 'Essa troca deixaria duas ações na mesma tecla.',
  'ctl.needKey': '{acao} precisa de pelo menos uma tecla.',
});

/** `moved` lists the actions that lost the key, each with what that slot holds now. */
export type RebindResult =
  { ok: true; moved: { action: KeyAction; now: string | null }[] } | { ok: false; why: string };

let current: KeyMap | null = null;
let suspended = false;
const switchedOff = new Set(KEY_ACTION_IDS.filter((action) => KEY_ACTIONS[action].optional));
const listeners = new Set<() => void>();

function keyMap(): KeyMap {
  current ??= keyMapFromStored(loadKeyBinds(), listActions());
  return current;
}

function announce(): void {
  for (const listener of listeners) listener();
}

function commit(map: KeyMap): void {
  current = moveLoneKeysUp(map);
  const changed = KEY_ACTION_IDS.filter((action) => !hasDefaultKeys(map, action));
  saveKeyBinds(Object.fromEntries(changed.map((action) => [action, map[action]])));
  announce();
}

/** The actions that are switched on, in table order. */
export function listActions(): KeyAction[] {
  return KEY_ACTION_IDS.filter((action) => !switchedOff.has(action));
}

/** Whether this press is one of the action. Driving asks by code alone, since a finger may rest on Ctrl meanwhile. */
export function isPressOf(action: KeyAction, event: KeyboardEvent): boolean {
  return !isShortcut(event) && isBound(action, event.code);
}

export function isBound(action: KeyAction, code: string): boolean {
  return !suspended && !switchedOff.has(action) && keyMap()[action].some((key) => keyMatches(key, code));
}

export function actionForKey<Action extends KeyAction>(code: string, actions: readonly Action[]): Action | null {
  return actions.find((action) => isBound(action, code)) ?? null;
}

export function bindingsOf(action: KeyAction): KeyPair {
  return [...keyMap()[action]];
}

export function bindingsAreDefault(): boolean {
  return listActions().every((action) => hasDefaultKeys(keyMap(), action));
}

/** Answers the function that removes the listener. */
export function onKeymapChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** While a new key is being chosen, no key does anything. */
export function suspendBindings(on: boolean): void {
  suspended = on;
}

/** An action that comes on keeps those of its keys that the player has not given to another. Nothing is stored. */
export function setActionEnabled(action: KeyAction, on: boolean): void {
  if (switchedOff.has(action) !== on) return;
  const map = keyMap();
  if (on) {
    switchedOff.delete(action);
    const wanted = map[action];
    map[action] = [null, null];
    for (const slot of KEY_SLOTS) {
      map[action][slot] = wanted[slot];
      if (hasClash(map, listActions())) map[action][slot] = null;
    }
    moveLoneKeysUp(map);
  } else {
    switchedOff.add(action);
  }
  announce();
}

/** An action that loses the key gets the replaced one in exchange, where that fits. */
export function rebindKey(action: KeyAction, slot: KeySlot, code: string): RebindResult {
  const reserved = reservedKeyReason(code);
  if (reserved) return { ok: false, why: reserved };
  const map = structuredClone(keyMap());
  const oldKey = map[action][slot];
  if (oldKey === code) return { ok: true, moved: [] };

  const actions = listActions();
  const losers = actions
    .filter((other) => other !== action && contextsOverlap(action, other))
    .flatMap((other) => KEY_SLOTS.filter((at) => keysClash(map[other][at], code)).map((at) => ({ other, at })));
  if (keysClash(map[action][1 - slot], code)) map[action][1 - slot] = oldKey;
  map[action][slot] = code;
  for (const { other, at } of losers) map[other][at] = null;
  if (losers.length > 0) {
    const { other, at } = losers[0];
    map[other][at] = oldKey;
    if (hasClash(map, actions)) map[other][at] = null;
  }

  const keyless = keylessAction(map, actions);
  if (keyless) return { ok: false, why: tr('ctl.onlyKey', { key: keyName(code), acao: actionLabel(keyless) }) };
  if (hasClash(map, actions)) return { ok: false, why: tr('ctl.clash') };
  commit(map);
  return { ok: true, moved: losers.map(({ other, at }) => ({ action: other, now: map[other][at] })) };
}

export function clearKey(action: KeyAction, slot: KeySlot): RebindResult {
  const map = structuredClone(keyMap());
  map[action][slot] = null;
  if (keylessAction(map, [action])) return { ok: false, why: tr('ctl.needKey', { acao: actionLabel(action) }) };
  commit(map);
  return { ok: true, moved: [] };
}

export function resetBindings(): void {
  commit(defaultKeyMap());
}
