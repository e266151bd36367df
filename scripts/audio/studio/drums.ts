// The studio's drums and noises. They are played like instruments, and most ignore the pitch.
import { white } from '@/sound/synth/sampleTools';
import type { Instrument } from './instruments';
import { decay, filter, pulse, record, sine } from './signal';

/** `ring` is how long the shell sounds: short for fast music. */
export function kick(ring: number, beater: number): Instrument {
  return ({ random }) => {
    const [shell, click] = [sine(), filter('band', 0.8)];
    return record(3.5 * ring, (t) => {
      const body = shell(49 + 95 * decay(t, 0.03) + 260 * decay(t, 0.005)) * Math.exp(-((t / ring) ** 1.5));
      return Math.tanh(1.9 * body) + beater * click(white(random), 3200) * decay(t, 0.005);
    });
  };
}

export function snare(headHz: number, ring: number): Instrument {
  return ({ random, force }) => {
    const [head, overtone, wires, dull] = [sine(), sine(), filter('high'), filter('low')];
    return record(6 * ring, (t) => {
      const hz = headHz * (1 + 0.5 * decay(t, 0.008));
      const skin = (head(hz) + 0.45 * overtone(1.72 * hz)) * decay(t, 0.04);
      const rattle = dull(wires(white(random), 1100), 4500 + 4500 * force) * decay(t, ring);
      return Math.tanh(1.1 * skin + 1.9 * rattle);
    });
  };
}

/** Three pairs of hands, not quite together, and the room behind them. */
export const clap: Instrument = ({ random }) => {
  const palms = filter('band', 1.3);
  return record(0.35, (t) => {
    return Math.tanh(4 * palms(white(random), 1350) * (t < 0.03 ? decay(t % 0.01, 0.003) : decay(t - 0.03, 0.055)));
  });
};

export const rimClick: Instrument = ({ random }) => {
  const [wood, hoop, crack] = [sine(), sine(), filter('band', 2)];
  return record(0.1, (t) =>
    Math.tanh(2 * (wood(470) + 0.7 * hoop(1660) + crack(white(random), 2900)) * decay(t, 0.011)),
  );
};

/** Square waves at no musical interval, which is what metal sounds like. */
const METAL_HZ = [317, 471, 569, 811, 953, 1237] as const;

function cymbal(lowestHz: number, ring: number): Instrument {
  return ({ random }) => {
    const plates = METAL_HZ.map((hz) => ({ hz, play: pulse(0.5) }));
    const [thin, thinner, dull] = [filter('high'), filter('high'), filter('low')];
    return record(6 * ring, (t) => {
      const metal = plates.reduce((sum, { hz, play }) => sum + play(hz), 0);
      return dull(thinner(thin(0.35 * metal + white(random), lowestHz), lowestHz), 12000) * decay(t, ring);
    });
  };
}

export const closedHat = cymbal(6500, 0.02);
export const openHat = cymbal(5800, 0.085);
export const crash = cymbal(3000, 0.55);

export const shaker: Instrument = ({ random }) => {
  const beads = filter('band', 1.4);
  return record(0.14, (t) => beads(white(random), 6200) * (t / 0.013) * decay(t, 0.013));
};

/** Tuned by its note: low for a tom, high for a hand drum. */
export const tom: Instrument = ({ hz, random }) => {
  const [head, overtone, slap] = [sine(), sine(), filter('band', 1)];
  return record(0.5, (t) => {
    const bent = hz * (1 + 0.45 * decay(t, 0.025));
    const skin = head(bent) * decay(t, 0.09) + 0.35 * overtone(1.59 * bent) * decay(t, 0.04);
    return Math.tanh(1.6 * skin + slap(white(random), 1900) * decay(t, 0.009));
  });
};

/** Wind that climbs for as long as it is held, into the next section. */
export const riser: Instrument = ({ held, random }) => {
  const wind = filter('band', 2.5);
  return record(held, (t) => wind(white(random), 350 * 20 ** (t / held)) * (t / held) ** 1.3);
};

/** A car that goes by on a wet road, far away. */
export const passingCar: Instrument = ({ held, random }) => {
  const tyres = filter('band', 0.9);
  return record(held, (t) => {
    return tyres(white(random), 750 - 280 * Math.tanh(7 * (t / held - 0.5))) * Math.sin((Math.PI * t) / held) ** 4;
  });
};
