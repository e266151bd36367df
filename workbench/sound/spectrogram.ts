// A rendering as a picture: pitch over time, and below it the level of the left and the right channel.
import { clamp, lerp } from '@/base/maths';
import { peakOf } from '@/sound/synth/sampleTools';
import type { Rendering } from './offlineRender';

/**
 * Has to be a power of two for fft. At 48 kHz it spans 85 ms and sets pitches 11.7 Hz apart; a
 * longer one would part low pitches better but blur moments.
 */
const WINDOW = 4096;
const RANGE_DB = { floor: -95, top: -20 } as const;
const LEVELS_HEIGHT = 44;
const GRID_HZ = [50, 100, 200, 500, 1000, 2000, 5000, 10000];
/** From silence to the loudest. */
const COLOURS = [
  [4, 5, 12],
  [40, 18, 90],
  [160, 36, 110],
  [245, 125, 40],
  [255, 250, 200],
];

/**
 * Works in place and without scaling. `imag` must come in as zeros, since only `real` is
 * reordered.
 */
function fft(real: Float64Array, imag: Float64Array): void {
  // Puts the samples in bit-reversed order: `j` counts with its carry running downward, so 1, 2, 3
  // become 2048, 1024, 3072. Swapping only if i < j keeps a pair from being swapped back.
  for (let i = 1, j = 0; i < WINDOW; i++) {
    let bit = WINDOW >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i < j) [real[i], real[j]] = [real[j], real[i]];
  }
  // Twelve passes join transforms of length `half` into ones of twice that length.
  for (let half = 1; half < WINDOW; half *= 2) {
    for (let k = 0; k < half; k++) {
      const cos = Math.cos((Math.PI * k) / half);
      const sin = -Math.sin((Math.PI * k) / half);
      for (let i = k; i < WINDOW; i += 2 * half) {
        const re = real[i + half] * cos - imag[i + half] * sin;
        const im = real[i + half] * sin + imag[i + half] * cos;
        // The differences come first, as they need the old values that the sums below overwrite.
        real[i + half] = real[i] - re;
        imag[i + half] = imag[i] - im;
        real[i] += re;
        imag[i] += im;
      }
    }
  }
}

/** The amplitude of each pitch around a moment, by pitch in Hz. */
export function spectrumAt(buffer: AudioBuffer, time: number): (hz: number) => number {
  const [left, right] = [buffer.getChannelData(0), buffer.getChannelData(1)];
  const first = Math.round(time * buffer.sampleRate) - WINDOW / 2;
  // The squared sine fades both ends to zero, so the cut edges do not smear over other pitches.
  // Samples before the start or past the end count as silence.
  const real = new Float64Array(WINDOW).map((_, n) => {
    return ((left[first + n] ?? 0) + (right[first + n] ?? 0)) * Math.sin((Math.PI * n) / WINDOW) ** 2;
  });
  const imag = new Float64Array(WINDOW);
  fft(real, imag);
  // A tone of amplitude 0.5 in both channels reads 0.5: adding them doubles it, and the fade
  // halves it again.
  const amplitude = (bin: number) => (2 * Math.hypot(real[bin], imag[bin])) / WINDOW;
  return (hz) => {
    // 440 Hz at 48 kHz falls on 37.55, between bins 37 and 38. Pitches must stay below half the
    // sample rate, where the mirror image begins.
    const bin = (hz * WINDOW) / buffer.sampleRate;
    return lerp(amplitude(Math.floor(bin)), amplitude(Math.ceil(bin)), bin % 1);
  };
}

function colourOf(amplitude: number): number[] {
  // The tiny addend keeps the logarithm of silence finite. An amplitude of 0.01 is -40 dB, a share
  // of 55 / 75.
  const share = (20 * Math.log10(amplitude + 1e-9) - RANGE_DB.floor) / (RANGE_DB.top - RANGE_DB.floor);
  // Staying under 1 leaves a next colour to blend with.
  const place = clamp(share, 0, 0.999) * (COLOURS.length - 1);
  const below = Math.floor(place);
  return [...COLOURS[below].map((value, channel) => lerp(value, COLOURS[below + 1][channel], place - below)), 255];
}

export function drawSpectrogram(
  canvas: HTMLCanvasElement,
  { buffer, expected }: Rendering,
  [lowHz, highHz]: readonly [number, number] = [30, 12000],
): void {
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('no 2D canvas');
  const { width } = canvas;
  const height = canvas.height - LEVELS_HEIGHT;
  // Logarithmic, so each octave is equally high: from 30 to 12000 Hz, the middle is 600. The loop
  // below uses the inverse.
  const yOf = (hz: number) => height * (1 - Math.log(hz / lowHz) / Math.log(highHz / lowHz));

  const image = pen.createImageData(width, height);
  for (let x = 0; x < width; x++) {
    const spectrum = spectrumAt(buffer, (x / width) * buffer.duration);
    for (let y = 0; y < height; y++) {
      image.data.set(colourOf(spectrum(highHz * (lowHz / highHz) ** (y / height))), 4 * (y * width + x));
    }
  }
  // Replaces whatever is on the canvas there, so marks and labels have to follow.
  pen.putImageData(image, 0, 0);

  pen.fillStyle = '#4ff';
  expected.forEach(({ time, hz }, frame) => {
    if (frame % 8 === 0) pen.fillRect((time / buffer.duration) * width - 1, yOf(hz) - 1, 2, 2);
  });
  pen.fillStyle = '#fff';
  pen.font = '10px sans-serif';
  for (const hz of GRID_HZ) if (hz > lowHz && hz < highHz) pen.fillText(`– ${hz}`, 0, yOf(hz) + 3);
  // Up to 15 s each second gets a label; 52 s get one every 4.
  for (let second = 1; second < buffer.duration; second += Math.ceil(buffer.duration / 15)) {
    pen.fillText(`${second} s`, (second / buffer.duration) * width, height - 3);
  }
  drawLevels(pen, buffer, width, height);
}

/** Left upward and right downward, on a square-root scale whose edge is full scale. */
function drawLevels(pen: CanvasRenderingContext2D, buffer: AudioBuffer, width: number, top: number): void {
  pen.fillStyle = '#101218';
  pen.fillRect(0, top, width, LEVELS_HEIGHT);
  const perColumn = buffer.length / width;
  for (const [channel, direction] of [-1, 1].entries()) {
    const samples = buffer.getChannelData(channel);
    pen.fillStyle = channel === 0 ? '#7dd3fc' : '#fda4af';
    for (let x = 0; x < width; x++) {
      // The bounds may be fractions; subarray cuts them to whole samples, and neighbouring columns
      // still meet.
      const peak = peakOf(samples.subarray(x * perColumn, (x + 1) * perColumn));
      // A negative height draws upward. A peak of 0.25 reaches half way to the edge.
      pen.fillRect(x, top + LEVELS_HEIGHT / 2, 1, (direction * Math.sqrt(peak) * LEVELS_HEIGHT) / 2);
    }
  }
}
