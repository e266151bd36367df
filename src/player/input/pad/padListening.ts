/** How a wizard listens to a device that it knows nothing about: for stillness, for a movement, for its release. */
import { mean } from '@/base/collections/samples';
import { connectedPads } from '@/shell/padWatch';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'ctl.p.axis': 'Eixo {n}',
  'ctl.p.button': 'Botão {n}',
});

const READING_MS = 30;
const SETTLE = { readings: 20, mostSpread: 0.08 } as const;
export const BUTTON_DOWN = 0.5;
const MOVE = { threshold: 0.5, axisHeldMs: 280, buttonHeldMs: 150, bothWays: 0.25, backWithin: 0.15 } as const;
/** Some pedals read exactly 0 until they are first touched, and then jump to their true rest at an end. */
const EXACTLY = 0.02;

/** What the player's movement looks like right now; `ok` once it has been recognised. */
export interface LiveReading {
  label: string;
  level: number;
  ok: boolean;
}

export interface WizardHost {
  progress(title: string, hint: string, live: LiveReading | null): void;
  cancelled(): boolean;
  /** Answers true once for each request to do the current step again. */
  redo(): boolean;
}

export interface Reading {
  axes: number[];
  buttons: number[];
}

export type FoundInput = { button: number } | { axis: number; value: number };

/** Unwinds the step under way, from however deep in its waiting. */
class Interruption extends Error {
  constructor(readonly again: boolean) {
    super('The step was interrupted.');
  }
}

export class PadListener {
  private title = '';
  private hint = '';

  constructor(
    readonly id: string,
    private readonly host: WizardHost,
  ) {}

  ask(title: string, hint: string, live: LiveReading | null = null): void {
    this.title = title;
    this.hint = hint;
    this.report(live);
  }

  report(live: LiveReading | null): void {
    this.host.progress(this.title, this.hint, live);
  }

  async read(afterMs = READING_MS): Promise<Reading> {
    await new Promise((resolve) => setTimeout(resolve, afterMs));
    const device = connectedPads().find(({ id }) => id === this.id);
    if (!device || this.host.cancelled()) throw new Interruption(false);
    if (this.host.redo()) throw new Interruption(true);
    return { axes: [...device.axes], buttons: device.buttons.map(({ value }) => value) };
  }
}

/** Runs a step until it ends without a request to redo it. */
export async function untilDone<Result>(step: () => Promise<Result>): Promise<Result> {
  for (;;) {
    try {
      return await step();
    } catch (error) {
      if (!(error instanceof Interruption && error.again)) throw error;
    }
  }
}

/** Null when the player cancelled or the device went away. */
export async function unlessStopped<Result>(steps: () => Promise<Result>): Promise<Result | null> {
  try {
    return await steps();
  } catch (error) {
    if (error instanceof Interruption) return null;
    throw error;
  }
}

export function inputLabel(input: FoundInput): string {
  return 'axis' in input ? tr('ctl.p.axis', { n: input.axis + 1 }) : tr('ctl.p.button', { n: input.button + 1 });
}

const anyButtonDown = ({ buttons }: Reading): boolean => buttons.some((value) => value > BUTTON_DOWN);
const isZero = (value: number): boolean => Math.abs(value) <= EXACTLY;
const isAtEnd = (value: number): boolean => Math.abs(value) >= 1 - EXACTLY;

/** Waits until nothing moves, and answers that pose. */
export async function settle(listener: PadListener): Promise<Reading> {
  for (;;) {
    const readings: Reading[] = [];
    while (readings.length < SETTLE.readings) readings.push(await listener.read());
    const last = readings[readings.length - 1];
    const courses = last.axes.map((_, axis) => readings.map(({ axes }) => axes[axis]));
    const still = courses.every((course) => Math.max(...course) - Math.min(...course) < SETTLE.mostSpread);
    if (!still || anyButtonDown(last)) continue;
    return { axes: courses.map(mean), buttons: last.buttons };
  }
}

class AxisWatch {
  deviation = 0;
  /** How long it has been past the threshold on one side. */
  heldMs = 0;
  private lowest = 0;
  private highest = 0;

  constructor(private reference: number) {}

  /** Only a steering wheel goes both ways; a pedal does not. */
  get wentBothWays(): boolean {
    return this.lowest < -MOVE.bothWays && this.highest > MOVE.bothWays;
  }

  follow(value: number): void {
    if (isZero(this.reference) && isZero(this.reference + this.deviation) && isAtEnd(value)) {
      this.reference = value;
      this.lowest = this.highest = 0;
    }
    const before = this.deviation;
    this.deviation = value - this.reference;
    this.lowest = Math.min(this.lowest, this.deviation);
    this.highest = Math.max(this.highest, this.deviation);
    const staysOut = Math.min(Math.abs(before), Math.abs(this.deviation)) > MOVE.threshold;
    this.heldMs = staysOut && before * this.deviation > 0 ? this.heldMs + READING_MS : 0;
  }
}

/** The inputs that may be the one asked for. */
export interface Wanted {
  axes: readonly number[];
  buttons: readonly number[];
  pedal?: boolean;
}

/** Waits until one of the wanted inputs is moved and held. */
export async function detect(listener: PadListener, rest: Reading, wanted: Wanted): Promise<FoundInput> {
  const watches = rest.axes.map((value) => new AxisWatch(value));
  const buttonHeldMs = rest.buttons.map(() => 0);
  for (;;) {
    const { axes, buttons } = await listener.read();
    const moves: { input: FoundInput; size: number; done: boolean }[] = [];
    for (const axis of wanted.axes) {
      const watch = watches[axis];
      watch.follow(axes[axis]);
      if (wanted.pedal && watch.wentBothWays) continue;
      const done = watch.heldMs >= MOVE.axisHeldMs;
      moves.push({ input: { axis, value: axes[axis] }, size: Math.abs(watch.deviation), done });
    }
    for (const button of wanted.buttons) {
      const size = buttons[button] - rest.buttons[button];
      const done = size > MOVE.threshold && buttonHeldMs[button] >= MOVE.buttonHeldMs;
      buttonHeldMs[button] = size > MOVE.threshold ? buttonHeldMs[button] + READING_MS : 0;
      moves.push({ input: { button }, size, done });
    }

    const [strongest] = moves.sort((a, b) => b.size - a.size);
    const level = Math.min(1, (strongest?.size ?? 0) / MOVE.threshold);
    listener.report(level > 0 ? { label: inputLabel(strongest.input), level, ok: false } : null);
    const found = moves.find(({ done }) => done);
    if (found) return found.input;
  }
}

/** A recognised axis is still on its way: this follows it on, and answers the farthest that it gets. */
export async function followToEnd(
  listener: PadListener,
  { axis, value }: { axis: number; value: number },
  rest: Reading,
  readings: number,
): Promise<number> {
  let farthest = value;
  for (let left = readings; left > 0; left--) {
    const now = (await listener.read()).axes[axis];
    if (Math.abs(now - rest.axes[axis]) > Math.abs(farthest - rest.axes[axis])) farthest = now;
  }
  return farthest;
}

/** Whether everything has been let go since `held` was recognised. */
export function isReleased(reading: Reading, rest: Reading, held: FoundInput): boolean {
  const isBack = (value: number, axis: number): boolean => {
    if (Math.abs(value - rest.axes[axis]) <= MOVE.backWithin) return true;
    // A wheel held at full lock also sits at an end, but at the one that it was moved to.
    const stillHeld = 'axis' in held && held.axis === axis && value * held.value > 0;
    return isZero(rest.axes[axis]) && isAtEnd(value) && !stillHeld;
  };
  return reading.axes.every(isBack) && !anyButtonDown(reading);
}
