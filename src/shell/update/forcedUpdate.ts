/**
 * The card that stands between an outdated app and the game: it leads to the store, or installs a newer bundle. It is
 * no dialog among others. It stands outside the game's page, and no key, click or class puts it away.
 */
import { elById, pageRoot, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { onLangChange, registerTexts, type TextKey, tr } from '@/shell/text/texts';
import markup from './forcedUpdate.lazy.html?raw';
import type { AppVersionInfo } from './minApp';
import { applyOtaNow, awaitOtaReady, SWITCH_MS } from './overTheAir';
import { APK_LINK, APP_STORE_PAGE, PLAY_MARKET_LINK, PLAY_PAGE } from './storeLinks';
import './updateTexts';
import './forcedUpdate.lazy.css';

registerTexts({
  'boot.upd.kicker': 'Nova versão',
  'boot.upd.title': 'Atualize o Corvena',
  'boot.upd.text': 'Saiu uma versão nova. Atualize para continuar jogando.',
  'boot.upd.go': 'Atualizar',
  'boot.upd.goNow': 'Atualizar agora',
  'boot.upd.noteIos': 'Abre a App Store',
  'boot.upd.notePlay': 'Abre a Play Store',
  'boot.upd.noteApk': 'Baixa o app novo do Corvena',
  'boot.upd.noteOta': 'Rapidinho, sem sair do jogo. Nada da sua conta muda.',
});

type Channel = AppVersionInfo['channel'];

const STORE_NOTES = { ios: 'boot.upd.noteIos', play: 'boot.upd.notePlay', apk: 'boot.upd.noteApk' } as const;
/** A store's app that has not covered the page by then is not installed. */
const STORE_OPENS_MS = 1500;

let current: Card | null = null;

class Card {
  readonly root = mountMarkup(markup, document.body);
  readonly go = elById<HTMLButtonElement>('fu-go');
  private readonly life = new AbortController();
  private buttonKey: TextKey = 'boot.upd.go';

  constructor(
    mode: 'store' | 'ota',
    private readonly noteKey: TextKey,
  ) {
    this.root.dataset.mode = mode;
    pageRoot().inert = true;
    for (const type of ['keydown', 'keyup']) {
      addEventListener(type, (event) => this.keepKey(event), { capture: true, signal: this.life.signal });
    }
    new MutationObserver(() => setShown(this.root, true)).observe(this.root, { attributeFilter: ['class'] });
    onLangChange(() => this === current && this.paint());
  }

  setButton(key: TextKey, enabled: boolean): void {
    this.buttonKey = key;
    this.go.disabled = !enabled;
    this.paint();
    if (enabled) this.go.focus();
  }

  remove(): void {
    this.life.abort();
    this.root.remove();
    pageRoot().inert = false;
    current = null;
  }

  private paint(): void {
    setText(elById('fu-kicker'), tr('boot.upd.kicker'));
    setText(elById('fu-title'), tr('boot.upd.title'));
    setText(elById('fu-text'), tr('boot.upd.text'));
    setText(elById('fu-note'), tr(this.noteKey));
    setText(this.go, tr(this.buttonKey));
  }

  /** The game listens on the window, so it would also hear a key that was meant for the button. */
  private keepKey(event: Event): void {
    event.stopImmediatePropagation();
    if (event.target === this.go) return;
    event.preventDefault();
    this.go.focus();
  }
}

function mountCard(mode: 'store' | 'ota', noteKey: TextKey): Card {
  current?.remove();
  current = new Card(mode, noteKey);
  return current;
}

/** The store's own app first, then its page. */
export function storeTargets(channel: Channel): [primary: string, fallback?: string] {
  if (channel === 'ios') return [APP_STORE_PAGE.replace(/^https:/, 'itms-apps:'), APP_STORE_PAGE];
  return channel === 'play' ? [PLAY_MARKET_LINK, PLAY_PAGE] : [APK_LINK];
}

export function showStoreUpdate(channel: Channel): void {
  const card = mountCard('store', STORE_NOTES[channel]);
  const [primary, fallback] = storeTargets(channel);
  // A build that does not know its store is outdated all the same.
  for (const offer of [card.go, elById('fu-note')]) setShown(offer, primary !== '');
  card.setButton('boot.upd.go', true);
  card.go.addEventListener('click', () => openStore(primary, fallback));
}

async function openStore(primary: string, fallback?: string): Promise<void> {
  let covered = false;
  const noteCovered = (): void => {
    covered ||= document.hidden;
  };
  document.addEventListener('visibilitychange', noteCovered);
  location.assign(primary);
  await sleep(STORE_OPENS_MS);
  document.removeEventListener('visibilitychange', noteCovered);
  if (fallback && !covered && !document.hidden) location.assign(fallback);
}

/** Answers false when no bundle can be had; the player then has the game back. */
export function showOtaUpdate(): Promise<boolean> {
  const card = mountCard('ota', 'boot.upd.noteOta');
  card.go.addEventListener('click', () => applyBundle(card));
  return offerBundle(card);
}

async function offerBundle(card: Card): Promise<boolean> {
  card.setButton('boot.upd.loading', false);
  const ready = await awaitOtaReady();
  if (card !== current) return true;
  if (ready) card.setButton('boot.upd.goNow', true);
  else card.remove();
  return ready;
}

/** When the page outlives this, the update has failed, and the card begins again. */
async function applyBundle(card: Card): Promise<void> {
  card.setButton('boot.upd.applying', false);
  if (await applyOtaNow()) await sleep(SWITCH_MS);
  if (card === current) await offerBundle(card);
}
