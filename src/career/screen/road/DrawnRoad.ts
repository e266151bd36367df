/** The career's road drawn flat, for where there is no 3D map. Only what lies near the view is in the page. */
import { within } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { a11yState } from '@/shell/a11y/a11yState';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { signHtml } from '../../careerMarks';
import type { CarreiraEstado } from '../../careerRecords';
import { mapRegionLabel } from '../../rules/mapRegions';
import { chapterName, chapterText } from '../careerNames';
import type { CareerRoad } from './careerRoad';
import { nodeLabel } from './nodeLabel';
import { layoutRoad, type PlacedNode, type RoadLayout, roadPath } from './roadLayout';
import { cardNode, currentIndex, roadChapters } from './roadNodes';

/**
 * A margin on both sides of the view, so that a short scroll meets buttons that are already there.
 * With scrollTop 1000 and a view 600 high, fases with y from 760 to 1840 are mounted.
 */
const RENDERED_AROUND_PX = 240;
/** A fase that is jumped to stands at this share of the view. */
const JUMP_AT = 0.6;

/**
 * Every draw lays out the whole road and its ground; the buttons are then mounted and removed by
 * renderWindow as the view moves. Scrolling and changes of size both go through later(), which
 * joins them into one frame's work.
 */
export class DrawnRoad implements CareerRoad {
  private readonly scroller: HTMLElement;
  private readonly canvas: HTMLElement;
  /**
   * An observer also reports once when it starts to observe, so a redraw may be asked for before
   * show() has given a view; draw() and jump() then do nothing.
   */
  private readonly sizes = new ResizeObserver(() => this.later(true));
  private view: CarreiraEstado | null = null;
  private layout: RoadLayout | null = null;
  /** The fases in the page, by their ids. */
  private readonly shown = new Map<string, HTMLElement>();
  private frame = 0;
  /**
   * Stays set through later scroll events until draw() clears it: a scroll in the same frame must
   * not turn a due redraw into a mere update of the window.
   */
  private isStale = false;
  /** The fase that is looked at, which stays in sight when the phone is turned. */
  private inSight = 0;

  constructor(place: HTMLElement) {
    this.scroller = mountMarkup(html`<div id="cr-scroll"><div id="cr-canvas"></div></div>`, place);
    this.canvas = within(this.scroller, '#cr-canvas');
    this.scroller.addEventListener('scroll', () => this.later(false), { passive: true });
    this.sizes.observe(this.scroller);
  }

  show(view: CarreiraEstado, index: number): void {
    this.update(view);
    this.jump(index, false);
  }

  update(view: CarreiraEstado): void {
    this.view = view;
    this.draw();
  }

  goTo(index: number): void {
    this.jump(index, !a11yState.reduceMotion);
  }

  close(): void {
    // A frame still pending would go on working on the removed scroller.
    cancelAnimationFrame(this.frame);
    this.sizes.disconnect();
    this.scroller.remove();
  }

  /** In the next frame, however often it is asked for until then. */
  private later(isStale: boolean): void {
    this.isStale ||= isStale;
    cancelAnimationFrame(this.frame);
    this.frame = requestAnimationFrame(() => {
      if (this.isStale) {
        this.draw();
        // After a new layout the old scrollTop belongs to other positions, so the place is found
        // again by the fase's index and not read from the scroller.
        this.jump(this.inSight, false);
      } else {
        this.renderWindow();
        this.inSight = this.lookedAt();
      }
    });
  }

  private draw(): void {
    this.isStale = false;
    if (!this.view) return;
    const { clientWidth, clientHeight } = this.scroller;
    const current = currentIndex(this.view);
    this.layout = layoutRoad(roadChapters(this.view), clientWidth, clientHeight);
    // Emptied together with the canvas's markup: an id left in here would count as mounted, and
    // renderWindow would not put its button back.
    this.shown.clear();
    this.canvas.style.height = `${this.layout.height}px`;
    setHtml(this.canvas, groundHtml(this.layout, current));
    this.renderWindow();
  }

  private renderWindow(): void {
    const { layout, view, shown, scroller, canvas } = this;
    if (!layout || !view) return;
    const top = scroller.scrollTop - RENDERED_AROUND_PX;
    const bottom = scroller.scrollTop + scroller.clientHeight + RENDERED_AROUND_PX;
    for (const placed of layout.nodes) {
      const { id } = placed.node.fase;
      const isNear = placed.y >= top && placed.y <= bottom;
      // Near and mounted, or far and absent: nothing to do. A button that stays near keeps its
      // element, and with it the keyboard's focus.
      if (isNear === shown.has(id)) continue;
      if (isNear) shown.set(id, mountMarkup(nodeHtml(placed, id === view.atual), canvas));
      else {
        shown.get(id)?.remove();
        shown.delete(id);
      }
    }
  }

  /**
   * The index of the fase nearest to the line at which jumps place their target. With scrollTop
   * 500 and a height of 600 the line is at 860; of fases at 700, 840 and 1000 the second wins. On
   * a tie the earlier one does. A road without fases gives -1, for which jump() finds no target.
   */
  private lookedAt(): number {
    const { layout, scroller } = this;
    if (!layout) return 0;
    const line = scroller.scrollTop + JUMP_AT * scroller.clientHeight;
    const distances = layout.nodes.map(({ y }) => Math.abs(y - line));
    return distances.indexOf(Math.min(...distances));
  }

  private jump(index: number, smooth: boolean): void {
    const target = this.layout?.nodes[index];
    if (!target) return;
    this.inSight = index;
    // A fase at y 1460 in a view 600 high gives 1460 - 360 = 1100. Near the start of the canvas
    // the result would be negative and is held at 0.
    const top = Math.max(0, target.y - JUMP_AT * this.scroller.clientHeight);
    this.scroller.scrollTo({ top, behavior: smooth ? 'smooth' : 'instant' });
    // An instant jump has already changed scrollTop, so its buttons are there without waiting for
    // the scroll event. During a smooth one the scroll events mount the rest on the way.
    this.renderWindow();
  }
}

function groundHtml(layout: RoadLayout, current: number): Markup {
  const { width, height, bands, headings } = layout;
  const whole = roadPath(layout);
  // At index 0 nothing has been driven yet: the path stays empty, and its stroke is left out of
  // the svg below.
  const driven = current > 0 ? roadPath(layout, current + 1) : '';
  // In the order of painting: each stroke lies over those before it.
  const strokes = [
    ['edge', whole],
    ['base', whole],
    ['dashes', whole],
    ['done', driven],
  ];
  return html`
    ${bands.map(({ region, top, bottom }) => html`<div class="cr-reg cr-reg-${region.id}" style="top:${top}px;height:${bottom - top}px"><span>${mapRegionLabel(region.nome)}</span></div>`)}
    <svg class="cr-lane" width="${width}" height="${height}" aria-hidden="true">${strokes.map(([name, path]) => path && html`<path class="is-${name}" d="${path}"/>`)}</svg>
    ${headings.map(
      ({ capitulo, y, isFuture }) => html`<div class="cr-chapter ${isFuture && 'is-fut'}" style="top:${y}px">
      <small>${isFuture && icon('lock')}${tr('carreira.chap', { n: capitulo.id })}</small><b>${chapterName(capitulo)}</b><span>${isFuture ? tr('carreira.soon') : chapterText(capitulo)}</span></div>`,
    )}`;
}

/**
 * The position is written once, in the canvas's own pixels. Scrolling moves the canvas, and a new
 * layout makes the buttons anew.
 */
function nodeHtml({ node, x, y }: PlacedNode, isCurrent: boolean): Markup {
  const { fase, st } = node;
  return html`<button type="button" class="cr-node is-${st} m-${fase.marco || 'none'}" style="left:${x.toFixed(1)}px;top:${y.toFixed(1)}px" data-fase="${fase.id}" aria-label="${nodeLabel(node)}">
    ${isCurrent && html`<span class="cr-car">${icon('car')}</span>`}${signHtml(cardNode(node), fase.marco)}</button>`;
}
