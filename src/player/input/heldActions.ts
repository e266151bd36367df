/** Which driving actions are down, over keys and fingers together, and the taps too short for a step to see. */
import { HUB_ACTIONS, type HubAction } from './DriveInput';
import type { InputHub } from './InputHub';

/** A tap that no step has read for this long belongs to no race. */
const TAP_LIFE_MS = 1500;

export class HeldActions {
  /** The keys that are down, by code: two keys of one action must not release each other. */
  readonly keys = new Map<string, readonly HubAction[]>();
  readonly held = new Set<HubAction>();
  /** When each press that no step has read began. */
  readonly taps = new Map<HubAction, number>();
}

export function isDown({ held, taps }: HeldActions, action: HubAction): boolean {
  if (held.has(action)) return true;
  const beganAt = taps.get(action);
  return beganAt !== undefined && performance.now() - beganAt < TAP_LIFE_MS;
}

export function forgetTaps({ taps }: HeldActions): void {
  // Clearing a map allocates, even an empty one.
  if (taps.size > 0) taps.clear();
}

/** Runs after every change of a key or a finger. */
export function refreshHeld({ actions, touch }: InputHub): void {
  const pressed = new Set<HubAction | null>([...actions.keys.values()].flat());
  for (const finger of touch.fingers.values()) pressed.add(finger.action);

  for (const action of HUB_ACTIONS) {
    const down = pressed.has(action);
    if (down === actions.held.has(action)) continue;
    touch.buttons.get(action)?.classList.toggle('pressed', down);
    if (down) {
      actions.held.add(action);
      actions.taps.set(action, performance.now());
    } else {
      actions.held.delete(action);
    }
  }
}
