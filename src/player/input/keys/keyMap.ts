/** A map from actions to keys, and the rules that make one valid. Pure: the map in force is `keyBindings`' to keep. */
import type { KeyBindings } from '@/shell/settings/preferences';
import { KEY_ACTION_IDS, KEY_ACTIONS, type KeyAction, type KeyPair, reservedKeyReason } from './keyActions';

export type KeyMap = Record<KeyAction, KeyPair>;
export type KeySlot = 0 | 1;
export const KEY_SLOTS = [0, 1] as const;

/** A bound `Shift` is either shift key, and a bound `Enter` also the keypad's. */
export function keyMatches(bound: string | null, code: string | null): boolean {
  if (bound === 'Shift' && (code === 'ShiftLeft' || code === 'ShiftRight')) return true;
  return bound !== null && (bound === code || (bound === 'Enter' && code === 'NumpadEnter'));
}

export function keysClash(a: string | null, b: string | null): boolean {
  return keyMatches(a, b) || keyMatches(b, a);
}

export function contextsOverlap(a: KeyAction, b: KeyAction): boolean {
  const [first, second] = [KEY_ACTIONS[a].context, KEY_ACTIONS[b].context];
  return first === second || first === 'any' || second === 'any';
}

export function defaultKeyMap(): KeyMap {
  return Object.fromEntries(KEY_ACTION_IDS.map((action) => [action, [...KEY_ACTIONS[action].keys]])) as KeyMap;
}

export function hasDefaultKeys(map: KeyMap, action: KeyAction): boolean {
  return KEY_SLOTS.every((slot) => map[action][slot] === KEY_ACTIONS[action].keys[slot]);
}

/** An action never has an alternative key without a main one. */
export function moveLoneKeysUp(map: KeyMap): KeyMap {
  for (const action of KEY_ACTION_IDS) if (map[action][0] === null) map[action] = [map[action][1], null];
  return map;
}

/** The first of these actions that must have a key and has none. */
export function keylessAction(map: KeyMap, actions: readonly KeyAction[]): KeyAction | undefined {
  return actions.find((action) => KEY_ACTIONS[action].required && map[action].every((key) => key === null));
}

function shareKey(map: KeyMap, a: KeyAction, b: KeyAction): boolean {
  if (a === b) return keysClash(map[a][0], map[a][1]);
  return contextsOverlap(a, b) && map[a].some((key) => map[b].some((other) => keysClash(key, other)));
}

export function hasClash(map: KeyMap, actions: readonly KeyAction[]): boolean {
  return actions.some((a, index) => actions.slice(index).some((b) => shareKey(map, a, b)));
}

/** The stored keys win over the defaults of the other actions; a record that still clashes gives the defaults. */
export function keyMapFromStored(stored: KeyBindings, actions: readonly KeyAction[]): KeyMap {
  const map = defaultKeyMap();
  const usable = (code: string | null) => (code !== null && reservedKeyReason(code) === null ? code : null);
  const taken: KeyAction[] = [];
  for (const action of KEY_ACTION_IDS) {
    if (!Object.hasOwn(stored, action)) continue;
    const keys: KeyPair = [usable(stored[action][0]), usable(stored[action][1])];
    if (KEY_ACTIONS[action].required && keys.every((key) => key === null)) continue;
    map[action] = keys;
    taken.push(action);
  }
  for (const action of KEY_ACTION_IDS) {
    if (Object.hasOwn(stored, action)) continue;
    const takenKeys = taken.filter((other) => contextsOverlap(action, other)).flatMap((other) => map[other]);
    for (const slot of KEY_SLOTS)
      if (takenKeys.some((key) => keysClash(key, map[action][slot]))) map[action][slot] = null;
  }
  return keylessAction(map, actions) || hasClash(map, actions) ? defaultKeyMap() : moveLoneKeysUp(map);
}
