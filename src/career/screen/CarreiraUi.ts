/**
 * The career's screen: the road with its 200 fases, their sheets, the parts, and the panel after a run. What it shows
 * is the server's state, which every answer replaces as a whole.
 */
import { buyCareerPart, type CareerAnswer, careerState, fitCareerPart } from '@/account/api/career';
import { levelsOf } from '@/account/api/carPerformance';
import { flushRetry, type LateAnswer } from '@/account/client/retryQueue';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { drawAgain } from '@/base/dom/redraw';
import { sleep } from '@/base/frames';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { perfLevelSum } from '@/cars/upgrades/carPerf';
import type { Game } from '@/core/Game';
import { updateWalletChip } from '@/economy/currency';
import { openGarage } from '@/garage/garageEntry';
import { switchOn } from '@/shell/launch/launchSwitches';
import { speak } from '@/shell/page/spokenMessages';
import { loadFeatureTexts } from '@/shell/text/languages';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import type { CarreiraEstado } from '../careerRecords';
import { type CareerPicture, careerOwner } from '../careerState';
import type { PartSlot, PartType } from '../rules/phaseRecord';
import { FUGA_ID, faseById } from '../rules/phaseRules';
import { CareerAttempts } from './CareerAttempts';
import { partName } from './careerNames';
import markup from './carreira.lazy.html?raw';
import { CareerMapHost } from './road/CareerMapHost';
import { CareerMapView } from './road/CareerMapView';
import type { CareerRoad } from './road/careerRoad';
import { DrawnRoad } from './road/DrawnRoad';
import { pictureInIdleTime, pictureKey } from './road/mapPicture';
import { currentIndex, estrelasPossible, estrelasWon, NO_CAREER, nodeIndex, summaryOf } from './road/roadNodes';
import { partsSheetHtml } from './sheets/partsSheet';
import { type CareerCar, faseLock, faseSheetHtml } from './sheets/phaseSheet';
import { resultHtml } from './sheets/resultPanel';
import './carreira.lazy.css';
import './careerSheets.lazy.css';

registerTexts({
  'carreira.loading': 'Carregando…',
  'carreira.sub': 'Capítulo {cap} · {got}/{total} estrelas',
  'carreira.wanted': 'Procurado {n}',
  'carreira.noAccount': 'Sem conta',
  'carreira.loginT': 'Entre na sua conta',
  'carreira.loginP': 'A carreira fica salva na sua conta: estrelas, peças e ouro valem em qualquer aparelho.',
  'carreira.login': 'Entrar',
  'carreira.noNet': 'Sem conexão',
  'carreira.loadFail': 'Não deu para carregar a carreira.',
  'carreira.buyFail': 'Não deu para comprar agora.',
  'carreira.preparing': 'Preparando…',
});

/** By then the screen has faded in over the scene. */
const COVERS_AFTER_MS = 300;
/** On a bad line a race begins at the fase that this page knows. */
const PEEK_AT_MOST_MS = 2000;

type SheetKind = 'fase' | 'parts' | 'result';

interface PressedButton {
  readonly fase: string;
  readonly slot: PartSlot;
  readonly part: PartType;
  /** Of an owned part; none empties its slot. */
  readonly id: string;
}

export class CarreiraUi {
  /** Null shows the road drawn flat. */
  mapHost: CareerMapHost | null;
  private readonly root = mountMarkup(markup);
  private readonly sheet = elById('cr-sheet');
  private readonly attempts: CareerAttempts;
  private view: CarreiraEstado | null = null;
  private road: CareerRoad | null = null;
  private owner: string | null;
  /** Whose sheet was opened last. */
  private sheetFase = '';
  /** A start, a purchase or a change of parts. */
  private readonly request = new OneAtATime();
  private isWarming = false;
  private shownAt = 0;

  /** What the buttons do, by their `data-act`. */
  private readonly acts: Readonly<Record<string, (button: PressedButton) => unknown>> = {
    close: () => this.close(),
    atual: () => this.view && this.road?.goTo(currentIndex(this.view)),
    pecas: () => this.showParts({ backTo: '' }),
    fuga: () => this.showFase(FUGA_ID),
    fase: ({ fase }) => this.showFase(fase),
    login: () => {
      this.close();
      void this.game.commands.openAccount();
    },
    retry: () => this.refresh(),

    'sheet-close': () => this.closeSheet(),
    slot: ({ slot, fase }) => this.showParts({ slot, backTo: fase }),
    garagem: () => this.visitGarage(),
    correr: ({ fase }) => this.start(fase),
    buy: ({ part }) => this.buy(part),
    equip: ({ slot, id }) => this.fit(slot, id),

    'run-next': ({ fase }) => this.leaveResult(fase, true),
    'run-map': ({ fase }) => this.leaveResult(fase, false),
  };

  constructor(private readonly game: Game) {
    this.mapHost = new CareerMapHost(game);
    this.owner = careerOwner(game.account);
    this.attempts = new CareerAttempts(game, {
      ask: (send) => this.ask(send),
      onAnswer: (reply) => this.take(reply),
      showResult: (outcome) => this.showSheet('result', resultHtml(outcome)),
      closeSheet: () => this.closeSheet(),
      open: (fase) => this.open(fase),
    });
    for (const layer of [this.root, this.sheet]) {
      onClickIn(layer, '[data-act], [data-fase]', (button) => this.press(button.dataset));
    }
    onLangChange(() => void this.followLanguage());
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /** The drawn road lets nothing of the scene through. */
  get coversScene(): boolean {
    return this.isOpen && !this.mapHost && performance.now() - this.shownAt > COVERS_AFTER_MS;
  }

  /** Shows the road at a fase, or else at the current one. */
  async open(fase?: string, withSheet = false): Promise<void> {
    if (!this.isOpen) {
      this.shownAt = performance.now();
      const visit = openDialog(this.root, { onEscape: () => this.close() });
      // A match that is found closes it too, and must not be driven on the map.
      visit.addEventListener('abort', () => this.leaveRoad());
    }
    await this.refresh(fase);
    if (withSheet && fase && this.isOpen && this.view && !isUnhidden(this.sheet)) this.showFase(fase);
  }

  /** Starts the current fase at once, if it can be driven, and otherwise shows why not. */
  async quick(): Promise<void> {
    const { hud } = this.game;
    const from = hud.current;
    // It may have been won on another device.
    await Promise.race([this.peek(), sleep(PEEK_AT_MOST_MS)]);
    if (!this.isIdle || hud.current !== from) return;
    const { view } = this;
    const fase = view && faseById(view.atual);
    if (!this.game.account.hasSession || !fase) await this.open();
    else if (faseLock(fase, view, this.car)) await this.open(fase.id, true);
    else await this.start(fase.id);
  }

  /** Another device may have won fases since. The road stays where the player looks at it. */
  renew(): void {
    if (this.road) void this.peek();
    else if (this.isOpen) void this.refresh();
  }

  close(): void {
    closeDialog(this.root);
  }

  private leaveRoad(): void {
    this.closeSheet();
    this.road?.close();
    this.road = null;
  }

  /** While the modes screen idles: the player's place on its card, which `isDue` asks anew, and the picture behind it. */
  async warm(isDue: boolean): Promise<void> {
    if (this.isWarming || !this.isIdle) return;
    this.isWarming = true;
    if (isDue || !this.view) await this.peek();
    await this.makePicture().catch((error) => console.warn('[carreira] foto do mapa', error));
    this.isWarming = false;
  }

  /** What belongs to one player is never shown to the next. */
  followAccount(): void {
    const owner = careerOwner(this.game.account);
    if (owner === this.owner || owner === null) return;
    const isOther = this.owner !== null;
    this.owner = owner;
    if (!isOther) return;
    this.view = null;
    if (!this.isOpen) return;
    this.closeSheet();
    void this.refresh();
  }

  private get isIdle(): boolean {
    return !this.isOpen && !this.attempts.isUnderWay && this.game.state === 'menu';
  }

  private get car(): CareerCar {
    const { account, look } = this.game;
    return {
      name: CAR_SPECS[look.model].name,
      level: perfLevelSum(levelsOf(account, look.model)),
      counts: switchOn('perf'),
    };
  }

  private async refresh(fase?: string): Promise<void> {
    const { account } = this.game;
    const { token } = account;
    if (!token) {
      this.showInstead(loginHtml(), tr('carreira.noAccount'));
      return;
    }
    if (!this.view) setText(elById('cr-sub'), tr('carreira.loading'));
    const [reply] = await Promise.all([careerState(account), loadFeatureTexts('carreira')]);
    if (!this.isOpen || token !== account.token) return;
    if (reply.ok) {
      this.take(reply);
      this.showRoad(fase);
      void flushRetry(account);
    } else this.showInstead(offlineHtml(reply.error || tr('carreira.loadFail')), '');
  }

  private showRoad(fase?: string): void {
    const { view, mapHost, root } = this;
    if (!view) return;
    if (!this.road) {
      const place = elById('cr-road');
      setHtml(place, html``);
      const { screens } = this.game;
      const shelf = {
        has: (key: string) => screens.careerCard.inst?.hasPicture(key) ?? true,
        keep: (picture: CareerPicture) => screens.careerCard.inst?.takePicture(picture),
      };
      this.road = mapHost ? new CareerMapView(mapHost, root, place, shelf) : new DrawnRoad(place);
    }
    const index = fase ? nodeIndex(fase) : -1;
    this.road.show(view, index < 0 ? currentIndex(view) : index);
    this.paintHead();
  }

  /** A notice in the place of the road. */
  private showInstead(notice: Markup, subtitle: string): void {
    this.road?.close();
    this.road = null;
    setHtml(elById('cr-road'), notice);
    setText(elById('cr-sub'), subtitle);
    this.paintHead();
  }

  /** To a run's start or result that had to wait. */
  takeLate({ reply, body }: Extract<LateAnswer, { path: '/api/carreira' }>): void {
    this.take(reply);
    if (body.act === 'terminar') this.attempts.showAnswer(body.tentativa, reply);
  }

  /**
   * Null when the answer belongs to a player who has left. What is refused stood on a screen that knows nothing of another
   * device's doings.
   */
  private async ask(send: () => Promise<CareerAnswer>): Promise<CareerAnswer | null> {
    const { account } = this.game;
    const { token } = account;
    const reply = await send();
    const news = reply.ok || reply.net ? reply : await careerState(account);
    if (token !== account.token) return null;
    this.take(news);
    return reply;
  }

  private take(reply: CareerAnswer): void {
    if (!reply.ok) return;
    this.view = reply.carreira;
    this.game.screens.careerCard.ui.takeSummary(summaryOf(reply.carreira));
    this.road?.update(reply.carreira);
    this.paintHead();
    // The result of an earlier run may come in late, and open this fase or pay for it.
    const isStale = !this.request.busy && isUnhidden(this.sheet) && this.sheet.dataset.kind === 'fase';
    if (isStale) this.showFase(this.sheetFase);
  }

  /** A notice in the place of the road has nothing to say about it, nor to lead to on it. */
  private paintHead(): void {
    const { game } = this;
    const view = this.road && this.view;
    const procurado = view?.procurado.lv ?? 0;
    if (view) {
      const params = { cap: faseById(view.atual)?.cap ?? 1, got: estrelasWon(view), total: estrelasPossible() };
      setText(elById('cr-sub'), tr('carreira.sub', params));
    }
    setShown(elById('cr-wallet'), game.account.user !== null);
    updateWalletChip(elById('cr-wallet'), game.account.user);
    setShown(elById('cr-foot'), view !== null);
    setShown(elById('cr-wanted'), procurado > 0);
    setText(elById('cr-wanted-t'), tr('carreira.wanted', { n: procurado }));
  }

  private press({ act = 'fase', fase = '', slot, part, id = '' }: DOMStringMap): void {
    if (Object.hasOwn(this.acts, act)) {
      this.acts[act]({ fase, slot: slot as PartSlot, part: part as PartType, id });
    }
  }

  private showFase(id: string, error = ''): void {
    const { view, car } = this;
    const fase = view && faseById(id, Math.max(1, view.procurado.lv));
    this.sheetFase = id;
    if (fase) this.showSheet('fase', faseSheetHtml(fase, view, car, error));
  }

  private showParts({ slot, backTo, error = '' }: { slot?: PartSlot; backTo: string; error?: string }): void {
    const { view, game } = this;
    if (!view) return;
    this.showSheet('parts', partsSheetHtml(view, { slot, backTo, error }, game.account.user));
  }

  private showSheet(kind: SheetKind, content: Markup): void {
    const { sheet } = this;
    sheet.dataset.kind = kind;
    drawAgain(sheet.children[0], content);
    this.road?.cover?.(true);
    // A result is left through one of its buttons, since the run behind it has to end.
    const leave = () => (kind === 'result' ? elById('cr-result-close').click() : this.closeSheet());
    openDialog(sheet, { onEscape: leave, onBackdrop: kind === 'result' ? undefined : leave });
  }

  private closeSheet(): void {
    closeDialog(this.sheet);
    this.road?.cover?.(false);
  }

  private async start(id: string): Promise<void> {
    const { attempts } = this;
    if (!attempts.canStart()) return;
    const { hud } = this.game;
    const [wasOpen, from] = [this.isOpen, hud.current];
    // Whoever closes the screen meanwhile, or goes to another, has thought better of it.
    const isWanted = () => hud.current === from && (!wasOpen || this.isOpen);
    const refusal = await this.request.run(() => {
      const button = document.getElementById('cr-start');
      button?.toggleAttribute('disabled', true);
      if (button) setText(button, tr('carreira.preparing'));
      return attempts.begin(id, isWanted);
    });
    if (refusal === null) this.close();
    else if (!refusal || !isWanted()) return;
    else if (this.isOpen) this.showFase(id, refusal);
    else if (attempts.canStart()) {
      await this.open(id);
      if (this.isOpen) this.showFase(id, refusal);
    }
  }

  private async buy(type: PartType): Promise<void> {
    const backTo = this.backTarget();
    const reply = await this.request.run(() => this.ask(() => buyCareerPart(this.game.account, type)));
    if (!reply) return;
    if (reply.ok) speak(`${tr('carreira.yourParts')}: ${partName(type)}`);
    const error = reply.ok ? '' : reply.error || tr('carreira.buyFail');
    if (isUnhidden(this.sheet)) this.showParts({ backTo, error });
  }

  private async fit(slot: PartSlot, id: string): Promise<void> {
    const backTo = this.backTarget();
    const reply = await this.request.run(() => this.ask(() => fitCareerPart(this.game.account, slot, id)));
    if (!reply) return;
    const error = reply.ok ? '' : reply.error;
    if (!isUnhidden(this.sheet)) return;
    if (backTo) this.showFase(backTo, error);
    else this.showParts({ backTo, error });
  }

  /** The fase to whose sheet the open one leads back. */
  private backTarget(): string {
    return this.sheet.querySelector<HTMLElement>('#cr-sheet-back')?.dataset.fase ?? '';
  }

  private visitGarage(): void {
    const { game } = this;
    this.close();
    if (game.state !== 'menu') game.commands.toMenu();
    void openGarage(game);
  }

  private leaveResult(fase: string, withSheet: boolean): void {
    this.attempts.end();
    this.closeSheet();
    this.game.commands.toMenu();
    void this.open(fase === FUGA_ID && !withSheet ? undefined : fase, withSheet);
  }

  private async peek(): Promise<void> {
    const { account } = this.game;
    const { token } = account;
    if (!token) {
      this.game.screens.careerCard.ui.takeSummary(summaryOf(NO_CAREER));
      return;
    }
    const reply = await careerState(account);
    if (token === account.token) this.take(reply);
  }

  /** Only where the device can spare it. */
  private async makePicture(): Promise<void> {
    const { mapHost: host, view } = this;
    const { careerCard } = this.game.screens;
    const isMissing = host && view && !host.isLow && !careerCard.inst?.hasPicture(pictureKey(view, host));
    if (!isMissing || !this.isIdle) return;
    const picture = await pictureInIdleTime(host, view, () => this.isIdle && this.view === view);
    if (picture && this.view === view) careerCard.ui.takePicture(picture);
  }

  private async followLanguage(): Promise<void> {
    await loadFeatureTexts('carreira');
    if (this.view) this.game.screens.careerCard.ui.takeSummary(summaryOf(this.view));
    if (!this.isOpen || isUnhidden(this.sheet)) return;
    this.leaveRoad();
    void this.refresh();
  }
}

const loginHtml = (): Markup => html`<div class="nothing"><b>${tr('carreira.loginT')}</b><p>${tr('carreira.loginP')}</p>
  <button type="button" class="primary" data-act="login">${tr('carreira.login')}</button></div>`;

const offlineHtml = (
  error: string,
): Markup => html`<div class="nothing" role="alert"><b>${tr('carreira.noNet')}</b><p>${error}</p>
  <button type="button" class="primary" data-act="retry">${tr('carreira.retry')}</button></div>`;
