/**
 * What viewers have set off and the race has not shown yet. A live comes in gusts: the same viewer's gifts become one
 * effect, each effect gets its moment, and what was paid for goes first. But however many gifts come, no effect is shown
 * twice in a row while another one waits, or the sky would never see a like.
 */
import type { StreamEffect } from '@/site/stream/overlay/effectLooks';
import { effectOf, neededFor, type ViewerAct } from './viewerActs';

const MOST = 12;
/** Seconds. A gap is as long as the overlay shows an alert when many wait, so that the two keep pace. */
const TIMES = { gap: 2.4, gathers: 0.7 } as const;

export interface WaitingEffect {
  effect: StreamEffect;
  who: string;
  n: number;
  streak: number;
  isPaid: boolean;
  /** Only worth showing while nothing else waits. */
  isMinor: boolean;
  isTest: boolean;
  /** On the queue's clock. */
  readyAt: number;
}

export class EffectQueue {
  readonly waiting: WaitingEffect[] = [];
  private clock = 0;
  private nextAt = 0;
  private last: StreamEffect | null = null;
  /** Of the kinds of act that it takes many of. */
  private readonly collected = new Map<ViewerAct['kind'], number>();

  add(act: ViewerAct): void {
    if (!this.isEnough(act)) return;
    const effect = effectOf(act);
    const same = this.waiting.find((other) => other.effect === effect && other.who === act.who);
    if (same) {
      same.n += act.n;
      same.streak = Math.max(same.streak, act.streak);
      same.isPaid ||= act.kind === 'gift';
      return;
    }
    const isMinor = act.kind === 'chat';
    if (isMinor && this.waiting.length > 0) return;
    const { who, n, streak, isTest } = act;
    const isPaid = act.kind === 'gift';
    this.waiting.push({ effect, who, n, streak, isPaid, isMinor, isTest, readyAt: this.clock + TIMES.gathers });
    if (this.waiting.length > MOST) this.dropOne();
  }

  /** While the race can show effects: the one whose moment has come. */
  next(dt: number): WaitingEffect | null {
    this.clock += dt;
    const { waiting, clock } = this;
    if (clock < this.nextAt || waiting.length === 0) return null;
    let chosen = -1;
    for (let i = 0; i < waiting.length; i++) {
      if (waiting[i].readyAt > clock) continue;
      if (chosen < 0 || this.rank(waiting[i]) > this.rank(waiting[chosen])) chosen = i;
    }
    if (chosen < 0) return null;
    this.nextAt = clock + TIMES.gap;
    this.last = waiting[chosen].effect;
    return waiting.splice(chosen, 1)[0];
  }

  private rank({ effect, isPaid }: WaitingEffect): number {
    return 2 * Number(effect !== this.last) + Number(isPaid);
  }

  /** The race had no room for it at this moment. */
  putBack(effect: WaitingEffect): void {
    if (!effect.isMinor && this.waiting.length < MOST) this.waiting.push(effect);
  }

  clear(): void {
    this.waiting.length = 0;
    this.collected.clear();
  }

  private isEnough(act: ViewerAct): boolean {
    const needed = neededFor(act);
    if (needed === 1) return true;
    const all = (this.collected.get(act.kind) ?? 0) + act.n;
    this.collected.set(act.kind, all % needed);
    return all >= needed;
  }

  /** One of an effect that others wait for too; there are fewer effects than places. */
  private dropOne(): void {
    const { waiting } = this;
    const repeated = waiting.filter((one) => waiting.some((other) => other !== one && other.effect === one.effect));
    const dropped = repeated.find(({ isPaid }) => !isPaid) ?? repeated[0];
    waiting.splice(waiting.indexOf(dropped), 1);
  }
}
