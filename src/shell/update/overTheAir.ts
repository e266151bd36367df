/**
 * The phone apps carry the game as a web bundle, and their plugin can swap it for a newer one without the store. This
 * module asks the plugin to look for one, and has it applied at a moment when the reload costs the player nothing.
 */
import { Listeners } from '@/base/collections/Listeners';
import { asRecord, isFiniteNumber, type RawRecord, textOr } from '@/base/fields';
import { sleep } from '@/base/frames';
import { once } from '@/base/loading/once';
import { inAppShell } from '@/shell/appShell';
import { callPlugin, hasPlugin } from '@/shell/shellBridge';

const PLUGIN = 'CorvenaLive';
/** Of the apps from before the plugin, which cannot tell theirs. */
const FIRST_BUILD_CODE = 425219;
const BUNDLE_ID_MAX = 200;
const CHECK_MS = { first: 1500, poll: 15_000, gap: 300_000, gapOnReturn: 30_000, afterBoot: 8000 } as const;
const IDLE = { pollMs: 2000, polls: 3, untouchedMs: 90_000, awayMs: 30_000 } as const;
const INPUT_EVENTS = ['pointerdown', 'touchstart', 'keydown', 'wheel'] as const;

/** A shell that is switching bundles has reloaded the page by then. */
export const SWITCH_MS = 8000;
/** Stands for the id when what is ready is a return to the bundle that came with the app. */
export const RESET_KEY = 'reset';

const ota = {
  info: undefined as Promise<RawRecord | null> | undefined,
  readySignal: undefined as Promise<void> | undefined,
  checking: null as Promise<void> | null,
  checkedAt: -Infinity,
  ready: false,
  readyKey: '',
  /** A download must not take the network from a race. */
  mayCheck: (): boolean => true,
  idleApplyInstalled: false,
};
const readyListeners = new Listeners();

export function hasOta(): boolean {
  return inAppShell() && hasPlugin(PLUGIN);
}

/** Null without the plugin, and when it fails. */
async function ask(method: 'info' | 'ready' | 'check' | 'apply'): Promise<RawRecord | null> {
  const reply = hasOta() ? await callPlugin(PLUGIN, method, {}) : null;
  return reply?.ok ? asRecord(reply.answer) : null;
}

/** What the plugin knows of the app and its bundles. */
export function otaInfo(): Promise<RawRecord | null> {
  ota.info ??= ask('info');
  return ota.info;
}

export async function nativeBuildCode(): Promise<number> {
  const code = (await otaInfo())?.code;
  return isFiniteNumber(code) && code > 0 ? code : FIRST_BUILD_CODE;
}

/** Tells the shell, once, that this bundle starts. A shell that never hears it goes back to the bundle before. */
export function markOtaBooted(): Promise<void> {
  ota.readySignal ??= ask('ready').then((info) => {
    if (info) ota.info = Promise.resolve(info);
  });
  return ota.readySignal;
}

/** Completes when the running check has, which includes the download. */
export async function checkOta(force = false): Promise<void> {
  if (!ota.checking && !ota.ready && (force || ota.mayCheck())) {
    ota.checkedAt = performance.now();
    ota.checking = ask('check').then(takeCheck);
  }
  await ota.checking;
}

function takeCheck(answer: RawRecord | null): void {
  ota.checking = null;
  if (answer?.status !== 'ready') return;
  ota.readyKey = answer.reset === true ? RESET_KEY : textOr(answer.id, BUNDLE_ID_MAX, '');
  ota.ready = true;
  readyListeners.tell();
}

export function isOtaReady(): boolean {
  return ota.ready;
}

/** The id of the bundle that waits to be applied; empty when none does. */
export function readyOtaKey(): string {
  return ota.ready ? ota.readyKey : '';
}

/** Calls the listener each time a bundle gets ready, and at once when one is. */
export function onOtaReady(listener: () => void): void {
  readyListeners.add(listener);
  if (ota.ready) listener();
}

/** Whether a bundle is ready, after looking for one if need be. */
export async function awaitOtaReady(): Promise<boolean> {
  if (!ota.ready) await ota.checking;
  await checkOta(true);
  return ota.ready;
}

/** Answers whether the shell is switching to the ready bundle. If it is not, nothing is ready until the next check. */
export async function applyOtaNow(): Promise<boolean> {
  if (!ota.ready) return false;
  ota.ready = false;
  const answer = await Promise.race([ask('apply'), sleep(SWITCH_MS)]);
  return answer?.applied === true;
}

function checkAfterGap(gapMs: number): void {
  if (performance.now() - ota.checkedAt >= gapMs) void checkOta();
}

export const startOtaChecks = once((): void => {
  if (!hasOta()) return;
  void markOtaBooted();
  setTimeout(checkOta, CHECK_MS.first);
  setInterval(() => checkAfterGap(CHECK_MS.gap), CHECK_MS.poll);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) checkAfterGap(CHECK_MS.gapOnReturn);
  });
});

/** From now on a ready bundle is applied by itself, when the player has left the menu alone. */
export function installOtaIdleApply(menuFree: () => boolean): void {
  if (ota.idleApplyInstalled || !hasOta()) return;
  ota.idleApplyInstalled = true;
  ota.mayCheck = menuFree;
  startOtaChecks();
  setTimeout(() => checkAfterGap(CHECK_MS.afterBoot), CHECK_MS.afterBoot);
  applyWhenUntouched(menuFree);
  applyOnReturn(menuFree);
}

function applyWhenUntouched(menuFree: () => boolean): void {
  let touchedAt = performance.now();
  let idlePolls = 0;
  const noteInput = (): void => {
    touchedAt = performance.now();
  };
  for (const type of INPUT_EVENTS) addEventListener(type, noteInput, { capture: true, passive: true });
  setInterval(() => {
    idlePolls = menuFree() ? idlePolls + 1 : 0;
    if (idlePolls >= IDLE.polls && performance.now() - touchedAt >= IDLE.untouchedMs) void applyOtaNow();
  }, IDLE.pollMs);
}

function applyOnReturn(menuFree: () => boolean): void {
  // By the calendar: the page's own clock stands still while a phone sleeps.
  let hiddenAt = Infinity;
  document.addEventListener('visibilitychange', () => {
    const awayMs = Date.now() - hiddenAt;
    hiddenAt = document.hidden ? Date.now() : Infinity;
    if (!document.hidden && awayMs >= IDLE.awayMs && menuFree()) void applyOtaNow();
  });
}
