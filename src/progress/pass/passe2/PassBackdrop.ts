/** Brings the 3D stage up behind the screen, keeps its car in the free part of the page, and lets it go on closing. */
import { screenBox } from '@/base/dom/screenBox';
import type { CarLook } from '@/cars/look/carLook';
import type { Passe2Stage, Passe2StageOptions, StageFocus } from './stage/Passe2Stage';

const CAPTION = '.p2-cap, .p2m-feature';
/** A higher caption is no strip below the car: it stands before it. */
const STRIP_SHARE = 0.7;
const LEAST = { heightPx: 40, areaWidthPx: 40, areaHeightPx: 60 } as const;

export class PassBackdrop {
  stage: Passe2Stage | null = null;
  /** This device could not bring it up. */
  hasFailed = false;
  private isOpen = false;
  private loading = false;
  private wanted: { look: CarLook; key: string } | null = null;

  constructor(
    /** The 3D fills it. */
    private readonly host: HTMLElement,
    /** Where the tab keeps a place free for the car. */
    private readonly ui: HTMLElement,
  ) {}

  /** After a failure the next opening tries again. */
  async open(options: Passe2StageOptions): Promise<void> {
    this.isOpen = true;
    if (this.stage || this.loading) return;
    this.loading = true;
    const module = await import('./stage/Passe2Stage').catch(() => null);
    const stage = this.isOpen ? ((await module?.Passe2Stage.create(this.host, options)) ?? null) : null;
    this.loading = false;
    if (!this.isOpen) {
      stage?.dispose();
      return;
    }
    this.stage = stage;
    this.hasFailed = stage === null;
    this.frame();
    this.showWanted();
  }

  close(): void {
    this.isOpen = false;
    this.stage?.dispose();
    this.stage = null;
  }

  show(look: CarLook | null): void {
    this.wanted = look && { look, key: JSON.stringify(look) };
    this.showWanted();
  }

  frame(): void {
    this.stage?.focus(this.freeArea());
  }

  private showWanted(): void {
    if (this.wanted) void this.stage?.showCar(this.wanted.look, this.wanted.key);
  }

  private freeArea(): StageFocus | null {
    const area = this.ui.querySelector('.p2-stage');
    if (!area) return null;
    const host = screenBox(this.host);
    const box = screenBox(area);
    const caption = area.querySelector(CAPTION);
    const captionBox = caption && screenBox(caption);
    const bottom = captionBox && captionBox.height < STRIP_SHARE * box.height ? captionBox.top : box.bottom;
    const height = Math.max(LEAST.heightPx, bottom - box.top);
    if (box.width < LEAST.areaWidthPx || height < LEAST.areaHeightPx) return null;
    // The page may be zoomed, and then a rectangle's pixels are not the layout's.
    const zoom = host.width / this.host.clientWidth || 1;
    return {
      cx: (box.left - host.left + box.width / 2) / zoom,
      cy: (box.top - host.top + height / 2) / zoom,
      w: box.width / zoom,
      h: height / zoom,
    };
  }
}
