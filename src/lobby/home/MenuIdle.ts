/**
 * Left alone, the lobby fades out and leaves the screen to the film behind it. Once it is gone, whatever wakes it does
 * nothing else: the player could not see the button that was under the finger.
 */
import { isLaidOut } from '@/base/dom/elements';
import { isTextEntry } from '@/base/dom/textFields';
import type { Game } from '@/core/Game';
import { a11yState } from '@/shell/a11y/a11yState';

const MS = {
  toIdle: 10_000,
  /** As long as the style's transition: until then the buttons can be seen, and work. */
  fade: 600,
  toDeep: 700,
  check: 250,
  afterRelease: 400,
  longestSwallow: 8000,
  samePadPress: 250,
} as const;
const PRESSES = ['pointerdown', 'touchstart', 'mousedown'] as const;
const RELEASES = ['pointerup', 'pointercancel', 'touchend', 'mouseup'] as const;
const CLICKS = ['click', 'dblclick', 'contextmenu', 'auxclick'] as const;
const OVER_THE_LOBBY = '[role="dialog"], [role="alertdialog"], [aria-modal="true"], .screen:not(#menu)';

export class MenuIdle {
  idle = false;
  /** Faded out altogether: nothing in it moves any more. */
  private deep = false;
  private last = performance.now();
  private checkAt = 0;
  private idleAt = 0;
  private padWokeAt = -Infinity;
  /** Pointer events are swallowed until the earlier of these. */
  private swallowEnd = 0;
  private swallowMax = 0;
  /** The mouse's last position. */
  private px = Number.NaN;
  private py = Number.NaN;

  constructor(private readonly game: Game) {
    const first = { capture: true, passive: false };
    addEventListener('pointermove', (event) => this.onMove(event), { capture: true, passive: true });
    addEventListener('wheel', () => this.wake(), { capture: true, passive: true });
    // A screen reader keeps its keys to itself: here one only sees where it has moved to.
    addEventListener('focusin', () => this.wake());
    addEventListener('keydown', (event) => this.wake() && swallow(event), first);
    for (const type of PRESSES) addEventListener(type, (event) => this.onPress(event), first);
    for (const type of RELEASES) addEventListener(type, (event) => this.onRelease(event), first);
    for (const type of CLICKS) addEventListener(type, (event) => this.swallowing && swallow(event), first);
  }

  /** Only the plain lobby fades, and only while a scene plays behind it: not a showroom, nor the end of the tutorial. */
  mayFade(): boolean {
    const { state, hud, rig, garage, onb, film, cine, siege, party } = this.game;
    const isWithFriends = siege.squadOpen && party.online.length > 1;
    const elsewhere = garage.garageOpen || rig.showroom.on || onb.active || film.active || isWithFriends;
    return state === 'menu' && hud.current === 'menu' && !elsewhere && (cine.active || siege.cercoOn);
  }

  /** Called in every step. */
  frame(): void {
    const now = performance.now();
    if (now < this.checkAt) return;
    this.checkAt = now + MS.check;
    if (this.idle && !this.deep && now - this.idleAt > MS.toDeep) this.setDeep(true);
    if (!this.mayFade() || playerIsBusy()) this.wake();
    else if (!this.idle && now - this.last > MS.toIdle) this.setIdle(true);
  }

  /** Answers whether a pad's press only woke the menu. The menus and the game's step both ask about the same press. */
  padInput(): boolean {
    if (this.wake()) this.padWokeAt = this.last;
    return this.last - this.padWokeAt < MS.samePadPress;
  }

  private get swallowing(): boolean {
    return performance.now() < Math.min(this.swallowEnd, this.swallowMax);
  }

  /** Answers whether the lobby could not be seen. */
  private wake(): boolean {
    this.last = performance.now();
    if (!this.idle) return false;
    const wasGone = a11yState.reduceMotion || this.last - this.idleAt > MS.fade;
    this.setIdle(false);
    return wasGone;
  }

  /** Browsers also report a move when the page changes under a resting mouse. */
  private onMove({ pointerType, clientX, clientY }: PointerEvent): void {
    if (pointerType === 'mouse' && clientX === this.px && clientY === this.py) return;
    this.px = clientX;
    this.py = clientY;
    this.wake();
  }

  private onPress(event: Event): void {
    if (this.wake()) {
      this.swallowEnd = Infinity;
      this.swallowMax = this.last + MS.longestSwallow;
    }
    if (this.swallowing) swallow(event);
  }

  private onRelease(event: Event): void {
    if (!this.swallowing) return;
    this.swallowEnd = Math.min(this.swallowEnd, performance.now() + MS.afterRelease);
    swallow(event);
  }

  private setIdle(idle: boolean): void {
    const { classList } = document.documentElement;
    this.idle = idle;
    this.idleAt = performance.now();
    classList.toggle('menu-idle', idle);
    classList.toggle('menu-idle-calm', idle && a11yState.reduceMotion);
    if (this.deep) this.setDeep(false);
    if (idle) this.game.cine.wantTop = true;
  }

  private setDeep(deep: boolean): void {
    this.deep = deep;
    document.documentElement.classList.toggle('menu-idle-deep', deep);
  }
}

function playerIsBusy(): boolean {
  const focused = document.activeElement;
  if (isTextEntry(focused) || focused instanceof HTMLSelectElement) return true;
  for (const layer of document.querySelectorAll(OVER_THE_LOBBY)) if (isLaidOut(layer)) return true;
  return false;
}

function swallow(event: Event): void {
  if (event.cancelable) event.preventDefault();
  event.stopImmediatePropagation();
}
