/**
 * The script of the landing page, in both languages: it offers the visitor the download that fits their device, and
 * keeps where they came from, so that the game and the stores know it too.
 */
import { captureReferral, referralCode } from '@/account/client/deviceId';
import { INVITATION_REWARD } from '@/account/invitationReward';
import { elById, onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { isFiniteNumber } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { WELCOME_GIFT } from '@/economy/promisedGifts';
import { captureCampaign } from '../visitOrigin';
import { badgeHtml, ctaHtml, gpBadgeHtml, LINKS, mendBadges, onDl, ownDownload } from './downloadLinks';
import { startGaragePanel } from './garage/garagePanel';
import { startHeroVideo } from './heroVideo';
import { TEXTS } from './landingTexts';
import { startLiveCounters } from './liveCounters';
import { DEVICE } from './visitorDevice';

const DOWNLOADED = { key: 'corvena.bxdl', kind: 'pc', freshMs: 2 * DAY_MS, scrollsAfterMs: 250 } as const;
const BADGE_PX = { beside: 48, sticky: 52, garage: 54, usual: 56 } as const;
/** How much of each has to be seen for the sticky bar to stay away. */
const HIDES_STICKY = { hero: 0.12, 'gar-panel': 0, final: 0.2 } as const;
const CONSENT = { gapPx: 14, unknownPx: 96 } as const;

/**
 * What is offered is a different question from what the device is: a tablet that is no computer
 * may get the Windows installer, and a phone or computer that no download serves gets web.
 */
const own = ownDownload(DEVICE);
const isComputer = DEVICE === 'computer';

/**
 * The data-tk mark lets nameDraws in liveCounters.ts find the word later and write the one for
 * tokens in its place.
 */
function drawWord(): Markup {
  return html`<span data-tk>${TEXTS.spins}</span>`;
}

function showInvite(): void {
  const name = referralCode();
  if (!name) return;
  const { title, invitedBy, account, races } = TEXTS.gift;
  setText(elById('ref-name'), name);
  elById('invite').hidden = false;
  setText(elById('gift-num'), `+${WELCOME_GIFT.tickets + INVITATION_REWARD.tickets}`);
  setText(elById('gift-title'), title);
  setHtml(
    elById('gift-text'),
    html`${invitedBy} <b>${name}</b>: <b>${account[0]} ${drawWord()}</b> ${account[1]}
      <b>${races[0]} ${drawWord()} ${races[1]}</b> ${races[2]}`,
  );
}

function heroButtons(): Markup {
  if (own === 'iphone') return html`${badgeHtml(BADGE_PX.usual)}<p class="cta-note">${TEXTS.iphoneNote}</p>`;
  const main = ctaHtml(own);
  if (!isComputer) return html`${main}<span class="tag">${TEXTS.free}</span>`;
  // Badges that come back empty are dropped, so that the words about mobile do not stand there
  // without one.
  const badges = [badgeHtml(BADGE_PX.beside), gpBadgeHtml(BADGE_PX.beside)].filter(Boolean);
  return html`${main}${playLink()}
  ${badges.length > 0 && html`<div class="also"><span>${TEXTS.alsoOnMobile}</span>${badges}</div>`}`;
}

/** Beside a download. Where there is none, the main button already leads into the browser's game. */
function playLink(): Markup | null {
  return isComputer && own !== 'web' ? html`<a class="btn js-cta js-play" href="/">${TEXTS.main.web[0]}</a>` : null;
}

function fillButtons(): void {
  const { build } = TEXTS;
  const garage = own === 'iphone' ? null : { title: build.title, subtitle: build[own] };
  setHtml(elById('cta-box'), heroButtons());
  setHtml(elById('cta-final'), html`${ctaHtml(own)}${playLink()}`);
  setHtml(elById('cta-gar'), html`${ctaHtml(own, garage ?? {}, BADGE_PX.garage)}`);
  setHtml(elById('sticky'), html`${ctaHtml(own, { subtitle: '' }, BADGE_PX.sticky)}`);
  const play = DEVICE === 'android' ? ctaHtml('android') : gpBadgeHtml(BADGE_PX.usual);
  setHtml(elById('android-acts'), html`${LINKS.play && play}`);
  setHtml(elById('ios-badge'), html`${badgeHtml(BADGE_PX.usual)}`);
}

function fillFacts(): void {
  if (own !== 'android') {
    elById('fact-os').remove();
    setText(elById('fact-off'), TEXTS.sameAccount);
  }
  // The order counts: a computer without an installer is web too, and must get the line about
  // wheels before the last case removes the fact. Android, and a tablet with the installer, keep
  // what the page already says.
  if (own === 'iphone') setText(elById('fact-size'), TEXTS.appStoreFree);
  else if (isComputer) setText(elById('fact-size'), TEXTS.wheelAndGamepad);
  else if (own === 'web') elById('fact-size').remove();
}

/** Without an installer the card of the computer is that of the browser, for every device that has no other. */
function fillComputerCard(card: HTMLElement): void {
  const acts = elById('pc-acts');
  if (LINKS.pc) {
    const link = acts.querySelector<HTMLAnchorElement>('.js-pc');
    if (link) link.href = LINKS.pc;
    if (isComputer) link?.replaceWith(toElement(ctaHtml('windows', { subtitle: TEXTS.windowsShort })));
    return;
  }
  for (const element of card.querySelectorAll('details, .js-pc')) element.remove();
  setText(card.querySelector('h3') ?? card, TEXTS.browser);
  setText(card.querySelector('p') ?? card, TEXTS.browserLine);
  card.hidden = own !== 'web';
}

function toElement(markup: Markup | null): Element {
  const holder = document.createElement('div');
  setHtml(holder, html`${markup}`);
  // Just the first element is handed on. Without one the empty holder is, so callers have an
  // element to insert either way.
  return holder.firstElementChild ?? holder;
}

function markOwnCard(): void {
  const cards = { android: elById('how-android'), iphone: elById('how-ios'), other: elById('how-pc') };
  cards.android.hidden = !LINKS.play;
  cards.iphone.hidden = !LINKS.appStore;
  fillComputerCard(cards.other);
  const mine = own === 'android' || own === 'iphone' ? cards[own] : cards.other;
  mine.classList.add('mine');
  mine.querySelector('h3')?.after(toElement(html`<span class="tag">${TEXTS.yourDevice}</span>`));
  // Prepending moves the card and makes no copy, so the visitor's own comes first and the others
  // keep their order.
  elById('how').prepend(mine);
}

/** Only computers play in the browser, and phones that nothing else is offered to. */
function pointPlayLinks(): void {
  for (const link of document.querySelectorAll<HTMLAnchorElement>('.js-play')) {
    // Has to run after the buttons are drawn, since playLink gives them a bare / as address. With
    // ?ref=x on this page the link becomes /?ref=x, so the game can learn of the invitation too.
    if (isComputer || own === 'web') link.href = `/${location.search}`;
    else link.remove();
  }
}

function showHelp({ scrollsThere }: { scrollsThere: boolean }): void {
  const help = elById('after');
  help.hidden = false;
  help.classList.remove('arrives');
  // Reading the layout lets the entrance start anew.
  void help.offsetWidth;
  help.classList.add('arrives');
  if (scrollsThere) {
    setTimeout(() => help.scrollIntoView({ behavior: 'smooth', block: 'center' }), DOWNLOADED.scrollsAfterMs);
  }
}

function helpAfterDownload(): void {
  const help = elById('after');
  if (!LINKS.pc) {
    help.remove();
    return;
  }
  for (const link of help.querySelectorAll<HTMLAnchorElement>('.js-pc')) link.href = LINKS.pc;
  onClickIn(document.body, '.js-pc', (link) => {
    // Each click writes the time anew, so the two days count from the latest download. A click in
    // the main box leaves the page where it is; one from elsewhere scrolls to the help.
    writeJson(DOWNLOADED.key, { k: DOWNLOADED.kind, at: Date.now() });
    showHelp({ scrollsThere: !link.closest('#cta-box') });
  });
  const { k, at } = readRecord(DOWNLOADED.key);
  // A record without a proper time counts as none. One that is a day old brings the help back, and
  // one of exactly two days is already too old.
  if (!isComputer || k !== DOWNLOADED.kind || !isFiniteNumber(at) || Date.now() - at >= DOWNLOADED.freshMs) return;
  const [asked, then] = TEXTS.downloaded;
  setHtml(elById('after-title'), html`${asked} <em>${then}</em>`);
  showHelp({ scrollsThere: false });
}

function startSticky(): void {
  if (!('IntersectionObserver' in globalThis)) return;
  // The ids that are far enough in view. The observers share this set, and the bar shows while it
  // is empty.
  const seen = new Set<string>();
  for (const [id, threshold] of Object.entries(HIDES_STICKY)) {
    const observer = new IntersectionObserver(
      ([{ isIntersecting, intersectionRatio }]) => {
        // Both conditions are needed: the threshold of gar-panel is 0, and a ratio of 0 would pass
        // even with the panel out of view. For the hero at 0.12, a tenth in view no longer keeps
        // the bar away.
        if (isIntersecting && intersectionRatio >= threshold) seen.add(id);
        else seen.delete(id);
        elById('sticky').classList.toggle('on', seen.size === 0);
      },
      { threshold },
    );
    observer.observe(elById(id));
  }
}

/** Lifts the sticky bar over the question about ads, which grows when its font arrives or the window gets narrow. */
function fitConsent(): void {
  const banner = document.querySelector<HTMLElement>('.consent');
  if (!banner) return;
  const lift = () => {
    const height = banner.offsetHeight;
    // A banner 60 px high gives 74 px. One that measures 0, as a hidden one does, gives 96 px.
    document.body.style.setProperty('--consent', `${height ? height + CONSENT.gapPx : CONSENT.unknownPx}px`);
  };
  lift();
  if ('ResizeObserver' in globalThis) new ResizeObserver(lift).observe(banner);
}

/** The invitation and the campaign follow to the other language. */
function keepQueryOnSwitch(): void {
  for (const link of document.querySelectorAll<HTMLAnchorElement>('.lang')) {
    link.addEventListener('click', () => {
      // Read at the click, before the browser follows the link. Without a query here the link
      // keeps its own.
      if (location.search) link.search = location.search;
    });
  }
}

// From here the page starts, and the order counts: the origin is captured before the invitation is
// shown, and the buttons and cards are drawn before pointPlayLinks goes through the links on the
// page.
captureCampaign();
captureReferral();
showInvite();
fillButtons();
fillFacts();
markOwnCard();
pointPlayLinks();
mendBadges();
document.addEventListener('click', onDl);
// A middle click raises auxclick and not click, yet opens the link as well.
document.addEventListener('auxclick', onDl);
helpAfterDownload();
startSticky();
// Lets the script that is running finish first. The banner is looked for once, so one that arrives
// later is not followed.
setTimeout(fitConsent);
keepQueryOnSwitch();
startGaragePanel();
startHeroVideo();
startLiveCounters();
