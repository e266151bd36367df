/**
 * The clans in the community's panel: the page with the ranking, the founding, a clan's profile and the invitations. Each
 * page is a frame with blocks in it, and only what differs is drawn anew: what a player types outlives every refresh.
 */
import { refresh } from '@/account/client/session';
import { CLAN_COLORS } from '@/account/tags/tagStyles';
import { elById } from '@/base/dom/elements';
import { type Markup, setHtml } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { keysOf, oneOf } from '@/base/fields';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { ClanPane } from '../community/CommunityUi';
import type { CommunityPanel } from '../community/panel/CommunityPanel';
import type { PanelPart } from '../community/panel/panelPart';
import { type ClanAct, clanAct, loadClans, loadFriends, viewOther } from './clanActs';
import { clanBarHtml } from './clanBar';
import { CLAN_ENTRIES, createFrame, disbandSheet, editSheet, previewHtml, shortHtml } from './clanForms';
import { clanListHtml, hubFrame, invitesHtml, ownHtml } from './clanHub';
import { inviteHtml, type MemberTool, profileHtml } from './clanProfile';
import { CLAN_ICONS, type ClanState } from './clanRecords';
import './clans.lazy.css';

// Draws the clans' pages inside the panel's body and turns their buttons and forms into requests.
// Handlers in `presses` and `forms` either change what `ui.player.clans` and `ui.pane` hold and
// draw again, or send an act through `clanAct`, which stores the reply and draws by itself. `draw`
// reads that shared state, puts the frame and then its blocks in place, and finally loads what is
// still null. A finished load ends in `follow`, so the page is drawn once more with the data in
// it.
registerTexts({
  'soc.cm.confirm': 'Confirmar',
  'soc.cm.confirmLead': 'Confirmar líder',
  'soc.cm.tapAgainLeave': 'Toque de novo para sair',
});

/** How long a first press waits for the second. */
const CONFIRM_MS = 3000;
/**
 * A tool that is missing here needs no second press: `mem` sends it at once.
 */
const QUESTIONS: Readonly<Partial<Record<MemberTool, TextKey>>> = {
  kick: 'soc.cm.confirm',
  transfer: 'soc.cm.confirmLead',
};

interface Page {
  /**
   * Has to contain an element for each id in `blocks`, because `draw` looks them up after the
   * frame is in place.
   */
  frame: Markup;
  /** What stands in the frame, by the id of its place. */
  blocks: Readonly<Record<string, Markup>>;
}

export class ClanPanes implements PanelPart {
  private readonly page = document.createElement('div');
  /**
   * The page drawn last, null before the first one. While it equals `ui.pane`, a redraw leaves the
   * scroll position and the search field alone.
   */
  private shown: ClanPane | null = null;
  /** What the form for the clan's look began with. */
  private formWas: ReturnType<typeof lookIn> | undefined;
  /**
   * Kept apart from `friends`, so that a ranking still loading does not occupy the runner the
   * friends need.
   */
  private readonly listing = new OneAtATime();
  private readonly friends = new OneAtATime();

  /**
   * The keys are the `data-cm` values in the markup. Ids and names come from `data-id` and
   * `data-name`, which are strings, hence the `Number()` around each id.
   */
  readonly presses: PanelPart['presses'] = {
    'clan-chat': () => this.open('chat'),
    'clan-profile': () => {
      // Must be set before `open`, since `pageOf` picks the profile only when `viewClan` is there.
      // For a player without a clan it becomes null, and the hub is drawn instead.
      this.clans.viewClan = this.mine?.clan ?? null;
      this.open('profile');
    },
    'clan-create': () => this.open('create'),
    'clan-browse': () => {
      // An emptied list is what makes `fetchMissing` ask again. `clanQuery` stays, so the reload
      // repeats the last search.
      this.clans.clanList = null;
      this.open('hub');
    },
    'clan-invite': () => {
      // Dropped so that each opening of the page loads the friends afresh.
      this.clans.friendsCache = null;
      this.open('invite');
    },
    'clan-view': ({ dataset }) => void viewOther(this.panel, Number(dataset.id)),
    'clan-join': ({ dataset }) => this.act({ act: 'join', id: Number(dataset.id) }),
    'clan-cancel': ({ dataset }) => this.act({ act: 'cancel', id: Number(dataset.id) }),
    'inv-accept': ({ dataset }) => this.act({ act: 'inv-accept', id: Number(dataset.id) }),
    'inv-decline': ({ dataset }) => this.act({ act: 'inv-decline', id: Number(dataset.id) }),
    'req-accept': ({ dataset }) => this.act({ act: 'accept', name: dataset.name ?? '' }),
    'req-decline': ({ dataset }) => this.act({ act: 'decline', name: dataset.name ?? '' }),
    'inv-friend': ({ dataset }) =>
      void clanAct(this.panel, { act: 'invite', name: dataset.name ?? '' }, { keepsPane: true }),
    // The tool's name is also the name of the act. With `kick` the first press only changes the
    // button, and the act goes out on a second press while the button is still armed.
    mem: (button) => {
      const tool = button.dataset.tool as MemberTool;
      const question = QUESTIONS[tool];
      if (!question || isConfirmed(button, tr(question))) this.act({ act: tool, name: button.dataset.name ?? '' });
    },
    'clan-leave': (button) => {
      if (isConfirmed(button, tr('soc.cm.tapAgainLeave'))) this.act({ act: 'leave' });
    },
    'clan-edit': () => {
      if (!this.mine?.clan) return;
      this.panel.openSheet(editSheet(this.mine.clan));
      // Can only be read once the sheet is open, because the form is looked up in the document. It
      // is sent as `was`, next to the new look, when the form is submitted.
      this.formWas = lookIn(new FormData(elById<HTMLFormElement>('cm-edit')));
    },
    'clan-disband': () => this.mine?.clan && this.panel.openSheet(disbandSheet(this.mine.clan)),
  };

  readonly forms: PanelPart['forms'] = {
    'cm-search': (form) => void loadClans(this.panel, textIn(new FormData(form), 'q')),
    'cm-create': (form) => void this.createClan(new FormData(form)),
    'cm-edit': (form) => {
      // The fields are read before the sheet closes, so the values do not depend on the form still
      // being in the page.
      const look = lookIn(new FormData(form));
      this.panel.closeSheet();
      this.act({ act: 'edit', ...look, was: this.formWas });
    },
    'cm-disband': (form) => {
      const confirm = textIn(new FormData(form), 'confirm');
      this.panel.closeSheet();
      void this.disband(confirm);
    },
  };

  constructor(private readonly panel: CommunityPanel) {
    this.page.className = 'cl-page';
  }

  /**
   * The order matters: the blocks need the frame, `begin` needs the search field that stands in
   * it, and the preview needs the form. Without the player's standing nothing is touched.
   */
  draw(): void {
    const { ui, body } = this.panel;
    const { mine } = this;
    if (!mine) return;
    // The same element is kept for the whole life of the panel part and is put back only when
    // something else has taken the body.
    if (this.page.parentElement !== body) body.replaceChildren(this.page);
    const { frame, blocks } = this.pageOf(mine);
    redraw(this.page, frame);
    for (const [id, markup] of Object.entries(blocks)) redraw(elById(id), markup);
    if (this.shown !== ui.pane) this.begin(ui.pane);
    if (ui.pane === 'create') this.previewCreate();
    // This does not go round forever: both loads store a list even when they fail, so the draw
    // that follows finds nothing missing.
    void this.fetchMissing();
  }

  private begin(pane: ClanPane): void {
    this.shown = pane;
    this.panel.body.scrollTop = 0;
    // The ranking is still the one that was searched for.
    if (pane === 'hub') elById<HTMLInputElement>('cl-query').value = this.clans.clanQuery;
  }

  /** The clan has changed by itself: the page on screen follows, and so does the bar above the chat. */
  follow(): void {
    // In the chat only the bar is replaced, as the messages are not drawn here. On the other pages
    // everything goes through `draw`.
    const { ui } = this.panel;
    const clan = this.mine?.clan;
    if (!ui.openNow || ui.tab !== 'clan') return;
    if (ui.pane === 'chat') {
      const bar = document.getElementById('cm-clanbar');
      if (bar && clan) redraw(bar, clanBarHtml(clan));
      return;
    }
    // `viewClan` is a reference of its own and would keep showing the old record. Another clan's
    // profile is left as it is.
    if (clan && this.clans.viewClan?.id === clan.id) this.clans.viewClan = clan;
    this.draw();
  }

  onField({ form }: HTMLInputElement): void {
    if (form?.id === 'cm-create') this.previewCreate();
  }

  /**
   * Read through the panel every time, so a change of player is seen without anything to reset
   * here.
   */
  private get mine(): ClanState | null {
    return this.panel.ui.player.mine;
  }

  private get clans() {
    return this.panel.ui.player.clans;
  }

  /**
   * The hub is also the fallback: a profile without `viewClan`, or the invitations without a clan,
   * end up there.
   */
  private pageOf(mine: ClanState): Page {
    const { player, pane } = this.panel.ui;
    const { viewClan, clanList, clanQuery, friendsCache } = this.clans;
    if (pane === 'create') return { frame: createFrame(mine), blocks: { 'cl-short': shortHtml(mine) } };
    if (pane === 'profile' && viewClan) {
      return { frame: profileHtml(viewClan, mine, (name) => player.isMe(name)), blocks: {} };
    }
    if (pane === 'invite' && mine.clan) return { frame: inviteHtml(mine.clan, friendsCache), blocks: {} };
    const blocks = {
      'cl-mine': ownHtml(mine),
      'cl-invites': invitesHtml(mine),
      'cm-clanlist': clanListHtml(clanList, mine, clanQuery),
    };
    return { frame: hubFrame(), blocks };
  }

  /** What the page on screen still waits for. */
  private async fetchMissing(): Promise<void> {
    const { pane } = this.panel.ui;
    const { clanList, clanQuery, friendsCache } = this.clans;
    // Only null counts as missing. An empty array is an answer and is not asked for again.
    if (pane === 'hub' && !clanList) await this.listing.run(() => loadClans(this.panel, clanQuery));
    else if (pane === 'invite' && !friendsCache) await this.friends.run(() => loadFriends(this.panel));
  }

  private open(pane: ClanPane): void {
    this.panel.ui.pane = pane;
    this.panel.draw();
  }

  private act(body: ClanAct): void {
    void clanAct(this.panel, body);
  }

  private previewCreate(): void {
    const form = elById<HTMLFormElement>('cm-create');
    setHtml(elById('cl-preview'), previewHtml(new FormData(form), this.panel.ui.player.name));
  }

  private async createClan(fields: FormData): Promise<void> {
    const { ui } = this.panel;
    const { player } = ui;
    const buy = elById<HTMLButtonElement>('cl-buy');
    const [name, tag] = [textIn(fields, 'name'), textIn(fields, 'tag').toUpperCase()];
    // Held down until the reply is there, so that a second press cannot send the founding twice.
    buy.disabled = true;
    await clanAct(this.panel, { act: 'create', name, tag, ...lookIn(fields) }, { keepsPane: true });
    buy.disabled = false;
    // `clanAct` returns nothing, so success is read from the state: a clan is there now. If it is
    // not, the form stays open with what was typed; if the player has changed meanwhile, nothing
    // more is done.
    if (ui.player !== player || !player.mine?.clan) return;
    this.clans.clanList = null;
    this.open('chat');
    void refresh(ui.game.account);
  }

  private async disband(confirm: string): Promise<void> {
    const { ui } = this.panel;
    const { player } = ui;
    await clanAct(this.panel, { act: 'disband', confirm });
    // A clan that is still there means the act did not go through, and the page stays. Otherwise
    // the ranking is dropped here, as `disband` is not among the acts for which `clanActs.ts` does
    // it.
    if (ui.player !== player || player.mine?.clan) return;
    this.clans.clanList = null;
    this.open('hub');
  }
}

const textIn = (fields: FormData, name: string): string => String(fields.get(name) ?? '');

/**
 * Shared by the founding and the edit sheet, so both send the same four fields. A missing or
 * unknown choice falls back to violet, the bolt or open entry.
 */
function lookIn(fields: FormData) {
  return {
    desc: textIn(fields, 'desc'),
    color: oneOf(fields.get('color'), keysOf(CLAN_COLORS), 'violet'),
    icon: oneOf(fields.get('icon'), CLAN_ICONS, 'bolt'),
    join: oneOf(fields.get('join'), CLAN_ENTRIES, 'open'),
  };
}

/** The first press only asks, on the button itself; a second one soon after is the answer. */
function isConfirmed(button: HTMLElement, question: string): boolean {
  // Taken before the question replaces it, so the timer can put the old label back.
  const { dataset, textContent } = button;
  if (dataset.armed) return true;
  dataset.armed = '1';
  button.classList.add('is-armed');
  button.textContent = question;
  // Pressed at 0 ms and again at 1200 ms, the second press counts. Pressed again at 3500 ms, the
  // button has been reset and asks anew.
  setTimeout(() => {
    delete dataset.armed;
    button.classList.remove('is-armed');
    button.textContent = textContent;
  }, CONFIRM_MS);
  return false;
}
