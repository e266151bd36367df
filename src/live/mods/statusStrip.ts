/** The strip on the race screen that names the modifiers in force, or the show that is about to begin, and the time left. */
import { elById } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml, setText, stripMarkup } from '@/base/dom/html';
import { registerTexts, tr } from '@/shell/text/texts';
import { LIVE_MOD_EMOJI } from '../liveMods';
import type { LiveMod, LiveShow } from '../liveRecords';
import { fmtCountdown, liveModName, liveThemeColors, type ThemeColors } from '../liveShow';
import { activeLiveMods, liveNow, liveShows } from '../liveState';

registerTexts({
  'online.live.live': 'Ao vivo',
  'online.live.night': 'Noite de evento',
  'online.live.hostEvent': 'Evento do {host}',
  'online.live.startsIn': '{title} começa em',
  'online.live.goldX': 'OURO x{mult}',
});

/**
 * Ten minutes. The comparison in `nextShow` is strict, so a show exactly that far off is not
 * announced yet.
 */
const SHOW_AHEAD_MS = 600_000;
const PLAIN_COLORS: ThemeColors = ['#ff3d6e', '#ffd23a'];

export class StatusStrip {
  hudEl: HTMLElement | null = null;
  hudLeft: HTMLElement | null = null;
  /** What the strip was built for; another language empties it. */
  lastHudKey = '';
}

/** Called twice a second. The page is written only where something has changed. */
export function syncHud(strip: StatusStrip, running: boolean): void {
  const mods = running ? activeLiveMods() : [];
  // Modifiers in force go before an announcement: a coming show is looked up only while none is
  // active.
  const show = running && mods.length === 0 ? nextShow() : undefined;
  // Modifiers `a` and `b` give `a,b|`, a show `s1` gives `|s1`, and an idle strip gives `|`. Only
  // ids count, so a changed end time moves the countdown without building the strip anew.
  const key = `${mods.map(({ id }) => id).join()}|${show?.id ?? ''}`;
  if (key !== strip.lastHudKey) {
    strip.lastHudKey = key;
    strip.hudEl?.remove();
    // Both references go together, or the countdown below would go on writing into an element that
    // has left the page.
    strip.hudEl = strip.hudLeft = null;
    if (mods.length > 0 || show) build(strip, mods, show);
  }
  if (!strip.hudLeft) return;
  // `hudLeft` exists only if there was a show or a modifier to build for, so `endOf` is not asked
  // about an empty list here.
  const end = show ? show.start : endOf(mods);
  setText(strip.hudLeft, fmtCountdown(end - liveNow()));
}

function nextShow(): LiveShow | undefined {
  const now = liveNow();
  return liveShows().find(({ start }) => start > now && start - now < SHOW_AHEAD_MS);
}

/** Of a show or a host's event, the last end; of modifiers that stand alone, the first. */
function endOf(mods: readonly LiveMod[]): number {
  // The first modifier that belongs to an event or a host sets the group. With ends at 5000 and
  // 9000, two modifiers of one event count down to 9000, while two that stand alone count down to
  // 5000.
  const group = mods.find(({ ev, host }) => ev ?? host);
  if (!group) return Math.min(...mods.map(({ until }) => until));
  const members = mods.filter(({ ev, host }) => (ev ? ev === group.ev : host === group.host));
  return Math.max(...members.map(({ until }) => until));
}

/** How the strip and the banner of a run call what is on. */
export function liveTitle(mods: readonly LiveMod[]): string {
  // An event goes before a host, whatever their order in the list. An event with an empty title
  // gets the general name.
  const event = mods.find(({ ev }) => ev);
  const host = mods.find((mod) => mod.host)?.host;
  if (event) return event.evt || tr('online.live.night');
  return host ? tr('online.live.hostEvent', { host }) : tr('online.live.live');
}

function colorsOf(mods: readonly LiveMod[], show: LiveShow | undefined): ThemeColors {
  if (show) return liveThemeColors(show.theme);
  const event = mods.find(({ ev }) => ev);
  if (event) return liveThemeColors(event.evc ?? '');
  const hosted = mods.find(({ host }) => host);
  return hosted ? liveThemeColors('', hosted.hue ?? 0) : PLAIN_COLORS;
}

function build(strip: StatusStrip, mods: readonly LiveMod[], show: LiveShow | undefined): void {
  const element = document.createElement('div');
  element.className = 'lv-hud';
  // The brand look follows the same precedence as the title: one modifier with an event is enough
  // to switch it off.
  element.classList.toggle('lv-brand', !mods.some(({ ev }) => ev) && mods.some(({ host }) => host));
  const [a, b] = colorsOf(mods, show);
  element.style.setProperty('--a', a);
  element.style.setProperty('--b', b);
  // The first multiplier above 1 wins, so a modifier with a `mult` of 1 does not hide a later one
  // of 2.
  const mult = mods.find((mod) => (mod.mult ?? 0) > 1)?.mult ?? show?.mult;
  const title = show ? tr('online.live.startsIn', { title: show.title }) : liveTitle(mods);
  setHtml(
    element,
    html`
      <p class="lv-ev">
        <i class="lv-live"></i><span>${stripMarkup(title)}</span>
        ${mult && html`<b class="lv-mult">${tr('online.live.goldX', { mult })}</b>`}
        <b class="lv-left"></b>
      </p>
      <p class="lv-chips">${mods.filter((mod) => mod.mult === undefined).map(chip)}</p>`,
  );
  // The time cell is still empty here; `syncHud` fills it in the same call, through the reference
  // kept below.
  elById('hud-stack').prepend(element);
  strip.hudEl = element;
  strip.hudLeft = element.querySelector('.lv-left');
}

function chip({ mod, kind, name }: LiveMod): HtmlValue {
  return html`<span class="lv-chip has-i${kind === 'econ' && ' econ'}"><i aria-hidden="true">${LIVE_MOD_EMOJI[mod]}</i><b>${liveModName(mod, name)}</b></span>`;
}
