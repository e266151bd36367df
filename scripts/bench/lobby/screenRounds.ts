// Goes round all screens that the lobby leads to, with a race at the end, again and again. What the game holds after
// each round is written into a file.
import { writeFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { getHeapStatistics, setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { test } from 'vitest';
import { perfInfo } from '@/render/GameRenderer';
import { studiosAlive } from '@/render/stage/Studio3D';
import { useHeadlessGame } from '../../../tests/support/headlessGame';
import { raceAndReturn } from '../../../workbench/game/measurements';
import { SceneParams } from '../../../workbench/scene';
import type { Holdings } from '../figures/rounds';

const { ROUNDS_FILE = '', ROUNDS = '3' } = process.env;
const DOORS =
  `#btn-account #menu-wallet #menu-level #btn-community #btn-friends #btn-mail #btn-settings #btn-shop #btn-pass
  #btn-garage #btn-spin #btn-market #btn-containers #btn-ranking #btn-rank #btn-multiplayer #btn-squad #btn-start
  #btn-news #btn-roadmap`.split(/\s+/);
const OPEN = '#app > .screen:not(.hidden), [role="dialog"]:not(.hidden), dialog[open]';
const TABS = '[role="tab"]:not([disabled])';
/** In seconds of the game's time. */
const STAY = { onScreen: 1.5, onTab: 0.5, afterEscape: 0.4, afterRound: 20 } as const;
/** The first visit to a screen downloads it, which takes real time. */
const DOWNLOAD = { looks: 1500, everyMs: 10 } as const;
const MOST_TABS = 12;
const MOST_ESCAPES = 12;

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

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

const openScreens = () => [...document.querySelectorAll<HTMLElement>(OPEN)];

async function leave(): Promise<void> {
  for (let tries = 0; openScreens().some(({ id }) => id !== 'menu'); tries++) {
    if (tries > MOST_ESCAPES)
      throw new Error(`No way out of ${openScreens().map(({ id, className }) => id || className)}`);
    dispatchEvent(new KeyboardEvent('keydown', { code: 'Escape', key: 'Escape', bubbles: true }));
    await headless().advance(STAY.afterEscape);
  }
}

async function visit(door: string): Promise<void> {
  const before = openScreens();
  document.querySelector<HTMLElement>(door)?.click();
  const opened = () => openScreens().find((screen) => !before.includes(screen));
  for (let looks = 0; !opened(); looks++) {
    if (looks > DOWNLOAD.looks) throw new Error(`${door} opens nothing.`);
    await headless().frame();
    await sleep(DOWNLOAD.everyMs);
  }
  await headless().advance(STAY.onScreen);
  for (const tab of [...(opened()?.querySelectorAll<HTMLElement>(TABS) ?? [])].slice(0, MOST_TABS)) {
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

function holdings(): Holdings {
  const { geometries, textures, programs } = perfInfo(headless().game.renderer);
  const { contexts, parked } = studiosAlive();
  const open = [...sockets].filter((socket) => (socket.deref()?.readyState ?? 3) <= 1).length;
  collectGarbage();
  const memoryMb = getHeapStatistics().used_heap_size / 2 ** 20;
  return {
    geometries,
    textures,
    programs,
    contexts: contexts + parked,
    listeners: countListeners(),
    sockets: open,
    memoryMb,
  };
}

test('round and round', { timeout: 0 }, async () => {
  const drive = headless();
  const params = new SceneParams(new URLSearchParams({ seed: '3' }));
  const rounds: Holdings[] = [];
  await drive.advance(STAY.afterRound);
  await leave();
  while (rounds.length < Number(ROUNDS)) {
    for (const door of DOORS) await visit(door);
    await raceAndReturn(drive, params);
    await drive.advance(STAY.afterRound);
    await leave();
    rounds.push(holdings());
    writeFileSync(ROUNDS_FILE, JSON.stringify(rounds));
  }
});
