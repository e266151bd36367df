/**
 * Where the game is had: the stores' badges, the buttons, and what a tap on them reports. The addresses are settings of
 * the build, and what is not set is not offered.
 */
import { referralCode } from '@/account/client/deviceId';
import { html, type Markup } from '@/base/dom/html';
import type { FunnelReporter, FunnelStep } from '../funnelTable';
import { campaignParams } from '../visitOrigin';
import { isEnglish, TEXTS } from './landingTexts';
import type { VisitorDevice } from './visitorDevice';

export type Download = 'android' | 'iphone' | 'windows' | 'web';

const playPage: string = import.meta.env?.VITE_PLAY_URL ?? '';

export const LINKS = {
  play: playPage && `${playPage}${playPage.includes('?') ? '&' : '?'}hl=${isEnglish ? 'en' : 'pt_BR'}`,
  appStore: import.meta.env?.VITE_APP_STORE_URL ?? '',
  pc: import.meta.env?.VITE_PC_SETUP_URL ?? '',
} as const;

const LANGUAGE = isEnglish ? 'en' : 'pt';
const BADGE = {
  appStore: `../badges/app-store-${LANGUAGE}.svg`,
  play: `../badges/google-play-${LANGUAGE}.png`,
  /** The store's own picture of its badge, for when ours does not load. */
  hosted: import.meta.env?.VITE_APP_STORE_BADGE_URL ?? '',
  widthPerHeight: 3.3571,
} as const;
const REFERRER_KEYS = ['utm_source', 'utm_medium', 'utm_campaign', 'utm_content', 'ttclid'] as const;
/** The reports need a moment before the page goes. */
const LEAVES_AFTER_MS = 400;
const MIDDLE_BUTTON = 1;

const STEPS: Readonly<Partial<Record<Download, FunnelStep>>> = { android: 'bxa', iphone: 'bxi', windows: 'bxw' };
const PRODUCTS: Readonly<Record<Download, string>> = {
  android: 'Android',
  iphone: 'iPhone',
  windows: 'Windows',
  web: 'Web',
};

/** The store hands the text after `referrer` to the installed app, which goes on from there. */
export function playUrl(): string {
  const campaign = campaignParams();
  const pairs = REFERRER_KEYS.flatMap((key) => (campaign[key] ? [[key, campaign[key]]] : []));
  const ref = referralCode();
  if (ref) pairs.push(['ref', ref]);
  const referrer = pairs.map(([key, value]) => `${key}=${encodeURIComponent(value)}`).join('&');
  return referrer ? `${LINKS.play}&referrer=${encodeURIComponent(referrer)}` : LINKS.play;
}

/** What a device gets first. One whose own download is not offered plays in the browser. */
export function ownDownload(device: VisitorDevice): Download {
  if (device === 'android') return LINKS.play ? 'android' : 'web';
  if (device === 'iphone') return LINKS.appStore ? 'iphone' : 'web';
  return LINKS.pc ? 'windows' : 'web';
}

export function badgeHtml(height: number): Markup | null {
  if (!LINKS.appStore) return null;
  const width = Math.round(height * BADGE.widthPerHeight);
  return html`<a class="as-badge js-cta js-appstore" href="${LINKS.appStore}" aria-label="${TEXTS.badge.appStore}"
    ><img src="${BADGE.appStore}" alt="" width="${width}" height="${height}"
  /></a>`;
}

export function gpBadgeHtml(height: number): Markup | null {
  if (!LINKS.play) return null;
  const width = Math.round(height * BADGE.widthPerHeight);
  return html`<a class="gp-badge js-cta js-android js-gplay" href="${playUrl()}" aria-label="${TEXTS.badge.play}"
    ><img src="${BADGE.play}" alt="" width="${width}" height="${height}"
  /></a>`;
}

/** Left out, the title and the line below it are those of the download. */
interface ButtonTexts {
  title?: string;
  subtitle?: string;
}

/** The large button of a download. The App Store wants its badge in that place. */
export function ctaHtml(download: Download, { title, subtitle }: ButtonTexts = {}, badgeHeight = 56): Markup | null {
  if (download === 'iphone') return badgeHtml(badgeHeight);
  const [usualTitle, usualSubtitle] = TEXTS.main[download];
  const kinds = { android: 'js-android js-gplay', windows: 'js-pc', web: 'js-play' };
  const address = { android: playUrl(), windows: LINKS.pc, web: '/' }[download];
  const line = subtitle ?? usualSubtitle;
  return html`<a
    class="cta primary chev js-cta ${kinds[download]}"
    href="${address}"
    ${download === 'windows' && html`download`}
    ><span>${title ?? usualTitle}${line !== '' && html`<small>${line}</small>`}</span></a
  >`;
}

/** Our own picture, then the store's, then words. */
export function mendBadges(): void {
  const mend = ({ target }: Event) => {
    const badge = target instanceof HTMLImageElement ? target.closest('.as-badge, .gp-badge') : null;
    if (!(badge && target instanceof HTMLImageElement)) return;
    const isAppStore = badge.classList.contains('as-badge');
    if (isAppStore && BADGE.hosted && target.getAttribute('src') !== BADGE.hosted) {
      target.src = BADGE.hosted;
      return;
    }
    badge.classList.add('as-text', 'btn');
    badge.textContent = isAppStore ? TEXTS.badge.appStore : TEXTS.badge.play;
  };
  document.addEventListener('error', mend, { capture: true });
}

function kindOf({ classList }: Element): Download | null {
  if (classList.contains('js-android')) return 'android';
  if (classList.contains('js-appstore')) return 'iphone';
  if (classList.contains('js-pc')) return 'windows';
  return classList.contains('js-play') ? 'web' : null;
}

function isLeftToBrowser(event: MouseEvent, link: HTMLAnchorElement): boolean {
  const held = event.ctrlKey || event.metaKey || event.shiftKey || event.altKey;
  return event.defaultPrevented || event.button !== 0 || held || link.target === '_blank';
}

/** Reports a tap on a download, and lets the page go only when the reports have left. */
export function onDl(event: MouseEvent): void {
  if (event.type === 'auxclick' && event.button !== MIDDLE_BUTTON) return;
  const target = event.target instanceof Element ? event.target : null;
  const link = target?.closest<HTMLAnchorElement>('a:is(.js-play, .js-android, .js-pc, .js-appstore, .js-cta)');
  if (!link) return;
  const kind = kindOf(link);
  // With what the page has learnt since it was drawn.
  if (kind === 'android') link.href = playUrl();

  const { nfx } = globalThis as { nfx?: FunnelReporter };
  nfx?.('bxc');
  const step = kind && STEPS[kind];
  if (step) nfx?.(step);

  if (!kind || !window.corvenaTrack) return;
  const product = PRODUCTS[kind];
  window.corvenaTrack('Download', {
    content_type: 'product',
    content_id: `corvena-${product.toLowerCase()}`,
    content_name: `Corvena ${product}`,
  });
  if (kind === 'windows' || isLeftToBrowser(event, link)) return;
  event.preventDefault();
  setTimeout(() => location.assign(link.href), LEAVES_AFTER_MS);
}
