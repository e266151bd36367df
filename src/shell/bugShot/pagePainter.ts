/**
 * Paints the page again from what the browser has made of it: boxes, borders, gradients, pictures and text. Shadows,
 * filters and what style sheets generate are left out.
 */
import { screenBox, screenBoxes, zoomOf } from '@/base/dom/screenBox';
import { sleep } from '@/base/frames';
import { averageColour, gradientAngle, isVisibleColour, parseStops, readGradient, splitList } from './cssColours';
import { isOwnPicture, PagePictures, pictureAddress } from './pagePictures';

type Surface = CanvasRenderingContext2D;

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface PageLayers {
  surface: Surface;
  /** Lies over everything else. */
  pictures: Surface;
  /** Pixels of the picture to one of the page. */
  scale: number;
  /** The game's, which is painted as `frame`. */
  canvas: HTMLCanvasElement | null;
  frame: HTMLCanvasElement | null;
  without: readonly (Element | null)[];
}

/** Changes the page for the picture, and answers what undoes that. The player never sees the change. */
export type PageHook = () => (() => void) | undefined;

/**
 * One pending step of the walk. `opacity` is already the product of the parents' opacities, and
 * `clip` is what their overflow leaves to be seen, so an element needs no look back up the tree.
 */
interface Visit {
  element: Element;
  opacity: number;
  /** What lies outside is not seen. */
  clip: Box;
}

interface Look {
  element: Element;
  style: CSSStyleDeclaration;
  box: Box;
  opacity: number;
  /** Computed lengths come without it, boxes with it. */
  zoom: number;
}

/**
 * The free budget is spent in slices of 12 ms with a pause between them. The hooked one is
 * shorter, because it runs without a pause while the page stays changed.
 */
const BUDGET_MS = { free: 3000, hooked: 700, slice: 12 } as const;
const FAINTEST_OPACITY = 0.03;
const LARGEST_PICTURE_PX = 96;
const ROUNDED_FROM_PX = 0.5;
const THICKEST_STROKE_PX = 6;
const NARROWEST_TEXT_PX = 0.5;
const FIELD = { characters: 200, dots: 12, fontPx: 14, lineHeight: 1.2, placeholderOpacity: 0.5 } as const;
const NEVER_PAINTED = new Set(
  'script style template noscript link meta head iframe video audio object embed'.split(' '),
);
const WITHOUT_TEXT = new Set(['checkbox', 'radio', 'range', 'hidden', 'file', 'color']);
const SIDES = ['Top', 'Right', 'Bottom', 'Left'] as const;

const pixels = (length: string): number => Number.parseFloat(length) || 0;
const right = ({ left, width }: Box): number => left + width;
const bottom = ({ top, height }: Box): number => top + height;

/**
 * Boxes that do not meet give a negative size instead of null: 0 to 10 and 20 to 30 give left 20
 * and width -10. `isEmpty` therefore tests for zero or less.
 */
function common(one: Box, other: Box): Box {
  const [left, top] = [Math.max(one.left, other.left), Math.max(one.top, other.top)];
  const width = Math.min(right(one), right(other)) - left;
  return { left, top, width, height: Math.min(bottom(one), bottom(other)) - top };
}

const isEmpty = ({ width, height }: Box): boolean => width <= 0 || height <= 0;

/** Rejects when the page cannot be painted at all. Past its time it leaves out the rest. */
export async function paintPage(layers: PageLayers, hook?: PageHook): Promise<void> {
  let deadline = performance.now() + (hook ? BUDGET_MS.hooked : BUDGET_MS.free);
  const undo = hook?.();
  // The clock starts anew once the hook has changed the page, so the time the hook itself took is
  // not taken from the painting.
  if (undo) deadline = performance.now() + BUDGET_MS.hooked;
  let painter: PagePainter;
  // The painter is made inside the `try` because its constructor already reads the page and may
  // throw. The change of the page has to be undone then too.
  try {
    painter = new PagePainter(layers, deadline);
    let sliceEnds = performance.now() + BUDGET_MS.slice;
    while (painter.next()) {
      // A page that was changed for the picture must not be drawn meanwhile.
      if (hook || performance.now() < sliceEnds) continue;
      // Gives the browser a turn, so the page stays responsive while a long walk goes on.
      await sleep(0);
      sliceEnds = performance.now() + BUDGET_MS.slice;
    }
  } finally {
    // The page can go back before the pictures have loaded: their addresses, boxes and copied
    // drawings were all taken during the walk.
    undo?.();
  }
  await painter.pictures.done();
}

class PagePainter {
  readonly pictures: PagePictures;
  private readonly viewport: Box = { left: 0, top: 0, width: innerWidth, height: innerHeight };
  private readonly range = document.createRange();
  /**
   * A stack: the element pushed last is visited next. It starts with the body, seen through the
   * whole viewport.
   */
  private readonly open: Visit[] = [{ element: document.body, opacity: 1, clip: this.viewport }];
  private readonly without: ReadonlySet<Element | null>;

  constructor(
    private readonly layers: PageLayers,
    private readonly deadline: number,
  ) {
    const { surface, pictures, scale, without } = layers;
    this.pictures = new PagePictures(pictures, scale);
    this.without = new Set(without);
    // From here on everything on this surface is given in page pixels: at scale 2 a box at left 10
    // lands at 20. `PagePictures` gets the scale itself and multiplies by it on its own.
    surface.setTransform(scale, 0, 0, scale, 0, 0);
    // `paintPiece` and `paintField` give the middle of a line as its height, and rely on this
    // setting.
    surface.textBaseline = 'middle';
    // The body's colour fills the whole viewport, even where the body's own box is smaller.
    const ground = getComputedStyle(document.body).backgroundColor;
    if (isVisibleColour(ground)) {
      surface.fillStyle = ground;
      surface.fillRect(0, 0, innerWidth, innerHeight);
    }
  }

  /** Paints one more element. False when none is left, or no time. */
  next(): boolean {
    // Past the deadline the stack is left as it is, and whatever is still on it goes unpainted.
    const visit = performance.now() < this.deadline && this.open.pop();
    if (visit) this.visitElement(visit);
    return Boolean(visit);
  }

  /**
   * Paints the element first, then its own text, and puts its children on the stack, so they come
   * to lie over it. An early return drops everything inside the element as well.
   */
  private visitElement({ element, opacity: inherited, clip }: Visit): void {
    if (this.without.has(element) || NEVER_PAINTED.has(element.localName)) return;
    const style = getComputedStyle(element);
    // Opacity multiplies on the way down: 0.2 inside 0.1 gives 0.02, which is below the faintest,
    // so that branch is left out.
    const opacity = inherited * Number(style.opacity || 1);
    const isGone = style.display === 'none' || style.getPropertyValue('content-visibility') === 'hidden';
    if (isGone || opacity <= FAINTEST_OPACITY) return;
    const box = screenBox(element);
    // An invisible element is not left at once, since a child may set `visibility` back to
    // visible.
    const isVisible = style.visibility === 'visible';
    const isSeen = isVisible && !isEmpty(box) && !isEmpty(common(box, clip));
    const look = { element, style, box, opacity, zoom: zoomOf(element) };

    // A drawing is handed over whole, so its inner elements are not visited one by one.
    if (element instanceof SVGSVGElement) {
      if (isSeen) this.pictures.drawSvg(element, box, opacity);
      return;
    }
    if (element === this.layers.canvas) {
      if (isVisible) this.paintFrame(opacity);
      return;
    }
    if (isSeen) this.clipped(look, clip, () => this.paintElement(look));
    const clips = style.overflowX !== 'visible' || style.overflowY !== 'visible';
    // Only an element that clips narrows the view for its text and children. The new clip lies
    // within the old one, so nested scroll areas cut each other.
    const inner = clips ? common(clip, box) : clip;
    if (isVisible && !isEmpty(inner)) this.paintOwnText(look, inner);
    // The options of a list would otherwise be walked and painted like text of the page.
    if (element.matches('input, textarea, select')) return;
    // Pushed from last to first, so the first child is taken off first. With children A and B, A
    // and all within it are painted before B, which then covers it.
    for (let child = element.lastElementChild; child; child = child.previousElementSibling) {
      this.open.push({ element: child, opacity, clip: inner });
    }
  }

  private clipped({ box, opacity }: Look, clip: Box, paint: () => void): void {
    const { surface } = this.layers;
    const seen = common(box, clip);
    surface.save();
    surface.globalAlpha = opacity;
    // The clip is set only when something of the box is cut off. `restore` takes back both the
    // clip and the opacity, so neither reaches the next element.
    if (seen.width < box.width || seen.height < box.height) {
      surface.beginPath();
      surface.rect(clip.left, clip.top, clip.width, clip.height);
      surface.clip();
    }
    paint();
    surface.restore();
  }

  private paintFrame(opacity: number): void {
    const { surface, frame } = this.layers;
    if (!frame) return;
    surface.globalAlpha = opacity;
    surface.drawImage(frame, 0, 0, innerWidth, innerHeight);
    surface.globalAlpha = 1;
  }

  private paintElement(look: Look): void {
    const { element, box } = look;
    const { surface } = this.layers;
    this.paintBox(look);
    // `drawImage` throws for a broken picture and for a canvas without size, and a picture of
    // another origin would make the surface unreadable. Hence the checks before drawing.
    const isPicture =
      element instanceof HTMLImageElement && element.complete && element.naturalWidth > 0 && isOwnPicture(element.src);
    if (isPicture || (element instanceof HTMLCanvasElement && element.width > 0 && element.height > 0)) {
      surface.drawImage(element as HTMLCanvasElement, box.left, box.top, box.width, box.height);
    }
    const isField = element instanceof HTMLTextAreaElement || element instanceof HTMLInputElement;
    if (isField && !WITHOUT_TEXT.has(element.type)) this.paintField(element, look);
  }

  private paintBox({ style, box, opacity, zoom }: Look): void {
    const { surface } = this.layers;
    const { backgroundColor } = style;
    const isSmall = Math.max(box.width, box.height) <= LARGEST_PICTURE_PX;
    const mask = pictureAddress(style.getPropertyValue('mask-image'));
    // With a mask the background is seen only in the mask's shape, so the colour becomes a tint
    // and neither background nor borders are painted. A mask on a box larger than the limit paints
    // nothing.
    if (mask) {
      const tint = isVisibleColour(backgroundColor) ? backgroundColor : textColour(style) || style.color;
      if (isSmall) this.pictures.draw(mask, box, { opacity, tint, size: style.getPropertyValue('mask-size') });
      return;
    }
    const radius = cornerRadius(style, box, zoom);
    // A background clipped to the text must not fill the box. `textColour` makes a colour for the
    // letters from it instead.
    if (!style.backgroundClip.includes('text')) {
      // This path serves all the fills below, so nothing between them may begin another one.
      this.outline(box, radius);
      if (isVisibleColour(backgroundColor)) {
        surface.fillStyle = backgroundColor;
        surface.fill();
      }
      const sizes = splitList(style.backgroundSize);
      // CSS names the topmost layer first, so painting runs backwards. The index is taken before
      // the reversal and still finds the right size; shorter lists repeat, so with two sizes the
      // third layer takes the first.
      for (const [index, layer] of [...splitList(style.backgroundImage).entries()].reverse()) {
        const size = sizes[index % sizes.length] ?? 'auto';
        const fill = isOrnament(style, index, size) ? null : gradientFill(surface, layer, box);
        if (fill) {
          surface.fillStyle = fill;
          surface.fill();
        } else if (isSmall) this.pictures.draw(pictureAddress(layer), box, { opacity, size });
      }
    }
    this.paintBorders(style, box, radius, zoom);
  }

  private outline({ left, top, width, height }: Box, radius: number): void {
    const { surface } = this.layers;
    surface.beginPath();
    if (radius > ROUNDED_FROM_PX) surface.roundRect(left, top, width, height, radius);
    else surface.rect(left, top, width, height);
  }

  private paintBorders(style: CSSStyleDeclaration, box: Box, radius: number, zoom: number): void {
    const { surface } = this.layers;
    const borders = SIDES.map((side) => ({
      side,
      width: pixels(style[`border${side}Width`]) * zoom,
      colour: /^(none|hidden)$/.test(style[`border${side}Style`]) ? 'none' : style[`border${side}Color`],
    })).filter(({ width, colour }) => width > 0 && isVisibleColour(colour));
    const [first] = borders;
    if (!first) return;
    const isEven = borders.every(({ width, colour }) => width === first.width && colour === first.colour);
    if (borders.length === SIDES.length && isEven && radius > ROUNDED_FROM_PX) {
      // A stroke lies half on each side of its path, so the path moves in by half the width. A 4
      // px border on a box at left 10 runs along 12 and covers 10 to 14; a radius of 8 becomes 6.
      const line = Math.min(THICKEST_STROKE_PX, first.width);
      const inset = {
        left: box.left + line / 2,
        top: box.top + line / 2,
        width: box.width - line,
        height: box.height - line,
      };
      this.outline(inset, Math.max(0, radius - line / 2));
      surface.lineWidth = line;
      surface.strokeStyle = first.colour;
      surface.stroke();
      return;
    }
    // Uneven or square borders become straight bars along the full side. Where two meet in a
    // corner, the later one in `SIDES` covers the earlier.
    for (const { side, width, colour } of borders) {
      surface.fillStyle = colour;
      const isUpright = side === 'Left' || side === 'Right';
      const left = side === 'Right' ? right(box) - width : box.left;
      const top = side === 'Bottom' ? bottom(box) - width : box.top;
      surface.fillRect(left, top, isUpright ? width : box.width, isUpright ? box.height : width);
    }
  }

  /** What is secret stays so. */
  private paintField(field: HTMLInputElement | HTMLTextAreaElement, { style, box, opacity, zoom }: Look): void {
    const { surface } = this.layers;
    const isSecret = field.type === 'password' || field.matches('[data-pw]');
    // At most twelve dots are shown: a password of 20 characters gives 12, one of 5 gives 5.
    const value = isSecret ? '•'.repeat(Math.min(FIELD.dots, field.value.length)) : field.value;
    const text = value || (isSecret ? '' : field.placeholder);
    const padding = pixels(style.paddingLeft) * zoom;
    const fontPx = (pixels(style.fontSize) || FIELD.fontPx) * zoom;
    // Replaces the opacity that `clipped` has set, so the element's own has to be multiplied in
    // again.
    if (!value) surface.globalAlpha = opacity * FIELD.placeholderOpacity;
    surface.font = fontOf(style, zoom);
    surface.fillStyle = style.color;
    const line = text.split('\n', 1)[0].slice(0, FIELD.characters);
    // A low field has its line in the middle, a tall one near the top: at 14 px type, a height of
    // 100 gives 16.8 instead of 50.
    const middle = box.top + Math.min(box.height / 2, FIELD.lineHeight * fontPx);
    if (line) surface.fillText(line, box.left + padding, middle, Math.max(1, box.width - 2 * padding));
  }

  private paintOwnText(look: Look, clip: Box): void {
    const { element, style, zoom } = look;
    // Only text directly inside the element counts. Text of its children is painted at their own
    // visit, in their own style.
    const texts = [...element.childNodes].filter((node) => node instanceof Text && node.data.trim() !== '') as Text[];
    const colour = texts.length > 0 && textColour(style);
    if (!colour) return;
    const { surface } = this.layers;
    surface.save();
    surface.globalAlpha = look.opacity;
    surface.beginPath();
    surface.rect(clip.left, clip.top, clip.width, clip.height);
    surface.clip();
    surface.font = fontOf(style, zoom);
    surface.fillStyle = colour;
    // Not every browser's canvas knows letter spacing. "normal" is read as 0.
    if ('letterSpacing' in surface) surface.letterSpacing = `${pixels(style.letterSpacing) * zoom}px`;
    for (const text of texts) this.paintText(text, style);
    surface.restore();
  }

  private paintText(node: Text, { whiteSpace, textTransform }: CSSStyleDeclaration): void {
    const { data } = node;
    // Cuts the blank ends off by position, not by copying, because the range needs offsets into
    // the node: two blanks, "Hi there" and one more blank give 2 and 10.
    const [start, end] = [data.search(/\S/), data.trimEnd().length];
    const lines = this.boxesOf(node, start, end);
    // Text on one line is painted in one go, with runs of blanks joined as the browser does.
    // Otherwise each word is measured and placed by itself, which keeps the browser's line breaks
    // and any preserved blanks.
    if (lines.length === 1 && !/pre|break-spaces/.test(whiteSpace)) {
      this.paintPiece(data.slice(start, end).replace(/\s+/g, ' '), lines[0], textTransform);
      return;
    }
    for (const { 0: word, index } of data.matchAll(/\S+/g)) {
      // Each word costs a measurement, so a long text must heed the deadline itself.
      if (performance.now() > this.deadline) return;
      const [box] = this.boxesOf(node, index, index + word.length);
      if (box) this.paintPiece(word, box, textTransform);
    }
  }

  private boxesOf(node: Text, start: number, end: number): DOMRect[] {
    this.range.setStart(node, start);
    this.range.setEnd(node, end);
    return screenBoxes(this.range);
  }

  private paintPiece(text: string, box: Box, transform: string): void {
    if (box.width < NARROWEST_TEXT_PX || isEmpty(common(box, this.viewport))) return;
    // The box was measured on the transformed text while the node holds the source, so the
    // transform is applied here. The width makes the canvas squeeze wider text into the box, with
    // one pixel to spare.
    this.layers.surface.fillText(transformed(text, transform), box.left, box.top + box.height / 2, box.width + 1);
  }
}

function fontOf({ fontStyle, fontWeight, fontSize, fontFamily }: CSSStyleDeclaration, zoom: number): string {
  return `${fontStyle} ${fontWeight} ${pixels(fontSize) * zoom}px ${fontFamily}`;
}

function transformed(text: string, transform: string): string {
  if (transform === 'uppercase') return text.toUpperCase();
  if (transform === 'lowercase') return text.toLowerCase();
  return transform === 'capitalize' ? text.replace(/(^|\s)\S/g, (first) => first.toUpperCase()) : text;
}

/** Empty for text that cannot be seen. */
function textColour(style: CSSStyleDeclaration): string {
  const fill = style.getPropertyValue('-webkit-text-fill-color');
  if (isVisibleColour(fill)) return fill;
  // An empty fill means that the browser does not know the property, so the plain colour decides.
  // A transparent fill goes on to the gradient behind the letters.
  if (!fill && isVisibleColour(style.color)) return style.color;
  if (!style.backgroundClip.includes('text')) return '';
  const gradient = splitList(style.backgroundImage).flatMap((layer) => readGradient(layer) ?? [])[0];
  return (gradient && averageColour(parseStops(gradient.stops, 100))) || '#ffffff';
}

function cornerRadius({ borderTopLeftRadius }: CSSStyleDeclaration, { width, height }: Box, zoom: number): number {
  const smaller = Math.min(width, height);
  const size = pixels(borderTopLeftRadius);
  // The top left corner stands for all four. Percentages go by the smaller side, and half of that
  // is the most: 50% of 40 × 20 gives 10, and 12px at zoom 0.5 gives 6.
  return Math.min(smaller / 2, borderTopLeftRadius.includes('%') ? (size / 100) * smaller : size * zoom);
}

/** A line or a mark that takes only a part of the box. */
function isOrnament({ backgroundRepeat }: CSSStyleDeclaration, index: number, size: string): boolean {
  const repeats = splitList(backgroundRepeat);
  // A shorter list of repeats starts over, as the list of sizes does.
  return size !== 'auto' && repeats[index % repeats.length] === 'no-repeat';
}

/** Null when the layer is no gradient, or one that would not be seen. */
function gradientFill(
  surface: Surface,
  layer: string,
  { left, top, width, height }: Box,
): CanvasGradient | string | null {
  const gradient = readGradient(layer);
  if (!gradient) return null;
  // Other gradients become one flat colour, the average of their stops.
  if (!gradient.isPlainLinear) {
    const colour = averageColour(parseStops(gradient.stops, Math.max(width, height)));
    return isVisibleColour(colour) ? colour : null;
  }
  const angle = (gradientAngle(gradient.direction, width, height) * Math.PI) / 180;
  // The length of the CSS gradient line, which reaches just far enough to cover the corners. At 90
  // degrees a box of 200 × 50 gives 200, running from the left edge to the right; at 0 degrees it
  // gives 50, from bottom to top.
  const length = Math.abs(width * Math.sin(angle)) + Math.abs(height * Math.cos(angle));
  const stops = parseStops(gradient.stops, length);
  if (stops.length === 0) return null;
  const [x, y] = [left + width / 2, top + height / 2];
  const [across, up] = [(Math.sin(angle) * length) / 2, (Math.cos(angle) * length) / 2];
  const fill = surface.createLinearGradient(x - across, y + up, x + across, y - up);
  try {
    // `addColorStop` throws outside 0 to 1 and for a colour it cannot read. Positions are
    // therefore held within the range, and an unreadable colour costs only this layer.
    for (const { at, colour } of stops) fill.addColorStop(Math.min(1, Math.max(0, at)), colour);
    return fill;
  } catch {
    return null;
  }
}
