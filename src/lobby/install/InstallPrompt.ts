/**
 * Invites a player in a phone's browser to the app: a card in the lobby that can be put off or refused, and a link in
 * the dock. An app, and a build that does not know where its apps are, shows none of it.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { numberIn } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { inAppBrowser, needsIosInstall } from '@/shell/appShell';
import { platformKind } from '@/shell/deviceKind';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { ANDROID_PAGE, APK_LINK, APP_STORE_PAGE } from '@/shell/update/storeLinks';
import { funnel } from '@/site/funnelSteps';

registerTexts({
  'conta.androidName': 'Corvena no Android',
  'conta.androidSub': 'Baixe o app grátis: tela cheia e a mesma conta.',
  'conta.androidGet': 'Baixar app Android',
  'conta.androidTitle': 'Baixar o app Android',
  'conta.androidText':
    'O navegador desse app não deixa baixar o jogo. Abra o site no Chrome e baixe por lá: leva 10 segundos.',
  'conta.androidStep1': 'Toque nos <strong>três pontinhos</strong> (•••) no canto da tela.',
  'conta.androidStep2': 'Escolha <strong>Abrir no navegador</strong> (ou "Abrir no Chrome").',
  'conta.androidStep3': 'No menu do jogo, toque em <strong>Baixar app Android</strong>.',
  'conta.androidOk': 'Entendi',
});

const RECORD_KEY = 'corvena.installPrompt.appstore';
const POSTPONE_MS = 3 * DAY_MS;
const HELP_STEPS = ['conta.androidStep1', 'conta.androidStep2', 'conta.androidStep3'] as const;

export class InstallPrompt {
  readonly iosWeb = platformKind() === 'iphone-web';
  readonly androidWeb = platformKind() === 'android-web';
  /** Where the card leads; empty when it has nothing to offer. */
  private readonly appPage = (this.iosWeb && APP_STORE_PAGE) || (this.androidWeb && ANDROID_PAGE) || '';

  constructor() {
    if (this.iosWeb && APP_STORE_PAGE) offerAppStore();
    if (this.androidWeb) offerAndroidApp();
    onClick('install-card-go', () => {
      this.hideCard();
      funnel('capp');
      openPage(this.appPage);
    });
    onClick('install-card-later', () => this.putAway({ next: Date.now() + POSTPONE_MS }));
    onClick('install-card-never', () => this.putAway({ never: true }));
    onClick('ios-install-ok', closeHint);
  }

  /** @param allowed whether the player has driven enough to be asked for anything */
  maybeShowCard(allowed: boolean): void {
    const { never, next } = readRecord(RECORD_KEY);
    const due = !never && Date.now() >= numberIn(next, 0, Infinity, 0);
    setShown(elById('install-card'), allowed && due && this.appPage !== '');
  }

  hideCard(): void {
    setShown(elById('install-card'), false);
  }

  private putAway(record: { next: number } | { never: true }): void {
    writeJson(RECORD_KEY, record);
    this.hideCard();
  }
}

/** In a new window, or in this one where the browser opens none. */
function openPage(address: string): void {
  // With `noopener` the browser would not tell whether the window opened.
  const opened = window.open(address, '_blank');
  if (opened) opened.opener = null;
  else location.assign(address);
}

function showLink(id: string, address: string): HTMLElement {
  const link = Object.assign(elById<HTMLAnchorElement>(id), { href: address });
  setShown(link, true);
  return link;
}

function offerAppStore(): void {
  showLink('btn-ios-install', APP_STORE_PAGE);
  showLink('ios-install-store', APP_STORE_PAGE).addEventListener('click', closeHint);
  if (!needsIosInstall()) return;
  // This browser cannot fill the screen, so the pause's button tells where the game can.
  setShown(elById('btn-fullscreen-pause'), true);
  onClick('btn-fullscreen-pause', openHint);
}

function offerAndroidApp(): void {
  wordCardForAndroid();
  onLangChange(wordCardForAndroid);
  if (!APK_LINK) return;
  showLink('btn-apk', APK_LINK).addEventListener('click', (event) => {
    if (!inAppBrowser()) return;
    event.preventDefault();
    showHelp();
  });
}

function wordCardForAndroid(): void {
  elById('install-card').setAttribute('aria-label', tr('conta.androidName'));
  setText(elById('install-card-title'), tr('conta.androidName'));
  setText(elById('install-card-line'), tr('conta.androidSub'));
  setText(elById('install-card-go'), tr('conta.androidGet'));
}

/** The way out of a social app's browser, which downloads nothing. */
function showHelp(): void {
  const steps = elById('ios-install-steps');
  const ok = elById('ios-install-ok');
  setText(elById('ios-install-title'), tr('conta.androidTitle'));
  setText(elById('ios-install-text'), tr('conta.androidText'));
  const items = HELP_STEPS.map((key, i) => html`<li><b class="ios-n">${i + 1}</b><span>${trHtml(key)}</span></li>`);
  setHtml(steps, html`${items}`);
  setShown(steps, true);
  setText(ok, tr('conta.androidOk'));
  ok.classList.replace('ghost', 'primary');
  openHint();
}

function openHint(): void {
  openDialog(elById('ios-install'), { onEscape: closeHint, onBackdrop: closeHint });
}

function closeHint(): void {
  closeDialog(elById('ios-install'));
}
