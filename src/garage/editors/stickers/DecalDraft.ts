/** The stickers while they are edited, and every edit that can be made to them. It knows nothing of the page. */
import { clamp } from '@/base/maths';
import { type DecalSet, decalKitDefault, STICKER_RANGE, type Sticker } from '@/cars/look/decals';

const MAX_STICKERS = 4;
const NEW_SIZE_CM = { L: 40, T: 15 } as const;
/**
 * A sticker of 40 cm or more changes by 4 cm a press, a smaller one by 2.
 */
const STEP = { place: 4, turn: 5, fineCm: 2, coarseCm: 4, coarseFromCm: 40 } as const;
const OTHER_SIDE: Partial<Record<Sticker['f'], Sticker['f']>> = { l: 'r', r: 'l' };

export class DecalDraft {
  /** Null while the stickers are off. */
  set: DecalSet | null = null;
  selected = 0;
  private kit = '';
  /** What "on" brings back. */
  private last: DecalSet | null = null;

  get sticker(): Sticker | undefined {
    return this.set?.stickers[this.selected];
  }

  get isFull(): boolean {
    return this.set?.stickers.length === MAX_STICKERS;
  }

  /**
   * The set is taken as it is, not copied, so later edits change that very object. What "on"
   * brings back is left alone, which `turn` relies on.
   */
  begin(kit: string, onCar: DecalSet | null): void {
    this.kit = kit;
    this.set = onCar;
    this.selected = 0;
  }

  select(index: number): void {
    this.selected = index;
  }

  turn(on: boolean): void {
    // A repeated "off" has to end here, or null would replace the remembered set.
    if (on === (this.set !== null)) return;
    if (!on) this.last = this.set;
    this.begin(this.kit, on ? (this.last ?? decalKitDefault(this.kit)) : null);
  }

  reset(): void {
    this.begin(this.kit, decalKitDefault(this.kit));
  }

  add(k: Sticker['k']): void {
    this.append({ k, f: this.sticker?.f ?? 'l', m: 0, x: 0, y: 0, s: NEW_SIZE_CM[k], r: 0 });
  }

  /** A copy for the other flank. On the other faces it lies on the first, ready to be moved. */
  duplicate(): void {
    // Only the two flanks have an opposite. There x and r change sign, so 30 and 20 become −30 and
    // −20; subtracting from 0 keeps a zero from turning into −0.
    const { sticker } = this;
    if (!sticker) return;
    const f = OTHER_SIDE[sticker.f];
    this.append(f ? { ...sticker, f, x: 0 - sticker.x, r: 0 - sticker.r } : { ...sticker });
  }

  remove(): void {
    // Removing the last sticker switches the set off and leaves that sticker in it, so "on" brings
    // it back.
    if (this.set?.stickers.length === 1) this.turn(false);
    else this.set?.stickers.splice(this.selected, 1);
    this.selected = Math.max(0, this.selected - 1);
  }

  style(change: Partial<DecalSet>): void {
    if (this.set) Object.assign(this.set, change);
  }

  /** Changes the selected sticker. */
  edit(change: (sticker: Sticker) => Partial<Sticker>): void {
    const { sticker } = this;
    if (sticker) Object.assign(sticker, change(sticker));
  }

  moveTo(x: number, y: number): void {
    const onFace = (value: number) => clamp(Math.round(value), -STICKER_RANGE.place, STICKER_RANGE.place);
    this.edit(() => ({ x: onFace(x), y: onFace(y) }));
  }

  nudge(right: number, up: number): void {
    const { sticker } = this;
    if (sticker) this.moveTo(sticker.x + right * STEP.place, sticker.y + up * STEP.place);
  }

  resize(way: number): void {
    const { minSize, maxSize } = STICKER_RANGE;
    // The size before the step decides: 40 shrinks to 36, but 36 grows to 38.
    const stepAt = (size: number) => (size < STEP.coarseFromCm ? STEP.fineCm : STEP.coarseCm);
    this.edit(({ s }) => ({ s: clamp(s + way * stepAt(s), minSize, maxSize) }));
  }

  rotate(way: number): void {
    // Keeps the angle from −180 up to 179: 175 + 5 + 540 is 720, which leaves 0 and gives −180.
    this.edit(({ r }) => ({ r: ((r + way * STEP.turn + 540) % 360) - 180 }));
  }

  private append(sticker: Sticker): void {
    if (this.isFull) return;
    // With the stickers off, the kit's default supplies the colours and font, and its own stickers
    // make way for the new one.
    if (!this.set) {
      this.reset();
      this.style({ stickers: [] });
    }
    if (this.set) this.selected = this.set.stickers.push(sticker) - 1;
  }
}
