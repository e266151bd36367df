/** The stripes editor: up to three layers on one model. Any kind can be tried and bought here; only owned ones stay. */
import { buyWithCoins } from '@/account/api/money/shop';
import { refresh } from '@/account/client/session';
import { html } from '@/base/dom/html';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { StripeFields } from '@/cars/look/carLook';
import { LABEL_LENGTH } from '@/cars/look/plateText';
import {
  BANNER,
  hasStripes,
  ownedStripeLayers,
  replaceStripes,
  STRIPE_PARTS,
  STRIPE_TYPES,
  sameStripes,
  writeStripes,
} from '@/cars/look/stripes';
import { carFaixas } from '@/cars/sync/faixasStore';
import type { Game } from '@/core/Game';
import { missingText } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { isStoreBuild } from '@/shell/appShell';
import { tr } from '@/shell/text/texts';
import { openGemShop } from '@/shop/shopEntrance';
import { playEscape } from '@/sound/cues/gameCues';
import type { GaragePanel } from '../../panel/GaragePanel';
import type { GarageView, PanelPart } from '../../panel/panelPart';
import { type EditorHost, faixasHost } from '../../wiring/editorHosts';
import { type Actions, EditorSheet } from '../EditorSheet';
import type { Editor } from '../editorEntry';
import { LetteringField } from '../LetteringField';
import { OncePerFrame } from '../OncePerFrame';
import { readOuts, typeName } from './faixasLabels';
import { type FootState, stripeBlocks } from './faixasMarkup';
import { type SteppedField, StripeDraft } from './StripeDraft';
import { fetchStripes, type StripePrices, saveStripes } from './stripeSync';

/** The camera shows the first of these parts that the layer is on. */
const POSES = [
  [STRIPE_PARTS.sides, 'decalL'],
  [STRIPE_PARTS.hood, 'decalH'],
  [STRIPE_PARTS.roof, 'decalT'],
  [STRIPE_PARTS.back, 'decalB'],
] as const;

export function createFaixasEditor(panel: GaragePanel, isOffered: (view: GarageView) => boolean): Editor {
  return new FaixasEditor(panel, isOffered);
}

class FaixasEditor implements Editor, PanelPart {
  private readonly game: Game;
  private readonly draft = new StripeDraft();
  private readonly mixes = new OncePerFrame();
  private readonly host: EditorHost;
  private readonly sheet: EditorSheet;
  private readonly lettering: LetteringField;
  private prices: StripePrices | null = null;
  private message: FootState['message'] = null;
  /** A purchase, or the saving of what is finished. */
  private request = new OneAtATime();
  /** The last upload failed, so the device's copy says nothing about the server's. */
  private uploadFailed = false;
  /** A colour picker is open. It would close if its field were drawn again. */
  private mixing = false;

  constructor(
    private readonly panel: GaragePanel,
    private readonly isOffered: (view: GarageView) => boolean,
  ) {
    this.game = panel.game;
    this.host = faixasHost(this.game);
    this.sheet = new EditorSheet(
      panel,
      { name: 'fx', label: tr('fx.editAria'), back: tr('fx.backAria') },
      this.actions(),
    );
    this.lettering = new LetteringField(this.game.account, {
      id: 'fx-text',
      check: 'POST /api/faixas/text',
      words: {
        title: tr('fx.text'),
        label: tr('fx.textAria'),
        apply: tr('fx.apply'),
        hint: tr('fx.textHint', { max: LABEL_LENGTH }),
        accepted: tr('fx.textOk'),
        empty: tr('fx.errEmpty'),
        terms: tr('fx.errTerms'),
        failed: tr('fx.errSave'),
      },
      take: (text) => this.change(() => Object.assign(this.draft, { text })),
    });
    this.sheet.stack('layers', 'types', this.lettering.root, 'shape', 'colours');
    this.bindPickers();
  }

  open(): void {
    this.draft.begin(this.game.look);
    this.message = null;
    this.request = new OneAtATime();
    this.mixing = false;
    this.sheet.open(this, '[data-act="select"], [data-act="type"]');
    void fetchStripes(this.game).then((prices) => {
      this.prices = prices ?? this.prices;
      this.repaint();
    });
  }

  paint(view: GarageView): void {
    if (!this.isOffered(view)) {
      this.panel.closeEditor();
      return;
    }
    const { draft, sheet, prices, message } = this;
    const { busy } = this.request;
    // The account's stripes for this car may arrive after the editor has opened.
    if (!sameStripes(view.look, writeStripes(draft))) draft.begin(view.look);
    if (this.mixing) return;
    sheet.draw(stripeBlocks(draft, view.owned, { signedIn: this.game.account.user !== null, busy, prices, message }));
    if (draft.layer) sheet.showReadOuts(readOuts(draft.layer));
    this.lettering.show(draft.layer?.m === BANNER ? draft.text : null);
  }

  focus(): string | null {
    const { layer } = this.draft;
    if (layer?.m === BANNER) return 'faixaW';
    return POSES.find(([part]) => (layer?.parts ?? 0) & part)?.[1] ?? null;
  }

  /** However it is left, what was only tried comes off the car and the rest is saved. */
  close(): void {
    const { panel, host } = this;
    this.mixes.flush();
    this.lettering.show(null);
    this.sheet.left();
    const kept = ownedStripeLayers(this.game.look, panel.view.owned);
    if (!sameStripes(kept, this.game.look)) this.wear(kept);
    host.flush();
    void this.save().then((error) => error && this.game.garage.garageOpen && panel.say(error, 'warn'));
  }

  private actions(): Actions {
    const { draft } = this;
    const change = (edit: (value: string) => void) => (value: string) => this.change(() => edit(value));
    /** A step leaves the camera where the player has turned it. */
    const step = (field: SteppedField) => (way: string) => this.step(() => draft.step(field, Number(way)));
    return {
      select: change((index) => {
        draft.select(Number(index));
        this.lettering.reset();
      }),
      add: change(() => {
        if (draft.isFull) this.message = { text: tr('fx.max'), bad: true };
        draft.add(this.panel.view.owned);
      }),
      type: change((code) => draft.setType(code)),
      part: change((bit) => draft.togglePart(Number(bit))),
      mirror: change(() => draft.edit(({ mirror }) => ({ mirror: !mirror }))),
      design: change((x) => draft.edit(() => ({ x: Number(x) }))),
      c1: change((c1) => draft.edit(() => ({ c1 }))),
      c2: change((c2) => draft.edit(() => ({ c2 }))),
      w: step('w'),
      p: step('p'),
      o: step('o'),
      x: step('x'),
      remove: change(() => draft.remove()),
      buy: (item) => void this.buy(item),
      done: () => void this.finish(),
    };
  }

  private bindPickers(): void {
    const onPicker = ({ target, type }: Event): void => {
      if (!(target instanceof HTMLInputElement) || target.type !== 'color') return;
      this.mixing = type === 'input';
      const colour = { [target.name]: target.value.slice(1).toLowerCase() };
      this.mixes.ask(() => this.step(() => this.draft.edit(() => colour)));
    };
    for (const type of ['input', 'change']) this.sheet.body.addEventListener(type, onPicker);
  }

  private change(edit: () => void): void {
    this.message = null;
    this.mixing = false;
    this.step(edit);
    this.panel.focus(this.focus());
  }

  private step(edit: () => void): void {
    edit();
    this.wear(writeStripes(this.draft));
    this.repaint();
  }

  private wear(stripes: StripeFields): void {
    const { look } = this.game;
    const wasBare = !hasStripes(look);
    replaceStripes(look, stripes);
    this.host.apply(wasBare && hasStripes(look));
  }

  private repaint(): void {
    if (this.sheet.visit) this.paint(this.panel.view);
  }

  private tell(text: string, tone?: 'bad'): void {
    this.message = { text, bad: tone === 'bad' };
    this.repaint();
  }

  /** Answers undefined when the editor was closed meanwhile. */
  private async ask<Answer>(request: () => Promise<Answer>): Promise<Answer | undefined> {
    const { visit } = this.sheet;
    const answer = await this.request.run(() => {
      this.mixing = false;
      this.repaint();
      return request();
    });
    return visit === this.sheet.visit ? answer : undefined;
  }

  private async buy(item: string): Promise<void> {
    const { account, audio, commands } = this.game;
    if (!account.user) return commands.openAccount();
    const reply = await this.ask(() => buyWithCoins(account, item, 'gems'));
    if (!reply) return;
    if (!reply.ok) {
      // A refusal means that the wallet or the items on show were out of date.
      if (!reply.net) void refresh(account);
      const need = Number(reply.need);
      this.tell(need > 0 ? missingText('gems', need) : reply.error || tr('fx.errSave'), 'bad');
      if (need > 0) this.offerGems(need);
      return;
    }
    const type = STRIPE_TYPES.find((candidate) => candidate.item === item);
    playEscape(audio);
    this.tell(tr('fx.bought', { name: type ? typeName(type) : tr('fx.pack') }));
  }

  /** The shop takes the editor's place, so the reason goes along. An app store's build leads nowhere from here. */
  private offerGems(need: number): void {
    if (isStoreBuild()) return;
    showToast(this.game.hud, html`<strong>${missingText('gems', need)}</strong>`);
    void openGemShop(this.game);
  }

  /** "Pronto" stays until the server has the stripes. */
  private async finish(): Promise<void> {
    const error = await this.ask(() => this.save());
    if (error === undefined) return;
    if (error) return this.tell(error, 'bad');
    this.panel.closeEditor();
    if (hasStripes(this.game.look)) this.panel.say(tr('fx.saved'));
  }

  /** Answers what went wrong, or the empty text. A guest owns no stripes, and so has none to save. */
  private async save(): Promise<string> {
    const { look, account } = this.game;
    const isSaved = !this.uploadFailed && sameStripes(look, carFaixas(look.model));
    if (!account.user || isSaved) return '';
    const reply = await saveStripes(this.game, look.model, look);
    this.uploadFailed = !reply.ok;
    return reply.ok ? '' : reply.error || tr('fx.errSave');
  }
}
