/**
 * How fast a rival wants to drive. It has a race of its own to run, the one that its strength was made for; around it
 * lie the rubber bands that keep it near the player, and the moods that make it press, or let go.
 */
import { inVacuo, paceMove, paceStep } from '../../rules/rivalPace';
import type { RaceContext, Racer } from './racerRecord';

/** Speeds in m/s, distances in metres. */
const CATCH_UP = { perMetre: 0.8, most: 14, mostFarBack: 25, farBackM: 30 } as const;
const CLOSING = { lastM: 600, lagM: 15, nitroOver: 14 } as const;
/** Ahead of the player and of its own race, it lets some speed go. */
const AHEAD = { fromM: 150, keep: 0.96 } as const;
const FAR_BEHIND = { fromM: 60, over: 15 } as const;
const BEHIND = { nearestM: 4, farthestM: 60, over: 2, perMetre: 0.15, fromM: 10, most: 8, overTarget: 25 } as const;
const LAST_METRES = { nearestM: 3, farthestM: 120, over: 6, nitroOverTarget: 14 } as const;
const WAIT = { fromM: 45, toM: 260, lastM: 600, perMetreLeft: 0.05, mostLagM: 80, keep: 0.85 } as const;
const WAIT_SPEED = { over: 1, perMetre: 0.15, most: 6 } as const;
const ATTACK_NITRO = 0.2;
const RETREAT = { withinM: 8, under: 3, least: 20 } as const;
const WAKE_ACROSS_M = 1.4;
const ACCEL = { lagM: 4, hurry: 16, hurryUnder: 6, follow: 8, followFromM: 10, followToM: 60, followUnder: 1 } as const;

/** One rival's step as it is being worked out: the record is shared by all of them, one after the other. */
export class Wish {
  /** How far the player is ahead of the rival, and the rival from the line. */
  gap = 0;
  left = 0;
  /** Metres behind its own race. */
  lag = 0;
  /** The line is near and it is late. */
  closing = false;
  /** The player has run away, and the rival may do what it takes. */
  band = false;
  mayFight = false;
  /** The speed before it looks at the player, and after. */
  plain = 0;
  speed = 0;
  accel = 0;
}

const opponent = { d: 0, v: 0, boosting: false };

function keepOwnRace({ plan }: Racer, dt: number, meta: number): void {
  if (plan.d >= meta) return;
  const { alvo, acel } = paceStep(plan, dt, null, false);
  paceMove(plan, dt, alvo, acel);
}

/** The rubber bands for a rival behind the player. */
function pullUp(racer: Racer, wish: Wish, playerSpeed: number): void {
  const { gap, lag, left } = wish;
  const top = racer.ia.alvo + BEHIND.overTarget;
  wish.band = lag <= CLOSING.lagM && gap > FAR_BEHIND.fromM;
  if (wish.band) {
    wish.speed = Math.max(wish.speed, playerSpeed + FAR_BEHIND.over);
  } else if (gap > BEHIND.nearestM && gap < BEHIND.farthestM) {
    const over = BEHIND.over + Math.max(0, gap - BEHIND.fromM) * BEHIND.perMetre;
    wish.speed = Math.max(wish.speed, Math.min(playerSpeed + Math.min(BEHIND.most, over), top));
  } else if (left < CLOSING.lastM && gap > LAST_METRES.nearestM && gap < LAST_METRES.farthestM) {
    wish.speed = Math.max(wish.speed, Math.min(playerSpeed + LAST_METRES.over, top));
    if (wish.speed > racer.ia.alvo + LAST_METRES.nitroOverTarget) racer.ia.boost = true;
  }
}

/** Well ahead and in time, it drives so that the player can come back. */
function waitForPlayer(racer: Racer, wish: Wish, playerSpeed: number): void {
  const ahead = -wish.gap;
  if (!wish.mayFight || wish.closing || ahead <= WAIT.fromM || ahead >= WAIT.toM) return;
  const allowedLag = Math.min(WAIT.mostLagM, Math.max(0, (wish.left - WAIT.lastM) * WAIT.perMetreLeft));
  if (wish.lag >= allowedLag) return;
  const slower = Math.min(WAIT_SPEED.most, (ahead - WAIT.fromM) * WAIT_SPEED.perMetre);
  wish.speed = Math.min(wish.speed, Math.max(WAIT.keep * racer.ia.alvo, playerSpeed + WAIT_SPEED.over - slower));
}

function followMood(racer: Racer, wish: Wish, playerSpeed: number, t: number): void {
  const { modo, ia, atqV, prensadoV } = racer;
  if (modo === 'ataque') {
    wish.speed = Math.max(wish.speed, Math.min(playerSpeed + atqV, ia.alvo + BEHIND.overTarget));
  } else if (modo === 'recua' && wish.gap < RETREAT.withinM) {
    wish.speed = Math.min(wish.speed, Math.max(playerSpeed - RETREAT.under, RETREAT.least));
  }
  if (t >= racer.prensadoAte) return;
  const freed = playerSpeed + prensadoV;
  wish.speed = prensadoV > 0 ? Math.max(wish.speed, freed) : Math.min(wish.speed, Math.max(RETREAT.least, freed));
}

function accelerationFor({ v, ia }: Racer, { lag, band, speed, gap }: Wish): number {
  if ((lag > ACCEL.lagM || band) && v < speed - ACCEL.hurryUnder) return Math.max(ia.acel, ACCEL.hurry);
  const follows = gap > ACCEL.followFromM && gap < ACCEL.followToM;
  return follows && v < speed - ACCEL.followUnder ? Math.max(ia.acel, ACCEL.follow) : ia.acel;
}

/** Fills in what the rival would like to do on an empty road. `gap`, `left` and `mayFight` are known. */
export function wishSpeed(racer: Racer, wish: Wish, { player, pd, t, meta }: RaceContext, dt: number): void {
  const { ia, plan } = racer;
  keepOwnRace(racer, dt, meta);
  if (racer.modo === 'ataque' && !racer.aperto && ia.tank >= ATTACK_NITRO) ia.boost = true;
  ia.d = racer.d;
  ia.v = racer.v;
  opponent.d = pd;
  opponent.v = player.speed;
  opponent.boosting = player.boosting;
  const inWake = inVacuo(wish.gap) && Math.abs(racer.x - player.x) < WAKE_ACROSS_M;
  paceStep(ia, dt, opponent, inWake, racer.aperto);

  wish.lag = Math.max(0, plan.d - racer.d);
  wish.closing = wish.left < CLOSING.lastM && wish.lag > CLOSING.lagM;
  const most = wish.gap > CATCH_UP.farBackM || wish.closing ? CATCH_UP.mostFarBack : CATCH_UP.most;
  wish.plain = wish.speed = ia.alvo + Math.min(most, wish.lag * CATCH_UP.perMetre);
  if (wish.closing && wish.lag * CATCH_UP.perMetre > CLOSING.nitroOver) ia.boost = true;
  if (wish.gap < -AHEAD.fromM && wish.lag === 0) wish.speed = Math.min(wish.speed, ia.alvo * AHEAD.keep);

  pullUp(racer, wish, player.speed);
  waitForPlayer(racer, wish, player.speed);
  followMood(racer, wish, player.speed, t);
  wish.accel = accelerationFor(racer, wish);
  racer.boost = ia.boost;
}
