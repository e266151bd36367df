/** The friends strip at the head of the lobby's side column: who is online, and the way to all of them. */
import type { FriendEntry, FriendsView } from '@/account/api/company/social';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { screenBox } from '@/base/dom/screenBox';
import type { Game } from '@/core/Game';
import type { PartyClient } from '@/group/party/link/PartyClient';
import { showToast } from '@/hud/race/Notices';
import { icon } from '@/shell/look/icon';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { letterAvatar } from '@/social/avatar/letterAvatar';
import './lobbyHome.lazy.css';

registerTexts({
  'lobby.friends': 'Amigos',
  'lobby.friendsAria': 'Amigos: {on} online de {total}. Abrir amigos',
  'lobby.add': 'Adicionar',
  'lobby.inParty': '{nome} já está no seu grupo',
  'lobby.invSent': 'Convite enviado para {nome}',
  'lobby.inv': 'Chamar {nome} para o grupo',
  'lobby.invOff': 'Chamar {nome} para o grupo (offline: o convite chega quando abrir o jogo)',
  'race.sq.inviteOff': '<strong>Grupo</strong> · {name} está offline: o convite chega quando ele abrir o jogo',
});

/**
 * Applied after sorting, so those who are offline are the first to be dropped from a long list.
 */
const MOST_LISTED = 12;
/** Whoever can be joined at once comes first. */
const PRESENCE: readonly FriendEntry['st'][] = ['menu', 'free', 'queue', 'race', 'off'];
/** A row that ends a fraction of a pixel too low is whole to the eye. */
const ROUNDING_PX = 0.5;

/**
 * The section is created once and stays in the page, while `paint` replaces its content. The class
 * itself repaints only at the start and on a change of language, so whoever changes the friends or
 * the party has to call `paint`.
 */
export class LobbyHome {
  private readonly box = document.createElement('section');

  constructor(private readonly game: Game) {
    const side = elById('lobby-side');
    this.box.id = 'lobby-friends';
    side.querySelector('.brand')?.after(this.box);
    // One listener on the box outlives the redrawn rows. Whatever is not a `button.lf-add` leads
    // to the friends screen, including the tick of somebody already in the party, which is a
    // `span`.
    this.box.addEventListener('click', ({ target }) => {
      const call = target instanceof Element && target.closest<HTMLElement>('button.lf-add');
      if (call) this.invite(call.dataset.name ?? '');
      else game.screens.friends.ui.openFriends();
    });
    onLangChange(() => this.paint());
    // The room for rows depends on the column as well as on the strip, so a change in the size of
    // either one measures again.
    const sizes = new ResizeObserver(() => this.fit());
    for (const element of [side, this.box]) sizes.observe(element);
    this.paint();
  }

  paint(): void {
    const { social, party } = this.game;
    const { view } = social;
    // A null view hides the strip altogether, whereas an empty friends list still shows it, with
    // the button for adding somebody.
    setShown(this.box, view !== null);
    if (!view) return;
    redraw(this.box, stripHtml(view, party));
    // Redrawn rows have to be measured anew, since both the cut and the number beside the arrow
    // depend on them.
    this.fit();
  }

  private invite(name: string): void {
    const { screens, social, hud } = this.game;
    void screens.partyInvites.ui.invite(name);
    // Looked up in the current view without waiting for the invitation, so the notice tells about
    // presence and not about whether the invitation went out.
    const isAway = social.view?.friends.some((friend) => friend.name === name && friend.st === 'off');
    if (isAway) showToast(hud, trHtml('race.sq.inviteOff', { name }));
  }

  /** Shows as many whole rows as there is room for, and says how many are left out. */
  private fit(): void {
    const list = this.box.querySelector('.lf-list');
    const more = this.box.querySelector<HTMLElement>('.lf-go');
    if (!list || !more) return;
    // With the list ending at 200 px the floor is 200.5: a row ending at 200.4 is whole, one
    // ending at 201 is the first to be cut.
    const floor = screenBox(list).bottom + ROUNDING_PX;
    const rows = [...list.children];
    // Rows cut earlier are measured again as they stand, so the style of `lf-cut` has to leave
    // them their place in the layout. No row below the floor gives -1, which means that all of
    // them fit.
    const firstCut = rows.findIndex((row) => screenBox(row).bottom > floor);
    const shown = firstCut < 0 ? rows.length : firstCut;
    for (const [index, row] of rows.entries()) row.classList.toggle('lf-cut', index >= shown);
    // The row with the add button is not a friend and stays out of the number. With eight friends
    // listed and five whole rows, the arrow gets "+3"; with nothing cut it gets an empty string.
    const friendsCut = this.box.querySelectorAll('.lf-cut:not(.lf-empty)').length;
    more.dataset.more = friendsCut > 0 ? `+${friendsCut}` : '';
  }
}

/**
 * Sorting works on a copy, because `sort` would otherwise reorder the friends inside the shared
 * view.
 */
function stripHtml({ friends, incoming }: FriendsView, party: PartyClient): Markup {
  const total = friends.length;
  const on = friends.filter(({ st }) => st !== 'off').length;
  return html`<button type="button" class="lf-head" id="lf-head" aria-label="${tr('lobby.friendsAria', { on, total })}">
      ${tr('lobby.friends')}${total > 0 && html`<b class="lf-n">${on}/${total}</b>`}${incoming.length > 0 && html`<i class="lf-req"></i>`}
      <span class="lf-go">${icon('right')}</span>
    </button>
    <ul class="lf-list">${
      total > 0
        ? [...friends]
            .sort(byPresence)
            .slice(0, MOST_LISTED)
            .map((friend) => rowHtml(friend, party))
        : addHtml()
    }</ul>`;
}

/**
 * A lower place in `PRESENCE` goes first: `free` (1) against `race` (3) gives -2. Equal places
 * give 0, and the name decides. A state absent from the list would get -1 and land on top.
 */
function byPresence(a: FriendEntry, b: FriendEntry): number {
  return PRESENCE.indexOf(a.st) - PRESENCE.indexOf(b.st) || a.name.localeCompare(b.name);
}

/**
 * `translate="no"` keeps a browser's page translation from altering the name.
 */
function rowHtml({ name, st }: FriendEntry, party: PartyClient): Markup {
  const isOnline = st !== 'off';
  return html`<li class="${isOnline ? 'is-on' : 'is-off'}">${letterAvatar(name, isOnline)}<span class="lf-name" translate="no">${name}</span>${callHtml(name, isOnline, party)}</li>`;
}

/** Calls a friend into the party, or says that this is done. Whoever is away finds a letter. */
function callHtml(name: string, isOnline: boolean, { state, called }: PartyClient): Markup {
  // Asked before `called`, so a friend who has accepted shows as a member and no longer as
  // invited.
  if (state?.members.some((member) => member.name === name)) {
    const label = tr('lobby.inParty', { nome: name });
    return html`<span class="lf-add is-in" role="img" title="${label}" aria-label="${label}">${icon('ok')}</span>`;
  }
  // The lookup is in lower case, so `called` has to hold its names that way.
  const isCalled = called.has(name.toLowerCase());
  const call = isOnline ? 'lobby.inv' : 'lobby.invOff';
  const label = tr(isCalled ? 'lobby.invSent' : call, { nome: name });
  // The click listener reads `data-name` back to know whom to invite. Once called, the button is
  // disabled, which prevents a second invitation from here.
  return html`<button type="button" class="lf-add" id="lf-add-${name}" data-name="${name}" title="${label}" aria-label="${label}"
    ${isCalled && 'disabled'}>${icon(isCalled ? 'ok' : 'plus')}</button>`;
}

/**
 * `lf-add` is the id here and not the class, so the listener does not take this button for an
 * invitation and opens the friends screen.
 */
function addHtml(): Markup {
  return html`<li class="lf-empty"><button type="button" class="lf-addf" id="lf-add">${icon('plus')}${tr('lobby.add')}</button></li>`;
}
