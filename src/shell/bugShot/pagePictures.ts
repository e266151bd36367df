/** The small pictures of a painted page: icons, masks and other backgrounds. Each is drawn as soon as it has loaded. */
import { sleep } from '@/base/frames';
import { drawingSurface } from './imageFile';

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

interface Placing {
  opacity: number;
  /** A value of `background-size`. Anything but "contain" and "cover" fills the box. */
  size?: string;
  /** Painted in the picture's own shape. */
  tint?: string;
}

const MOST_PICTURES = 121;
const PATIENCE_MS = 700;
const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
const SVG_STYLES = ['fill', 'fill-opacity', 'stroke', 'stroke-width', 'stroke-linecap', 'stroke-linejoin'] as const;
/** The soft face of the game's icons, which the page's style sheet paints. */
const ICON_FACE = { selector: '.f', fill: 'currentColor', 'fill-opacity': '0.2', stroke: 'none' } as const;
/** A picture may not bring in others. */
const FOREIGN_PARTS = /<foreignObject|<image|href=/i;

/** The first address in a background or mask; empty without one. */
export function pictureAddress(value: string): string {
  const [, quoted, single, bare] =
    value.match(/url\(\s*(?:"((?:[^"\\]|\\.)*)"|'((?:[^'\\]|\\.)*)'|([^)\s]*))\s*\)/) ?? [];
  return (quoted ?? single ?? bare ?? '').replace(/\\(.)/g, '$1');
}

/** A picture of another site would make the whole drawing unreadable. */
export function isOwnPicture(address: string): boolean {
  if (/^(data|blob):/i.test(address)) return true;
  try {
    return new URL(address, document.baseURI).origin === location.origin;
  } catch {
    return false;
  }
}

export class PagePictures {
  private readonly pending: Promise<void>[] = [];

  constructor(
    private readonly surface: CanvasRenderingContext2D,
    private readonly scale: number,
  ) {}

  draw(address: string, box: Box, placing: Placing): void {
    if (!address || this.pending.length >= MOST_PICTURES || !isOwnPicture(address)) return;
    this.pending.push(
      this.load(address, box, placing).catch(() => {
        // The page is still worth a picture without it.
      }),
    );
  }

  drawSvg(svg: SVGSVGElement, box: Box, opacity: number): void {
    const copy = styledCopy(svg);
    copy.setAttribute('xmlns', SVG_NAMESPACE);
    copy.setAttribute('width', String(Math.max(1, Math.round(box.width * this.scale))));
    copy.setAttribute('height', String(Math.max(1, Math.round(box.height * this.scale))));
    const source = new XMLSerializer().serializeToString(copy);
    if (FOREIGN_PARTS.test(source)) return;
    this.draw(`data:image/svg+xml;charset=utf-8,${encodeURIComponent(source)}`, box, { opacity });
  }

  async done(): Promise<void> {
    await Promise.all(this.pending);
  }

  private async load(address: string, box: Box, { opacity, size, tint }: Placing): Promise<void> {
    const image = new Image();
    image.src = address;
    const isHere = await Promise.race([image.decode().then(() => true), sleep(PATIENCE_MS).then(() => false)]);
    if (!isHere) return;
    const { surface, scale } = this;
    const piece = drawingSurface(box.width * scale, box.height * scale);
    const { width, height } = piece.canvas;
    const [across, down] = [width / (image.naturalWidth || width), height / (image.naturalHeight || height)];
    const fit = size === 'contain' ? Math.min(across, down) : Math.max(across, down);
    const keepsForm = size === 'contain' || size === 'cover';
    const [w, h] = keepsForm ? [(width / across) * fit, (height / down) * fit] : [width, height];
    piece.drawImage(image, (width - w) / 2, (height - h) / 2, w, h);
    if (tint) {
      piece.globalCompositeOperation = 'source-in';
      piece.fillStyle = tint;
      piece.fillRect(0, 0, width, height);
    }
    surface.globalAlpha = opacity;
    surface.drawImage(piece.canvas, box.left * scale, box.top * scale);
  }
}

/** The drawing with its looks written into it, since a picture knows nothing of the page's style sheets. */
function styledCopy(svg: SVGSVGElement): SVGSVGElement {
  const copy = svg.cloneNode(true) as SVGSVGElement;
  const copies = [copy, ...copy.querySelectorAll('*')];
  for (const [index, original] of [svg, ...svg.querySelectorAll('*')].entries()) {
    const style = getComputedStyle(original);
    for (const name of SVG_STYLES) copies[index].setAttribute(name, style.getPropertyValue(name));
    if (style.opacity !== '1') copies[index].setAttribute('opacity', style.opacity);
    copies[index].removeAttribute('class');
    copies[index].removeAttribute('style');
  }
  copy.setAttribute('color', getComputedStyle(svg).color);
  for (const use of copy.querySelectorAll('use')) use.replaceWith(...iconParts(use));
  return copy;
}

/** What the page's icon sheet holds under that name. */
function iconParts(use: SVGUseElement): Element[] {
  const name = use.getAttribute('href') ?? '';
  const symbol = name.startsWith('#') ? document.getElementById(name.slice(1)) : null;
  if (!symbol) return [];
  const drawing = document.createElementNS(SVG_NAMESPACE, 'svg');
  drawing.setAttribute('viewBox', symbol.getAttribute('viewBox') ?? '');
  drawing.append(...(symbol.cloneNode(true) as Element).childNodes);
  const { selector, ...look } = ICON_FACE;
  for (const face of drawing.querySelectorAll(selector)) {
    for (const [attribute, value] of Object.entries(look)) face.setAttribute(attribute, value);
    face.removeAttribute('class');
  }
  return [drawing];
}
