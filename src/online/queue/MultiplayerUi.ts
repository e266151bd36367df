/**
 * The online screen. It shows one of four views: the form, the search, the line-up of a match, or the lobby of a
 * private race. What the player asks for goes to `game.queue.slots`; the match flow answers by showing another view.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { paintPartyCount } from '@/group/party/partySigns';
import { addScreen } from '@/hud/Hud';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { onLangChange } from '@/shell/text/texts';
import type { MatchRecord, PrivateRoom } from '../relay/relayRecords';
import type { RoomPrefs } from '../screens/roomPrefs';
import { paintLineup, paintLobby } from './matchViews';
import { OnlineForm } from './OnlineForm';
import markup from './online.lazy.html?raw';
import { paintSearch, type Search } from './searchView';
import './online.lazy.css';

/** Each view, with what it shows beside the car. */
const VIEWS = { 'mp-form': 'mp-driver', 'mp-search': '', 'mp-found': '', 'mp-room': 'mproom-head' } as const;

export class MultiplayerUi {
  private readonly root = mountMarkup(markup);
  private readonly form: OnlineForm;
  private search: Search | null = null;
  /** Paints the view on screen once more. */
  private repaint = (): void => this.form.paint();

  constructor(private readonly game: Game) {
    const { slots } = game.queue;
    addScreen(game.hud, 'mp', this.root);
    this.form = new OnlineForm(game);
    onClick('mp-back', () => slots.onBack());
    onClick('mp-party', () => slots.onParty());
    paintPartyCount(game.party);
    onClick('mp-friends', () => void game.screens.friends.ui.openFriends());
    onClick('mp-ready', () => slots.onReady(!this.search?.meReady));
    onClick('mp-min', () => slots.onMinimize());
    onClick('mp-call-global', () => slots.onCallGlobal());
    onClick('mp-cancel', () => slots.onCancel());
    onClick('mproom-share', () => slots.onRoomShare());
    onClick('mproom-start', () => slots.onRoomStart());
    onClick('mproom-leave', () => slots.onRoomLeave());
    void this.placeRankedCard();
    onLaunchFlags(() => this.form.paint());
    onLangChange(() => this.repaint());
  }

  showForm(): void {
    this.show('mp-form', () => this.form.paint());
    this.form.open();
  }

  /** The form, with a line that says what went wrong. */
  showError(text: string): void {
    this.showForm();
    setText(elById('mp-error'), text);
    setShown(elById('mp-error'), true);
  }

  /** Without a mode it is that of the running search. */
  showSearching(search: Pick<Search, 'n' | 'size'> & Partial<Search>): void {
    const mode = this.search?.mode ?? this.game.queue.prefs.mode;
    this.search = { ready: 0, meReady: false, mode, ...search };
    const shown = this.search;
    const { queue, account } = this.game;
    this.show('mp-search', () => {
      paintSearch(shown, { canMinimize: queue.slots.canMinimize(), canCall: account.user !== null });
    });
  }

  showFound(match: MatchRecord): void {
    this.show('mp-found', () => paintLineup(match));
  }

  showRoom(room: PrivateRoom): void {
    this.show('mp-room', () => paintLobby(room));
  }

  /** As the form's own buttons do. */
  choose(mode: RoomPrefs['mode'], size: RoomPrefs['size']): void {
    this.form.choose({ mode, size });
  }

  private async placeRankedCard(): Promise<void> {
    const { ranked } = this.game.screens;
    await ranked.warm();
    ranked.inst?.placeCard();
  }

  private show(view: keyof typeof VIEWS, paint: () => void): void {
    this.repaint = paint;
    paint();
    for (const [id, beside] of Object.entries(VIEWS)) {
      setShown(elById(id), id === view);
      if (beside) setShown(elById(beside), id === view);
    }
    setShown(elById('mp-error'), false);
  }
}
