/**
 * What live modifiers, staff and hosts put over the picture of a race: washes, banners, pop texts, emotes and the joke
 * ban. Everything is markup with a timed animation, and goes by itself.
 */
import { elById, pageRoot } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml, setText } from '@/base/dom/html';
import { screenBox } from '@/base/dom/screenBox';
import { HELD } from '@/core/race/zoeira';
import { a11yState, isCalm } from '@/shell/a11y/a11yState';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import './liveOverlay.lazy.css';

registerTexts({
  'online.fx.banA': '<strong>Sua conta foi suspensa</strong><small>Motivo: correr demais 😳</small>',
  'online.fx.zoeira': 'ZOEIRA',
  'online.fx.joke': '…brincadeira! 🔨',
  'online.fx.by': 'Você foi banido pelo {by}. Sua conta está ótima.',
  'online.fx.tag': '<br>Você ganhou a tag <b class="staff-badge b-ban">BAN</b>',
  'online.glitch0': 'ERRO 404: freio não encontrado',
  'online.glitch1': 'sinal.exe parou de responder',
  'online.glitch2': 'baixando mais nitro... 3%',
  'online.glitch3': 'o ADM tropeçou no cabo',
  'online.glitch4': 'pista.dll carregada (eu acho)',
  'online.glitch5': 'atualizando o asfalto, não desligue o carro',
  'online.glitch6': 'detectado: piloto bom demais',
  'online.glitch7': 'reiniciando a lua...',
  'online.glitch8': 'conectando ao satélite da coxinha',
  'online.glitch9': 'o servidor foi buscar um café',
});
registerTexts(
  { 'online.fx.byFreeze': 'Você foi banido pelo {by} por {seconds} segundos. Sua conta está ótima.' },
  { seconds: HELD.seconds },
);

/** How long each piece stays on the page; its animation is a little shorter. */
const STAYS_MS = { banner: 4600, pop: 1600, emote: 3200, ban: 6200 } as const;
const GLITCH_LINES = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9] as const;

type Wash = 'neon' | 'glitch' | 'lava';

const shown = {
  layer: null as HTMLElement | null,
  /** The banners stand among the race's alerts, which make room for them. */
  banners: new Map<string, HTMLElement>(),
  washes: new Map<Wash, HTMLElement>(),
  ban: null as HTMLElement | null,
  glitches: 0,
};

/** Between the road and its instruments. */
function liveLayer(): HTMLElement {
  if (shown.layer?.isConnected) return shown.layer;
  const layer = document.createElement('div');
  layer.id = 'lv-layer';
  layer.ariaHidden = 'true';
  pageRoot().append(layer);
  shown.layer = layer;
  return layer;
}

/** Nothing in a calm piece travels, and nothing in a soft one glares. */
export function livePiece(className: string, content?: Markup): HTMLElement {
  const piece = document.createElement('div');
  piece.className = className;
  piece.classList.toggle('calm', a11yState.reduceMotion);
  piece.classList.toggle('soft', a11yState.photo);
  if (content) setHtml(piece, content);
  return piece;
}

/** Puts a piece over the race for a while. */
export function showPiece(piece: HTMLElement, ms: number): void {
  liveLayer().append(piece);
  setTimeout(() => piece.remove(), ms);
}

/** One of each kind at a time. What stands in a `small` is its second line. */
export function liveBanner(content: HtmlValue, kind: 'live' | 'ceo' = 'live'): void {
  shown.banners.get(kind)?.remove();
  const banner = livePiece(`lv-banner ${kind}`, html`<p>${content}</p>`);
  banner.role = 'status';
  elById('hud-stack').append(banner);
  setTimeout(() => banner.remove(), STAYS_MS.banner);
  shown.banners.set(kind, banner);
}

/** What the player has just caught. */
export function livePop(content: HtmlValue): void {
  showPiece(livePiece('lv-pop', html`${content}`), STAYS_MS.pop);
}

export function emoteBubble(icon: string, name: string): void {
  showPiece(livePiece('lv-emote', html`<b>${icon}</b><span>👑 ${name}</span>`), STAYS_MS.emote);
}

/** First the shock, then the joke. */
export function banScreen(by: string, { wearsTag, isHeld }: { wearsTag: boolean; isHeld: boolean }): void {
  shown.ban?.remove();
  shown.ban = livePiece(
    'lv-ban',
    html`
      <div class="lv-ban-a">${trHtml('online.fx.banA')}</div>
      <div class="lv-ban-b">
        <i>${tr('online.fx.zoeira')}</i>
        <strong>${tr('online.fx.joke')}</strong>
        <small>${tr(isHeld ? 'online.fx.byFreeze' : 'online.fx.by', { by })}${wearsTag && trHtml('online.fx.tag')}</small>
      </div>`,
  );
  shown.ban.role = 'status';
  showPiece(shown.ban, STAYS_MS.ban);
}

function setWash(wash: Wash, on: boolean, content?: Markup): void {
  shown.washes.get(wash)?.remove();
  shown.washes.delete(wash);
  if (!on) return;
  const element = livePiece(`lv-${wash}`, content);
  // Under everything that says something.
  liveLayer().prepend(element);
  shown.washes.set(wash, element);
  calmWashes();
}

/** They last for the whole race, in whose pause the player may ask for calm. */
export function calmWashes(): void {
  for (const { classList } of shown.washes.values()) {
    // A pulse is as hard on the eyes as on the stomach.
    classList.toggle('calm', isCalm());
    classList.toggle('soft', a11yState.photo);
  }
}

export const neonOverlay = (on: boolean): void => setWash('neon', on);
export const lavaOverlay = (on: boolean): void => setWash('lava', on);

export function glitchOverlay(on: boolean): void {
  setWash('glitch', on, html`<i class="g-band a"></i><i class="g-band b"></i><p class="g-msg"></p>`);
}

/** The picture jumps once, and the machine says why. */
export function glitchHit(): void {
  const wash = shown.washes.get('glitch');
  const message = wash?.querySelector('.g-msg');
  if (!wash || !message) return;
  setText(message, tr(`online.glitch${GLITCH_LINES[shown.glitches++ % GLITCH_LINES.length]}`));
  restart(message, 'show');
  if (!wash.classList.contains('calm')) restart(wash, 'hit');
}

function restart(element: Element, className: string): void {
  element.classList.remove(className);
  // Without a layout between the two, the animation would go on as if nothing had happened.
  screenBox(element);
  element.classList.add(className);
}

/** The race is over. */
export function clearLiveLayer(): void {
  shown.layer?.replaceChildren();
  for (const banner of shown.banners.values()) banner.remove();
  shown.banners.clear();
  shown.washes.clear();
}
