/** The track of levels: where it stands, and pulling it with the mouse. Fingers scroll it without help. */

const DRAG = { startsPx: 4, smoothing: 0.8, heldMs: 80, leastSpeed: 0.05 } as const;
/**
 * Friction works per animation frame, not per ms; `frameMs` only turns the speed of the pull into
 * the first step.
 */
const GLIDE = { frameMs: 16, friction: 0.94, endsPx: 0.5 } as const;
/** How far into the view the player's own level is brought. */
const LEAD = 0.3;

export interface TrackScroll {
  left: number;
  top: number;
}

export class TrackDrag {
  private track: HTMLElement | null = null;
  private upright = false;
  private held = false;
  /**
   * Outlives the release on purpose of the click that follows it: `swallow` reads it then, and the
   * next `grab` clears it.
   */
  private moved = false;
  private start = 0;
  private startScroll = 0;
  private last = 0;
  private lastAt = 0;
  /** In pixels a millisecond. */
  private speed = 0;
  private glide = 0;

  constructor() {
    // On the window, so a pull goes on when the mouse leaves the track. These listeners are not
    // tied to a track; `take` swaps the track beneath them.
    window.addEventListener('pointermove', (event) => this.move(event));
    for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, () => this.release());
  }

  get scroll(): TrackScroll | null {
    // An element that has left the document reports 0 for both offsets, so null is given instead.
    // Read this before the old track is replaced.
    return this.track?.isConnected ? { left: this.track.scrollLeft, top: this.track.scrollTop } : null;
  }

  /** Takes a new track: to where the last one stood, or to the player's level. */
  take(track: HTMLElement, scroll: TrackScroll | null): void {
    // `glideOn` moves whatever track is current, so a glide left running would push the new one
    // away from its place.
    cancelAnimationFrame(this.glide);
    this.track = track;
    this.held = false;
    const list = track.querySelector('.track-cols');
    // The direction is read from the styles once per track; a layout that flips later is noticed
    // at the next `take`.
    this.upright = list !== null && getComputedStyle(list).flexDirection === 'column';
    const now = track.querySelector<HTMLElement>('.col.now');
    // With the current column at 1000 px in a view 800 px wide, the track starts at 1000 - 240 =
    // 760. Near the beginning the result would be negative and is held at 0.
    track.scrollLeft = scroll?.left ?? Math.max(0, (now?.offsetLeft ?? 0) - LEAD * track.clientWidth);
    track.scrollTop = scroll?.top ?? Math.max(0, (now?.offsetTop ?? 0) - LEAD * track.clientHeight);
    track.addEventListener('pointerdown', (event) => this.grab(event));
    // Capturing lets the track see the click before the buttons inside it do, which is what allows
    // `swallow` to stop it.
    track.addEventListener('click', (event) => this.swallow(event), { capture: true });
    // The browser's own dragging of a link or picture would cancel the pointer and cut the pull
    // short.
    track.addEventListener('dragstart', (event) => event.preventDefault());
  }

  private placeOf({ clientX, clientY }: MouseEvent): number {
    return this.upright ? clientY : clientX;
  }

  private grab(event: PointerEvent): void {
    const { track } = this;
    // A drag that ended outside the track has left its mark.
    this.moved = false;
    if (event.pointerType !== 'mouse' || event.button !== 0 || !track) return;
    cancelAnimationFrame(this.glide);
    this.held = true;
    this.speed = 0;
    this.start = this.last = this.placeOf(event);
    this.startScroll = this.upright ? track.scrollTop : track.scrollLeft;
    this.lastAt = event.timeStamp;
  }

  private move(event: PointerEvent): void {
    if (!this.held) return;
    const place = this.placeOf(event);
    // Once set it stays set, so pulling away and back to the start still counts as a drag and not
    // as a click.
    this.moved ||= Math.abs(place - this.start) > DRAG.startsPx;
    // Reckoned from the start of the pull, not added up move by move. Pressed at 300 with a scroll
    // of 100, a pointer at 250 gives 150.
    this.scrollTo(this.startScroll - (place - this.start));
    // Positive when the scroll grows, the same sign as the steps of the glide. Two events with one
    // time stamp would divide by zero without the lower bound of 1 ms.
    const speed = (this.last - place) / Math.max(1, event.timeStamp - this.lastAt);
    this.speed = DRAG.smoothing * speed + (1 - DRAG.smoothing) * this.speed;
    this.last = place;
    this.lastAt = event.timeStamp;
  }

  private release(): void {
    if (!this.held) return;
    this.held = false;
    // A mouse that rests sends no moves, so `speed` keeps its old value. The time since the last
    // move tells a pause before letting go from a throw.
    const isStill = performance.now() - this.lastAt > DRAG.heldMs;
    // A speed of 0.5 px a ms becomes a first step of 8 px, which loses 6% a frame and ends below
    // 0.5 px after about 45 frames.
    if (!isStill && Math.abs(this.speed) >= DRAG.leastSpeed) this.glideOn(this.speed * GLIDE.frameMs);
  }

  private glideOn(step: number): void {
    const { track } = this;
    if (!track || Math.abs(step) < GLIDE.endsPx) return;
    this.scrollTo((this.upright ? track.scrollTop : track.scrollLeft) + step);
    this.glide = requestAnimationFrame(() => this.glideOn(step * GLIDE.friction));
  }

  private scrollTo(place: number): void {
    if (this.track) this.track[this.upright ? 'scrollTop' : 'scrollLeft'] = place;
  }

  /** Letting go over a button does not press it. */
  private swallow(event: Event): void {
    // One click is swallowed for each pull; the mark is cleared so that the next click gets
    // through.
    if (!this.moved) return;
    this.moved = false;
    event.preventDefault();
    event.stopPropagation();
  }
}
