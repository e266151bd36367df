/** Tells the player once of everything that goes live while they play: a host's event, a modifier, a CEO in the room. */
import { html, stripMarkup } from '@/base/dom/html';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { LiveMod } from '../liveRecords';
import { liveModChips, liveModName, liveThemeColors, showLiveSplash } from '../liveShow';
import { activeLiveMods } from '../liveState';
import type { LiveGame } from './LiveGame';
import { liveJingle } from './liveCues';
import { liveBanner } from './liveOverlay';
import { modsApply } from './liveRace';
import { liveTitle } from './statusStrip';

registerTexts({
  'online.live.sub0': 'Liberou a bagunça na sala',
  'online.live.sub1': 'A sala agora é dele',
  'online.live.sub2': 'Segura que vem coisa',
  'online.live.liveNow': '⚡ Ao vivo agora: {names}<small>{desc}</small>',
});

const HOST_KICKERS = ['online.live.sub0', 'online.live.sub1', 'online.live.sub2'] as const;
const JINGLE_VOLUME = 0.06;
const HOST_SPLASH_MS = 2800;

export class LiveNews {
  /** The ids of all modifiers that were ever in force here. */
  readonly seen = new Set<string>();
  /** What is on at the first look is not news. */
  seenOnce = false;
  /** The shows and the hosts whose event was announced. */
  readonly told = new Set<string>();
}

/** A show's modifiers are one piece of news, and so are a host's. */
function announcementKey({ ev, host }: LiveMod): string | null {
  return ev ?? (host ? `h:${host}` : null);
}

/** A line may end with a dot, but not begin with one. */
const namesOf = (mods: readonly LiveMod[]): string =>
  mods.map(({ mod, name }) => liveModName(mod, name)).join('\u00a0· ');

/** Called after every change of what is in force. */
export function announceNew(live: LiveGame): void {
  const { news } = live;
  const fresh = activeLiveMods().filter(({ id }) => !news.seen.has(id));
  for (const { id } of fresh) news.seen.add(id);
  if (news.seenOnce) announce(live, fresh);
  else for (const key of fresh.map(announcementKey)) if (key) news.told.add(key);
  news.seenOnce = true;
}

function announce(live: LiveGame, mods: readonly LiveMod[]): void {
  const { told } = live.news;
  const single = mods.filter((mod) => announcementKey(mod) === null);
  for (const mod of mods) {
    const key = announcementKey(mod);
    if (!key || told.has(key)) continue;
    told.add(key);
    if (modsApply(live.game)) liveJingle(live.game.audio, JINGLE_VOLUME);
    // The menu's side of a show has a splash of its own, which is seen on every screen.
    if (mod.host && !mod.ev) greetHost(mod.host, mod.hue, mods);
  }
  if (single.length === 0) return;
  liveBanner(trHtml('online.live.liveNow', { names: namesOf(single), desc: stripMarkup(single[0].desc) }));
}

function greetHost(host: string, hue = 0, mods: readonly LiveMod[]): void {
  const own = mods.filter((mod) => mod.host === host);
  showLiveSplash({
    kicker: tr(HOST_KICKERS[host.length % HOST_KICKERS.length]),
    title: tr('online.live.hostEvent', { host }),
    chips: liveModChips(own.map(({ mod }) => mod)),
    colors: liveThemeColors('', hue),
    ms: HOST_SPLASH_MS,
  });
}

/** At the start of a run, all that it has. */
export function greetRun(): void {
  const mods = activeLiveMods();
  if (mods.length === 0) return;
  // The room's own event stands before those of all rooms.
  const event = mods.find(({ ev, host }) => ev ?? host);
  const title = stripMarkup(liveTitle(event ? [event] : []));
  liveBanner(html`⚡ ${title}: ${namesOf(mods)}<small>${stripMarkup(mods[0].desc)}</small>`);
}
