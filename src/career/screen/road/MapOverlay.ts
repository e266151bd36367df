/** What lies over the 3D map: a button on every marker near the focus, the chapters' names and those of the regions. */
import { Vector3 } from 'three';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { signHtml } from '../../careerMarks';
import type { CarreiraMap3d } from '../../map/CarreiraMap3d';
import { type MapViewSize, project, scaleAt } from '../../map/mapCamera';
import { mapRegionLabel } from '../../rules/mapRegions';
import { nodeLabel } from './nodeLabel';
import { cardNode, type RoadNode } from './roadNodes';

/** Fases around the focus whose buttons may show, and how far these may stand out of the view, in pixels. */
const BUTTONS = { before: 2.5, after: 6.5, top: 36, below: 30, beside: 60 } as const;
const DEPTH_ORDER = { nearest: 100, range: 1000 } as const;
const GATE = { upPx: 10, depth: 0.995 } as const;
/**
 * `before` and `after` count fases from the focus: at focus 10, a region shows if it begins at
 * fase 9 to 13.
 */
const REGION = { before: 1.5, after: 3.5, upPx: 6, rightPx: 96, apartPx: 40, fromEdgePx: 48 } as const;
/** Names stay out of the screen's own heading. */
const HEADING_PX = 76;

/** An element over the map. It is written to only when it shows, moves or goes. */
class Pin {
  y = 0;
  /**
   * Starts false because the overlay's markup carries `hidden`. An element mounted visible would
   * stay so until its first place(), since hide() writes only after one.
   */
  private isShown = false;

  constructor(readonly element: HTMLElement) {}

  place(x: number, y: number, scale = 1): void {
    if (!this.isShown) this.element.hidden = false;
    this.isShown = true;
    this.y = y;
    // Transforms apply from right to left: the element is scaled, centred by half its size, then
    // moved. With the scale in front, x and y would be scaled, too.
    this.element.style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px) translate(-50%, -50%) scale(${scale.toFixed(3)})`;
  }

  hide(): void {
    if (this.isShown) this.element.hidden = true;
    this.isShown = false;
  }
}

/**
 * The pins stand in the same order as the map's stages, gates and regions, and are matched to them
 * by index alone.
 */
export class MapOverlay {
  private readonly fases: Pin[];
  private readonly gates: Pin[];
  private readonly regions: Pin[];
  /**
   * Shared by all projections, so that no vector is made per marker and frame. Its values hold
   * until the next project().
   */
  private readonly point = new Vector3();

  constructor(
    private readonly map: CarreiraMap3d,
    layer: HTMLElement,
  ) {
    const pin = (markup: ReturnType<typeof html>) => new Pin(mountMarkup(markup, layer));
    this.regions = map.regioes.map(({ nome }) => pin(html`<span class="cr-r3" hidden>${mapRegionLabel(nome)}</span>`));
    this.gates = map.gates.map(({ id, nome, futuro }) =>
      pin(
        html`<span class="cr-g3 ${futuro && 'is-fut'}" hidden><small>${tr('carreira.chap', { n: id })}</small><b>${nome}</b>${futuro && html`<small>${icon('lock')}${tr('carreira.soon')}</small>`}</span>`,
      ),
    );
    // Empty until paint() gives each button its class, label and sign.
    this.fases = map.stages.map(() => pin(html`<button type="button" class="cr-n3" hidden></button>`));
  }

  paint(nodes: readonly RoadNode[]): void {
    for (const node of nodes) {
      const { element } = this.fases[node.index];
      // Replaces the whole class list, so the mark of an earlier state goes. Visibility and
      // position lie in `hidden` and the style, which paint() leaves alone.
      element.className = `cr-n3 cr-node is-${node.st} m-${node.fase.marco || 'none'}`;
      element.dataset.fase = node.fase.id;
      element.ariaLabel = nodeLabel(node);
      redraw(element, signHtml(cardNode(node), node.fase.marco));
    }
  }

  /** After every movement of the map. */
  place(view: MapViewSize): void {
    const { map, fases } = this;
    for (let i = 0; i < fases.length; i++) {
      // At focus 10 this keeps fases 8 to 16; the others are hidden without being projected.
      if (i < map.focus - BUTTONS.before || i > map.focus + BUTTONS.after) fases[i].hide();
      else this.placeFase(i, view);
    }
    this.placeGates(view);
    this.placeRegions(view);
  }

  private placeFase(i: number, view: MapViewSize): void {
    const { map, point, fases } = this;
    const { p } = map.stages[i];
    // project() comes first because it fills `point`, which the other conditions read. In a view
    // of 400 by 800, x may lie between -60 and 460, and y between 36 and 830.
    const isSeen =
      project(map, p, view, point) &&
      point.y > BUTTONS.top &&
      point.y < view.height + BUTTONS.below &&
      point.x > -BUTTONS.beside &&
      point.x < view.width + BUTTONS.beside;
    if (!isSeen) {
      fases[i].hide();
      return;
    }
    fases[i].place(point.x, point.y, scaleAt(map, p));
    // A smaller depth gives a higher order, so nearer buttons cover farther ones: 0.95 becomes
    // 150, and 0.99 becomes 110.
    fases[i].element.style.zIndex = String(Math.round(DEPTH_ORDER.nearest + (1 - point.z) * DEPTH_ORDER.range));
  }

  private placeGates(view: MapViewSize): void {
    const { map, point, gates } = this;
    for (let i = 0; i < gates.length; i++) {
      const isSeen =
        project(map, map.gates[i].p, view, point) && Math.abs(point.z) < GATE.depth && point.y > HEADING_PX;
      if (isSeen) gates[i].place(point.x, point.y - GATE.upPx);
      else gates[i].hide();
    }
  }

  /** Where a region begins; two names never lie over each other. */
  private placeRegions(view: MapViewSize): void {
    const { map, point, regions } = this;
    // Lets the first region pass the test of distance.
    let lastY = Number.NEGATIVE_INFINITY;
    for (let i = 0; i < regions.length; i++) {
      const begins = map.regiaoIdx[i];
      const isNear = begins >= map.focus - REGION.before && begins <= map.focus + REGION.after;
      const isSeen = isNear && project(map, map.regioes[i].p, view, point);
      // For a region that is not near, `point` still holds an earlier projection; `isSeen` is
      // tested first, so this value is then without effect.
      const y = point.y - REGION.upPx;
      if (!isSeen || y < HEADING_PX || Math.abs(y - lastY) < REGION.apartPx) {
        regions[i].hide();
        continue;
      }
      regions[i].place(Math.min(point.x + REGION.rightPx, view.width - REGION.fromEdgePx), y);
      // Hidden names don't count. Of names at 200, 225 and 245 the second is hidden, and the third
      // shows, being 45 away from the first.
      lastY = y;
    }
  }
}
