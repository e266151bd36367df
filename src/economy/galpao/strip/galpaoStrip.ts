/**
 * The warehouse as a strip among the shop's highlights, where crates can be opened on the spot. There is one for the
 * page. What the server last said outlives a visit to the shop, so that the next one starts with it.
 */
import { galpaoAct } from '@/account/api/money/economy';
import { setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { once } from '@/base/loading/once';
import { timeLeft } from '@/base/timeLeft';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { isIosApp } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { tr } from '@/shell/text/texts';
import { rarityColor, rarityLevel } from '../../reveal/rarities';
import { chargeSound, popSound, whooshSound } from '../../reveal/revealSounds';
import { revealAudioOf } from '../../reveal/revealVoices';
import { CubeLayer } from '../cubes/CubeLayer';
import { galpaoOpen, onGalpaoToggle } from '../galpaoOpen';
import type { GalpaoOffer, GalpaoState } from '../galpaoState';
import { stripLeftText, weekWindow } from '../weekWindow';
import { offerTileHtml, STRIP_SLOTS, type StripView, shutLabel, stripHtml } from './stripTiles';
import './strip.lazy.css';

/**
 * The countdown shows minutes at the finest, but the tick also notices when the doors should have
 * changed.
 */
const TICK_MS = 1000;
/**
 * Reopening the shop within 20 seconds of the last question shows the kept state without asking
 * again. Once the countdown has run out, more than 5 seconds must pass between questions, although
 * the tick runs each second.
 */
const ASK_EVERY_MS = { onMount: 20_000, whenOver: 5000 } as const;
const CUBES = { spinRate: 0.3, size: 0.46 } as const;

/** What stands in the page while the shop is open. */
interface Mounted {
  root: HTMLElement;
  cubes: CubeLayer;
  observer: IntersectionObserver;
  /** The plain way into the warehouse, which the strip has taken the place of. */
  entry: ChildNode[];
}

/**
 * One shared object for the module: mounting, ticks, answers and presses all read and write it, so
 * code that waits for the server must check afterwards what has changed.
 */
class StripState {
  game: Game | null = null;
  mounted: Mounted | null = null;
  state: GalpaoState | null = null;
  /** Whose state it is, and when it came. */
  owner = '';
  /**
   * Taken from `Date.now()`, whereas `askedAt` uses `performance.now()`. The two must not be
   * compared.
   */
  stamp = 0;
  /**
   * Minus infinity makes any waiting time count as passed, so the next check may ask at once.
   */
  askedAt = -Infinity;
  asking: Promise<void> | null = null;
  error = '';
  message = '';
  revealing = false;
  /** Counts the opened crates: an older answer does not know of them. */
  reveals = 0;
  oddsOpen = false;
  timer: ReturnType<typeof setInterval> | undefined;
  /**
   * Assumed true until the observer first reports.
   */
  seen = true;
  /** The sheet of an item covers the shop's list. */
  sheetOpen = false;
  /** As it was last drawn. */
  shownOpen = false;
  timeText = '';
}

const strip = new StripState();

/**
 * The server's word comes first; the launch switch stands in until there is one.
 */
const isFixed = (): boolean => strip.state?.info?.fixed ?? switchOn('merito');
const isOpen = (): boolean => strip.state?.open ?? weekWindow(Date.now()).open;

/**
 * Without a state the calendar decides: on a Wednesday at 12:00 in Brasília the doors are shut and
 * 12 hours are left. With one, the server's span is counted from `stamp`, and a missing span
 * counts as 0.
 */
function leftMs(): number {
  const { state, stamp } = strip;
  if (!state) return weekWindow(Date.now()).left;
  return timeLeft((state.open ? state.left : state.opensIn) ?? 0, stamp);
}

/** Into a slot of the shop's list. The list may have been drawn anew around a living strip. */
export function mountStrip(slot: HTMLElement, game: Game): void {
  const { playerKey } = game.account;
  strip.game = game;
  // Another player must not see the last one's crates, nor wait out the interval since that
  // player's question.
  if (playerKey !== strip.owner) {
    strip.owner = playerKey;
    strip.state = null;
    strip.askedAt = -Infinity;
  }
  // In the iOS app the slot keeps its plain entry unless the offers are fixed. This stands after
  // the change of owner, because `isFixed` reads the state.
  if (isIosApp() && !isFixed()) return;
  followScreen();
  slot.classList.add('gps-slot');
  strip.mounted ??= makeStrip();
  const { mounted } = strip;
  // Kept before they are replaced, since `stopStrip` puts these very nodes back.
  mounted.entry = [...slot.childNodes];
  slot.replaceChildren(mounted.root);
  renderStrip();
  if (game.account.loggedIn && performance.now() - strip.askedAt > ASK_EVERY_MS.onMount) void fetchStripState();
  updateStripActivity();
}

function makeStrip(): Mounted {
  const root = document.createElement('section');
  root.className = 'gps';
  root.setAttribute('aria-labelledby', 'gps-title');
  root.addEventListener('click', onStripClick);
  // `toggle` does not bubble, so the root can only catch it in the capture phase.
  root.addEventListener('toggle', onFold, true);
  const observer = new IntersectionObserver((entries) => {
    strip.seen = entries.some(({ isIntersecting }) => isIntersecting);
    updateStripActivity();
  });
  observer.observe(root);
  return { root, observer, cubes: new CubeLayer(root, CUBES), entry: [] };
}

/** The shop has closed: its slot gets the plain way in back. */
export function stopStrip(): void {
  const { mounted } = strip;
  if (!mounted) return;
  // Cleared first: `updateStripActivity` then finds nothing mounted and stops the timer, and an
  // `openCrate` still waiting sees that its strip has gone. State and owner stay for the next
  // visit.
  strip.mounted = null;
  strip.oddsOpen = false;
  strip.message = '';
  updateStripActivity();
  mounted.observer.disconnect();
  mounted.cubes.dispose();
  // Has to happen while the root still has its parent, thus before it is replaced.
  mounted.root.parentElement?.classList.remove('gps-slot');
  mounted.root.replaceWith(...mounted.entry);
}

export function shopState(sheetOpen: boolean): void {
  if (sheetOpen === strip.sheetOpen) return;
  strip.sheetOpen = sheetOpen;
  updateStripActivity();
}

export function stripStats() {
  const { mounted, state, seen, sheetOpen, timer } = strip;
  const cubes = mounted?.cubes.cubes?.stats ?? null;
  const on = mounted?.root.isConnected ?? false;
  return { on, cubes, open: isOpen(), offers: state?.offers?.length ?? 0, seen, sheetOpen, timer: timer !== undefined };
}

/** The warehouse's screen may have opened or sold something. */
const followScreen = once(() =>
  onGalpaoToggle(() => {
    // Runs when the screen opens, to pause the strip, and when it closes, to wake it. After
    // closing, the state is asked for again however recent it is.
    updateStripActivity();
    if (galpaoOpen()) return;
    strip.askedAt = -Infinity;
    if (strip.mounted?.root.isConnected) void fetchStripState();
  }),
);

/** One question at a time, whoever asks. */
function fetchStripState(): Promise<void> {
  strip.asking ??= askState().finally(() => {
    strip.asking = null;
  });
  return strip.asking;
}

async function askState(): Promise<void> {
  // Owner and count are noted before the wait and compared after it.
  const { game, owner, reveals } = strip;
  if (!game?.account.loggedIn) return;
  strip.askedAt = performance.now();
  const reply = await galpaoAct(game.account, { act: 'state' });
  if (owner !== game.account.playerKey) return;
  // If a crate was opened during the wait, this answer may still call it sealed. It is dropped,
  // and the next check may ask at once.
  if (reveals !== strip.reveals) {
    strip.askedAt = -Infinity;
    return;
  }
  if (!reply.ok) {
    strip.error = reply.on === false ? tr('galpao.s.off') : reply.error || tr('galpao.s.errNow');
  } else {
    strip.error = '';
    // Here a missing list means no offers. `take` alone would keep the old ones, as it does for
    // the answer to an opened crate.
    take({ ...reply, offers: reply.offers ?? [] });
  }
  // Whether the offers are fixed may be known only from this answer, so a strip already standing
  // in the iOS app may have to go.
  if (isIosApp() && !isFixed()) stopStrip();
  else renderStrip();
}

function take(answer: GalpaoState): void {
  strip.state = { ...answer, offers: answer.offers ?? strip.state?.offers ?? [] };
  strip.stamp = Date.now();
}

function renderStrip(): void {
  const { mounted, game, state, error, message, oddsOpen } = strip;
  if (!mounted || !game) return;
  // Remembered for the tick, which compares them with the present and redraws or repaints only on
  // a difference.
  strip.shownOpen = isOpen();
  strip.timeText = stripLeftText(leftMs());
  const view: StripView = {
    open: strip.shownOpen,
    fixed: isFixed(),
    loggedIn: game.account.loggedIn,
    error,
    message,
    time: strip.timeText,
    info: state?.info,
    offers: state?.offers ?? [],
    oddsOpen,
  };
  setHtml(mounted.root, stripHtml(view));
  mounted.root.classList.toggle('is-fixed', view.fixed);
  scanThumbs(mounted.root);
  // The stages have just been drawn anew, so the cubes must be tied to the new elements.
  syncStripCubes();
}

/** Crates in 3D, where there are crates: open offers have locks until they come. */
function syncStripCubes(): void {
  const { mounted } = strip;
  const deck = mounted?.root.querySelector<HTMLElement>('.gps-deck');
  if (!mounted || !deck) return;
  // Fixed offers get no cubes, and an empty list clears those that were there.
  const places = isFixed() ? [] : [...deck.querySelectorAll<HTMLElement>('.is-down .gp-stage')];
  mounted.cubes.sync(
    deck,
    places.map((element) => ({ element, slot: slotOf(element) })),
  );
}

function slotOf(element: Element): number {
  // Not a number when the element lies outside a card.
  return Number(element.closest<HTMLElement>('.gp-card')?.dataset.i);
}

/** The strip moves and counts only while somebody can see it. */
function updateStripActivity(): void {
  const { mounted, seen, sheetOpen } = strip;
  // All four must hold: in the page, on the screen, not under an item's sheet, and the warehouse's
  // own screen closed.
  const active = mounted?.root.isConnected === true && seen && !sheetOpen && !galpaoOpen();
  mounted?.cubes.pause(!active);
  // Called repeatedly while active, this keeps the running interval instead of starting a second
  // one.
  if (active) strip.timer ??= setInterval(stripTick, TICK_MS);
  else {
    clearInterval(strip.timer);
    strip.timer = undefined;
  }
}

function stripTick(): void {
  const { mounted, state, game, shownOpen, askedAt } = strip;
  // The shop's list may have dropped the strip without stopping it. The timer then ends itself
  // here.
  if (!mounted?.root.isConnected) {
    updateStripActivity();
    return;
  }
  const left = leftMs();
  // With a state, the doors are due when its time has run out. Without one, when the calendar no
  // longer agrees with what was drawn.
  const isOver = state ? left === 0 : isOpen() !== shownOpen;
  if (!isOver) paintTime(mounted.root, stripLeftText(left));
  else if (!game?.account.loggedIn) renderStrip();
  else if (performance.now() - askedAt > ASK_EVERY_MS.whenOver) void fetchStripState();
}

function paintTime(root: HTMLElement, time: string): void {
  // The text changes once a minute at most, so the other ticks leave the page alone.
  if (time === strip.timeText) return;
  strip.timeText = time;
  for (const element of root.querySelectorAll('[data-gps-time]')) element.textContent = time;
  root.querySelector('[data-shut]')?.setAttribute('aria-label', shutLabel(time));
}

function onFold({ target }: Event): void {
  // One that is drawn open says so, too.
  if (!(target instanceof HTMLDetailsElement) || target.open === strip.oddsOpen) return;
  // Kept outside the markup, so that a redraw leaves the odds as the player had them.
  strip.oddsOpen = target.open;
  if (target.open && !strip.state) void fetchStripState();
}

function onStripClick(event: Event): void {
  const pressed = (event.target as Element).closest<HTMLElement>('[data-gps]');
  if (!pressed) return;
  // Listeners further out do not get these presses. Others, such as the button into the warehouse,
  // return above and pass on.
  event.stopPropagation();
  const slot = slotOf(pressed);
  if (pressed.dataset.gps === 'pick') void strip.game?.screens.galpao.ui.open(slot);
  else if (!isFixed()) void stripReveal(slot);
}

async function stripReveal(slot: number): Promise<void> {
  // One crate at a time; presses during an opening are ignored.
  if (strip.revealing) return;
  strip.revealing = true;
  await openCrate(slot);
  strip.revealing = false;
}

async function openCrate(slot: number): Promise<void> {
  const { game, mounted } = strip;
  const tile = mounted?.root.querySelector(`.gp-card[data-i="${slot}"]`);
  if (!game || !mounted || !tile) return;
  const audio = revealAudioOf(game.audio);
  popSound(audio);
  whooshSound(audio);
  tile.classList.add('is-wait');
  const reply = await galpaoAct(game.account, { act: 'reveal', i: slot });
  // Compares the object itself: a shop closed and opened again meanwhile has a new one.
  if (strip.mounted !== mounted) return;
  if (!reply.ok || !reply.offer) {
    // An answer that is fine but carries no offer gets the general network message. The redraw
    // also removes the waiting look from the tile.
    strip.message = (!reply.ok && reply.error) || tr('galpao.errNet');
    renderStrip();
    return;
  }
  strip.message = '';
  // The message is taken out by hand, because a full redraw would disturb the cube that is about
  // to open.
  mounted.root.querySelector('.gp-msg')?.remove();
  strip.reveals++;
  take(reply);
  const { r = '' } = reply.offer;
  // Waits for the cube to open before the tile is swapped. Without cubes it goes straight on.
  await mounted.cubes.cubes?.open(slot, rarityColor(r));
  if (strip.mounted !== mounted) return;
  chargeSound(audio, rarityLevel(r), { skipCharge: true });
  showOpened(mounted.root, reply.offer);
}

/** The list may have been drawn anew meanwhile. */
function showOpened(root: HTMLElement, offer: GalpaoOffer): void {
  const place = root.querySelector(`.gp-card[data-i="${offer.i}"]`);
  if (!place) return;
  // The total falls back to the usual six places if no list is known.
  const tile = mountMarkup(offerTileHtml(offer, strip.state?.offers?.length ?? STRIP_SLOTS), root);
  tile.classList.add('is-new');
  place.replaceWith(tile);
  scanThumbs(tile);
  // The pressed button went with the old tile, so the focus moves to the new one without scrolling
  // the shop.
  tile.querySelector('button')?.focus({ preventScroll: true });
  // The opened tile is no longer face down, so its cube is left out of the next set.
  syncStripCubes();
}
