/**
 * Makes money move. Screens only write the new number into a wallet; when the player has just done something, this
 * takes the number back and counts up or down to it. Any other change simply stands.
 */
import { setText } from '@/base/dom/html';
import { countUp } from '@/shell/menu/countUp';
import { isShown, motionCalm, raceHudLive } from '@/shell/menu/motionGates';
import { fmtNumber } from '@/shell/text/formats';
import { BURST_MS, burstInto, justPressed } from './coinBurst';

interface WalletCounter {
  /** The last value that a screen wrote. */
  v: number;
  el: Element;
  /** Where the count stands, and its text. */
  shown: number;
  written: string;
  /** Ends the last count. */
  finish?: () => void;
}

interface Wallet {
  counters: Map<string, WalletCounter>;
  /** When its last gain set off. */
  roseAt: number;
}

const WALLETS = '.wallet-chip, #acc-coins';
const COUNTERS = 'b, strong';
const RISE = { baseMs: 380, perDigitMs: 130, longestMs: 900 } as const;
const FALL_MS = 360;
/** Gold and gems that come together set off one after the other. */
const STAGGER = { withinMs: 200, byMs: 220 } as const;
const CALM_FADE = { from: 0.35, timing: { duration: 300, easing: 'ease-out' } } as const;

const wallets = new WeakMap<Node, Wallet>();
let observer: MutationObserver | undefined;

export function watchWallets(root: ParentNode = document): void {
  const loose = [...root.querySelectorAll('.w-cur')].filter((amount) => !amount.closest(WALLETS));
  observer ??= new MutationObserver(readChanged);
  for (const element of [...root.querySelectorAll(WALLETS), ...loose.map((amount) => amount.parentElement)]) {
    if (!element || wallets.has(element)) continue;
    wallets.set(element, { counters: new Map(), roseAt: -Infinity });
    readWallet(element);
    observer.observe(element, { childList: true, subtree: true, characterData: true });
  }
}

function readChanged(changes: MutationRecord[]): void {
  for (const element of new Set(changes.map(({ target }) => walletAround(target)))) if (element) readWallet(element);
}

function walletAround(node: Node | null): Element | null {
  if (!node) return null;
  return node instanceof Element && wallets.has(node) ? node : walletAround(node.parentNode);
}

/** Counters go by key and not by element, since a screen may draw its wallet anew. */
function countersOf(wallet: Element): Map<string, Element> {
  if (wallet.matches(COUNTERS)) return new Map([['self', wallet]]);
  const counters = new Map<string, Element>();
  wallet.querySelectorAll(COUNTERS).forEach((element, index) => {
    const key = ['gems', 'gold'].find((currency) => element.closest(`.w-${currency}`)) ?? (element.id || `n${index}`);
    if (!counters.has(key)) counters.set(key, element);
  });
  return counters;
}

function readWallet(element: Element): void {
  const wallet = wallets.get(element);
  if (!wallet) return;
  for (const [key, el] of countersOf(element)) {
    const digits = el.textContent.replace(/\D/g, '');
    if (digits === '') continue;
    const value = Number(digits);
    const counter = wallet.counters.get(key);
    if (counter) takeValue(wallet, key, counter, el, value);
    else wallet.counters.set(key, { v: value, el, shown: value, written: '' });
  }
}

function takeValue(wallet: Wallet, key: string, counter: WalletCounter, el: Element, value: number): void {
  const text = el.textContent;
  const counting = counter.el.classList.contains('m-counting');
  // The count's own write, or a wallet that was only painted again: the count goes on, and no second burst flies.
  if (counting && el === counter.el && (text === counter.written || value === counter.v)) {
    setText(el, counter.written);
    return;
  }
  const from = counting ? counter.shown : counter.v;
  if (counting) {
    counter.finish?.();
    setText(el, text);
  }
  counter.el = el;
  counter.v = value;
  counter.shown = value;
  if (value !== from && playerIsWatching(el)) animate(wallet, key, counter, from);
}

function playerIsWatching(counter: Element): boolean {
  if (raceHudLive()) return false;
  const receipt = document.getElementById('sheet-done');
  return (justPressed() || (receipt !== null && isShown(receipt))) && isShown(counter);
}

function animate(wallet: Wallet, key: string, counter: WalletCounter, from: number): void {
  const gain = counter.v - from;
  if (motionCalm()) {
    counter.el.animate?.({ opacity: [CALM_FADE.from, 1] }, CALM_FADE.timing);
  } else if (gain < 0) {
    count(counter, from, FALL_MS, 0);
  } else {
    const staggerMs = takeStagger(wallet);
    const flies = burstInto(counter.el, key, gain, staggerMs);
    const durationMs = Math.min(RISE.longestMs, RISE.baseMs + RISE.perDigitMs * Math.log10(gain + 1));
    count(counter, from, durationMs, flies ? BURST_MS + staggerMs : 0);
  }
}

function takeStagger(wallet: Wallet): number {
  const now = performance.now();
  const delayMs = now - wallet.roseAt < STAGGER.withinMs ? STAGGER.byMs : 0;
  wallet.roseAt = now + delayMs;
  return delayMs;
}

function count(counter: WalletCounter, from: number, durationMs: number, delayMs: number): void {
  const note = (value: number): string => {
    counter.shown = Math.max(0, Math.round(value));
    counter.written = fmtNumber(counter.shown);
    return counter.written;
  };
  counter.finish = countUp(counter.el, counter.v, note, durationMs, delayMs, from);
}
