/** How often a car is reported. */

/** States a second by the size of the room: every state goes to everybody, so traffic grows with its square. */
const RATES = [
  { abovePlayers: 8, stamped: 10, early: 6, bot: 8 },
  { abovePlayers: 4, stamped: 15, early: 8, bot: 8 },
  { abovePlayers: -1, stamped: 25, early: 12, bot: 12 },
] as const;

/** A slow device or an uneven link gains nothing from more states than this. */
const STRAINED = { belowFps: 40, aboveJitterMs: 60, rate: 15 } as const;

function ratesFor(players: number): (typeof RATES)[number] {
  let row = 0;
  while (players <= RATES[row].abovePlayers) row++;
  return RATES[row];
}

export function stateRate(players: number, fps: number, jitterMs: number): number {
  const { stamped } = ratesFor(players);
  const isStrained = (fps > 0 && fps < STRAINED.belowFps) || jitterMs > STRAINED.aboveJitterMs;
  return isStrained ? Math.min(stamped, STRAINED.rate) : stamped;
}

/** Until the clock is ready and states can be stamped. */
export function earlyStateRate(players: number): number {
  return ratesFor(players).early;
}

export function botStateRate(players: number): number {
  return ratesFor(players).bot;
}
