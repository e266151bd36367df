/**
 * The weekly warehouse: six offers at half price, open for all or sealed in cubes for each player. The screen is built
 * when it opens and gone when it closes; what the server last said outlives it.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { timeLeft } from '@/base/timeLeft';
import type { Game } from '@/core/Game';
import { updateWalletChip, walletChipHtml } from '@/economy/currency';
import { coverScene } from '@/scenery/stages/stageCover';
import { warmStage } from '@/scenery/stages/stageHold';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { motionCalm } from '@/shell/menu/motionGates';
import { tr } from '@/shell/text/texts';
import { mercadoOn } from '../luckGate';
import { revealAudioOf } from '../reveal/revealVoices';
import { CubeLayer } from './cubes/CubeLayer';
import { setGalpaoOpen } from './galpaoOpen';
import type { GalpaoOffer, GalpaoState } from './galpaoState';
import { subtitleText } from './marketBody';
import { loadMarket, tick } from './marketLoading';
import { revealAll, revealOffer } from './offerReveals';
import { closeSheet, openSheet } from './offerSheet';
import './galpaoTexts';
import './galpao.lazy.css';

const TICK_MS = 1000;
const LEAVE_MS = 200;
const CUBES = { spinRate: 0.45, size: 0.44 } as const;

/** What stands in the page while the screen is open. */
export interface OpenMarket {
  readonly root: HTMLElement;
  readonly body: HTMLElement;
  readonly cubes: CubeLayer;
  /** Aborts when it closes. An answer that comes later is dropped. */
  readonly signal: AbortSignal;
  /** A reveal, or a purchase. */
  readonly act: OneAtATime;
  /** Lets the game's own scene be drawn again. */
  uncover: () => void;
}

export class GalpaoUi {
  page: OpenMarket | null = null;
  st: GalpaoState | null = null;
  /** Whose offers they are. */
  owner = '';
  /** When the server said so. */
  stamp = 0;
  reloadAt = -Infinity;
  /** Why the last act failed. */
  msg = '';
  oddsOpen = false;
  /** The offer to open once they are there. */
  pick = -1;
  /** The offer on the sheet, and how often the sheet has been drawn. */
  sheet: { readonly root: HTMLElement; i: number; turn: number } | null = null;
  /** The player's car wears what is on the sheet. */
  pv = false;

  constructor(readonly game: Game) {}

  get isOpen(): boolean {
    return this.page !== null;
  }

  /** All offers are open, and the same for everybody. */
  get fixed(): boolean {
    return this.st?.info?.fixed ?? switchOn('merito');
  }

  get audio() {
    return revealAudioOf(this.game.audio);
  }

  offerAt(i: number): GalpaoOffer | undefined {
    return this.st?.offers?.find((offer) => offer.i === i);
  }

  cardAt(i: number): HTMLElement | null {
    return this.page?.body.querySelector<HTMLElement>(`.gp-card[data-i="${i}"]`) ?? null;
  }

  /** At one of its offers, if that is revealed. */
  open(slot = -1): void {
    if (!mercadoOn()) return;
    this.pick = slot;
    warmStage('premios');
    this.page ??= this.mount();
    this.load();
  }

  load(): void {
    void loadMarket(this);
  }

  close(): void {
    const { page } = this;
    if (!page) return;
    closeSheet(this);
    this.page = null;
    page.uncover();
    page.cubes.dispose();
    closeDialog(page.root);
    leave(page.root);
    setGalpaoOpen(false);
  }

  /** After every change of the account: the offers of one player are not for the next. */
  followAccount(): void {
    const { user, playerKey } = this.game.account;
    updateWalletChip(this.page?.root.querySelector('.wallet-chip') ?? null, user);
    if (!this.page || playerKey === this.owner) return;
    closeSheet(this);
    this.load();
  }

  openSheet(slot: number): void {
    openSheet(this, slot);
  }

  closeSheet(): void {
    closeSheet(this);
  }

  /** An answer tells only what has changed. */
  take(answer: Partial<GalpaoState>): void {
    const { on = true, open = false, week = '', ...rest } = { ...this.st, ...answer };
    this.st = { ...rest, on, open, week, offers: answer.offers ?? this.st?.offers ?? [] };
    this.stamp = Date.now();
    this.msg = '';
    this.page?.body.querySelector('.gp-msg')?.remove();
  }

  /** Until it opens or closes. */
  get leftMs(): number {
    return timeLeft((this.st?.open ? this.st.left : this.st?.opensIn) ?? 0, this.stamp);
  }

  private mount(): OpenMarket {
    const root = mountMarkup(frameHtml(this));
    const body = root.querySelector<HTMLElement>('.gp-body') ?? root;
    const signal = openDialog(root, { onEscape: () => this.close() });
    root.addEventListener('click', ({ target }) => this.click(target as Element), { signal });
    root.addEventListener('toggle', ({ target }) => this.noteFold(target as Element), { signal, capture: true });
    const ticker = setInterval(() => tick(this), TICK_MS);
    signal.addEventListener('abort', () => {
      clearInterval(ticker);
      // A match that is found closes whatever lies over the game.
      this.close();
    });
    setGalpaoOpen(true);
    return { root, body, signal, act: new OneAtATime(), cubes: new CubeLayer(root, CUBES), uncover: coverScene() };
  }

  private noteFold(fold: Element): void {
    if (fold instanceof HTMLDetailsElement) this.oddsOpen = fold.open;
  }

  private click(target: Element): void {
    const action = target.closest<HTMLElement>('[data-a]')?.dataset.a;
    const slot = Number(target.closest<HTMLElement>('.gp-card')?.dataset.i ?? -1);
    if (action === 'close') this.close();
    else if (action === 'login') this.leaveFor(() => void this.game.commands.openAccount());
    else if (action === 'retry') this.load();
    else if (action === 'pick') openSheet(this, slot);
    else if (action === 'reveal' && !this.fixed) void revealOffer(this, slot);
    else if (action === 'all' && !this.fixed) void revealAll(this);
  }

  leaveFor(go: () => void): void {
    this.close();
    go();
  }
}

function leave(root: HTMLElement): void {
  if (motionCalm()) {
    root.remove();
    return;
  }
  root.classList.remove('hidden');
  root.classList.add('gp-bye');
  root.inert = true;
  setTimeout(() => root.remove(), LEAVE_MS);
}

function frameHtml(ui: GalpaoUi): Markup {
  return html`<div class="support cv-gp hidden" id="galpao" role="dialog" aria-modal="true" aria-labelledby="gp-title">
    <header class="gp-top">
      <button type="button" class="ico-btn" id="gp-close" data-a="close" aria-label="${tr('galpao.back')}">${icon('left')}</button>
      <div><h2 id="gp-title">${tr('galpao.title')}</h2><p class="gp-sub">${subtitleText(ui)}</p></div>
      <span class="wallet-chip" role="group" aria-label="${tr('galpao.walletAria')}">${walletChipHtml(ui.game.account.user)}</span>
    </header>
    <div class="gp-body"><p class="gp-note">${tr('galpao.loading')}</p></div>
  </div>`;
}
