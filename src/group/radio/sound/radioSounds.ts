/** The radio's own noises: the beeps that open a turn, the squelch that closes it, and the crackle of a cut one. */
import { bufferSource, chain, disconnectAtEnd, filterNode, gainNode, oscillatorNode } from '@/sound/graph/nodes';
import type { RadioBus } from './RadioBus';

/** How the player wants to hear that a turn begins. */
export type BeepMode = 'normal' | 'soft' | 'off';

const FAINT = 0.0008;
const CLICK = {
  normal: { wave: 'square', hz: 1400, attack: 0 },
  soft: { wave: 'triangle', hz: 850, attack: 0.002 },
  seconds: 0.018,
  endsAfter: 0.03,
} as const;
const BEEP = {
  normal: { attack: 0.005, release: 0.01 },
  soft: { attack: 0.015, release: 0.025 },
  tail: 0.02,
} as const;
const BURST = { q: 0.7, attack: 0.006, tail: 0.05, offset: 0.5 } as const;

/** A click, then two beeps: their delay, pitch, length and level. */
const OPENING = {
  normal: {
    click: 0.3,
    beeps: [
      [0.03, 1250, 0.05, 0.12],
      [0.1, 1650, 0.05, 0.1],
    ],
  },
  soft: {
    click: 0.09,
    beeps: [
      [0.03, 1000, 0.065, 0.11],
      [0.11, 1320, 0.065, 0.0935],
    ],
  },
} as const;

type Softness = Exclude<BeepMode, 'off'>;

/** All times are the context's. */
export function playOpening(bus: RadioBus, at: number, mode: BeepMode): void {
  if (mode === 'off') return;
  const { click, beeps } = OPENING[mode];
  playClick(bus, at, click, mode);
  for (const [delay, hz, seconds, level] of beeps) playBeep(bus, at + delay, hz, seconds, level, mode);
}

export function playSquelch(bus: RadioBus, at: number): void {
  playBurst(bus, at, 0.22, 2200, 0.65);
  playClick(bus, at + 0.2, 0.25, 'normal');
}

export function playCrackle(bus: RadioBus, at: number): void {
  playBurst(bus, at, 0.045, 3400, 0.9);
  playBurst(bus, at + 0.012, 0.03, 900, 0.5);
  playClick(bus, at + 0.004, 0.32, 'normal');
}

/** The player's own turn is over. */
export function playRelease(bus: RadioBus, at: number): void {
  playBurst(bus, at, 0.16, 2300, 0.4);
}

const outletOf = ({ input, chime }: RadioBus, softness: Softness): AudioNode => (softness === 'soft' ? chime : input);

function playClick(bus: RadioBus, at: number, level: number, softness: Softness): void {
  const { wave, hz, attack } = CLICK[softness];
  const source = oscillatorNode(bus.ctx, wave, hz);
  const gain = gainNode(bus.ctx, 0);
  gain.gain.setValueAtTime(attack > 0 ? 0 : level, at);
  if (attack > 0) gain.gain.linearRampToValueAtTime(level, at + attack);
  gain.gain.exponentialRampToValueAtTime(FAINT, at + CLICK.seconds);
  chain(source, gain, outletOf(bus, softness));
  source.start(at);
  source.stop(at + CLICK.endsAfter);
  disconnectAtEnd(source, gain);
}

function playBeep(bus: RadioBus, at: number, hz: number, seconds: number, level: number, softness: Softness): void {
  const { attack, release } = BEEP[softness];
  const source = oscillatorNode(bus.ctx, 'sine', hz);
  const gain = gainNode(bus.ctx, 0);
  gain.gain.setValueAtTime(0, at);
  gain.gain.linearRampToValueAtTime(level, at + attack);
  gain.gain.setValueAtTime(level, at + seconds - release);
  gain.gain.linearRampToValueAtTime(0, at + seconds);
  chain(source, gain, outletOf(bus, softness));
  source.start(at);
  source.stop(at + seconds + BEEP.tail);
  disconnectAtEnd(source, gain);
}

function playBurst(bus: RadioBus, at: number, seconds: number, hz: number, level: number): void {
  const source = bufferSource(bus.ctx, bus.noise);
  const band = filterNode(bus.ctx, 'bandpass', hz, BURST.q);
  const gain = gainNode(bus.ctx, 0);
  gain.gain.setValueAtTime(0, at);
  gain.gain.linearRampToValueAtTime(level, at + BURST.attack);
  gain.gain.exponentialRampToValueAtTime(FAINT, at + seconds);
  chain(source, band, gain, bus.input);
  source.start(at, BURST.offset * Math.random(), seconds + BURST.tail);
  disconnectAtEnd(source, band, gain);
}
