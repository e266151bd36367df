/** One face of the car, laid flat, on which the selected sticker is dragged. It places stickers by the car's own rule. */
import { setShown, within } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { screenBox } from '@/base/dom/screenBox';
import type { DecalSurface, Rect } from '@/cars/decals/paintSurfaces';
import {
  decalFontCss,
  decalTextAspect,
  decalTextLayout,
  placeSticker,
  TEXT_BAND,
} from '@/cars/decals/stickerPlacement';
import { DECAL_KITS, type DecalSet, type Sticker } from '@/cars/look/decals';
import { tr } from '@/shell/text/texts';
import { OncePerFrame } from '../OncePerFrame';
import type { DecalDraft } from './DecalDraft';

/** Until a car with stickers has been built and measured. */
const DECAL_FACE_FALLBACK: Readonly<Record<Sticker['f'], Rect>> = {
  l: [-2, 2, 0.2, 0.75],
  r: [-2, 2, 0.2, 0.75],
  h: [-0.65, 0.65, 0, 1.2],
  t: [-0.5, 0.5, 0, 1.1],
  b: [-0.7, 0.7, 0.3, 0.9],
};

interface Drag {
  /** At most once a frame, in the sticker's own units and not yet limited to the face. */
  move(x: number, y: number): void;
  /**
   * Comes once the pointer is let go or lost, after the last waiting move has been delivered.
   */
  end(): void;
}

export class DecalPad {
  readonly root: HTMLElement;
  private readonly face: HTMLElement;

  constructor(drag: Drag) {
    const markup = html`<div id="decal-pad" role="img" aria-label="${tr('gar.dec.padAria')}">
      <div class="pad-face" translate="no"></div></div>`;
    this.root = mountMarkup(markup, document.createElement('div'));
    this.face = within(this.root, '.pad-face');
    this.bindDrag(drag);
  }

  /**
   * Shows the selected sticker's face with all the stickers that lie on it. With nothing selected
   * the pad is hidden and its old drawing stays as it was.
   */
  paint({ set, sticker: selected }: DecalDraft, surface: DecalSurface | null): void {
    const { face } = this;
    setShown(this.root, selected !== undefined);
    if (!set || !selected) return;
    const rect = (surface?.rects ?? DECAL_FACE_FALLBACK)[selected.f];
    // The face's rectangle is in the car's own measures. The left fallback, from −2 to 2 and from
    // 0.2 to 0.75, is 4 wide and 0.55 high, an aspect of about 7.3.
    const [left, right, bottom, top] = rect;
    const [widthM, heightM] = [right - left, top - bottom];
    face.style.setProperty('--aspect', String(widthM / heightM));
    face.dataset.face = selected.f;
    face.classList.toggle('is-light', surface?.light ?? false);

    const stickers = set.stickers.filter(({ f }) => f === selected.f);
    const pictures = { L: artOf(set), T: textOf(set) };
    redraw(face, html`${stickers.map(({ k }) => html`<div class="pad-sticker">${pictures[k].markup}</div>`)}`);
    // The markup above has one element per sticker in this same order, so the index finds the
    // right child.
    for (const [index, sticker] of stickers.entries()) {
      const { cu, cv, w, h } = placeSticker(sticker, rect, pictures[sticker.k].aspect);
      const box = face.children[index] as HTMLElement;
      // Compares the objects themselves, which works because the draft edits its stickers in
      // place; two copies with equal values are still told apart.
      box.classList.toggle('active', sticker === selected);
      // Shares of the face, so the drawing fits any pad size: a `cu` of 0 between −2 and 2 gives
      // 50%. Height is measured from the top edge because the page counts downwards. The angle is
      // negated because CSS turns clockwise, and the mirroring applies before the turn.
      Object.assign(box.style, {
        left: percent((cu - left) / widthM),
        top: percent((top - cv) / heightM),
        width: percent(w / widthM),
        height: percent(h / heightM),
        transform: `rotate(${-sticker.r}deg) scaleX(${sticker.m ? -1 : 1})`,
      });
    }
  }

  private bindDrag(drag: Drag): void {
    const { root } = this;
    const moves = new OncePerFrame();
    let held: { readonly pointerId: number; readonly box: DOMRect } | null = null;
    const follow = ({ pointerId, clientX, clientY }: PointerEvent): void => {
      // Also drops moves with no button held, since `held` is null then.
      if (held?.pointerId !== pointerId) return;
      const { left, top, width, height } = held.box;
      // Across the face x runs from −100 to 100, and y from 100 at the top to −100 at the bottom.
      // A pointer a quarter of the way in from the left gives −50; one beyond the edge gives more
      // than 100 either way, which the draft limits.
      moves.ask(() => drag.move(((clientX - left) / width) * 200 - 100, 100 - ((clientY - top) / height) * 200));
    };
    root.addEventListener('pointerdown', (event) => {
      if (!event.isPrimary || event.button !== 0) return;
      held = { pointerId: event.pointerId, box: screenBox(this.face) };
      // With the pointer captured, the drag goes on outside the pad, and release and cancellation
      // both end in `lostpointercapture`.
      root.setPointerCapture(event.pointerId);
      follow(event);
    });
    root.addEventListener('pointermove', follow);
    root.addEventListener('lostpointercapture', ({ pointerId }) => {
      if (held?.pointerId !== pointerId) return;
      held = null;
      // The last move may still be waiting for its frame; it has to be carried out before `end`,
      // or the drag would finish one position short.
      moves.flush();
      drag.end();
    });
  }
}

const percent = (share: number) => `${100 * share}%`;

interface Picture {
  readonly markup: Markup;
  readonly aspect: number;
}

function artOf({ kit }: DecalSet): Picture {
  return { markup: html`<img src="${DECAL_KITS[kit].art}" alt="" draggable="false">`, aspect: 1 };
}

function textOf(set: DecalSet): Picture {
  const { px, outlinePx, widthPx } = decalTextLayout(set);
  const markup = html`<svg viewBox="0 0 ${widthPx} ${TEXT_BAND.height}"><text x="50%" y="50%" fill="#${set.color}"
    stroke="#${set.outline}" stroke-width="${outlinePx}" style="font:${decalFontCss(set.font, px)}">${set.text}</text></svg>`;
  return { markup, aspect: decalTextAspect(set) };
}
