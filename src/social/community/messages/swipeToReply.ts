/** A message that is drawn to the right with a finger is answered. */
import { clamp } from '@/base/maths';
import { vibrate } from '@/shell/device';

/** In px; the finger's way is drawn a little shorter. */
const SWIPE = { decidesAt: 10, flatness: 1.4, give: 0.8, most: 84, armedAt: 56 } as const;
const ARMED_VIBRATION_MS = 10;
/**
 * Compared with the time since the last swipe ended, so a click up to 450 ms afterwards can be
 * told from a deliberate tap.
 */
const STRAY_TAP_MS = 450;

interface Gesture {
  item: HTMLElement;
  pointer: number;
  x: number;
  y: number;
  isFlat: boolean;
  isArmed: boolean;
}

/**
 * Follows one finger at a time: start remembers where it went down, move decides whether it is a
 * swipe and draws it, and end clears the look and may answer.
 */
export class SwipeToReply {
  private gesture: Gesture | null = null;
  /**
   * Minus infinity makes the elapsed time infinite, so isFresh is false until a first swipe has
   * ended.
   */
  private endedAt = Number.NEGATIVE_INFINITY;

  constructor(
    list: HTMLElement,
    private readonly mayReply: () => boolean,
    private readonly reply: (id: string) => void,
  ) {
    list.addEventListener('pointerdown', (event) => this.start(event));
    list.addEventListener('pointermove', (event) => this.move(event));
    for (const type of ['pointerup', 'pointercancel'] as const) {
      list.addEventListener(type, (event) => this.end(event));
    }
  }

  /** A swipe has just ended. */
  get isFresh(): boolean {
    return performance.now() - this.endedAt < STRAY_TAP_MS;
  }

  private start({ pointerType, pointerId, isPrimary, clientX, clientY, target }: PointerEvent): void {
    const item = target instanceof Element ? target.closest<HTMLElement>('li[data-id]') : null;
    if (!isPrimary || !item || pointerType === 'mouse' || !this.mayReply()) return;
    this.gesture = { item, pointer: pointerId, x: clientX, y: clientY, isFlat: false, isArmed: false };
  }

  private move({ pointerId, clientX, clientY }: PointerEvent): void {
    const { gesture } = this;
    if (gesture?.pointer !== pointerId) return;
    const { item } = gesture;
    const right = clientX - gesture.x;
    const down = Math.abs(clientY - gesture.y);
    if (!gesture.isFlat) {
      if (Math.max(Math.abs(right), down) < SWIPE.decidesAt) return;
      // With 10 px down, 14 px to the right is still given up and 15 px counts as a swipe. A way
      // to the left is negative and always ends here; the finger must then be lifted and set down
      // anew.
      if (right <= down * SWIPE.flatness) {
        this.gesture = null;
        return;
      }
      gesture.isFlat = true;
      item.classList.add('is-swiped');
      // From here on the pointer's events go to the item and bubble to the list, even when the
      // finger leaves both.
      item.setPointerCapture?.(pointerId);
    }
    // A finger 70 px to the right gives 56, which just arms the answer; from 105 px on the item
    // stays at 84.
    const offset = clamp(right * SWIPE.give, 0, SWIPE.most);
    item.style.setProperty('--swipe', `${offset}px`);
    item.style.setProperty('--swiped', String(Math.min(1, offset / SWIPE.armedAt)));
    const isArmed = offset >= SWIPE.armedAt;
    // Only the crossing vibrates, not each move beyond it. Drawing back under 56 disarms again, so
    // a swipe can be taken back before the finger lifts.
    if (isArmed && !gesture.isArmed) vibrate(ARMED_VIBRATION_MS);
    gesture.isArmed = isArmed;
    item.classList.toggle('is-armed', isArmed);
  }

  private end({ pointerId, type }: PointerEvent): void {
    const { gesture } = this;
    if (gesture?.pointer !== pointerId) return;
    this.gesture = null;
    if (!gesture.isFlat) return;
    const { item, isArmed } = gesture;
    // Set only for a gesture that became a swipe, so a plain tap never makes isFresh true.
    this.endedAt = performance.now();
    item.classList.remove('is-swiped', 'is-armed');
    for (const name of ['--swipe', '--swiped']) item.style.removeProperty(name);
    // A cancelled pointer has had its look cleared above like any other, but it never answers,
    // even when armed.
    if (isArmed && type === 'pointerup') this.reply(item.dataset.id ?? '');
  }
}
