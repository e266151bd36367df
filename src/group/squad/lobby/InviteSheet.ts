/** Whom to call into the squad: friends first, then the link and the code. */
import type { FriendEntry } from '@/account/api/company/social';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClickIn, onPressIn, onSubmit, within } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { icon } from '@/shell/look/icon';
import { onLangChange, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { refreshFriends } from '@/social/friends/FriendList';
import { ensureParty } from '../../party/link/partyIdentity';
import { PARTY_CODE_LENGTH, tidyPartyCode } from '../../party/partyCode';
import { partyWhatsApp, shareParty } from '../../party/partyShare';
import { joinGroup, setSquadOpen } from '../squadLobbyFlow';
import type { ConvoyCall } from './ConvoyCall';

/**
 * `called` is how long a friend's button stays marked and disabled, `reload` the pause between two
 * readings of the friends, and `slack` puts the redraw safely past the end of `called`.
 */
const MS = { reload: 12_000, called: 20_000, slack: 50 } as const;
/**
 * Counted for each section: with 45 friends online the heading says 45 and 30 rows follow.
 */
const MOST_LISTED = 30;

type Press = 'close' | 'friends' | 'login' | 'inv' | 'ask' | 'share';

/**
 * The dialog is mounted once, and its card is drawn anew from the party, the account and the
 * friends whenever one of them changes. Clicks, input and submits are listened for on the root, so
 * they outlast every redraw.
 */
export class InviteSheet {
  private readonly root = mountMarkup(
    html`<div class="support hidden" id="sq-sheet"><div class="dialog is-long" role="dialog" aria-modal="true" aria-labelledby="sq-sheet-title"></div></div>`,
  );
  private readonly card = within(this.root, '.dialog');
  /** When each friend was called, and when asked to let the player in, by the name in lower case. */
  private readonly invited = new Map<string, number>();
  /**
   * Kept apart from `invited`, since a friend can be both invited and asked, and each button has
   * its own wait.
   */
  private readonly asked = new Map<string, number>();
  /** Why there is no list of friends. */
  private fault: string | null = null;
  /** The link is wanted for a party that is still being made. */
  private wantsLink = false;

  /** What the buttons do, by their `data-sqi`. Their `data-name` is a friend's. */
  private readonly presses: Readonly<Record<Press, (name: string) => unknown>> = {
    close: () => this.close(),
    login: () => {
      this.close();
      void this.game.commands.openAccount();
    },
    // The lobby is folded away as well, before the friends' screen opens.
    friends: () => {
      this.close();
      setSquadOpen(this.game, false);
      void this.game.screens.friends.ui.openFriends();
    },
    // Marked before the invitation is sent and without looking at its outcome, so the button rests
    // for its 20 seconds either way.
    inv: (name) => {
      this.note(this.invited, name);
      void this.game.screens.partyInvites.ui.invite(name);
    },
    ask: (name) => this.ask(name),
    share: () => this.share(),
  };

  constructor(
    private readonly game: Game,
    private readonly convoy: ConvoyCall,
  ) {
    // The convoy's button draws itself and carries `data-sq`, not `data-sqi`, so the table of
    // presses does not reach it.
    onClickIn(this.root, '[data-sq="comboio"]', () => convoy.press());
    onPressIn(this.root, 'data-sqi', this.presses, ({ dataset }) => dataset.name ?? '');
    // The cut comes after the tidying, so the length is that of the tidied code. Setting the value
    // from here fires no new input event, hence no loop.
    this.root.addEventListener('input', ({ target }) => {
      if (target instanceof HTMLInputElement) {
        target.value = tidyPartyCode(target.value).slice(0, PARTY_CODE_LENGTH);
      }
    });
    onSubmit(this.root, () => this.joinTyped());
    onLangChange(() => this.paint());
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /**
   * The card must be drawn before the dialog opens, because the close button that gets the focus
   * does not exist until then. The signal that `openDialog` returns marks this one visit and ends
   * the reloading with it.
   */
  open(): void {
    const close = () => this.close();
    this.fault = null;
    this.render();
    void this.keepFriends(
      openDialog(this.root, { focus: elById('sq-sheet-close'), onEscape: close, onBackdrop: close }),
    );
  }

  close(): void {
    closeDialog(this.root);
  }

  /** The party has changed. */
  follow(): void {
    const { party } = this.game;
    // Whoever has arrived is forgotten, so a friend who leaves again can be called at once.
    for (const { name } of party.state?.members ?? []) {
      this.invited.delete(name.toLowerCase());
      this.asked.delete(name.toLowerCase());
    }
    // Without a party the earlier calls mean nothing any more, and all buttons are free again.
    if (!party.inParty) {
      this.invited.clear();
      this.asked.clear();
    } else if (this.wantsLink) {
      // Cleared first, so that the next change of the party does not share the link a second time.
      this.wantsLink = false;
      void shareParty(this.game);
    }
    this.paint();
  }

  /**
   * A closed sheet is left alone; `open()` draws it afresh anyway.
   */
  paint(): void {
    if (this.isOpen) this.render();
  }

  private render(): void {
    const { party, account, screens } = this.game;
    const { state } = party;
    redraw(
      this.card,
      html`<header><h2 id="sq-sheet-title">${tr('soc.squad.callFriends')}</h2>
          <button type="button" class="ico-btn" id="sq-sheet-close" data-sqi="close" aria-label="${tr('soc.cm.close')}">${icon('x')}</button></header>
        <div class="sq-sheet-body">
          <p>${state && tr('soc.squad.inGroupN', { a: state.members.length, b: state.max })}${tr('soc.squad.invNote')}</p>
          ${convoyHtml(this.convoy)}
          ${account.loggedIn ? this.friendsHtml(screens.partyInvites.inst?.canAsk ?? false) : signInHtml()}
          ${(party.inParty || account.loggedIn) && linksHtml(this.game)}
          ${state ? html`<p>${trHtml('soc.squad.codeIs', { code: state.code })}</p>` : joinHtml()}
        </div>`,
    );
  }

  /**
   * `canAsk` is false until the invitations' screen has an instance. Without a list the sheet
   * shows the fault of the last reading or, if there is none, that it is loading.
   */
  private friendsHtml(canAsk: boolean): Markup {
    const { party, social } = this.game;
    const more = buttonHtml('friends', 'btn', tr('soc.cm.addFriends'));
    if (!social.view) return html`<p>${this.fault ?? tr('soc.cm.loading')}</p>`;
    // Without a party the set is empty, and no friend is left out.
    const members = new Set(party.state?.members.map(({ name }) => name.toLowerCase()));
    // `filter` makes a new array, so the sorting does not disturb the shared list of friends.
    const friends = social.view.friends
      .filter(({ name }) => !members.has(name.toLowerCase()))
      .sort((a, b) => a.name.localeCompare(b.name));
    if (friends.length === 0) return html`<p>${tr('soc.squad.noFriends')}</p>${more}`;
    // An empty section gives false, which keeps its heading away too.
    const section = (key: TextKey, listed: readonly FriendEntry[]) =>
      listed.length > 0 &&
      html`<h3 class="kicker">${tr(key, { qtd: listed.length })}</h3>
        <ul>${listed.slice(0, MOST_LISTED).map((friend) => this.friendHtml(friend, canAsk))}</ul>`;
    return html`${section(
      'soc.squad.onlineN',
      friends.filter(({ st }) => st !== 'off'),
    )}${section(
      'soc.squad.offlineN',
      friends.filter(({ st }) => st === 'off'),
    )}${more}`;
  }

  /**
   * Offline friends can be invited but not asked to let the player in.
   */
  private friendHtml({ name, st }: FriendEntry, canAsk: boolean): Markup {
    const isOnline = st !== 'off';
    const isInvited = isFresh(this.invited, name);
    const isAsked = isFresh(this.asked, name);
    return html`<li class="row ${!isOnline && 'is-off'}">
      <span><b translate="no">${name}</b><small class="${isOnline && 'live'}">${tr(`soc.party.st.${st}`)}</small></span>
      ${isOnline && canAsk && buttonHtml('ask', 'cv-sec', tr(isAsked ? 'soc.squad.asked' : 'soc.squad.ask'), name, isAsked)}
      ${buttonHtml('inv', 'btn', tr(isInvited ? 'soc.cm.invited' : 'soc.party.invite'), name, isInvited)}
    </li>`;
  }

  /**
   * When the party is not ready yet, the wish is kept for `follow()`. It is not kept without a
   * signed-in user.
   */
  private share(): void {
    const { game } = this;
    if (ensureParty(game)) void shareParty(game);
    else this.wantsLink = game.account.user !== null;
  }

  /**
   * Marked before the answer, so a second press cannot ask twice. A refusal takes the mark away,
   * and the button is free at once instead of after 20 seconds.
   */
  private async ask(name: string): Promise<void> {
    this.note(this.asked, name);
    if (await this.game.screens.partyInvites.ui.ask(name)) return;
    this.asked.delete(name.toLowerCase());
    this.paint();
  }

  private note(calls: Map<string, number>, name: string): void {
    calls.set(name.toLowerCase(), Date.now());
    this.paint();
    // Nothing else would redraw when the mark runs out. At 20,050 ms `isFresh` is surely false,
    // which exactly at the limit a slightly early timer could miss.
    setTimeout(() => this.paint(), MS.called + MS.slack);
  }

  private joinTyped(): void {
    const code = elById<HTMLInputElement>('sq-code').value;
    // The input handler has already cut longer entries, so what fails here is a code that is too
    // short.
    if (code.length === PARTY_CODE_LENGTH) {
      this.close();
      joinGroup(this.game, code);
    } else showToast(this.game.hud, trHtml('soc.party.toast', { text: tr('soc.squad.codeLen') }));
  }

  /** For as long as the sheet is open. */
  private async keepFriends(visit: AbortSignal): Promise<void> {
    // A visit that begins signed out reads no friends and starts no reloading.
    if (!this.game.account.loggedIn) return;
    this.fault = await refreshFriends(this.game);
    // The sheet may have closed during the reading; then neither a redraw nor another round may
    // follow.
    if (visit.aborted) return;
    this.paint();
    // The next round is set after the answer, so readings do not overlap, and the signal is asked
    // once more when the pause is over.
    setTimeout(() => !visit.aborted && void this.keepFriends(visit), MS.reload);
  }
}

/**
 * A friend who was never called counts as called infinitely long ago. At 19,999 ms a call is
 * fresh, at 20,000 it is not.
 */
const isFresh = (calls: ReadonlyMap<string, number>, name: string): boolean =>
  Date.now() - (calls.get(name.toLowerCase()) ?? Number.NEGATIVE_INFINITY) < MS.called;

/**
 * `press` ends up in `data-sqi` and must be a key of `presses`; the type sees to that. The name
 * takes part in the id to keep the rows apart.
 */
function buttonHtml(press: Press, look: string, text: HtmlValue, name = '', isDone = false): Markup {
  return html`<button type="button" class="${look}" id="sqi-${press}-${name}" data-sqi="${press}" data-name="${name}" ${isDone && 'disabled'}>${text}</button>`;
}

/**
 * Where no convoy can be called, the heading and the text go with the button.
 */
function convoyHtml(convoy: ConvoyCall): Markup | null {
  const button = convoy.html();
  return button && html`<h3 class="kicker">${tr('soc.cb.sheetTitle')}</h3><p>${tr('soc.cb.sheetText')}</p>${button}`;
}

const signInHtml = (): Markup =>
  html`<p>${tr('soc.squad.loginText')}</p>${buttonHtml('login', 'btn', tr('soc.cm.loginBtn'))}`;

/**
 * The direct link needs a party to point to. Before there is one, a single button makes it and
 * shares it through `share()`.
 */
function linksHtml(game: Game): Markup {
  const link = (text: string) => buttonHtml('share', 'btn', html`${icon('share')}${text}`);
  return html`<h3 class="kicker">${tr('soc.squad.orLink')}</h3><div class="acts">${
    game.party.inParty
      ? html`<a class="btn" href="${partyWhatsApp(game)}" target="_blank" rel="noopener">${icon('chat')}WhatsApp</a>${link(tr('soc.party.shareLink'))}`
      : link(tr('soc.squad.createShare'))
  }</div>`;
}

/**
 * The button has no type and therefore submits, so a click and the Enter key both end in
 * `joinTyped()`. The limit of 12 applies to the raw entry; the code's own length is enforced while
 * typing.
 */
function joinHtml(): Markup {
  const label = tr('soc.squad.codePh');
  return html`<form class="acc-line" novalidate><input class="field" id="sq-code" maxlength="12" placeholder="${label}" aria-label="${label}"
    autocomplete="off" autocapitalize="characters" spellcheck="false"><button class="btn">${tr('soc.party.join')}</button></form>`;
}
