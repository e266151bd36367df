/** The garage's tab "Salvos": it saves the car as it stands, and lists the saved looks to put one back. */
import { elById, onClick, onPressIn, onSubmit } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { lookLockReasons } from '@/cars/owned/lookLocks';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { openMarket } from '@/economy/market/marketEntrance';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { useLook } from '../look/editLook';
import type { GaragePanel } from '../panel/GaragePanel';
import type { PanelPart } from '../panel/panelPart';
import type { LookPresetStore } from './LookPresetStore';
import { type CardAct, type CardStates, presetCard } from './presetCard';
import markup from './presets.lazy.html?raw';
import './presets.lazy.css';
import { cleanPresetName, MAX_SAVED_LOOKS, type SavedLook } from './savedLooks';

// Shows the saved looks as cards and passes what the player does with them to `LookPresetStore`.
// Changes go through `attempt`, one at a time, and their outcome appears in the hint line. The
// store calls back through `onChange`, which redraws the list and resets the hint while the tab is
// showing. Which card is open, being renamed or about to be deleted is kept in `cards`, apart from
// the looks, so a redraw does not lose it.
registerTexts({
  'gar.pre.hintCloud': 'Ficam na sua conta: valem em qualquer aparelho.',
  'gar.pre.hintLocalErr': 'Salvas neste aparelho por enquanto: não deu para falar com a sua conta agora.',
  'gar.pre.hintLocal': 'Salvas só neste aparelho. Entre na conta para guardar em qualquer aparelho.',
  'gar.pre.saved': '"{name}" salvo!',
  'gar.pre.updated': '"{name}" atualizado com o carro de agora.',
  'gar.pre.deleted': '"{name}" apagado.',
  'gar.pre.count': '{n} de {max}',
  'gar.pre.head': '<b>Seus carros salvos</b><em>Toque em <b>Usar</b> para montar o carro de novo</em>',
  'gar.pre.empty':
    '<b>Nenhum carro salvo ainda</b><small>Monte o carro do seu jeito, dê um nome e toque em Salvar.</small>',
  'gar.pre.applied': 'Predefinição aplicada!',
  'gar.pre.stillLocked': 'Falta liberar: {list}',
});

export class PresetsUi implements PanelPart {
  private readonly game: Game;
  private readonly store: LookPresetStore;
  private readonly list: HTMLElement;
  private readonly nameField: HTMLInputElement;
  /**
   * Each state holds the id of one look, or '' for none, so at most one card at a time is open, in
   * renaming or waiting for a second press on delete.
   */
  private readonly cards: CardStates = { open: '', renaming: '', confirmDel: '' };
  /** A change of the store. */
  private readonly change = new OneAtATime();
  /**
   * True from the first `paint` until `close`; it tells a first showing from a repaint.
   */
  private showing = false;

  /** What a card's buttons do, by their `data-act`. */
  private readonly presses: Readonly<Record<CardAct, (saved: SavedLook) => unknown>> = {
    apply: (saved) => this.apply(saved),
    // A second press on the same card closes it. Clearing `confirmDel` means that a half-made
    // deletion has to begin again.
    more: (saved) => this.changeCard(saved, { open: this.cards.open === saved.id ? '' : saved.id, confirmDel: '' }),
    rename: (saved) => this.changeCard(saved, { renaming: saved.id, confirmDel: '' }, 'input'),
    'rename-ok': (saved) => this.rename(saved),
    // Passes on the name the card shows; the store sends a name only if it differs from the one it
    // holds.
    overwrite: ({ id, name }) =>
      this.attempt(() => this.store.save(name, this.game.look, id), tr('gar.pre.updated', { name })),
    sell: (build) => openMarket(this.game, { tab: 'sell', build }),
    // The first press only arms the button and puts the focus on it; the second, on the same card,
    // deletes.
    delete: (saved) =>
      this.cards.confirmDel === saved.id
        ? this.remove(saved)
        : this.changeCard(saved, { confirmDel: saved.id }, '.danger'),
  };

  constructor(
    pane: HTMLElement,
    private readonly panel: GaragePanel,
  ) {
    // Has to come first: the lookups by id below find elements of this markup.
    mountMarkup(markup, pane);
    this.game = panel.game;
    this.store = this.game.presetStore;
    this.list = elById('preset-list');
    this.nameField = elById<HTMLInputElement>('preset-name');
    onClick('btn-garage-market', () => void openMarket(this.game));
    setHtml(elById('preset-head'), trHtml('gar.pre.head'));
    // While the tab is hidden nothing is drawn, since `comeUp` draws the list afresh anyway.
    this.store.onChange = () => {
      if (this.showing) this.renderAfresh();
    };
    onSubmit(elById('preset-form'), () => this.saveNew());
    onPressIn(this.list, 'data-act', this.presses, (button) => this.savedAt(button));
    this.list.addEventListener('keydown', (event) => this.onListKey(event));
  }

  /**
   * A repaint of the showing tab redraws only the cards, so a message in the hint line survives
   * it.
   */
  paint(): void {
    if (this.showing) this.render();
    else this.comeUp();
  }

  private comeUp(): void {
    this.showing = true;
    // Draws what the store already holds, so the list does not wait for the server.
    this.renderAfresh();
    // Another device may have changed the list.
    void this.store.load(true);
  }

  /**
   * Draws nothing: the reset states show when the tab next comes up.
   */
  close(): void {
    this.showing = false;
    this.cards.open = '';
    this.cards.renaming = '';
    this.cards.confirmDel = '';
  }

  private renderAfresh(): void {
    const onDevice = this.game.account.hasSession ? tr('gar.pre.hintLocalErr') : tr('gar.pre.hintLocal');
    this.hint(this.store.cloud ? tr('gar.pre.hintCloud') : onDevice);
    this.render();
  }

  private hint(text: string, bad = false): void {
    setText(elById('preset-hint'), text);
    elById('preset-hint').classList.toggle('bad', bad);
  }

  private render(): void {
    const { list, store } = this;
    setText(elById('preset-count'), tr('gar.pre.count', { n: store.list.length, max: MAX_SAVED_LOOKS }));
    const isEmpty = store.list.length === 0;
    const content = isEmpty
      ? html`<li class="nothing">${icon('save')}${trHtml('gar.pre.empty')}</li>`
      : html`${store.list.map((saved) => presetCard(saved, this.game.account, this.cards))}`;
    list.classList.toggle('is-empty', isEmpty);
    redraw(list, content);
    scanThumbs(list);
  }

  /** Redraws the cards, and puts the focus back on a control of one of them. */
  private changeCard({ id }: SavedLook, states: Partial<CardStates>, control = '[data-act=more]'): void {
    Object.assign(this.cards, states);
    this.render();
    // Looked up after the redraw, since the control to focus, such as the rename field, may only
    // exist from then on. If the look is gone there is no card, and the steps below do nothing.
    const card = [...this.list.children].find((child) => child.getAttribute('data-id') === id);
    const element = card?.querySelector<HTMLElement>(control);
    element?.focus();
    if (element instanceof HTMLInputElement) element.select();
    card?.scrollIntoView({ block: 'nearest' });
  }

  /** Answers whether it worked. */
  private async attempt(change: () => Promise<string | null>, done?: string): Promise<boolean> {
    // A change itself answers a text or null, so undefined can only mean that `run` gave no result
    // of it; the hint is then left alone.
    const error = await this.change.run(change);
    if (error === undefined) return false;
    // Read after the change, as a save that could not reach the account ends up on the device and
    // still counts as done. The hint then says both. It is also written after the store's
    // `onChange`, which would otherwise replace it.
    const isWaiting = this.game.account.hasSession && !this.store.cloud;
    if (error) this.hint(error, true);
    else if (done) this.hint(isWaiting ? `${done} ${tr('gar.pre.hintLocalErr')}` : done);
    if (error) elById('preset-hint').scrollIntoView({ block: 'nearest' });
    return !error;
  }

  private async saveNew(): Promise<void> {
    const { look } = this.game;
    // An empty field takes the car's catalogue name. A typed name that cleaning empties, such as
    // '<>', becomes 'Meu carro' instead.
    const name = cleanPresetName(this.nameField.value.trim() || CAR_SPECS[look.model].name) || tr('gar.pre.myCar');
    // After a failure the typed name stays in the field for another try.
    if (!(await this.attempt(() => this.store.save(name, look), tr('gar.pre.saved', { name })))) return;
    this.nameField.value = '';
    this.nameField.blur();
  }

  /** The look on whose card the element is; null while the store is being changed. */
  private savedAt(element: Element): SavedLook | null {
    const card = element.closest<HTMLElement>('.preset');
    const saved = this.store.list.find(({ id }) => id === card?.dataset.id);
    // Answering null while a change runs keeps a second action from starting on a look that may be
    // about to change or go.
    return saved && !this.change.busy ? saved : null;
  }

  private onListKey(event: KeyboardEvent): void {
    const target = event.target as Element;
    const isDone = event.key === 'Enter' && target.matches('.preset-rename');
    // Enter counts only in the rename field, Escape anywhere in the list but only while a card is
    // being renamed. Other keys keep their usual effect.
    if (!isDone && !(event.key === 'Escape' && this.cards.renaming)) return;
    event.preventDefault();
    const saved = this.savedAt(target);
    if (!saved) return;
    if (isDone) void this.rename(saved);
    else this.changeCard(saved, { renaming: '' });
  }

  /**
   * The look goes on the car even if parts of it are locked; the message then lists what is still
   * to be unlocked.
   */
  private apply({ look }: SavedLook): void {
    const { vip, owned } = this.game.account;
    const locked = lookLockReasons(look, vip, owned);
    useLook(this.game, look);
    if (locked.length > 0) this.panel.say(tr('gar.pre.stillLocked', { list: locked.join(', ') }), 'warn');
    else this.panel.say(tr('gar.pre.applied'));
  }

  private async rename(saved: SavedLook): Promise<void> {
    const typed = this.list.querySelector('input')?.value ?? '';
    // The field closes only on success, so a refused name, such as an empty one, can be corrected.
    if (await this.attempt(() => this.store.rename(saved.id, typed))) {
      this.changeCard(saved, { renaming: '' });
    }
  }

  private async remove(saved: SavedLook): Promise<void> {
    await this.attempt(() => this.store.remove(saved.id), tr('gar.pre.deleted', { name: saved.name }));
    // Runs after a failure too: the card closes and disarms, while the error stays, because
    // `changeCard` does not touch the hint.
    this.changeCard(saved, { open: '', confirmDel: '' });
  }
}
