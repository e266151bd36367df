/**
 * The garage's screen: the car's name over the showroom, and beside it a sheet of tabs. It holds no rule of its own.
 * Every change of the look comes back here as `renderGarage`, which paints what is on screen and nothing else.
 */
import { elById, markActive, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { ownedForCar, rightsOf } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { addScreen } from '@/hud/Hud';
import { setGarageFocus } from '@/player/camera/showroomOrbit';
import { uncoverPicture } from '@/render/GameRenderer';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { onLangChange, tr } from '@/shell/text/texts';
import { onPrices } from '@/shop/prices';
import { closeGarage } from '../garageEntry';
import { refreshGarage } from '../look/applyLook';
import { panelLook } from '../look/shownLook';
import { bindInspect } from '../showroom/inspectGestures';
import { garageRect } from '../showroom/visibleCanvas';
import { bindChoices } from './choices/choiceInput';
import markup from './garage.lazy.html?raw';
import './garage.lazy.css';
import './options.lazy.css';
import { ADD_ONS, GARAGE_TABS, type GarageTab } from './garageTabs';
import './garageTexts';
import { GarageToast, type ToastKind } from './GarageToast';
import type { GarageView, PanelPart } from './panelPart';

interface MountedTab {
  readonly pane: HTMLElement;
  /** Null while it is being downloaded. */
  part: PanelPart | null;
}

export class GaragePanel {
  readonly root = mountMarkup(markup);
  /** Where the add-ons put their elements: over the car, above the foot, and in it. */
  readonly stage = elById('garage-stage');
  readonly notes = elById('garage-notes');
  readonly foot = elById('garage-foot');

  private readonly sheet = elById('garage-sheet');
  private readonly scroll = elById('garage-scroll');
  private readonly tabRow = elById('garage-tabs');
  private readonly tabScroller = hScroller(this.tabRow);
  private readonly toast = new GarageToast(elById('garage-toast'));
  private readonly mounted = new Map<GarageTab, MountedTab>();
  private readonly addOns: readonly PanelPart[];
  private tab = GARAGE_TABS[0];
  private leftAt = 0;
  private editor: { readonly element: HTMLElement; readonly part: PanelPart } | null = null;

  constructor(readonly game: Game) {
    addScreen(game.hud, 'garage', this.root);
    this.drawTabs();
    this.addOns = ADD_ONS.map((make) => make(this));
    bindChoices(this);
    bindInspect(elById('garage-drag'), game.rig);
    onClick('btn-garage-done', () => closeGarage(game));
    onClickIn(this.tabRow, 'button', ({ dataset }) => this.showTab(dataset.tab ?? ''));
    document.addEventListener('keydown', (event) => this.onKeyDown(event));
    const sizes = new ResizeObserver(() => this.reportCover());
    for (const element of [this.sheet, game.canvas]) sizes.observe(element);
    onLangChange(() => this.drawTabs());
    onLaunchFlags(() => refreshGarage(game));
    onPrices(() => refreshGarage(game));
  }

  get tabId(): string {
    return this.tab.id;
  }

  get isEditing(): boolean {
    return this.editor !== null;
  }

  get view(): GarageView {
    const { vip, owned: ofAccount } = this.game.account;
    const look = panelLook(this.game);
    const owned = ownedForCar(ofAccount, look.model);
    return { look, vip, owned, rights: rightsOf(vip, owned) };
  }

  /** `openGarage` and `closeGarage` call these two. */
  open(tab = GARAGE_TABS[0].id): void {
    this.showTab(tab);
    this.reportCover();
  }

  /** To where the list stood when the garage was left. */
  scrollBack(): void {
    this.scroll.scrollTop = this.leftAt;
  }

  close(): void {
    this.closeEditor();
    this.leftAt = this.scroll.scrollTop;
    this.mounted.get(this.tab)?.part?.close?.();
    for (const addOn of this.addOns) addOn.close?.();
    this.toast.hide();
    uncoverPicture(this.game.renderer);
  }

  renderGarage(): void {
    const { view, game } = this;
    const isShown = (tab: GarageTab) => tab.shown?.(game) ?? true;
    if (!isShown(this.tab)) {
      this.showTab(GARAGE_TABS[0].id);
      return;
    }
    for (const [index, tab] of GARAGE_TABS.entries()) setShown(this.tabRow.children[index], isShown(tab));
    for (const addOn of this.addOns) addOn.paint(view);
    this.activePart()?.paint(view);
  }

  showTab(id: string): void {
    const tab = GARAGE_TABS.find((candidate) => candidate.id === id) ?? this.tab;
    this.closeEditor();
    if (tab !== this.tab) {
      this.mounted.get(this.tab)?.part?.close?.();
      this.scroll.scrollTop = 0;
    }
    this.tab = tab;
    if (!this.mounted.has(tab)) void this.mount(tab);
    for (const [other, { pane }] of this.mounted) setShown(pane, other === tab);
    for (const [index, button] of [...this.tabRow.children].entries()) {
      markActive(button, GARAGE_TABS[index] === tab);
    }
    this.present();
    this.tabScroller.reveal(this.tabRow.children[GARAGE_TABS.indexOf(tab)], 'smooth');
  }

  /** An editor takes the whole sheet, and the car cannot be changed under it. */
  openEditor(element: HTMLElement, part: PanelPart): void {
    this.closeEditor();
    this.editor = { element, part };
    element.classList.add('garage-editor');
    this.notes.before(element);
    this.root.classList.add('is-editing');
    this.present();
  }

  closeEditor(): void {
    const { editor } = this;
    if (!editor) return;
    this.editor = null;
    editor.element.remove();
    this.root.classList.remove('is-editing');
    editor.part.close?.();
    this.renderGarage();
    this.focus(null);
  }

  /** Turns the camera to a part of the car; with null it circles. */
  focus(pose: string | null): void {
    setGarageFocus(this.game.rig, pose);
  }

  /** A line above the foot, which goes away by itself. */
  say(text: string, kind: ToastKind = 'ok'): void {
    this.toast.show(text, kind);
  }

  private activePart(): PanelPart | null {
    return this.editor?.part ?? this.mounted.get(this.tab)?.part ?? null;
  }

  /** Paints what has just come up, and turns the camera to it. */
  private present(): void {
    this.renderGarage();
    this.focus(this.activePart()?.focus?.(this.view) ?? null);
  }

  /** The panes are worded when they are made, so a change of language makes them anew. */
  private drawTabs(): void {
    for (const { pane } of this.mounted.values()) pane.remove();
    this.mounted.clear();
    const button = ({ id, icon, label }: GarageTab) =>
      html`<button type="button" data-tab="${id}">${icon}${label()}</button>`;
    setHtml(this.tabRow, html`${GARAGE_TABS.map(button)}`);
  }

  /** A tab that could not be downloaded is tried again at its next press. */
  private async mount(tab: GarageTab): Promise<void> {
    const entry: MountedTab = { pane: mountMarkup(html`<div data-panel="${tab.id}"></div>`, this.scroll), part: null };
    this.mounted.set(tab, entry);
    try {
      entry.part = await tab.mount(entry.pane, this);
    } catch (error) {
      console.warn(`A aba ${tab.id} da garagem não carregou`, error);
      entry.pane.remove();
      this.mounted.delete(tab);
      this.say(tr('conta.noServer'), 'warn');
    }
    if (this.tab === tab && this.game.garage.garageOpen) this.present();
  }

  private onKeyDown(event: KeyboardEvent): void {
    const mine = this.game.hud.current === 'garage' && !event.repeat && !event.defaultPrevented;
    if (event.key !== 'Escape' || !mine || overlayOpen()) return;
    event.preventDefault();
    if (this.editor) this.closeEditor();
    else closeGarage(this.game);
  }

  private reportCover(): void {
    const { garage, renderer, canvas } = this.game;
    if (garage.garageOpen) renderer.visibleRect = garageRect(screenBox(canvas), screenBox(this.sheet));
  }
}
