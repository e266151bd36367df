/** The little emoji that rise from people in a car: which glyphs each kind has, and how it flies. */
import type { BubbleKind } from './doll/dollRecords';

/**
 * `Record` asks for an entry for each `BubbleKind`, here and in `FLIGHTS`: a new kind does not
 * compile until it has both.
 */
export const BUBBLE_GLYPHS: Readonly<Record<BubbleKind, readonly string[]>> = {
  star: ['⭐', '✨', '⭐'],
  dizzy: ['⭐'],
  sweat: ['💦'],
  heart: ['💕', '❤️', '💗'],
  zzz: ['💤'],
  note: ['🎵', '🎶'],
  wind: ['💨'],
  crumb: ['•'],
  boom: ['💥'],
  bang: ['❗'],
  sparkle: ['✨'],
  anger: ['💢'],
  flag: ['🏁'],
  camera: ['📸'],
  confetti: ['🎉', '🎊'],
  drop: ['💧'],
};

/** One bubble of a burst. */
interface Bubble {
  /**
   * Counted from 0 up to `count - 1`.
   */
  nth: number;
  count: number;
  /** The font size of the burst, in pixels. */
  size: number;
}

/** Where the bubble's centre is, off the point it rose from, in pixels; then its scale, its turn in degrees, its opacity. */
type Place = readonly [x: number, y: number, scale: number, turn: number, opacity: number, at?: number];

/**
 * `ms` is the length of the whole flight, and the `at` of a place is a share of it from 0 to 1.
 * Where the first and last places leave it out, the browser takes 0 and 1.
 */
interface Flight {
  ms: number;
  path: readonly Place[];
}

const FULL_TURN = 2 * Math.PI;
const DIZZY_FRAMES = 12;
/**
 * From −0.5 to just under 0.5, so `70 * spread()` drifts by up to 35 pixels to either side.
 */
const spread = (): number => Math.random() - 0.5;

/**
 * Flies 50 to 110 pixels in a random direction, then drops while it fades, as y grows downwards.
 * At angle 0 and reach 100 it passes (100, −10) and ends at (120, 24).
 */
function burst(): Flight {
  const angle = FULL_TURN * Math.random();
  const reach = 50 + 60 * Math.random();
  const [x, y] = [reach * Math.cos(angle), reach * Math.sin(angle)];
  const path: Place[] = [
    [0, 0, 0.2, 0, 1],
    [x, y - 10, 1.2, 360 * Math.random(), 1, 0.55],
    [1.2 * x, y + 24, 0.6, 540 * Math.random(), 0],
  ];
  return { path, ms: 800 + 300 * Math.random() };
}

/** Twice around the head. */
function orbit({ nth, count, size }: Bubble): Flight {
  const radius = 1.9 * size;
  const path = Array.from({ length: DIZZY_FRAMES + 1 }, (_, frame): Place => {
    // `nth / count` spaces the bubbles evenly: three of them start a third of a turn apart. Twelve
    // steps make two turns, so each step is 60 degrees.
    const angle = FULL_TURN * (nth / count + (2 * frame) / DIZZY_FRAMES);
    // The circle is flattened to 0.35 of its height and lifted. At size 20 it is 38 pixels in
    // radius, with its centre 22 above the point. The lower half is drawn larger, as if nearer.
    const [x, y] = [radius * Math.cos(angle), 0.35 * radius * Math.sin(angle) - 1.1 * size];
    return [x, y, 0.9 + 0.25 * Math.sin(angle), 0, frame < DIZZY_FRAMES ? 1 : 0, frame / DIZZY_FRAMES];
  });
  return { path, ms: 1700 };
}

function splash({ nth }: Bubble): Flight {
  // Bubbles take turns: 0 flies left, 1 right, 2 left again.
  const side = nth % 2 === 1 ? 1 : -1;
  const path: Place[] = [
    [8 * side, -20, 0.5, 0, 1],
    [side * (46 + 18 * Math.random()), -52, 1, 20 * side, 1, 0.4],
    [side * (66 + 24 * Math.random()), 14, 0.8, 50 * side, 0],
  ];
  return { path, ms: 780 };
}

function love(): Flight {
  const drift = 70 * spread();
  const path: Place[] = [
    [0.2 * drift, -10, 0.3, 0, 0],
    [drift, -50, 1, -8, 1, 0.2],
    [1.4 * drift, -110, 1.1, 8, 1, 0.65],
    [0.6 * drift, -170, 0.9, -6, 0],
  ];
  return { path, ms: 1500 };
}

function sleep({ nth }: Bubble): Flight {
  // Later bubbles go further right, higher and larger: number 0 ends at (50, −120) with scale 1.1,
  // number 2 at (86, −140) with 1.6.
  const path: Place[] = [
    [10 + 14 * nth, -30, 0.35, -10, 0],
    [30 + 16 * nth, -66 - 6 * nth, 0.8 + 0.2 * nth, 6, 1, 0.3],
    [50 + 18 * nth, -120 - 10 * nth, 1.1 + 0.25 * nth, -6, 0],
  ];
  return { path, ms: 1800 };
}

function tune(): Flight {
  const drift = 120 * spread();
  const path: Place[] = [
    [0.2 * drift, -20, 0.4, 0, 0],
    [drift, -64, 1, 14, 1, 0.25],
    [1.3 * drift, -120, 1, -14, 1, 0.7],
    [1.1 * drift, -160, 0.8, 10, 0],
  ];
  return { path, ms: 1300 };
}

function gust({ nth, count }: Bubble): Flight {
  // Rows 34 pixels apart, centred on the point: three bubbles lie at −34, 0 and 34, a single one
  // at 0.
  const row = 34 * (nth - (count - 1) / 2);
  const path: Place[] = [
    [30, row, 0.8, 0, 0],
    [-40, row, 1.3, 0, 1, 0.3],
    [-150, row + 4, 1.5, 0, 0],
  ];
  return { path, ms: 520 };
}

function crumble(): Flight {
  const drift = 70 * spread();
  const path: Place[] = [
    [0, 0, 1, 0, 1],
    [drift, -22 - 16 * Math.random(), 1, 0, 1, 0.3],
    [1.4 * drift, 60 + 30 * Math.random(), 0.8, 0, 0],
  ];
  return { path, ms: 700 };
}

function pop(): Flight {
  // Nothing random and no `nth`, so bubbles that pop from the same point cover one another. The
  // scale overshoots to 1.35 before it settles at 1.
  const path: Place[] = [
    [0, 0, 0.1, -12, 0],
    [0, -30, 1.35, 6, 1, 0.25],
    [0, -36, 1, -4, 1, 0.6],
    [0, -46, 0.7, 0, 0],
  ];
  return { path, ms: 900 };
}

const FLIGHTS: Readonly<Record<BubbleKind, (bubble: Bubble) => Flight>> = {
  star: burst,
  sparkle: burst,
  confetti: burst,
  dizzy: orbit,
  sweat: splash,
  drop: splash,
  heart: love,
  zzz: sleep,
  note: tune,
  wind: gust,
  crumb: crumble,
  boom: pop,
  bang: pop,
  anger: pop,
  camera: pop,
  flag: pop,
};

/** A flight from a point of the screen, as the browser plays it. */
export function bubbleFlight(kind: BubbleKind, bubble: Bubble, from: { x: number; y: number }) {
  const { path, ms } = FLIGHTS[kind](bubble);
  const frames = path.map(([x, y, scale, turn, opacity, offset]): Keyframe => {
    const [left, top] = [Math.round(from.x + x), Math.round(from.y + y)];
    // The second translation moves the element back by half its own size, so that its centre lies
    // on the point. It stands before scale and turn, so neither of them alters that shift.
    const place = `translate(${left}px, ${top}px) translate(-50%, -50%)`;
    return {
      transform: `${place} scale(${scale}) rotate(${turn}deg)`,
      opacity,
      ...(offset !== undefined && { offset }),
    };
  });
  return { frames, ms };
}
