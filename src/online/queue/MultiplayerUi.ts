/**
 * The online screen. It shows one of four views: the form, the search, the line-up of a match, or the lobby of a
 * private race. What a button sets off answers by showing another view.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { leaveSearch, visitParty } from '@/group/party/partyLaunch';
import { paintPartyCount } from '@/group/party/partySigns';
import { addScreen } from '@/hud/Hud';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { onLangChange } from '@/shell/text/texts';
import { setReady, startRoomRace } from '../relay/clientMessages';
import type { MatchRecord, PrivateRoom } from '../relay/relayRecords';
import type { RoomPrefs } from '../screens/roomPrefs';
import { canFoldSearch, canMinimize, minimizeQueue } from './bar/minimisedQueue';
import { callGlobalForQueue } from './globalCall';
import { paintLineup, paintLobby } from './matchViews';
import { OnlineForm } from './OnlineForm';
import markup from './online.lazy.html?raw';
import { closeMp } from './queueEntry';
import { quitRoom, shareRoom } from './roomEntry';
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
    addScreen(game.hud, 'mp', this.root);
    this.form = new OnlineForm(game);
    onClick('mp-back', () => (canFoldSearch(game) ? minimizeQueue(game) : closeMp(game)));
    onClick('mp-party', () => visitParty(game));
    paintPartyCount(game.party);
    onClick('mp-friends', () => void game.screens.friends.ui.openFriends());
    onClick('mp-ready', () => setReady(game.mp, !this.search?.meReady));
    onClick('mp-min', () => minimizeQueue(game));
    onClick('mp-call-global', () => void callGlobalForQueue(game));
    onClick('mp-cancel', () => leaveSearch(game));
    onClick('mproom-share', () => void shareRoom(game));
    onClick('mproom-start', () => startRoomRace(game.mp));
    onClick('mproom-leave', () => quitRoom(game));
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
    this.show('mp-search', () => {
      paintSearch(shown, { canMinimize: canMinimize(this.game), canCall: this.game.account.user !== null });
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
