// The studio's tuned instruments. Each is a small patch whose numbers are its sound: times in seconds, pitches in Hz.
import type { Random } from '@/base/seededGenerators';
import { white } from '@/sound/synth/sampleTools';
import { decay, detuned, filter, gate, pulse, RATE, record, saw, sawSection, sine, TAU } from './signal';

export interface Note {
  hz: number;
  /** How long the key is down. */
  held: number;
  /** From 0 to 1. The desk applies it as level; an instrument may also sound brighter for it. */
  force: number;
  /** The note before, when this one follows it without a gap. */
  fromHz: number;
  random: Random;
}

export type Instrument = (note: Note) => Float32Array;

/** Slides in from the note before, and begins to sing once it has been held for a moment. */
function sung({ hz, fromHz }: Note, t: number, vibratoCents: number): number {
  const vibrato = vibratoCents * Math.min(1, Math.max(0, t - 0.18) / 0.35) * Math.sin(TAU * 5.4 * t);
  return detuned(hz + (fromHz - hz) * decay(t, 0.018), vibrato);
}

/** A snapping saw over a sine. The saw carries the line on speakers too small for the sine. */
export const drivingBass: Instrument = ({ hz, held, force }) => {
  const [edge, sub, tone] = [saw(0.5), sine(), filter('low', 1.6)];
  return record(held + 0.03, (t) => {
    const snap = tone(edge(hz), 330 + 2300 * force * decay(t, 0.055));
    return Math.tanh(1.7 * snap + 0.7 * sub(hz)) * gate(t, held, 0.003, 0.03);
  });
};

/** Beating saws, overdriven, with a filter that chews. */
export const growlingBass: Instrument = ({ hz, held, random }) => {
  const [edge, sub, tone, rumble] = [sawSection([-22, 0, 19], random), sine(), filter('low', 2.2), filter('high')];
  return record(held + 0.03, (t) => {
    const chew = 520 + 1500 * Math.sin(Math.PI * Math.min(1, t / held) ** 0.45) ** 2;
    const growl = rumble(Math.tanh(2.6 * tone(edge(hz), chew)), 130);
    return (0.8 * growl + 0.7 * sub(hz)) * gate(t, held, 0.004, 0.03);
  });
};

/** Played with the thumb. */
export const roundBass: Instrument = ({ hz, held }) => {
  return record(held + 0.08, (t) => {
    const phase = TAU * hz * t;
    const string = Math.sin(phase + (0.7 + 1.3 * decay(t, 0.12)) * Math.sin(phase)) + 0.6 * Math.sin(phase);
    return Math.tanh(1.2 * string * decay(t, 1.3)) * gate(t, held, 0.006, 0.08);
  });
};

export function strings(brightHz: number, attack: number, release = 0.6): Instrument {
  return ({ hz, held, random }) => {
    const [section, tone] = [sawSection([-13, -4, 5, 12], random), filter('low', 0.8)];
    const drift = TAU * random();
    return record(held + release, (t) => {
      return tone(section(hz), brightHz * (1 + 0.3 * Math.sin(drift + 1.1 * t))) * gate(t, held, attack, release);
    });
  };
}

export const pluck: Instrument = ({ hz, held, force, random }) => {
  const [edge, hollow, tone] = [saw(random()), pulse(0.5), filter('low', 1.5)];
  return record(held + 0.15, (t) => {
    const string = tone(edge(detuned(hz, 6)) + 0.5 * hollow(hz), 1.6 * hz + 5200 * force * decay(t, 0.06));
    return string * decay(t, 0.28) * gate(t, held, 0.002, 0.15);
  });
};

export const brassStab: Instrument = ({ hz, held, force, random }) => {
  const [section, tone] = [sawSection([-15, 0, 14], random), filter('low', 1.2)];
  return record(held + 0.09, (t) => {
    const blare = 1100 + 5200 * force * Math.min(1, t / 0.012) * decay(t, 0.13);
    return tone(section(hz), blare) * gate(t, held, 0.004, 0.09);
  });
};

/** Wide and bright, with an octave below for weight. */
export const anthemLead: Instrument = (note) => {
  const [section, below, tone] = [sawSection([-16, -7, 0, 8, 17], note.random), pulse(0.5), filter('low', 1)];
  return record(note.held + 0.14, (t) => {
    const hz = sung(note, t, 17);
    return tone(section(hz) + 0.3 * below(hz / 2), 3600 + 3400 * decay(t, 0.2)) * gate(t, note.held, 0.006, 0.14);
  });
};

/** One nasal voice that cuts through anything. */
export const reedLead: Instrument = (note) => {
  const [reed, second, tone] = [pulse(0.32), saw(), filter('low', 1.7)];
  return record(note.held + 0.08, (t) => {
    const hz = sung(note, t, 22);
    const voice = Math.tanh(0.7 * reed(hz) + 0.5 * second(detuned(hz, 9)));
    return tone(voice, 2300 + 2200 * decay(t, 0.14)) * gate(t, note.held, 0.005, 0.08);
  });
};

export const flute: Instrument = (note) => {
  const [first, second, third, air] = [sine(), sine(), sine(), filter('band', 5)];
  return record(note.held + 0.16, (t) => {
    const hz = sung(note, t, 14);
    const breath = air(white(note.random), 2 * note.hz) * (0.25 + decay(t, 0.05));
    return (first(hz) + 0.28 * second(2 * hz) + 0.1 * third(3 * hz) + 0.5 * breath) * gate(t, note.held, 0.04, 0.16);
  });
};

/** A tine that barks when it is struck hard, and mellows as it rings. */
export const electricPiano: Instrument = ({ hz, held, force }) => {
  return record(held + 0.2, (t) => {
    const phase = TAU * hz * t;
    const body = Math.sin(phase + (0.45 + 1.7 * force * decay(t, 0.4)) * Math.sin(phase));
    const tine = 0.12 * Math.sin(7 * phase) * decay(t, 0.05);
    return (body + tine) * decay(t, 1.6) * (1 + 0.14 * Math.sin(TAU * 4.6 * t)) * gate(t, held, 0.003, 0.2);
  });
};

/** Rings out however briefly it is struck. */
export const bell: Instrument = ({ hz }) => {
  return record(3, (t) => {
    const phase = TAU * hz * t;
    const glass = Math.sin(phase + 1.1 * decay(t, 0.16) * Math.sin(4 * phase)) + 0.2 * Math.sin(2.003 * phase);
    return glass * decay(t, 0.62) * gate(t, 2, 0.002, 1);
  });
};

/** A string plucked a fifth of the way along; its upper partials die first. */
export const nylonGuitar: Instrument = ({ hz, held, force, random }) => {
  const partials = Array.from({ length: 12 }, (_, index) => {
    const n = index + 1;
    return {
      hz: n * hz,
      level: Math.sin(Math.PI * n * 0.19) / n ** (1.7 - 0.5 * force),
      tau: 1.3 / (1 + 0.09 * n * n),
    };
  }).filter((partial) => partial.hz < RATE / 4);
  const finger = filter('band', 1.2);
  return record(held + 0.1, (t) => {
    let string = 0.25 * finger(white(random), 1700) * decay(t, 0.006);
    for (const partial of partials) string += partial.level * Math.sin(TAU * partial.hz * t) * decay(t, partial.tau);
    return string * gate(t, held, 0.002, 0.1);
  });
};
