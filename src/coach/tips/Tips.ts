/**
 * Teaches the game a little at a time without nagging: a card in the race when something happens for the first time,
 * and a bubble at one lobby button after a race. Each is shown once on a device, and never when tips are switched off.
 */
import { elById, isLaidOut, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { setHtml } from '@/base/dom/html';
import { readIdList, writeIdList } from '@/base/storage';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { noticeOnItsWay } from '@/lobby/noticeQueue';
import { trHtml } from '@/shell/text/texts';
import { seenItem } from '../firstRun';
import { hideBubble, MENU_TIPS, type MenuTip, showBubble } from './menuBubble';
import type { RaceTip } from './tipsTexts';
import './tipsTexts';

const SEEN_KEY = 'corvena.tips';
const MOST_IN_A_RACE = 2;
const SECONDS = { betweenTips: 25, onScreen: 6.5, untilBubble: 1.4 } as const;
const LONG_AGO = -99;
/** The ghost's challenge takes the same place, and wants an answer. */
const DUEL_CARD = '#fm-card:not(.hidden)';
/** What asks for the player's attention in the lobby without being a dialog. */
const LOBBY_CARDS = '#cookie-consent, #ios-install, #install-card, #cm-pop, #party, .ltour:not(.out)';

export class Tips {
  private readonly seen = new Set(readIdList(SEEN_KEY));
  private readonly card = elById('tip');
  /** Seconds of the game's steps. */
  clock = 0;

  private raceShown = 0;
  private lastRace = LONG_AGO;
  /** Seconds that the card still stays. */
  private raceTimer = 0;
  /** Forced tips that wait for a popup to clear, and the clock at which each is due. */
  readonly waiting: { id: RaceTip; at: number }[] = [];
  /** A pursuit has begun since the page was loaded. */
  tipsSeenPolice = false;

  /** Seconds until a bubble is tried. */
  private menuTimer = 0;
  private pendingRaces = 0;
  private lastMenuTipRaces = -1;

  constructor(private readonly game: Game) {
    this.card.addEventListener('click', () => this.hideRace());
    for (const id of ['tip-bubble-ok', 'tip-bubble-off']) onClick(id, hideBubble);
    for (const id of ['tip-off', 'tip-bubble-off']) onClick(id, () => this.switchOff());
    document.addEventListener('click', ({ target }) => this.notePress(target), { capture: true });
  }

  has(id: string): boolean {
    return this.seen.has(id);
  }

  /** For anything that is offered once. Answers whether this is that one time. */
  claim(id: string): boolean {
    if (!this.game.settings.tips || this.has(id)) return false;
    this.remember(id);
    return true;
  }

  reset(): void {
    this.seen.clear();
    writeIdList(SEEN_KEY, this.seen);
  }

  update(dt: number): void {
    this.clock += dt;
    if (this.raceTimer > 0 && this.raceTimer <= dt) this.hideRace();
    if (this.menuTimer > 0 && this.menuTimer <= dt) this.showMenuTipNow();
    this.raceTimer = Math.max(0, this.raceTimer - dt);
    this.menuTimer = Math.max(0, this.menuTimer - dt);
  }

  raceStart(): void {
    this.raceShown = this.waiting.length = 0;
    this.lastRace = LONG_AGO;
    this.hideRace();
  }

  /** A forced tip is about something that will not wait, so it need not keep its distance from the others. */
  race(id: RaceTip, forced = false): void {
    const tooMany = this.raceShown >= MOST_IN_A_RACE || this.clock - this.lastRace < SECONDS.betweenTips;
    if (!forced && (tooMany || !this.game.settings.tips || document.querySelector(DUEL_CARD))) return;
    if (!this.claim(id)) return;
    this.raceShown++;
    this.lastRace = this.clock;
    this.raceTimer = SECONDS.onScreen;
    setHtml(elById('tip-text'), trHtml(`dica.race.${id}`));
    // A tip that replaces another must be seen to arrive.
    for (const entrance of this.card.getAnimations?.({ subtree: true }) ?? []) entrance.currentTime = 0;
    setShown(this.card, true);
  }

  hideRace(): void {
    this.raceTimer = 0;
    setShown(this.card, false);
  }

  /** Coming back without having raced brings nothing new. */
  menuVisit(races: number): void {
    hideBubble();
    this.pendingRaces = races;
    this.menuTimer = races === this.lastMenuTipRaces ? 0 : SECONDS.untilBubble;
  }

  leaveMenu(): void {
    this.menuTimer = 0;
    hideBubble();
  }

  private showMenuTipNow(): void {
    if (!lobbyIsClear()) return;
    const tip = MENU_TIPS.find((candidate) => this.isDue(candidate));
    if (!tip || !isLaidOut(elById(tip.anchor)) || !this.claim(tip.id)) return;
    this.lastMenuTipRaces = this.pendingRaces;
    showBubble(trHtml(`dica.${tip.id}`), elById(tip.anchor));
  }

  private isDue({ id, after, anchor, guestsOnly }: MenuTip): boolean {
    const { onb, account } = this.game;
    const pointless = this.has(id) || seenItem(onb, anchor) || (guestsOnly && account.loggedIn);
    return after <= this.pendingRaces && !pointless && document.getElementById(anchor) !== null;
  }

  private switchOff(): void {
    this.game.commands.applySetting('tips', false);
    showToast(this.game.hud, trHtml('race.tipsOff'));
  }

  /** Whoever has pressed a button needs no tip about it. */
  private notePress(target: EventTarget | null): void {
    if (!(target instanceof Element)) return;
    if (target.closest('.tip-target')) hideBubble();
    for (const { id, anchor } of MENU_TIPS) if (!this.has(id) && target.closest(`#${anchor}`)) this.remember(id);
  }

  private remember(id: string): void {
    writeIdList(SEEN_KEY, this.seen.add(id));
  }
}

function lobbyIsClear(): boolean {
  const isFree = isUnhidden(elById('menu')) && !overlayOpen() && !noticeOnItsWay();
  return isFree && ![...document.querySelectorAll(LOBBY_CARDS)].some(isLaidOut);
}
