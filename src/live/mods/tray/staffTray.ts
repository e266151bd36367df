/** The tray from which staff and hosts act on their room, and what players ask for in its chat. */
import { elById, onClickIn, pageRoot, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml, stripMarkup } from '@/base/dom/html';
import { isOneOf, keysOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { sendLive } from '@/online/relay/clientMessages';
import { LIVE_REACTIONS, ROOM_EFFECTS } from '../../liveMods';
import type { LiveCan, LiveModId } from '../../liveRecords';
import { activeLiveMods, liveCan } from '../../liveState';
import { placeTray } from './trayPlace';
import './staffTray.lazy.css';

const TRAY_IDLE_MS = 6000;
const TRAIL_S = 15;
const MOD_MINUTES = 10;
/**
 * Eight asks are kept but at most three shown, and none that is two minutes old or older.
 */
const ASKS = { kept: 8, shown: 3, forMs: 120_000, longestName: 20, longestText: 60 } as const;
/**
 * Finds "solta o ban" or "SOLTA chuva" anywhere in a message; the article may be missing. "soltar
 * o ban" does not match, because a space must follow "solta". Without the `g` flag, `test` keeps
 * no position between calls.
 */
const ASK_PATTERN = /\bsolta\s+(?:(?:os|o|a)\s+)?(?:ban|martelo|diamantes?|dima|chuva|presentes?)\b/i;

// Only our own people read the tray, so it speaks one language.
const EFFECTS = {
  confetti: ['🎊', 'Confete'],
  fireworks: ['🎆', 'Fogos'],
  horn: ['📯', 'Buzina'],
  hearts: ['💜', 'Corações'],
} as const;

/** Icon, short label and long name. Gold and gems are missing: they are never a matter of one button. */
const ROOM_MODS = {
  gift_rain: ['🎁', 'Chuva 2 min', 'Chuva de presentes (2 min)'],
  neon_night: ['🌃', 'Neon', 'Noite do Neon'],
  confetti_pass: ['🎉', 'Confete ultrap.', 'Confete na ultrapassagem'],
  toy_traffic: ['🧸', 'Brinquedo', 'Trânsito de brinquedo'],
  champion: ['🏆', 'Campeão', 'Festa do campeão'],
  police_vacation: ['🏖️', 'Polícia férias', 'Polícia de férias'],
  police_turbo: ['🔥', 'Polícia turbo', 'Polícia turbo'],
  neon_rain: ['🌧️', 'Chuva neon', 'Chuva de Neon'],
  lava_road: ['🌋', 'Lava', 'Pista de Lava'],
  rainbow: ['🌈', 'Arco-íris', 'Arco-íris'],
  glitch: ['👾', 'Glitch', 'Glitch'],
  toy_nitro: ['🪀', 'Nitro brinquedo', 'Nitro de Brinquedo'],
  police_parade: ['🥁', 'Desfile', 'Desfile de Viaturas'],
  fireworks_storm: ['🎆', 'Fogos sem parar', 'Tempestade de Fogos'],
  snack_rain: ['🍗', 'Coxinha', 'Chuva de Coxinha'],
} as const satisfies Partial<Record<LiveModId, readonly [string, string, string]>>;

interface ChatAsk {
  /** Who asks. */
  n: string;
  /**
   * What they wrote, cut to `ASKS.longestText` characters.
   */
  x: string;
  /** On the device's clock. */
  at: number;
}

/**
 * Holds the state that the functions below share. `ceoMenu` tells whether the tray is open;
 * `closing` and `trayT` belong to that one opening and end with it in `closeMenu`.
 */
export class StaffTray {
  asks: ChatAsk[] = [];
  /** The handle on the race screen. */
  readonly ceoBtn = elById('btn-staff');
  /** The tray, while it is open, and what ends its listeners. */
  ceoMenu: HTMLElement | null = null;
  /**
   * This first controller only gives `closeMenu` something to abort before the tray has ever been
   * opened.
   */
  closing = new AbortController();
  /** Closes a tray that nobody touches. */
  trayT: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly game: Game) {
    // A finger on the handle must not steer.
    this.ceoBtn.addEventListener('pointerdown', (event) => event.stopPropagation());
    this.ceoBtn.addEventListener('click', (event) => {
      event.stopPropagation();
      toggleMenu(this);
    });
  }

  /** The handle shows only to whoever the room lets act; the relay tests every act once more. */
  sync(): void {
    if (!liveCan() || !this.game.online.match) {
      this.hide();
      return;
    }
    setShown(this.ceoBtn, true);
    renderMenu(this);
  }

  /**
   * May be called at any time, as `closeMenu` does no harm when nothing is open.
   */
  hide(): void {
    closeMenu(this);
    setShown(this.ceoBtn, false);
  }

  /** Players ask for presents in the room's chat. */
  hearAsk(name: string, text: string): void {
    if (!liveCan() || !ASK_PATTERN.test(text)) return;
    const ask = { n: name.slice(0, ASKS.longestName), x: text.slice(0, ASKS.longestText), at: Date.now() };
    // The newest stand last, and the oldest drop out once there are more than eight.
    this.asks = [...this.asks, ask].slice(-ASKS.kept);
    // An open tray shows the ask at once. Otherwise the handle is marked until the tray is next
    // opened.
    if (this.ceoMenu) renderMenu(this);
    else this.ceoBtn.classList.add('ask');
  }
}

function closeMenu(tray: StaffTray): void {
  clearTimeout(tray.trayT);
  tray.closing.abort();
  tray.ceoMenu?.remove();
  tray.ceoMenu = null;
  tray.ceoBtn.ariaExpanded = 'false';
}

/**
 * Each sign of use starts the six seconds afresh. The old timer has to go first, or it would close
 * the tray early.
 */
function keepOpen(tray: StaffTray): void {
  clearTimeout(tray.trayT);
  tray.trayT = setTimeout(() => closeMenu(tray), TRAY_IDLE_MS);
}

function toggleMenu(tray: StaffTray): void {
  if (tray.ceoMenu) {
    closeMenu(tray);
    return;
  }
  if (!liveCan()) return;
  tray.ceoBtn.classList.remove('ask');
  const menu = document.createElement('div');
  menu.id = 'staff-tray';
  menu.className = 'lv-ceo-menu staff-tray';
  menu.role = 'dialog';
  menu.ariaLabel = 'Menu da equipe';
  // The tray must be on the page and in `ceoMenu` before `renderMenu` runs: that returns early
  // without `ceoMenu`, and `placeTray` measures a `scrollHeight`, which is 0 for a detached
  // element.
  pageRoot().append(menu);
  tray.ceoMenu = menu;
  tray.ceoBtn.ariaExpanded = 'true';
  renderMenu(tray);
  // A controller cannot be used again after `abort`, and listeners added with an aborted signal
  // are never attached. So each opening needs its own.
  tray.closing = new AbortController();
  listen(tray, menu, tray.closing.signal);
  keepOpen(tray);
}

/**
 * Listeners on the menu itself go when the element is removed. Those on the document and the
 * window outlive it, so they hang on `signal`.
 */
function listen(tray: StaffTray, menu: HTMLElement, signal: AbortSignal): void {
  onClickIn(menu, 'button', (button) => onTap(tray, button));
  menu.addEventListener('scroll', () => keepOpen(tray), { passive: true });
  menu.addEventListener(
    'pointerdown',
    (event) => {
      event.stopPropagation();
      keepOpen(tray);
    },
    { passive: true },
  );
  // The handle counts as inside. Otherwise a press on it would close the tray, and the click that
  // follows would open it again.
  const isInside = (target: Node): boolean => menu.contains(target) || tray.ceoBtn.contains(target);
  // In the capture phase this hears presses even where an element further down stops them, as the
  // menu does with its own.
  document.addEventListener('pointerdown', ({ target }) => isInside(target as Node) || closeMenu(tray), {
    signal,
    capture: true,
  });
  addEventListener('keydown', (event) => onKey(tray, event), { signal, capture: true });
  addEventListener('resize', () => placeTray(menu, tray.ceoBtn), { signal });

  const hud = elById('hud');
  // The tray also closes when the race display is hidden or paused, which shows only in the
  // classes of `hud`.
  const watcher = new MutationObserver(() => {
    if (hud.classList.contains('hidden') || hud.classList.contains('is-paused')) closeMenu(tray);
  });
  watcher.observe(hud, { attributeFilter: ['class'] });
  // A `MutationObserver` takes no signal, so it is disconnected by hand.
  signal.addEventListener('abort', () => watcher.disconnect());
}

function onKey(tray: StaffTray, event: KeyboardEvent): void {
  if (event.key !== 'Escape') return;
  // Caught on the window in the capture phase, Escape closes the tray and goes no further down the
  // page.
  event.stopImmediatePropagation();
  event.preventDefault();
  closeMenu(tray);
  // The focused button may have gone with the tray, so keyboard focus returns to the handle.
  tray.ceoBtn.focus();
}

/**
 * A modifier that runs with another scope does not count: its button stays off, and a tap starts
 * one for the room.
 */
const inRoom = (mod: string) => activeLiveMods().find((active) => active.mod === mod && active.scope === 'room');

function onTap(tray: StaffTray, { dataset: { close, z, fx, e, mod } }: HTMLElement): void {
  const { game } = tray;
  // Must come before the close below, which clears this timer again; the other way round, a timer
  // would be left running for a closed tray.
  keepOpen(tray);
  // `data-close` has an empty value, so it is compared with `undefined` and not tested for truth.
  // Further down, `e` is still a string, so the first emote's "0" is truthy and is sent as the
  // number 0.
  if (close !== undefined) closeMenu(tray);
  else if (z === 'trail') sendLive(game.mp, { act: 'trail', secs: TRAIL_S });
  else if (z === 'hammer') sendLive(game.mp, { act: 'hammer' });
  else if (isOneOf(fx, ROOM_EFFECTS)) sendLive(game.mp, { act: 'fx', fx, ...(e && { e: Number(e) }) });
  else if (isOneOf(mod, keysOf(ROOM_MODS))) {
    // The same button starts and stops: a running modifier is stopped by its own id, not by its
    // name.
    const running = inRoom(mod);
    sendLive(game.mp, running ? { act: 'stop', id: running.id } : { act: 'start', mod, min: MOD_MINUTES });
  }
}

function renderMenu({ ceoMenu, ceoBtn, asks, game }: StaffTray): void {
  const can = liveCan();
  if (!ceoMenu || !can) return;
  // Replacing the content and the size can move the scroll position, so it is read before both and
  // put back after both.
  const { scrollTop } = ceoMenu;
  setHtml(
    ceoMenu,
    html`
      <header>
        <b>${can.brand ? 'Seu evento' : 'Equipe'}</b>
        <button type="button" class="ico-btn" data-close aria-label="Fechar menu">×</button>
      </header>
      ${asksMarkup(asks)} ${can.zoeira && game.online.mode === 'free' && jokesMarkup()} ${effectsMarkup(can)} ${modsMarkup(can)}`,
  );
  // What players ask for makes it higher.
  placeTray(ceoMenu, ceoBtn);
  ceoMenu.scrollTop = scrollTop;
}

function asksMarkup(asks: readonly ChatAsk[]): HtmlValue {
  // Age is tested at each drawing, so an ask that grows too old stays visible until the tray is
  // next drawn.
  const recent = asks.filter(({ at }) => Date.now() - at < ASKS.forMs).slice(-ASKS.shown);
  if (recent.length === 0) return null;
  const lines = recent.map(({ n, x }) => html`<li><b>${stripMarkup(n)}</b> ${stripMarkup(x)}</li>`);
  return html`<h4>Pedidos no chat</h4><ul class="lv-asks">${lines}</ul>`;
}

function jokesMarkup(): HtmlValue {
  return html`
    <h4>Zoeira <small>· diamantes atrás de você; martelo é brincadeira</small></h4>
    <div class="lv-row">
      <button type="button" data-z="trail" title="Rastro de diamantes (15 s)">💎 Diamantes 15 s</button>
      <button type="button" data-z="hammer" title="Martelo do ban (brincadeira: tag BAN, nada de verdade)">🔨 Martelo</button>
    </div>`;
}

function effectsMarkup({ fx }: LiveCan): HtmlValue {
  // Ids that `EFFECTS` lacks give no button. `emote` is one of them and gets its own row below.
  const buttons = fx.flatMap((id) => {
    if (!isOneOf(id, keysOf(EFFECTS))) return [];
    const [icon, name] = EFFECTS[id];
    return html`<button type="button" data-fx="${id}" aria-label="${name}"><i>${icon}</i>${name}</button>`;
  });
  // `data-e` carries the index from 0, while the spoken label counts from 1.
  const emotes = LIVE_REACTIONS.map(
    (emoji, k) =>
      html`<button type="button" data-fx="emote" data-e="${k}" aria-label="Emote ${k + 1}">${emoji}</button>`,
  );
  return html`
    ${buttons.length > 0 && html`<h4>Efeitos</h4><div class="lv-row four">${buttons}</div>`}
    ${fx.includes('emote') && html`<div class="lv-row eight">${emotes}</div>`}`;
}

function modsMarkup({ mods, brand }: LiveCan): HtmlValue {
  // The buttons keep the order of the room's list, and ids without an entry in `ROOM_MODS` are
  // passed over.
  const buttons = mods.flatMap((id) => {
    if (!isOneOf(id, keysOf(ROOM_MODS))) return [];
    const [icon, label, name] = ROOM_MODS[id];
    const isOn = inRoom(id) !== undefined;
    const title = isOn ? `${name} (ligado: toque para desligar)` : name;
    return html`
      <button type="button" data-mod="${id}" class="${isOn && 'on'}" aria-pressed="${String(isOn)}" title="${title}">${icon} ${label}</button>`;
  });
  // Without a single button the heading is left out too.
  if (buttons.length === 0) return null;
  const [heading, note] = brand
    ? ['Evento na sala', '· só visual, até 15 min, 3 de cada vez']
    : ['Ligar na sala', '· só visual'];
  return html`<h4>${heading} <small>${note}</small></h4><div class="lv-row">${buttons}</div>`;
}
