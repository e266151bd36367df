/** The career's road as the 3D map, which takes the place of the game's scene for as long as it is open. */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isFiniteNumber } from '@/base/fields';
import { nextFrame } from '@/base/frames';
import { readJson, writeJson } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';
import type { CarreiraEstado } from '../../careerRecords';
import type { CareerPicture } from '../../careerState';
import { build, CarreiraMap3d, dispose } from '../../map/CarreiraMap3d';
import { focusOn, frame, render, update } from '../../map/mapCamera';
import { loadCar } from '../../map/mapCar';
import type { CareerMapHost } from './CareerMapHost';
import type { CareerRoad } from './careerRoad';
import { MapOverlay } from './MapOverlay';
import { bindMapInput } from './mapInput';
import { mapChapters, mapNodes } from './mapNodes';
import { pictureKey, takePicture } from './mapPicture';
import { currentIndex, roadNodes } from './roadNodes';

registerTexts({ 'carreira.mapAria': 'Mapa da carreira: arraste para ver as outras fases' });

/** The current fase when the map was last open: the car drives on from there. */
const SEEN_KEY = 'corvena.cr.vista';
/** The map is built in many small slices. The player is waiting, so a frame may hold several. */
const FRAME_WORK_MS = 24;
/** On the page's root: the screens under the dialog make way. */
const MAP_ON = 'cr-map-on';

/** Whoever keeps the picture for the menu's card. */
export interface PictureShelf {
  has(key: string): boolean;
  keep(picture: CareerPicture): void;
}

export class CareerMapView implements CareerRoad {
  private map: CarreiraMap3d | null = null;
  private overlay: MapOverlay | null = null;
  private view: CarreiraEstado | null = null;
  private readonly layer: HTMLElement;
  /** The view of the last placed overlay: how the map stood, and in which size. */
  private readonly placed = { focus: Number.NaN, width: 0, height: 0 };

  constructor(
    private readonly host: CareerMapHost,
    private readonly dialog: HTMLElement,
    place: HTMLElement,
    private readonly shelf: PictureShelf,
  ) {
    dialog.classList.add('is-3d');
    this.layer = mountMarkup(
      html`<div class="cr-3d" role="group" tabindex="-1" aria-label="${tr('carreira.mapAria')}">
        <p class="cr-wait kicker" role="status">${tr('carreira.loading')}</p>
      </div>`,
      place,
    );
    bindMapInput(this.layer, () => this.map);
  }

  show(view: CarreiraEstado, index: number): void {
    if (this.map?.ready) {
      this.update(view);
      focusOn(this.map, index);
    } else if (!this.map) void this.open(view, index);
  }

  update(view: CarreiraEstado): void {
    this.view = view;
    if (!this.map?.ready) return;
    update(this.map, mapNodes(view), currentIndex(view), true);
    this.overlay?.paint(roadNodes(view));
  }

  goTo(index: number): void {
    if (this.map?.ready) focusOn(this.map, index);
  }

  cover(isCovered: boolean): void {
    if (this.map) this.map.behindSheet = isCovered;
  }

  close(): void {
    const { map, view } = this;
    this.map = null;
    document.documentElement.classList.remove(MAP_ON);
    this.dialog.classList.remove('is-3d', 'is-3d-on');
    this.host.hide();
    this.layer.remove();
    if (map) void this.keepPicture(map, view).finally(() => dispose(map));
  }

  /** In steps, so that the page stays alive; the dialog may close between any two of them. */
  private async open(view: CarreiraEstado, index: number): Promise<void> {
    const { host, dialog } = this;
    const atual = currentIndex(view);
    const seen = readJson(SEEN_KEY);
    const vista = isFiniteNumber(seen) && seen >= 0 && seen < atual ? seen : atual;
    const map = new CarreiraMap3d({
      ...{ chapters: mapChapters(view), low: host.isLow, calm: host.isCalm, look: host.look, atual, vista },
      prepare: (object) => host.compile(object, map.camera, map.scene),
      sliced: true,
    });
    this.view = view;
    this.map = map;
    await build(map, framePauses());
    if (this.map !== map) return;
    this.overlay = new MapOverlay(map, this.layer);
    this.overlay.paint(roadNodes(view));
    await host.compile(map.scene, map.camera);
    if (this.map !== map) return;

    host.show({ frame: (dt) => this.frame(map, dt), render: ({ renderer }) => render(map, renderer) });
    dialog.classList.add('is-3d-on');
    document.documentElement.classList.add(MAP_ON);
    if (index !== atual || vista === atual) focusOn(map, index, false);
    if (this.view !== view) this.update(this.view);
    writeJson(SEEN_KEY, atual);
    void loadCar(map);
  }

  private frame(map: CarreiraMap3d, dt: number): boolean {
    const { placed, overlay, host } = this;
    const { renderer } = host;
    const { width, height } = renderer;
    if (!host.hasPicture) map.dirty = true;
    const isDue = frame(map, dt, width, height);
    if (placed.focus === map.focus && placed.width === width && placed.height === height) return isDue;
    placed.focus = map.focus;
    placed.width = width;
    placed.height = height;
    overlay?.place(renderer);
    return isDue;
  }

  /** The map is here, so its picture costs little. */
  private async keepPicture(map: CarreiraMap3d, view: CarreiraEstado | null): Promise<void> {
    if (!view || !map.car || this.shelf.has(pictureKey(view, this.host))) return;
    const picture = await takePicture(this.host, map, view);
    if (picture) this.shelf.keep(picture);
  }
}

/** Answers a pause that waits for the next frame once this one has had its share of work. */
function framePauses(): () => Promise<void> {
  let resumedAt = performance.now();
  return async () => {
    if (performance.now() - resumedAt < FRAME_WORK_MS) return;
    await nextFrame();
    resumedAt = performance.now();
  };
}
