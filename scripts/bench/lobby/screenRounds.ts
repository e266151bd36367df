// Goes round all screens that the lobby leads to, with a race at the end, again and again. What the game holds after
// each round is written into a file.
import { writeFileSync } from 'node:fs';
import { type HeapProfiler, Session } from 'node:inspector/promises';
import { setTimeout as sleep } from 'node:timers/promises';
import { test } from 'vitest';
import { closeDialogs } from '@/base/dom/dialogs';
import { isUnhidden } from '@/base/dom/elements';
import { perfInfo } from '@/render/GameRenderer';
import { studiosAlive } from '@/render/stage/Studio3D';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { raceAndReturn } from '../../../workbench/game/measures/measurements';
import { SceneParams } from '../../../workbench/scene';
import type { Holdings } from '../figures/page/rounds';

const { ROUNDS_FILE = '', ROUNDS = '3' } = process.env;
const DOORS =
  `#btn-account #menu-wallet #menu-level #btn-community #btn-friends #btn-mail #btn-settings #btn-shop #btn-pass
  #btn-garage #btn-spin #btn-market #btn-containers #btn-ranking #btn-rank #btn-multiplayer #btn-squad #btn-start
  #btn-news #btn-roadmap`.split(/\s+/);
const TABS = '[role="tab"]:not([disabled])';
/** In seconds of the game's time. */
const STAY = { onScreen: 1.5, onTab: 0.5, afterEscape: 0.4, afterRound: 10 } as const;
/** The first visit to a screen downloads it, which takes real time. */
const DOWNLOAD = { looks: 1500, everyMs: 10 } as const;
/** Escape finds this button by its place on the screen, and here nothing has one. */
const SQUAD_BACK = '#sq-back';
const MOST_TABS = 12;
/** A dialog without a way out is closed after some tries; a screen that still loads takes more. */
const ESCAPES = { most: 400, politely: 8 } as const;

/** The made-up page keeps a cache of every search for an element, so only what the game's own code made is counted. */
const OWN_CODE = /\/src\/|\/three\//;
const SAMPLED_EVERY_BYTES = 32_768;
const profiler = new Session();

const sockets = new Set<WeakRef<WebSocket>>();
const headless = useHeadlessGame({
  account: 'Ana',
  prepare() {
    const { WebSocket: Socket } = globalThis;
    globalThis.WebSocket = class extends Socket {
      constructor(...address: ConstructorParameters<typeof Socket>) {
        super(...address);
        sockets.add(new WeakRef(this));
      }
    };
  },
});

/** A dialog keeps the page behind it from being used; the squad stands in the menu itself. */
function isElsewhere(): boolean {
  const { hud, siege } = headless().game;
  return hud.current !== 'menu' || siege.squadOpen || document.querySelector('[inert]') !== null;
}

async function leave(): Promise<void> {
  for (let tries = 0; isElsewhere(); tries++) {
    if (tries > ESCAPES.most) throw new Error(`No way out of ${headless().game.hud.current}.`);
    if (tries > ESCAPES.politely) closeDialogs();
    if (headless().game.siege.squadOpen) document.querySelector<HTMLElement>(SQUAD_BACK)?.click();
    const key = { code: 'Escape', key: 'Escape', bubbles: true, cancelable: true };
    (document.activeElement ?? document.body).dispatchEvent(new KeyboardEvent('keydown', key));
    await headless().advance(STAY.afterEscape);
    await sleep(DOWNLOAD.everyMs);
  }
}

async function visit(door: string): Promise<void> {
  document.querySelector<HTMLElement>(door)?.click();
  for (let looks = 0; !isElsewhere(); looks++) {
    if (looks > DOWNLOAD.looks) throw new Error(`${door} opens nothing.`);
    await headless().frame();
    await sleep(DOWNLOAD.everyMs);
  }
  await headless().advance(STAY.onScreen);
  const tabs = [...document.querySelectorAll<HTMLElement>(TABS)];
  for (const tab of tabs.filter((tab) => isUnhidden(tab) && !tab.closest('[inert]')).slice(0, MOST_TABS)) {
    tab.click();
    await headless().advance(STAY.onTab);
  }
  await leave();
}

/** On the page and on everything in it. */
function countListeners(): number {
  const targets: object[] = [window, document, ...document.querySelectorAll('*')];
  if (document.defaultView) targets.push(document.defaultView);
  const kept = Object.getOwnPropertySymbols(document).find(({ description }) => description === 'listeners');
  let count = 0;
  for (const target of new Set(targets)) {
    const phases: Record<string, Map<string, unknown[]>> = (kept && Reflect.get(target, kept)) ?? {};
    for (const byType of Object.values(phases)) for (const listeners of byType.values()) count += listeners.length;
  }
  return count;
}

function bytesUnder({ callFrame, selfSize, children }: HeapProfiler.SamplingHeapProfileNode): number {
  const own = OWN_CODE.test(callFrame.url) ? selfSize : 0;
  return children.reduce((sum, child) => sum + bytesUnder(child), own);
}

async function holdings(): Promise<Holdings> {
  const { geometries, textures, programs } = perfInfo(headless().game.renderer);
  const { contexts, parked } = studiosAlive();
  const open = [...sockets].filter((socket) => (socket.deref()?.readyState ?? 3) <= 1);
  await profiler.post('HeapProfiler.collectGarbage');
  const { profile } = await profiler.post('HeapProfiler.getSamplingProfile');
  return {
    ...{ geometries, textures, programs },
    contexts: contexts + parked,
    listeners: countListeners(),
    sockets: open.length,
    memoryMb: bytesUnder(profile.head) / 2 ** 20,
  };
}

test('round and round', { timeout: 0 }, async () => {
  const drive = headless();
  const params = new SceneParams(new URLSearchParams({ seed: '3' }));
  const rounds: Holdings[] = [];
  profiler.connect();
  await profiler.post('HeapProfiler.startSampling', { samplingInterval: SAMPLED_EVERY_BYTES });
  await drive.advance(STAY.afterRound);
  await leave();
  while (rounds.length < Number(ROUNDS)) {
    for (const door of DOORS) await visit(door);
    await raceAndReturn(drive, params);
    await drive.advance(STAY.afterRound);
    await leave();
    rounds.push(await holdings());
    writeFileSync(ROUNDS_FILE, JSON.stringify(rounds));
  }
});
