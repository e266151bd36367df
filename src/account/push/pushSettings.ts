/** The notifications group of the settings: on or off for this browser, the account's topics, and news by e-mail. */
import { isUnhidden, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { HOUR_MS } from '@/base/durations';
import { isOneOf } from '@/base/fields';
import { serverNow } from '@/base/serverClock';
import { fmtAmount } from '@/economy/currency';
import { inAppShell, isStoreBuild } from '@/shell/appShell';
import { isIosDevice } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { ReplyOf } from '../accountUser';
import { track } from '../api/telemetry';
import { call } from '../client/serverCall';
import { onAct } from '../screen/onAct';
import { PUSH_TOPICS, type PushTopic } from './pushTopics';
import { type PushState, pushState, subscribeWebPush, unsubscribeWebPush } from './webPush';
import './pushTexts';

type PushRecord = ReplyOf<'GET /api/push/me'>;
type MailNews = ReplyOf<'POST /api/avisos'>;

/** What the group asks of the settings that it stands in. */
export interface PushHost {
  /** Leaves the settings for the account screen. */
  signIn(): void;
  /** Whether this device can tell of a container that is ready. */
  tellsOfContainers(): boolean;
  /**
   * The container choice is held by the host, so neither of these two goes through the server
   * calls of this group.
   */
  cxNotify(): boolean;
  setCxNotify(on: boolean): void;
}

/**
 * One mutable record for each mounted group. The handlers change it and then call `paint`, which
 * draws from this record, the host and the account alone; a change that is not followed by a paint
 * stays unseen.
 */
interface Group {
  readonly account: AccountClient;
  readonly host: PushHost;
  readonly root: HTMLElement;
  /** The player whom the rest is about. */
  player: string;
  /**
   * Starts as `unavailable`, which leaves the push row out until the first load has answered.
   */
  state: PushState;
  /** The server's, while push is on. */
  record: PushRecord | null;
  /**
   * Null while signed out or when the question failed, and then the e-mail row is left out
   * altogether.
   */
  mail: MailNews | null;
  /** Why the last change did not work. */
  failure: string | null;
  /**
   * Disables the push button while the browser or the server is being asked; a completed
   * `pushRender` clears it.
   */
  busy: boolean;
}

/**
 * Without a waiting bonus, or when the record could not be fetched, the plain text is enough.
 */
function activeText(record: PushRecord | null): string {
  if (record?.bonus !== 'waiting') return tr('jogo.push.active');
  const hours = (record.bonusAt - serverNow()) / HOUR_MS;
  // Part hours are rounded up: 2.2 hours left reads as 3. At exactly 1 hour, or once the moment
  // has passed and the difference is negative, the "less than an hour" text is used.
  const tempo = hours > 1 ? tr('jogo.push.hours', { n: Math.ceil(hours) }) : tr('jogo.push.lessHour');
  return tr('jogo.push.waiting', { ouro: fmtAmount(record.bonusGold), tempo });
}

/** What the first row says, and its button where there is something to do. */
function switchRow({ account, state, record }: Group): { text: string; button?: string } {
  // The order of the cases matters. A device that lacks push comes first, since signing in would
  // not help there, and the sign-in comes before anything that only an account can change.
  if (state === 'unsupported') {
    return { text: tr(inAppShell() ? 'jogo.push.app' : isIosDevice() ? 'jogo.push.iphone' : 'jogo.push.none') };
  }
  if (!account.user) return { text: tr('jogo.push.login'), button: tr('jogo.push.enter') };
  if (state === 'denied') return { text: tr('jogo.push.blocked') };
  if (state === 'on') return { text: activeText(record), button: tr('jogo.push.off') };
  return { text: tr(account.user.pushBonus ? 'jogo.push.desc' : 'jogo.push.descBonus'), button: tr('jogo.push.on') };
}

/** A row without a value cannot be answered. */
function yesNoRow(act: string, label: string, note: string | null, value: boolean | null): Markup {
  // With a null value neither button is marked as pressed and both are disabled. The act name also
  // makes the row's id, so `mail-news` gives `mail-news-row`.
  const button = (yes: boolean) =>
    html`<button type="button" class="${value === yes && 'active'}" aria-pressed="${String(value === yes)}" data-act="${act}" data-v="${Number(yes)}" ${value === null && 'disabled'}>${yes ? tr('cfg.av.yes') : tr('cfg.av.no')}</button>`;
  return html`<div class="setting" id="${act}-row"><span class="setting-label">${label}${note && html`<small class="setting-desc">${note}</small>`}</span><div class="seg" role="group" aria-label="${label}">${button(true)}${button(false)}</div></div>`;
}

function topicRow(topic: PushTopic, { prefs }: PushRecord): Markup | false {
  // Its row stands for the phone's own notices too.
  if (topic === 'cx') return false;
  // A topic that the server has no answer for counts as on; only an explicit false turns it off.
  const on = prefs[topic] !== false;
  if (topic === 'news') return switchOn('avisos') && yesNoRow(topic, tr('cfg.av.team'), tr('cfg.av.teamD'), on);
  return yesNoRow(topic, tr(`jogo.push.${topic}`), tr(`jogo.push.${topic}D`), on);
}

function mailRow({ hasEmail, news }: MailNews): Markup {
  const offer = isStoreBuild() ? tr('cfg.av.newsDescApp') : tr('cfg.av.newsDesc');
  // An account without an e-mail address passes null, which locks both buttons and puts the reason
  // in the note.
  return yesNoRow('mail-news', tr('cfg.av.mail'), hasEmail ? offer : tr('cfg.av.noMail'), hasEmail ? news : null);
}

function paint(group: Group): void {
  const { host, root, state, record, mail, failure, busy } = group;
  const { text, button } = switchRow(group);
  const pushRow = html`<div class="setting">
    <span class="setting-label">${tr('jogo.push.device')}<small class="setting-desc" id="push-desc" data-spoken>${failure ?? text}</small></span>
    ${button && html`<button type="button" class="btn" id="push-toggle" data-act="toggle" ${busy && 'disabled'}>${button}</button>`}
  </div>`;
  // False, not an empty row, when the device cannot tell of containers; the next line relies on
  // that difference.
  const containers = host.tellsOfContainers() && yesNoRow('cx-notify', tr('cfg.av.cx'), null, host.cxNotify());
  // The section is hidden when push is unavailable and there is neither a mail row nor a container
  // row, as a bare heading would be left.
  setShown(root, state !== 'unavailable' || mail !== null || containers !== false);
  redraw(
    root,
    html`<h3 class="kicker">${tr('jogo.push.group')}</h3>${state !== 'unavailable' && pushRow}${containers}${record && PUSH_TOPICS.map((topic) => topicRow(topic, record))}${mail && mailRow(mail)}`,
  );
}

/**
 * Reads everything again and replaces it in one go, so the rows never mix an old state with a new
 * record.
 */
async function pushRender(group: Group): Promise<void> {
  const { account } = group;
  const { token, loggedIn } = account;
  // Set before the first wait, so that a `paint` from outside during the load finds the same
  // player and does not start another load.
  group.player = account.playerKey;
  const state = await pushState(account);
  // The two questions go out together. The topics are asked for only when push is on, as their
  // rows are shown only then.
  const [record, mail] = await Promise.all([
    loggedIn && state === 'on' ? call(account, 'GET /api/push/me') : null,
    loggedIn ? call(account, 'POST /api/avisos', { op: 'me' }) : null,
  ]);
  // Whoever signed in or out during the waits makes these answers someone else's, so they are
  // dropped before anything is stored.
  if (token !== account.token || loggedIn !== account.loggedIn) return;
  group.state = state;
  group.record = record?.ok ? record : null;
  group.mail = mail?.ok ? mail : null;
  group.busy = false;
  paint(group);
}

async function toggle(group: Group): Promise<void> {
  const { account } = group;
  // Painted before the wait, so that a second press cannot start while the first is under way.
  group.busy = true;
  paint(group);
  if (group.state === 'on') await unsubscribeWebPush(account);
  else {
    // Null on success, which also wipes an older message; otherwise the text that takes the place
    // of the row's description.
    group.failure = await subscribeWebPush(account);
    if (!group.failure) track(account, 'pushYes');
  }
  // The state is read back from the browser, not assumed from the press: a refused permission must
  // show as refused.
  await pushRender(group);
}

/** The row follows at once, and goes back when the server did not take it. */
async function setTopic(group: Group, record: PushRecord, topic: PushTopic, on: boolean): Promise<void> {
  // May be undefined for a topic never answered. Putting that back after a failure makes the row
  // read as on again, just as before.
  const before = record.prefs[topic];
  record.prefs[topic] = on;
  paint(group);
  const reply = await call(group.account, 'POST /api/push/prefs', { prefs: { [topic]: on } });
  if (reply.ok) return;
  record.prefs[topic] = before;
  group.failure = reply.error;
  paint(group);
}

/**
 * Unlike a topic, this row moves only once the server has answered, because the reply itself
 * becomes the new `mail`. After a failure the old value is painted again.
 */
async function setMailNews(group: Group, news: boolean): Promise<void> {
  const reply = await call(group.account, 'POST /api/avisos', { op: 'set', news });
  if (reply.ok) group.mail = reply;
  paint(group);
}

/** Adds the group to the end of a pane. */
export function mountPushGroup(account: AccountClient, pane: Element, host: PushHost) {
  // Mounted hidden; the first `paint` decides whether there is anything to show.
  const root = mountMarkup(html`<section id="push-group" class="set-group hidden"></section>`, pane);
  const group: Group = {
    account,
    host,
    root,
    player: '',
    state: 'unavailable',
    record: null,
    mail: null,
    failure: null,
    busy: false,
  };
  onAct(root, (act, { dataset }) => {
    const yes = dataset.v === '1';
    // A message lasts until the next press of any button in the group.
    group.failure = null;
    // Comes before the check for a sign-in, because this choice belongs to the device and works
    // without an account. Every later branch needs one, so the "enter" button, which also carries
    // `toggle`, ends up in `signIn`.
    if (act === 'cx-notify') {
      host.setCxNotify(yes);
      paint(group);
    } else if (!account.loggedIn) host.signIn();
    else if (act === 'toggle') void toggle(group);
    else if (act === 'mail-news') void setMailNews(group, yes);
    else if (group.record && isOneOf(act, PUSH_TOPICS)) void setTopic(group, group.record, act, yes);
  });
  onLangChange(() => paint(group));
  return {
    /** The settings have opened. */
    show(): void {
      group.failure = null;
      void pushRender(group);
    },
    /** Something has changed: on a slow line the player is recognised only with the settings open. */
    paint(): void {
      // Only a change of player costs requests. For the same player a visible group is redrawn
      // from what it holds, and a hidden one is left alone.
      if (account.playerKey !== group.player) void pushRender(group);
      else if (isUnhidden(root)) paint(group);
    },
  };
}
