/** The standings after an online race, which may still be running for others. */
import { flagImg } from '@/account/names/countryFlags';
import { shownTags } from '@/account/tags/nameLine';
import { badgeChipsHtml, clanTagHtml, styledName } from '@/account/tags/playerName';
import { elById, isLaidOut, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { freshTap } from '@/base/TapGesture';
import type { Game } from '@/core/Game';
import { leaveResults, raceAgain } from '@/group/party/partyLaunch';
import { addScreen } from '@/hud/Hud';
import { fmtDec2, fmtDistance, fmtNumber } from '@/shell/text/formats';
import { onLangChange, type TextKey, tr } from '@/shell/text/texts';
import { findRemote } from '../cars/remoteStates';
import { modeName } from '../modeTexts';
import type { MatchRecord, StandingsEntry, WinWhy } from '../relay/relayRecords';
import { gridSlotBack } from '../startGrid';
import { driverRowHtml, profileLinkHtml, shownCarName } from './driverRow';
import markup from './results.lazy.html?raw';
import './onlineTexts';
import './results.lazy.css';

/**
 * `goal`, `rk` and `qn` may be left out: the goal then counts as 0, and the race as neither ranked
 * nor a heat.
 */
export interface RaceResult {
  match: Pick<MatchRecord, 'id' | 'mode' | 'cl' | 'prace'> & Partial<Pick<MatchRecord, 'goal' | 'rk' | 'qn'>>;
  /** In the order of their places. */
  standings: readonly StandingsEntry[];
  /** The race has been decided. */
  over: boolean;
  /** Why a win did not count, and whose. */
  winWhy?: WinWhy | null;
  /**
   * Compared with `match.id`, so the reason is shown to that driver alone.
   */
  winFor?: number | null;
}

/** As often as the live board. */
const REFRESH_MS = 250;

/**
 * A reason that is not listed here, such as `finish`, leaves the line without a word about it.
 */
const REASONS: Partial<Record<NonNullable<StandingsEntry['reason']>, TextKey>> = {
  crash: 'online.rCrash',
  busted: 'online.rBusted',
  left: 'online.rLeft',
};

/**
 * Every new list is painted whole, and between lists a ticker rewrites only the distances. The two
 * meet by index, so the painted rows must stay in the order of `standings`, one for each entry.
 */
export class RaceResults {
  /**
   * Field initialisers run from top to bottom, so the markup is mounted before `list` and the
   * constructor look for its elements.
   */
  private readonly root = mountMarkup(markup);
  private readonly list = elById('mpr-list');
  /**
   * Kept so that a change of language can paint the same list again.
   */
  private result: RaceResult | null = null;
  /** When the screen was filled before it came on. */
  private filledAt = 0;
  private ticker = 0;

  constructor(private readonly game: Game) {
    const { screens, hud } = game;
    addScreen(hud, 'mpresults', this.root);
    onClick('mpr-again', () => {
      // A finger still busy with the race may land on this button as the screen comes on, so a tap
      // too soon after `filledAt` is dropped.
      if (!freshTap(this.filledAt)) raceAgain(game);
    });
    // Who of the party is ready is drawn into it, with a button for whoever is not.
    onClickIn(elById('mpr-squad'), 'button', () => raceAgain(game));
    onClick('mpr-menu', () => leaveResults(game));
    onClick('mpr-report', () => void screens.report.ui.open());
    onLangChange(() => this.result && this.paint(this.result));
  }

  /** Call it with every new list; `showScreen` brings the screen on. */
  showResults(result: RaceResult): void {
    // Has to be asked on every call: a list that arrives while the screen is being looked at must
    // neither restart the tap guard nor throw the player back to the top.
    const isNew = !isLaidOut(this.root);
    if (isNew) this.filledAt = performance.now();
    this.result = result;
    this.paint(result);
    if (isNew) this.list.scrollTop = 0;
    // The old ticker holds the previous result. Left running, it would write distances by the old
    // order into the new rows.
    window.clearInterval(this.ticker);
    if (!result.over) this.ticker = window.setInterval(() => this.followCars(result), REFRESH_MS);
  }

  /** The standings come when somebody is out. Until then, those who still drive are as far as their cars. */
  private followCars({ standings }: RaceResult): void {
    // The ticker ends itself once the screen is gone; the next `showResults` of a running race
    // starts another.
    if (!isLaidOut(this.root)) {
      window.clearInterval(this.ticker);
      return;
    }
    const distances = this.list.querySelectorAll('.mp-score b');
    for (const [index, { id, out }] of standings.entries()) {
      // Whoever is out keeps the distance of the standings, and so does an entry without a remote
      // car.
      const car = out ? null : findRemote(this.game.remotes, id);
      // The car's `d` is corrected by its place on the grid, and never shown below 0. Places are
      // not reckoned anew here, so a car may pass another in metres before the next list swaps
      // their rows.
      if (car) setText(distances[index], fmtDistance(Math.max(0, car.d - gridSlotBack(car.entry.slot))));
    }
  }

  private paint(result: RaceResult): void {
    const { match, standings, over } = result;
    const note = fineText(result);
    setText(elById('mpr-kicker'), kickerText(result));
    setText(elById('mpr-title'), titleText(result));
    setShown(elById('mpr-wait'), !over);
    setText(elById('mpr-fine'), note);
    setShown(elById('mpr-fine'), note !== '');
    // This puts the distances of the standings back; while the race runs, the next tick brings
    // those of the cars again.
    setHtml(this.list, html`${standings.map((entry) => standingHtml(entry, match))}`);
    setText(elById('mpr-again'), tr(againKey(match)));
  }
}

/**
 * A private race goes before a ranked one if both are set.
 */
function againKey({ prace, rk }: RaceResult['match']): TextKey {
  if (prace) return 'online.againRoom';
  return rk ? 'online.againRanked' : 'online.again';
}

/**
 * Undefined for somebody who only watched; the title and the kicker both allow for that.
 */
const ownRow = ({ match, standings }: RaceResult) => standings.find(({ id }) => id === match.id);

/**
 * The order of the questions matters. A lone driver is never told of a victory, only of arriving
 * or of the end. First place counts as won once the race is over or the driver has finished, and
 * `standings[0]` is the winner only because the list comes in order of places.
 */
function titleText(result: RaceResult): string {
  const { standings, over } = result;
  const me = ownRow(result);
  if (!me) return tr('online.result');
  if (standings.length === 1) return tr(me.finished ? 'online.arrived' : 'online.raceOver');
  if (me.place === 1 && (over || me.finished)) return tr('online.youWon');
  if (over) return tr('online.won', { name: standings[0].name });
  if (!me.out) return tr('online.stillOn');
  return me.finished ? tr('online.arrivedPlace', { n: me.place }) : tr('online.outOfIt');
}

function kickerText(result: RaceResult): string {
  const { match, over } = result;
  const mode = raceName(match);
  const me = ownRow(result);
  // The place is told only to those who did not come first, and only when it can no longer change.
  return me && over && me.place !== 1 ? tr('online.youPlaced', { mode, n: me.place }) : mode;
}

/** Of a heat of the meet, whose drivers are back in the pit by then, only a friend who watched it sees the results. */
function raceName({ mode, cl, goal = 0, rk, qn }: RaceResult['match']): string {
  // A heat is named before anything else, even if `rk` is set too.
  if (qn) return tr('race.hw.qn');
  if (!rk) return modeName(mode, cl === 1);
  // From metres to kilometres with one decimal at most: 7500 becomes 7,5.
  return tr('online.rankedMode', { km: fmtNumber(goal / 1000, { maximumFractionDigits: 1 }) });
}

/**
 * A private race has its note even while it runs. Otherwise the note needs a decided race, a
 * reason and the player as the one concerned; an empty string makes `paint` hide the line.
 */
function fineText({ match, over, winWhy, winFor }: RaceResult): string {
  if (match.prace) return tr('online.privNoRank');
  if (!over || !winWhy || winFor !== match.id) return '';
  // The key is built from the reason, so each reason but `other` needs its own `online.why.` text.
  return tr(winWhy === 'other' ? 'online.winNo' : `online.why.${winWhy}`);
}

function standingHtml(entry: StandingsEntry, { id, mode, cl }: RaceResult['match']): Markup {
  // Where the finish line does not decide, even a finisher is measured in metres: 61.066 gives
  // "61,07 s" in `finish` mode, but a survival race without `cl` 1 shows `d`.
  const isTimed = entry.finished && (mode === 'finish' || cl === 1);
  const score = isTimed ? `${fmtDec2(entry.time)} s` : fmtDistance(entry.d);
  return driverRowHtml({
    place: entry.place,
    name: html`${clanTagHtml(entry)}${profileLinkHtml(entry.name, styledName(entry.name, entry))}${badgeChipsHtml(shownTags(entry))}`,
    isMe: entry.id === id,
    below: html`${flagImg(entry.cc)}${shownCarName(entry.model)}`,
    score: html`<span class="mp-score"><b class="num">${score}</b>${fateHtml(entry)}</span>`,
    marks: entry.gt ? 'is-gt' : '',
  });
}

/**
 * Three outcomes: still driving, out for a listed reason, or nothing. A finisher gets nothing,
 * whatever the reason says.
 */
function fateHtml({ out, finished, reason }: StandingsEntry): Markup | false {
  if (!out) return html`<small class="live">${tr('online.onRoad')}</small>`;
  const why = !finished && reason && REASONS[reason];
  return why ? html`<small>${tr(why)}</small>` : false;
}
