/** Looking around from the driver's seat: two keys, the right mouse button, or a finger on the upper half of the screen. */
import { screenBox } from '@/base/dom/screenBox';
import { clamp, damp } from '@/base/maths';
import { followSideKeys } from '@/player/input/heldKeys';
import { onLetGo } from '@/player/input/letGo';
import type { CockpitDirector } from '../director/CockpitDirector';

/**
 * Positive yaw turns the view to the left, so the left key adds and the right key subtracts; the
 * small negative pitch dips the view while either side is held.
 */
const KEYS = { yaw: 1.15, pitch: -0.06 } as const;
const RATE = { drag: 14, other: 6 } as const;
/** Radians per pixel, and how far the head turns. */
const DRAG = { mouse: 0.006, touch: 0.008, pitchShare: 0.8, yaw: 1.6, up: 0.45, down: 0.55 } as const;
/** Below this share of the window, and this close to a button, a finger drives. */
const TOUCH = { upperShare: 0.55, buttonMarginPx: 12 } as const;

/** In radians. The view eases towards its target. */
export class FreeLook {
  yaw = 0;
  pitch = 0;
  tYaw = 0;
  tPitch = 0;
  readonly keys = { l: false, r: false };
  /** The pointer that drags the view. */
  drag: { id: number; x: number; y: number } | null = null;
}

function isLookable({ game, preview }: CockpitDirector): boolean {
  return game.rig.inCockpit && !preview.active;
}

export function updateLook(director: CockpitDirector, dt: number): void {
  const { look } = director;
  // Outside the cockpit the view snaps straight ahead with no easing, and a drag still under way
  // is dropped, so coming back starts from the middle.
  if (!isLookable(director)) {
    look.yaw = look.pitch = look.tYaw = look.tPitch = 0;
    look.drag = null;
    return;
  }
  // Without a drag the targets are rewritten from the keys at each update, which is what brings
  // the view back to the middle; during a drag the keys have no say. Both keys together cancel out
  // to 0.
  if (!look.drag) {
    const side = Number(look.keys.l) - Number(look.keys.r);
    look.tYaw = KEYS.yaw * side;
    look.tPitch = side === 0 ? 0 : KEYS.pitch;
  }
  const rate = look.drag ? RATE.drag : RATE.other;
  look.yaw = damp(look.yaw, look.tYaw, rate, dt);
  look.pitch = damp(look.pitch, look.tPitch, rate, dt);
}

export function installLook(director: CockpitDirector): void {
  followSideKeys(director.look.keys, 'lookLeft', 'lookRight');
  listenToPointers(director);
}

function listenToPointers(director: CockpitDirector): void {
  const { look, game } = director;
  const canvas = game.renderer.renderer.domElement;
  canvas.addEventListener('contextmenu', (event) => {
    if (isLookable(director)) event.preventDefault();
  });
  canvas.addEventListener('pointerdown', (event) => {
    // One pointer at a time: a second finger is ignored until the first lets go.
    if (!isLookable(director) || look.drag || !mayDrag(event)) return;
    look.drag = { id: event.pointerId, x: event.clientX, y: event.clientY };
  });
  // Listening on the window keeps a drag going when the pointer leaves the canvas.
  window.addEventListener('pointermove', (event) => {
    if (look.drag?.id === event.pointerId) turnHead(look, look.drag, event);
  });
  const letGo = ({ pointerId }: PointerEvent) => {
    if (look.drag?.id !== pointerId) return;
    look.drag = null;
    look.tYaw = look.tPitch = 0;
  };
  onLetGo(() => {
    look.drag = null;
  });
  window.addEventListener('pointerup', letGo);
  window.addEventListener('pointercancel', letGo);
}

function mayDrag({ pointerType, button, clientX, clientY }: PointerEvent): boolean {
  if (pointerType === 'mouse') return button === 2;
  // In a window 800 pixels high, a touch must start at 440 or above.
  return clientY <= TOUCH.upperShare * window.innerHeight && !isNearButton(clientX, clientY);
}

function isNearButton(x: number, y: number): boolean {
  const margin = TOUCH.buttonMarginPx;
  return [...document.querySelectorAll('#controls [data-action]')].some((button) => {
    const { left, right, top, bottom, width } = screenBox(button);
    // A button whose box has no width does not block the touch.
    return width > 0 && x > left - margin && x < right + margin && y > top - margin && y < bottom + margin;
  });
}

function turnHead(
  look: FreeLook,
  drag: { x: number; y: number },
  { pointerType, clientX, clientY }: PointerEvent,
): void {
  const perPixel = pointerType === 'mouse' ? DRAG.mouse : DRAG.touch;
  // Moving right lowers the yaw. 100 mouse pixels make 0.6 radians across; upwards they make 0.48,
  // cut to 0.45.
  look.tYaw = clamp(look.tYaw - (clientX - drag.x) * perPixel, -DRAG.yaw, DRAG.yaw);
  look.tPitch = clamp(look.tPitch - (clientY - drag.y) * perPixel * DRAG.pitchShare, -DRAG.down, DRAG.up);
  // Each event counts from the last one, so turning back at a limit takes effect at once.
  drag.x = clientX;
  drag.y = clientY;
}
