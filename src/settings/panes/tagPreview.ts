/** The name tag as the settings make it: as it hangs over a car, and as it looks while it is in the way. */
import type { NameLine } from '@/account/tags/nameLine';
import { plateOptions } from '@/account/tags/plateOptions';
import { html, setHtml } from '@/base/dom/html';
import { drawNamePlate } from '@/cars/effects/namePlate';
import { PLATE_GOLD } from '@/cars/effects/plateShapes';
import type { Game } from '@/core/Game';
import { fillPolygon } from '@/render/textures/brush';
import { type Settings, TAG_SIZE_SCALE } from '@/shell/settings/settings';
import { registerTexts, tr } from '@/shell/text/texts';
import { type BlockView, block } from '../rows/rowKinds';
import './tagPreview.lazy.css';

// Shows two canvases with the same tag, which the style sheet can then treat differently. What is
// drawn depends on `tagShow` alone, while size and transparency are handed to the style sheet as
// custom properties. `paint` therefore redraws the canvases only when `tagShow` has changed, and
// updates the properties every time.
registerTexts({ 'cfg.tag.preview': 'Prévia' });

const CANVAS = { width: 420, height: 120 } as const;
const SHOWN_NAME = 'Corvena';
const PREVIEW_PLATE_TAGS = {
  name: { gold: true, tags: [] },
  tags: { gold: true, pod: 1, tags: ['vip', 'pass'] },
} as const satisfies Record<string, NameLine>;
/** Its middle over the canvas's lower edge; half the height of each diamond, and its half width as a share of that. */
const MARK = { raised: 36, edge: [26, 0.72, 'rgba(8, 12, 24, 0.85)'], face: [21, 0.7, PLATE_GOLD] } as const;

/**
 * The dark edge comes first and the smaller gold face goes over it, leaving a rim. The edge is 26
 * high and 26 × 0.72 = 18.72 wide from the centre, the face 21 and 14.7.
 */
function drawMarkDiamond(context: CanvasRenderingContext2D, x: number, y: number): void {
  for (const [half, slim, color] of [MARK.edge, MARK.face]) {
    // biome-ignore format: clockwise from the top
    fillPolygon(context, color, [[0, -half], [half * slim, 0], [0, half], [-half * slim, 0]], [x, y]);
  }
}

function drawTag(image: HTMLCanvasElement, show: Settings['tagShow']): void {
  const context = image.getContext('2d');
  // Wipes the previous tag; for `none` this is all that happens.
  context?.clearRect(0, 0, CANVAS.width, CANVAS.height);
  // The centre lies at 120 − 36 = 84 from the top, so the edge's lower tip, at 110, stays within
  // the canvas.
  if (context && show === 'mark') drawMarkDiamond(context, CANVAS.width / 2, CANVAS.height - MARK.raised);
  if (show !== 'name' && show !== 'tags') return;
  // `drawNamePlate` takes an object with an image and an update flag; a literal does here, since
  // the canvas itself is on the page.
  drawNamePlate({ image, needsUpdate: false }, SHOWN_NAME, plateOptions(PREVIEW_PLATE_TAGS[show]), 'player');
}

function mountTagPreview(root: HTMLElement, { settings }: Game): BlockView {
  const canvas = html`<canvas width="${CANVAS.width}" height="${CANVAS.height}"></canvas>`;
  // The same canvas markup is placed twice, and `paint` draws into both.
  setHtml(
    root,
    html`<div class="tag-preview" role="img" aria-label="${tr('cfg.tag.preview')}">${canvas}${canvas}</div>`,
  );
  const [frame] = root.children as HTMLCollectionOf<HTMLElement>;
  const canvases = [...frame.querySelectorAll('canvas')];
  // Null equals no setting, so the first paint always draws.
  let drawn: Settings['tagShow'] | null = null;
  const paint = (): void => {
    const { tagShow, tagDim, tagSize } = settings;
    // There is no dimmed look to show at 100, nor for the mark or for nothing.
    frame.classList.toggle('no-dim', tagDim === '100' || tagShow === 'mark' || tagShow === 'none');
    frame.style.setProperty('--tp-k', String(TAG_SIZE_SCALE[tagSize]));
    // The setting is a percentage in words: "25" becomes 0.25.
    frame.style.setProperty('--tp-dim', String(Number(tagDim) / 100));
    if (tagShow !== drawn) for (const image of canvases) drawTag(image, tagShow);
    drawn = tagShow;
  };
  return { paint };
}

export const TAG_PREVIEW = block('tagname-preview', mountTagPreview);
