/**
 * Furnishes the inside of the car that the garage shows, while the camera sits in it. Whatever needs an item that the
 * player lacks is tried on, and a bar offers it.
 */
import { elById, markActive, onClickIn } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { keysOf } from '@/base/fields';
import { clamp } from '@/base/maths';
import { dualPriceHtml, gemsHtml } from '@/economy/currency';
import type { PanelPart } from '@/garage/panel/panelPart';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trHtml } from '@/shell/text/texts';
import { priceOf } from '@/shop/prices';
import { openShop } from '@/shop/shopEntrance';
import { playHornAt } from '@/sound/cues/gameCues';
import { hornOrStd } from '@/sound/cues/horns';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorTrial } from '../director/InteriorChoices';
import { dropTrial, resetChoice, setChoice, syncStore } from '../director/interiorStore';
import { canUse, styleFor } from '../director/interiorStyle';
import { setNeck, setPos } from '../view/seatAdjustment';
import { setWheelLock } from '../view/wheelTurn';
import type { InteriorChoice } from './interiorChoice';
import { INTERIOR_PACK, readInterior } from './interiorItems';
import { PANES } from './interiorPanes';
import { INTERIOR_SECTIONS } from './interiorSections';
import './interior.lazy.css';

/** Radians for each pixel, and the farthest that the view turns. */
const DRAG = { yaw: 0.006, pitch: 0.005, mostYaw: 1.6, mostPitch: 0.7 } as const;
/** Two shades of leather this close, as packed colours, count as one. */
const SAME_LEATHER = 0x080808;
/** A colour that is chosen for the lights is also seen. */
const LEAST_LIGHT = 0.35;
const HORN_LEVEL = 0.8;

/**
 * The tiles are built once and the body is drawn anew after each pick. What is chosen lives in the
 * director and its store; the panel itself keeps just the open section, a trial that waits for the
 * shop, and the listeners of the open tab.
 */
export class InteriorPanel implements PanelPart {
  /**
   * Outlives close(), so the tab comes up again in the section where it was left.
   */
  private section = INTERIOR_SECTIONS[0];
  /** What was being tried on when the player left for the shop. */
  private pending: InteriorTrial | null = null;
  private readonly nav: HTMLElement;
  private readonly body: HTMLElement;
  /** Ends what listens while the tab is open. */
  private opened: AbortController | null = null;

  constructor(
    root: HTMLElement,
    private readonly director: CockpitDirector,
  ) {
    // In place of the words that it is being downloaded.
    root.replaceChildren();
    this.nav = mountMarkup(
      html`<nav class="gsel int-nav" aria-label="${tr('gar.int.navAria')}">${sectionTiles()}</nav>`,
      root,
    );
    this.body = mountMarkup(html`<div class="int-body"></div>`, root);
    const scroller = hScroller(this.nav);
    onClickIn(this.nav, '[data-sec]', (tile) => {
      this.openSection(tile.dataset.sec);
      scroller.reveal(tile, 'smooth');
    });
    // Listens on the container, because paint() replaces what is inside. A button without data-v,
    // such as the reset, arrives with an empty value.
    onClickIn(this.body, '[data-k]', ({ dataset: { k = '', v = '' } }) => this.onPick(k, v));
  }

  /**
   * Read from the game at each use rather than kept, so a change of car needs no notice to the
   * panel; the next paint() shows it.
   */
  private get model(): string {
    return this.director.game.look.model;
  }

  private get style(): InteriorChoice {
    return styleFor(this.director, this.model);
  }

  /** The tab has come up. What the account holds, and what things cost, is asked again. */
  open(): void {
    const { preview } = this.director;
    preview.on = true;
    preview.focus = this.section.focus;
    this.listenToDrag();
    // Drawn at once from what is already known; refresh() draws again when the store has answered.
    this.paint();
    void this.refresh();
  }

  close(): void {
    this.director.preview.on = false;
    // Aborting takes off all four pointer listeners together. The null matters as well: it lets
    // the next open() listen again, and tells a refresh() that is still waiting to stop.
    this.opened?.abort();
    this.opened = null;
  }

  paint(): void {
    const { section, director, model, style } = this;
    // The tiles stay in place and only their mark moves, which keeps the scroll position of the
    // row.
    for (const tile of this.nav.children) {
      markActive(tile, (tile as HTMLElement).dataset.sec === section.id);
    }
    redraw(
      this.body,
      html`${this.buyBar()}${PANES[section.id]({ director, model, style })}
        <button type="button" class="cv-sec reset-look" id="int-reset" data-k="reset">${tr('gar.int.reset')}</button>
        <p class="opt-hint">${tr(switchOn('cockpit') ? 'gar.int.hintStore' : 'gar.int.hintTest')}</p>`,
    );
  }

  private async refresh(): Promise<void> {
    await syncStore(this.director);
    // The tab may have been closed during the wait. A pending trial is then left alone, for the
    // next time it opens.
    if (!this.opened) return;
    this.resumeTrial();
    this.paint();
  }

  /** Back from the shop: what has been bought is kept, and the rest is still only tried on. */
  private resumeTrial(): void {
    const { pending, director, model } = this;
    // Cleared before the car is compared, so a trial can be resumed once at most, and one that
    // belongs to another car is dropped instead of turning up later.
    this.pending = null;
    if (pending?.model !== model) return;
    const keys = keysOf(pending.part);
    // The message speaks for the whole trial: a single key that still cannot be used holds it
    // back, though others may have been bought.
    const isAllBought = keys.every((key) => canUse(director, model, key, pending.part[key]));
    for (const key of keys) setChoice(director, model, { [key]: pending.part[key] });
    if (isAllBought) showToast(director.game.hud, trHtml('gar.int.saved'));
  }

  private openSection(id: string | undefined): void {
    const { preview } = this.director;
    // An id that matches no section leaves the present one open.
    this.section = INTERIOR_SECTIONS.find((section) => section.id === id) ?? this.section;
    preview.focus = this.section.focus;
    // Each section looks at its own focus, so the turn left by an earlier drag is taken back
    // first.
    preview.drag.yaw = preview.drag.pitch = 0;
    this.paint();
  }

  private onPick(key: string, value: string): void {
    const { director, model } = this;
    // The control counts in hundredths: "50" becomes 0.5.
    if (key === 'neck') setNeck(director, Number(value) / 100);
    else if (key === 'giro') setWheelLock(director, Number(value));
    else if (key === 'seatY' || key === 'seatZ' || key === 'fov') setPos(director, { [key]: Number(value) });
    else if (key === 'buy') this.leaveForShop(value);
    else if (key === 'untrial') dropTrial(director);
    else if (key === 'reset') resetChoice(director, model);
    else {
      // Values from the markup are loose strings and numbers, so they pass through readInterior
      // before they reach the store.
      setChoice(director, model, readInterior(this.changesWith(key, value)));
      if (key === 'horn') playHornAt(director.game.audio, hornOrStd(value), HORN_LEVEL);
    }
    this.paint();
    // The bar that offers an item moves the list, and what was pressed stays in sight.
    const pressed = `[data-k="${CSS.escape(key)}"][data-v="${CSS.escape(value)}"]`;
    // Looked up afresh, as paint() may have replaced the pressed element. For a button without
    // data-v the selector finds nothing, and the list stays where it is.
    this.body.querySelector(pressed)?.scrollIntoView({ block: 'nearest' });
  }

  /** Some options bring others along. */
  private changesWith(key: string, value: string): Record<string, unknown> {
    const { style } = this;
    const number = Number(value);
    switch (key) {
      case 'leather': {
        // The insert follows the leather while the two still match. Leather 0x202020 with insert
        // 0x242424 differs by 0x040404, so both change; an insert of 0x303030 differs by 0x101010
        // and keeps its own colour.
        const isOneColour = Math.abs(style.insertColor - style.leather) < SAME_LEATHER;
        return isOneColour ? { leather: number, insertColor: number } : { leather: number };
      }
      case 'stitch':
        return { stitch: number, accent: number };
      case 'led':
        // A strength of 0.1 is raised to 0.35, while 0.8 stays as it is.
        return { led: number, ledK: Math.max(LEAST_LIGHT, style.ledK) };
      case 'insertColor':
      case 'headliner':
      case 'belt':
      case 'ledK':
        return { [key]: number };
      default:
        // Options that are named rather than numbered, such as the horn, keep their string.
        return { [key]: value };
    }
  }

  private leaveForShop(item: string): void {
    const { choices, game } = this.director;
    // The part is copied too, since spreading the trial alone would share it, and later changes to
    // the running trial would reach the kept one. Without a trial this is null, and nothing is
    // resumed.
    this.pending = choices.trial && { ...choices.trial, part: { ...choices.trial.part } };
    void openShop(game, item);
  }

  private buyBar(): Markup | null {
    const { trial } = this.director.choices;
    // A trial on another car shows no bar here. With no trial at all, the comparison fails in the
    // same way.
    if (!switchOn('cockpit') || trial?.model !== this.model) return null;
    // An item without a price entry still gets its bar, with a general name and no price.
    const entry = priceOf(trial.item);
    const pack = priceOf(INTERIOR_PACK);
    const offersPack = pack && !this.director.game.account.owned.includes(INTERIOR_PACK);
    const name = entry ? dataText(entry.name) : tr('gar.int.shopItem');
    return html`<div class="int-buy">
      <p class="int-buy-text" data-spoken><span class="kicker">${tr('gar.int.trying')}</span> <b>${name}</b>
        ${entry && dualPriceHtml(entry)}</p>
      <div class="acts">
        <button type="button" class="ghost" id="int-untrial" data-k="untrial">${tr('gar.int.undo')}</button>
        <button type="button" class="primary" id="int-buy" data-k="buy" data-v="${trial.item}">${tr('gar.int.buy')}</button>
      </div>
      ${
        offersPack &&
        html`<button type="button" class="cv-sec" id="int-buy-pack" data-k="buy" data-v="${INTERIOR_PACK}"
          >${trHtml('gar.int.packAll', { price: gemsHtml(pack.gems ?? 0) })}</button>`
      }
    </div>`;
  }

  /** A drag over the picture turns the view, for as long as the camera is in the car. */
  private listenToDrag(): void {
    // A second open() without a close() would otherwise add the listeners twice, and each move
    // would turn the view double.
    if (this.opened) return;
    this.opened = new AbortController();
    const { signal } = this.opened;
    const { preview } = this.director;
    let from: { x: number; y: number } | null = null;
    const begin = ({ clientX: x, clientY: y }: PointerEvent): void => {
      from = { x, y };
    };
    const end = (): void => {
      from = null;
    };
    // A drag starts on the picture alone, but moves and releases are heard on the window, so it
    // goes on, and ends, wherever the pointer is by then.
    elById('garage-drag').addEventListener('pointerdown', begin, { signal });
    window.addEventListener('pointerup', end, { signal });
    window.addEventListener('pointercancel', end, { signal });
    window.addEventListener(
      'pointermove',
      ({ clientX: x, clientY: y }) => {
        if (!from || !preview.active) return;
        const { drag } = preview;
        // Counted from the last event, not from the press: 100 pixels to the right turn yaw by
        // -0.6. At the limit the surplus is forgotten, so dragging back takes effect at once.
        drag.yaw = clamp(drag.yaw - (x - from.x) * DRAG.yaw, -DRAG.mostYaw, DRAG.mostYaw);
        drag.pitch = clamp(drag.pitch - (y - from.y) * DRAG.pitch, -DRAG.mostPitch, DRAG.mostPitch);
        from = { x, y };
      },
      { signal },
    );
  }
}

/**
 * The data-sec written here is what the click listener hands to openSection() and what paint()
 * compares to mark the open tile.
 */
function sectionTiles(): Markup[] {
  return INTERIOR_SECTIONS.map(
    ({ id, icon }) => html`<button type="button" class="gsel-tile" data-sec="${id}">
      <span class="gsel-prev"><svg class="ico int-ico" viewBox="0 0 24 24" aria-hidden="true"><path d="${icon}"/></svg></span>
      <span class="gsel-name">${tr(`gar.int.sec.${id}`)}</span></button>`,
  );
}
