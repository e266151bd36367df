/**
 * The player's part in the 500 km event: what the server says of the watched run is asked for again and again, and a long
 * run of their own is told to it, so that it may become the one that everybody watches.
 */
import { request } from '@/account/client/session';
import type { Game } from '@/core/Game';
import { isPractice } from '@/core/gameQueries';
import { lifeDistance } from '@/online/freeRoam/lifeFigures';
import { refreshE5 } from '@/online/publicStatus';
import { switchOn } from '@/shell/launch/launchSwitches';
import { E5_TOLD_FROM_M } from './event500Records';
import { e5DemoOn, e5State, setE5Local, setE5Paused, setE5State } from './event500State';
import { showEvent500 } from './eventOnHorizon';
import type { Evento500Scene } from './scene/Evento500Scene';

/** On the road. The lobby shows nothing of it, and learns of it with the online count. */
const POLL_MS = { watching: 8000, waiting: 20_000 } as const;
const TICK_EVERY_MS = 20_000;
/** A distance that falls by more has begun anew. */
const SAME_RUN_M = 1;

export class Event500 {
  /** What is seen and heard of it, once it has been loaded. */
  fx: Evento500Scene | null = null;
  building = false;
  /** On the page's clock, in ms. */
  pollAt = 0;
  /** The player's own run. Its key is empty while there is none, and `sent` says whether the server knows of it. */
  readonly run = { id: '', d: 0, sentAt: Number.NEGATIVE_INFINITY, sent: false };
}

/** In every step, also in the menu. */
export function e5Frame(game: Game): void {
  if (!switchOn('evento500')) return;
  poll(game);
  setE5Paused(game.state === 'paused');
  const distance = ownDistance(game);
  setE5Local(game.account.user?.name, distance);
  showEvent500(game);
  // A practice run has no ticket, and would be told as the run before it.
  const isTold = game.account.loggedIn && !e5DemoOn() && !isPractice(game);
  if (distance !== null && game.state === 'running' && isTold) tickRun(game, distance);
}

/** The run is over, and came so far. */
export function e5End({ event500: { run }, account }: Game, distance: number): void {
  if (run.id && run.sent && account.loggedIn && switchOn('evento500')) {
    void request(account, 'POST /api/e5/tick', { run: run.id, d: Math.floor(Math.max(run.d, distance)), end: true });
  }
  run.id = '';
  run.d = 0;
  run.sent = false;
}

function poll({ event500, online, state }: Game): void {
  const now = performance.now();
  if (state === 'menu' || now < event500.pollAt) return;
  event500.pollAt = now + (e5State() ? POLL_MS.watching : POLL_MS.waiting);
  // In a match the relay tells it.
  if (!e5DemoOn() && !online.match && !document.hidden) void refreshE5();
}

function ownDistance(game: Game): number | null {
  if (game.state !== 'running' && game.state !== 'paused') return null;
  const { online, run } = game;
  return online.mode === 'free' ? lifeDistance(game) : Math.max(0, run.distance - run.startOffset);
}

function tickRun(game: Game, distance: number): void {
  const { run } = game.event500;
  if (run.id && distance + SAME_RUN_M < run.d) e5End(game, run.d);
  if (!run.id) {
    run.id = newKey();
    run.sentAt = Number.NEGATIVE_INFINITY;
  }
  run.d = distance;
  const now = performance.now();
  if (distance < E5_TOLD_FROM_M || now - run.sentAt < TICK_EVERY_MS) return;
  run.sentAt = now;
  run.sent = true;
  void sendTick(game);
}

async function sendTick({ event500: { run }, account, online }: Game): Promise<void> {
  const told = { run: run.id, d: Math.floor(run.d) };
  const ticket = await account.runs.papers.ticket;
  const reply = await request(account, 'POST /api/e5/tick', { ...told, ticket });
  if (reply.ok && reply.on && !online.match) setE5State(reply.ev);
}

function newKey(): string {
  return Array.from(crypto.getRandomValues(new Uint32Array(2)), (part) => part.toString(36)).join('');
}
