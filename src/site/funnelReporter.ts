/**
 * Tells the server how far this device has come, from an ad or a link to a playing account. The game's page carries it
 * as its very first script, so that a visit counts before the game has arrived; the site's other pages load it as a
 * module. Both share what the device remembers, so a step that counts once is sent once.
 */
import { captureReferral, deviceId, inviterIn, randomId, referralCode, wasInvited } from '@/account/client/deviceId';
import { isCreatorCode } from '@/account/creator/creatorCode';
import { asRecord, isOneOf } from '@/base/fields';
import { readRecord, readText, writeJson, writeText } from '@/base/storage';
import { isPlayBuild } from '@/shell/appShell';
import { httpBase } from '@/shell/buildSettings';
import { deviceNavigator, isIosDevice, mediaMatches, userAgent } from '@/shell/device';
import { callPlugin, hasPlugin } from '@/shell/shellBridge';
import { siteUrl } from '@/shell/siteLinks';
import {
  type Campaign,
  type FunnelOrigin,
  type FunnelReporter,
  type FunnelStep,
  ONCE_STEPS,
  SENT_STEPS_KEY,
} from './funnelTable';
import { campaignIn, campaignParams, captureCampaign, keepCreatorLink, keptCreatorLink } from './visitOrigin';

const REFERRER_READ_KEY = 'corvena.irf';
const DEVICE_CODE_LENGTH = 12;
const SITE_WORD = { prefix: 'site:', length: 26 } as const;
const REFERRER = { waitMs: 4000, longest: 1000, heldSteps: 50 } as const;
/** What the store itself writes for an install that came through none of our links. */
const NO_CAMPAIGN = /^(google-play|\(not set\))$/i;

/** Parts of a host's name, and short domains that have to be the whole of it. */
const KNOWN_SITES: readonly (readonly [word: string, part: string, ...domains: string[]])[] = [
  ['tiktok', 'tiktok'],
  ['instagram', 'instagram'],
  ['facebook', 'facebook', 'fb.com', 'fb.me'],
  ['youtube', 'youtube', 'youtu.be'],
  ['whatsapp', 'whatsapp', 'wa.me'],
  ['google', 'google.'],
  ['kwai', 'kwai'],
  ['twitter', 'twitter', 'x.com', 't.co'],
  ['discord', 'discord'],
  ['reddit', 'reddit'],
];

const isEnglishPage = /^\/en(\/|$)/.test(location.pathname);
const creatorCode = creatorOfPage();
const sent = new Set(Object.keys(readRecord(SENT_STEPS_KEY)));
/** Where nothing can be stored, all reports of a page still carry one code. */
let unsavedCode = '';
/** The steps that wait until the store has told where the install came from; null when nothing is awaited. */
let held: Parameters<FunnelReporter>[] | null = null;

/** A creator's own page names its creator before this script runs. */
function creatorOfPage(): string {
  const { JX_CRIADOR: code } = globalThis as { JX_CRIADOR?: unknown };
  return isCreatorCode(code) ? code.toLowerCase() : '';
}

function deviceCode(): string {
  const stored = deviceId();
  if (stored) return stored;
  unsavedCode ||= randomId(DEVICE_CODE_LENGTH);
  return unsavedCode;
}

function platform(): FunnelOrigin['plt'] {
  const agent = userAgent();
  if (/CorvenaApp|CorvenaPlay/.test(agent)) return 'app';
  if (agent.includes('Electron')) return 'pcapp';
  if (deviceNavigator().standalone || mediaMatches('(display-mode: standalone)')) return 'pwa';
  if (isIosDevice()) return 'ios';
  return /android/i.test(agent) ? 'android' : 'pc';
}

function landing(): FunnelOrigin['land'] {
  if (creatorCode) return 'criador';
  if (isEnglishPage) return 'en';
  if (location.pathname.startsWith('/baixartiktok')) return 'tiktok';
  return location.pathname.startsWith('/baixar') ? 'baixar' : 'jogo';
}

function hostOf(address: string): string {
  try {
    return new URL(address).host.replace(/^www\./, '');
  } catch {
    return '';
  }
}

const isUnder = (host: string, domain: string): boolean => host === domain || host.endsWith(`.${domain}`);

/** A word for the site that led here; empty when it was one of ours, or none. */
function previousSite(): string {
  const host = hostOf(document.referrer);
  if (!host || host === hostOf(location.href) || isUnder(host, hostOf(siteUrl('')))) return '';
  const known = KNOWN_SITES.find(
    ([, part, ...domains]) => host.includes(part) || domains.some((domain) => isUnder(host, domain)),
  );
  return known ? known[0] : SITE_WORD.prefix + host.slice(0, SITE_WORD.length);
}

function origin(): FunnelOrigin {
  const query = new URLSearchParams(location.search);
  const named = query.get('utm_source') || query.get('utm_campaign');
  const campaign = named ? campaignIn(query) : campaignParams();
  const invited = inviterIn(query) || wasInvited();
  const source = campaign.utm_source || (creatorCode && 'criador') || (invited && 'convite') || previousSite();
  return {
    src: (source || 'direto').toLowerCase(),
    cmp: campaign.utm_campaign || (campaign.utm_source ? '' : creatorCode),
    set: campaign.utm_medium ?? '',
    ad: campaign.utm_content ?? '',
    plt: platform(),
    land: landing(),
  };
}

/** With it the server finds the ad of a later sale in the app, which cannot see what the browser has stored. */
function campaignToPassOn(): { utm?: Campaign } {
  const campaigns = [campaignIn(new URLSearchParams(location.search)), campaignParams()];
  const utm = campaigns.find((campaign) => Object.keys(campaign).length > 0);
  if (utm) return { utm };
  return creatorCode ? { utm: { utm_source: 'criador', utm_campaign: creatorCode } } : {};
}

function post(report: object): void {
  const [address, body] = [`${httpBase()}/api/fx`, JSON.stringify(report)];
  // Plain text needs no question to another host first, and a beacon outlives the page.
  if (navigator.sendBeacon?.(address, body)) return;
  fetch(address, { method: 'POST', body, keepalive: true }).catch(() => {});
}

function report(step: FunnelStep, extra?: object): void {
  if (held) {
    if (held.length < REFERRER.heldSteps) held.push([step, extra]);
    return;
  }
  if (isOneOf(step, ONCE_STEPS)) {
    if (sent.has(step)) return;
    sent.add(step);
    writeJson(SENT_STEPS_KEY, Object.fromEntries([...sent].map((name) => [name, 1])));
  }
  const campaign = step.startsWith('bx') && campaignToPassOn();
  try {
    post({ step, dev: deviceCode(), seg: origin(), ...campaign, ...extra });
  } catch {
    // A lost report is lost: the page must not notice.
  }
}

function keepReferrer(text: string): void {
  const query = new URLSearchParams(text.slice(0, REFERRER.longest));
  const source = query.get('utm_source');
  if (source && !NO_CAMPAIGN.test(source) && Object.keys(campaignParams()).length === 0) captureCampaign(query);
  if (!referralCode()) captureReferral(query);
  const code = query.get('apoio');
  if (isCreatorCode(code) && !keptCreatorLink()) {
    keepCreatorLink({ code: code.toLowerCase(), at: Date.now(), hit: false });
  }
}

/** Google Play tells an app once through which link it was installed. The first report waits for that. */
async function readInstallReferrer(): Promise<void> {
  if (!isPlayBuild() || readText(REFERRER_READ_KEY) || !hasPlugin('CorvenaAttribution')) return;
  held = [];
  const tooLate = new Promise<null>((resolve) => setTimeout(() => resolve(null), REFERRER.waitMs));
  const reply = await Promise.race([callPlugin('CorvenaAttribution', 'installReferrer', {}), tooLate]);
  if (reply?.ok && reply.answer) {
    const { status, referrer } = asRecord(reply.answer);
    if (status !== 'erro') {
      keepReferrer(typeof referrer === 'string' ? referrer : '');
      writeText(REFERRER_READ_KEY, '1');
    }
  }
  const steps = held;
  held = null;
  for (const step of steps) report(...step);
}

function visitStep(): FunnelStep {
  const { pathname } = location;
  if (pathname.startsWith('/baixar') || creatorCode || isEnglishPage) return 'bx';
  if (pathname.startsWith('/tester')) return 'tv';
  return pathname.startsWith('/loja') ? 'lj' : 'v';
}

const nfx: FunnelReporter = Object.assign(report, { seg: origin, dev: deviceCode });
Object.assign(globalThis, { nfx });
void readInstallReferrer();
report(visitStep());
