/**
 * The limited event in the menu: it dresses the page in the event's colours and ornaments, offers a switch for that look
 * and a banner above the buttons, and opens the panel with the missions and the prizes.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onPressIn, setShown, within } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { DAY_MS } from '@/base/durations';
import type { Game } from '@/core/Game';
import { fmtAmount } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { bannerHtml } from '@/lobby/home/menuBanner';
import { specialDayOf } from '@/scenery/sky/nightCalendar';
import { EVENT_NIGHTS } from '@/scenery/sky/skyThemes';
import {
  currentEvent,
  eventNow,
  eventState,
  eventVisualsShown,
  onEventsChange,
  setEventVisualsShown,
  themedEvent,
} from '@/shell/launch/currentEvent';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDayMonth } from '@/shell/text/formats';
import { onLangChange, tr, trHtml } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { eventIcon, eventOrnaments } from './eventArt';
import { type PanelPress, panelHtml, type ShownEvent } from './eventPanel';
import type { EventRecord } from './eventRecords';
import { buyEventItem, claimEventMission, refreshEvents } from './eventsClient';
import { bannerTitle, baseId, timeLeft } from './eventWords';
import './eventTexts';
import './events.lazy.css';

/**
 * Between event changes only the banner and the look switch are brought up to date at this pace;
 * the timer does not redraw an open panel.
 */
const COUNTDOWN_EVERY_MS = 30_000;
/** From how long before its start an event is announced. */
const ANNOUNCED_MS = 7 * DAY_MS;
/**
 * These stand in for colours a theme leaves out, and for the switch alone. The page's own
 * variables get no such default: applyTheme removes them instead.
 */
const SWITCH_COLOURS = { accent: '#8b3dff', glow: '#ff5fa2' } as const;
/**
 * The keys are field names of a theme and the values are the CSS variables that carry them.
 * applyTheme walks the whole table, so a colour added here is both set and cleared without further
 * code.
 */
const COLOUR_VARIABLES = { accent: '--ev-accent', accent2: '--ev-accent2', glow: '--ev-glow' } as const;

/**
 * Every change ends in render(), which reads the event state anew instead of keeping a copy; only
 * the worn theme and the busy mission or item are remembered here. Make one instance per page,
 * because its elements carry fixed ids.
 */
export class EventsUi {
  private readonly banner = mountMarkup(
    html`<button type="button" class="ev-banner hidden" id="ev-banner"></button>`,
    elById('lobby-side'),
  );
  private readonly panel = mountMarkup(html`<div class="support ev-panel hidden" id="ev-panel">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="ev-title"></div></div>`);
  /**
   * Field initialisers run from top to bottom, so this must stay below the panel it searches.
   * Redraws replace what is inside this card, while the panel around it and its press listener
   * stay.
   */
  private readonly card = within(this.panel, '.dialog');
  private readonly visSw = mountMarkup(
    html`<button type="button" class="ev-vis hidden" id="ev-vis" role="switch"><span class="ev-vis-ico"></span><span class="ev-vis-track"><i class="ev-vis-knob"></i></span></button>`,
    elById('menu').querySelector('.tb-right') ?? undefined,
  );
  private readonly orn = mountMarkup(html`<div class="ev-orn hidden" aria-hidden="true"></div>`, elById('menu'));
  /** The theme that the page wears. No theme is called this, so the first is always put on. */
  private themeId = '#';
  /** The mission that is being claimed, or the item that is being bought. One at a time. */
  private busy = '';

  /** What the panel's buttons do, by their `data-ev`. Their `data-of` names a mission or an item. */
  private readonly presses: Readonly<Record<PanelPress, (of: string) => unknown>> = {
    // The arrows look up `this` when pressed, not when this table is built, so the methods may use
    // fields that are set later.
    close: () => this.close(),
    claim: (mission) => this.claim(mission),
    buy: (item) => this.buy(item),
    shop: (item) => {
      this.close();
      void openShop(this.game, item);
    },
    login: () => {
      this.close();
      void this.game.commands.openAccount();
    },
  };

  constructor(private readonly game: Game) {
    // A node has one place in the document, so this moves the banner out of where it was mounted
    // to just before the list.
    elById('menu-list').before(this.banner);
    elById('menu').prepend(this.orn);
    this.banner.addEventListener('click', () => this.open());
    this.visSw.addEventListener('click', () => setEventVisualsShown(!eventVisualsShown()));
    // The listener sits on the panel and not on its buttons, so it outlives each redraw of the
    // card. A button without `data-of`, such as the close button, passes an empty string.
    onPressIn(this.panel, 'data-ev', this.presses, ({ dataset }) => dataset.of ?? '');
    onEventsChange(() => this.render());
    // The missions come worded from the server, in one language.
    onLangChange(() => void refreshEvents(game.events).then(() => this.render()));
    setInterval(() => this.countDown(), COUNTDOWN_EVERY_MS);
    // Draws whatever state is already known, without waiting for the first change to be reported.
    this.render();
  }

  /** The event that runs, or else the one whose prizes wait. */
  private shown(): ShownEvent | null {
    // A running event wins over leftover prizes, so the two are not shown together. Its claimUntil
    // of 0 is a filler that is read only when leftover is true. Without progress the mission list
    // is empty, which readers take as nothing done.
    const ev = currentEvent();
    const { progress, leftover } = eventState() ?? {};
    if (ev) return { ev, missions: progress?.missions ?? [], leftover: false, claimUntil: 0 };
    // The limit is exclusive: at the very moment of claimUntil the prizes are no longer shown.
    if (!leftover || eventNow() >= leftover.claimUntil) return null;
    return { ev: leftover, missions: leftover.progress.missions, leftover: true, claimUntil: leftover.claimUntil };
  }

  /**
   * A closed panel is left alone, since open() draws it afresh. An open one closes itself once
   * neither a running event nor waiting prizes remain.
   */
  render(): void {
    this.applyTheme(themedEvent());
    this.renderSwitch();
    this.renderBanner();
    if (!isUnhidden(this.panel)) return;
    if (this.shown()) this.renderPanel();
    else this.close();
  }

  /**
   * renderBanner asks shown() again, so leftover prizes whose time runs out between two changes
   * also leave the banner here.
   */
  private countDown(): void {
    if (isUnhidden(this.banner)) this.renderBanner();
    this.renderSwitch();
  }

  /**
   * A null event and an event without a theme id both give an empty theme name. Ornaments are
   * rebuilt only when that name changes; classes, the event id and colours are set on every call,
   * because two events can share a theme and differ in the rest.
   */
  private applyTheme(event: EventRecord | null): void {
    const { classList, dataset, style } = document.documentElement;
    const theme = event?.theme.id ?? '';
    if (theme !== this.themeId) {
      this.themeId = theme;
      // The class list is live, so it is copied before names are taken out. Everything on the root
      // element that starts with `ev-` goes, including `ev-on`, which is put back below while an
      // event is worn.
      classList.remove(...[...classList].filter((name) => name.startsWith('ev-')));
      setHtml(this.orn, eventOrnaments(theme));
    }
    // An event without a theme of its own is told apart from none.
    if (event) classList.add('ev-on', `ev-t-${theme || 'base'}`);
    else classList.remove('ev-on', 'ev-t-base');
    if (event) dataset.event = event.id;
    else delete dataset.event;
    // A colour that the new theme lacks has to be removed, or the one from the event before would
    // stay on the page.
    for (const [name, variable] of Object.entries(COLOUR_VARIABLES)) {
      const colour = event?.theme[name as keyof typeof COLOUR_VARIABLES];
      if (colour) style.setProperty(variable, colour);
      else style.removeProperty(variable);
    }
    setShown(this.orn, event !== null);
  }

  /** The switch is there for as long as the event runs, whichever way it stands. */
  private renderSwitch(): void {
    const event = currentEvent();
    const { visSw } = this;
    setShown(visSw, event !== null);
    if (!event) return;
    // Defaults are taken from left to right: a theme with accent2 but no glow uses accent2 as its
    // glow, and only a theme with neither falls back to the fixed pink.
    const { id, accent = SWITCH_COLOURS.accent, accent2, glow = accent2 ?? SWITCH_COLOURS.glow } = event.theme;
    const on = eventVisualsShown();
    const label = tr('evento.visual', { name: dataText(event.name), st: tr(on ? 'evento.on' : 'evento.off') });
    // Only the icon is redrawn. The track and knob stay the same elements and change their look
    // through the class and the variables below.
    redraw(within(visSw, '.ev-vis-ico'), eventIcon(id));
    visSw.style.setProperty('--evs-a', accent);
    visSw.style.setProperty('--evs-b', glow);
    visSw.classList.toggle('is-off', !on);
    visSw.ariaChecked = String(on);
    visSw.ariaLabel = label;
    visSw.title = tr('evento.visualTitle', { label });
  }

  private renderBanner(): void {
    const { banner } = this;
    const shown = this.shown();
    if (!shown) {
      this.renderSoon();
      return;
    }
    const { ev, missions, leftover } = shown;
    // Counts prizes that can be fetched now: with five missions, three done and one of those
    // claimed, it is 2, so the banner gets `has-ready` and the plural call.
    const ready = missions.filter(({ done, claimed }) => done && !claimed).length;
    const title = leftover ? tr('evento.prizesOf', { name: dataText(ev.name) }) : bannerTitle(ev);
    const sub = this.subLine(shown);
    // One element serves as the running banner and as the announcement, so each of the two clears
    // the marks of the other.
    banner.classList.remove('is-soon');
    banner.classList.toggle('has-ready', ready > 0);
    delete banner.dataset.soon;
    banner.ariaLabel = `${title}: ${sub}`;
    const call = ev.missions.length > 0 ? tr('evento.missions') : tr('evento.see');
    const parts = {
      icon: eventIcon(ev.theme.id),
      long: title,
      short: leftover ? title : dataText(ev.name),
      extra: eventState()?.preview && html` <b class="evb-pv">${tr('evento.preview')}</b>`,
      sub,
      go: ready > 0 ? tr(ready === 1 ? 'evento.ready1' : 'evento.readyN', { n: ready }) : call,
    };
    redraw(banner, bannerHtml(parts));
    setShown(banner, true);
  }

  private subLine({ ev, missions, leftover, claimUntil }: ShownEvent): string {
    if (leftover) return tr('evento.over', { time: timeLeft(claimUntil) });
    const time = timeLeft(ev.end);
    // The end is the first moment after the event. One millisecond earlier still falls on its last
    // day, so an end at midnight opening 1 November reads as 31 October.
    if (ev.missions.length === 0) return tr('evento.subUntil', { date: fmtDayMonth(ev.end - 1), time });
    // The claimed count comes from the player's progress and the total from the event itself, so a
    // player without progress reads 0 of the full number.
    const claimed = missions.filter((mission) => mission.claimed).length;
    const day = EVENT_NIGHTS.get(ev.theme.id);
    // The undefined test keeps a theme without a night of its own from ever being announced as
    // today.
    const isToday = day !== undefined && specialDayOf(eventNow()) === day;
    const sub = tr('evento.subMissions', { a: claimed, b: ev.missions.length, time });
    return isToday ? `${tr('evento.today')} ${sub}` : sub;
  }

  private renderSoon(): void {
    const { banner } = this;
    const { next } = eventState() ?? {};
    // No next event and one whose start has come both give no positive wait, and both hide the
    // banner. A start exactly seven days off is already announced; eight days off is not.
    const waitMs = next ? next.start - eventNow() : 0;
    setShown(banner, waitMs > 0 && waitMs <= ANNOUNCED_MS);
    if (!next || !isUnhidden(banner)) return;
    const [name, time] = [dataText(next.name), timeLeft(next.start)];
    const sub = tr('evento.soonSub', { time, date: fmtDayMonth(next.start) });
    banner.classList.remove('has-ready');
    banner.classList.add('is-soon');
    banner.dataset.soon = baseId(next.id);
    banner.ariaLabel = tr('evento.soonAria', { name, sub });
    const icon = eventIcon(baseId(next.id));
    redraw(banner, bannerHtml({ icon, long: tr('evento.soonLong', { name }), short: name, sub, go: time }));
  }

  /**
   * The panel is drawn before the dialog opens because the element to focus, `ev-close`, is part
   * of that drawing and does not exist before the first one. The refresh comes last and is not
   * awaited, so the panel appears at once with what is known.
   */
  open(): void {
    const { next } = eventState() ?? {};
    if (this.shown()) {
      const close = () => this.close();
      this.renderPanel();
      openDialog(this.panel, { focus: elById('ev-close'), onEscape: close, onBackdrop: close });
      void refreshEvents(this.game.events);
    } else if (next) {
      const name = html`<b>${dataText(next.name)}</b>`;
      this.say(trHtml('evento.soonToast', { name, date: fmtDayMonth(next.start) }));
    }
  }

  close(): void {
    closeDialog(this.panel);
  }

  private renderPanel(): void {
    const shown = this.shown();
    if (!shown) return;
    const { account } = this.game;
    const view = {
      shown,
      preview: eventState()?.preview === true,
      loggedIn: account.loggedIn,
      owned: account.owned,
      gold: account.user?.gold ?? 0,
      busy: this.busy,
    };
    this.card.dataset.theme = shown.ev.theme.id;
    redraw(this.card, panelHtml(view));
  }

  private say(text: HtmlValue): void {
    showToast(this.game.hud, html`${text}`);
  }

  private async claim(mission: string): Promise<void> {
    // The event id is read before the request, so the claim names the event that was on show at
    // the press, even if another takes its place meanwhile.
    const event = this.shown()?.ev.id;
    if (!event) return this.close();
    if (this.busy) return;
    // Marking the mission redraws the panel with its button disabled. The mark is shared with
    // buy(), so a claim also holds off a purchase and the other way round.
    this.setBusy(mission);
    const reply = await claimEventMission(this.game.account, event, mission);
    this.setBusy('');
    // A repeat reply is a success that brought nothing new, so it passes without a toast.
    if (!reply.ok) this.say(html`<strong>${reply.error || tr('evento.claimFail')}</strong>`);
    else if (!reply.repeat) this.sayGot(reply.got);
  }

  /**
   * Follows the same steps as claim(), with the item as the busy mark. The price is not compared
   * with the player's gold here.
   */
  private async buy(item: string): Promise<void> {
    const event = this.shown()?.ev.id;
    if (!event) return this.close();
    if (this.busy) return;
    this.setBusy(item);
    const reply = await buyEventItem(this.game.account, event, item);
    this.setBusy('');
    if (!reply.ok) this.say(html`<strong>${reply.error || tr('evento.buyFail')}</strong>`);
    else if (!reply.repeat) this.sayGot({ name: reply.name });
  }

  /**
   * Gold is told first; a missing or zero amount falls through to the item text, which needs no
   * name. A purchase passes a name only and so always takes that second path.
   */
  private sayGot({ gold, name }: { gold?: number; name?: string }): void {
    if (gold) this.say(trHtml('evento.toastGold', { n: fmtAmount(gold) }));
    else this.say(trHtml('evento.toastItem', { name: name ? dataText(name) : tr('evento.exclusive') }));
  }

  /**
   * An empty string means that nothing is under way. The render that follows is what turns the
   * buttons off and on again.
   */
  private setBusy(busy: string): void {
    this.busy = busy;
    this.render();
  }
}
