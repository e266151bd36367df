/** The sky's painted sprites. All are white or grey, so that a night gives them its own colour. */
import type { Texture } from 'three';
import { once } from '@/base/loading/once';
import { type Random, seededRandom } from '@/base/seededGenerators';
import { fillDisc, fillPolygon, fillRect } from '@/render/textures/brush';
import type { Stops } from '@/render/textures/byteImages';
import { colourTexture, leaveToGpu, makeCanvas } from '@/render/textures/canvasTextures';
import type { MoonPhase } from '@/scenery/sky/skyThemes';

/**
 * Paints each sprite on a canvas with 2D drawing calls and hands it out as a three.js texture.
 * Every picture passes through `painted`, which makes the canvas, runs a paint callback and wraps
 * the result; the glows differ only in their table of alpha stops. The drawn moon and the milky
 * way take their scatter from seeded generators, so a picture comes out alike each time. Moon
 * discs are kept by phase in one module variable, and the milky band in another that holds a
 * single size.
 */
type Context = CanvasRenderingContext2D;

const WHITE = '255,255,255';
const BLACK = '0,0,0';

// biome-ignore format: alpha over the radius, one sprite a line
export const GLOW_STOPS = {
  softDot: [[0, 1], [0.35, 0.8], [1, 0]],
  brightStar: [[0, 1], [0.3, 0.7], [1, 0]],
  nebula: [[0, 0.9], [0.3, 0.35], [0.65, 0.08], [1, 0]],
  moon: [[0, 1], [0.17, 1], [0.21, 0.3], [0.32, 0.1], [0.55, 0.025], [1, 0]],
  halo: [[0, 0.2], [0.22, 0.17], [0.3, 0.09], [0.42, 0.042], [0.6, 0.016], [0.8, 0.005], [1, 0]],
  beacon: [[0, 1], [0.15, 0.7], [1, 0]],
} as const satisfies Record<string, Stops>;

// biome-ignore format: alpha from one end to the other
const FADES = {
  milkyAlong: [[0, 0], [0.2, 1], [0.8, 1], [1, 0]],
  milkyAcross: [[0, 0], [0.3, 1], [0.7, 1], [1, 0]],
  beaconRay: [[0, 0], [0.5, 0.9], [1, 0]],
} as const satisfies Record<string, Stops>;

/**
 * The radius is 112.64 px, which leaves about 15 px of clear canvas on every side of the disc.
 */
const MOON = { px: 256, centre: 128, radius: 0.44 * 256, craters: 26, seed: 1836019566 } as const;
/** Places and sizes in moon radii. */
const MOON_SEAS = [
  { x: -0.3, y: -0.25, radius: 0.42, depth: 0.42 },
  { x: 0.25, y: -0.1, radius: 0.32, depth: 0.36 },
  { x: -0.05, y: 0.3, radius: 0.3, depth: 0.3 },
  { x: 0.38, y: 0.38, radius: 0.2, depth: 0.25 },
] as const;

/**
 * A glow draws four numbers from this sequence, so the 140 glows of the low band match the first
 * 140 of the full one in relative place. The lanes differ, as they start at another point in the
 * sequence.
 */
const MILKY_SEED = 1835625579;
const MILKY = {
  full: { width: 1024, height: 256, glows: 320, lanes: 90 },
  low: { width: 512, height: 128, glows: 140, lanes: 40 },
} as const;

/**
 * `paint` must be repeatable, since the painting function itself is handed on to `leaveToGpu`.
 * That is why callers create their random generator inside the callback.
 */
function painted(width: number, height: number, paint: (ctx: Context) => void): Texture {
  const painting = () => {
    const [canvas, ctx] = makeCanvas(width, height);
    paint(ctx);
    return canvas;
  };
  return leaveToGpu(colourTexture(painting()), painting);
}

function withAlphas(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [at, alpha] of stops) gradient.addColorStop(at, `rgba(${WHITE},${alpha})`);
  return gradient;
}

/**
 * Returns the gradient it was given, so a caller can still add stops in the middle, as the moon
 * and the balloon do.
 */
function between(gradient: CanvasGradient, from: string, to: string): CanvasGradient {
  gradient.addColorStop(0, from);
  gradient.addColorStop(1, to);
  return gradient;
}

const around = (ctx: Context, x: number, y: number, outer: number, inner = 0) =>
  ctx.createRadialGradient(x, y, inner, x, y, outer);

/**
 * Both ends have the same rgb and only the alpha falls, so a black lane doesn't turn grey toward
 * its rim.
 */
function paintBlur(ctx: Context, rgb: string, alpha: number, x: number, y: number, radius: number): void {
  fillDisc(ctx, between(around(ctx, x, y, radius), `rgba(${rgb},${alpha})`, `rgba(${rgb},0)`), x, y, radius);
}

/**
 * The gradient ends at half the width, and the corners beyond it take the last stop. A table must
 * therefore end at alpha 0, or the sprite shows its square.
 */
function glowSprite(px: number, stops: Stops): Texture {
  return painted(px, px, (ctx) => fillRect(ctx, withAlphas(around(ctx, px / 2, px / 2, px / 2), stops), 0, 0, px, px));
}

export const softDotTexture = once(() => glowSprite(32, GLOW_STOPS.softDot));
export const brightStarTexture = once(() => glowSprite(32, GLOW_STOPS.brightStar));
export const nebulaTexture = once(() => glowSprite(128, GLOW_STOPS.nebula));
/** The moon of a plain night: a bright disc inside a halo. */
export const moonDotTexture = once(() => glowSprite(128, GLOW_STOPS.moon));
/** The glow behind a drawn moon. It is faint because it blends in linear light, where more would drown the disc. */
export const moonHaloTexture = once(() => glowSprite(128, GLOW_STOPS.halo));

function paintMoonSurface(ctx: Context, random: Random): void {
  const { centre, radius } = MOON;
  // Turns moon radii into pixels: -0.25 gives 128 - 0.25 * 112.64 = 99.84.
  const at = (share: number) => centre + share * radius;
  const lit = ctx.createRadialGradient(at(-0.25), at(-0.3), 0.1 * radius, centre, centre, radius);
  between(lit, '#ffffff', '#b9bfcc').addColorStop(0.7, '#e9ecf2');
  fillDisc(ctx, lit, centre, centre, radius);
  ctx.save();
  // Clipping uses the current path, so it relies on the disc that `fillDisc` has just traced. A
  // new path begun in between would change the clip.
  ctx.clip();
  for (const sea of MOON_SEAS) {
    const [x, y, reach] = [at(sea.x), at(sea.y), sea.radius * radius];
    const floor = `rgba(92,100,124,${Math.min(0.75, 1.45 * sea.depth)})`;
    fillDisc(ctx, between(around(ctx, x, y, reach), floor, 'rgba(120,128,148,0)'), x, y, reach);
  }
  for (let crater = 0; crater < MOON.craters; crater++) {
    const angle = 2 * Math.PI * random();
    // The square root spreads craters evenly over the area; a plain random share would crowd them
    // at the centre.
    const offCentre = 0.9 * Math.sqrt(random());
    const size = 3 + 9 * random();
    const [x, y] = [at(offCentre * Math.cos(angle)), at(offCentre * Math.sin(angle))];
    fillDisc(ctx, 'rgba(110,116,136,0.22)', x, y, size);
    // The light disc is smaller and shifted up and left, so a darker edge stays at the lower
    // right. At size 8 the shift is 2 px and the radius 5.6.
    fillDisc(ctx, 'rgba(255,255,255,0.12)', x - size / 4, y - size / 4, 0.7 * size);
  }
  const limb = between(around(ctx, centre, centre, radius, 0.75 * radius), 'rgba(40,44,60,0)', 'rgba(40,44,60,0.35)');
  fillDisc(ctx, limb, centre, centre, radius);
  ctx.restore();
}

function eraseToCrescent(ctx: Context): void {
  const { px, centre, radius } = MOON;
  // Everything within 0.82 radii of a point left of and above the centre is erased, fading to
  // nothing at 0.98. The lower right limb lies farther off and survives.
  const shadow = around(ctx, centre - 0.42 * radius, centre - 0.18 * radius, 0.98 * radius, 0.82 * radius);
  ctx.globalCompositeOperation = 'destination-out';
  fillRect(ctx, between(shadow, 'rgba(0,0,0,1)', 'rgba(0,0,0,0)'), 0, 0, px, px);
}

const moonDiscs: Partial<Record<MoonPhase, Texture>> = {};

export function moonDiscTexture(phase: MoonPhase): Texture {
  // Only 'crescente' is cut; any other phase gets the full disc, under its own key.
  moonDiscs[phase] ??= painted(MOON.px, MOON.px, (ctx) => {
    paintMoonSurface(ctx, seededRandom(MOON.seed));
    if (phase === 'crescente') eraseToCrescent(ctx);
  });
  return moonDiscs[phase];
}

function paintMilkyWay(ctx: Context, { width, height, glows, lanes }: (typeof MILKY)['full' | 'low']): void {
  const random = seededRandom(MILKY_SEED);
  fillRect(ctx, '#000', 0, 0, width, height);
  ctx.globalCompositeOperation = 'lighter';
  for (let glow = 0; glow < glows; glow++) {
    const x = width * random();
    const y = height / 2 + (random() - 0.5) * 0.42 * height * (0.6 + 0.6 * random());
    const radius = Math.floor(height * (0.08 + 0.2 * random()));
    // Glows are strongest in the middle of the band: alpha 0.06 there, falling to 0.015 at either
    // end.
    paintBlur(ctx, WHITE, 0.06 * Math.max(0.2, 1 - 1.5 * Math.abs(x / width - 0.5)), x, y, radius);
  }
  ctx.globalCompositeOperation = 'source-over';
  for (let lane = 0; lane < lanes; lane++) {
    const x = width * random();
    const y = height / 2 + 0.05 * height * Math.sin((9 * x) / width) + (random() - 0.5) * 0.08 * height;
    paintBlur(ctx, BLACK, 0.35, x, y, Math.floor(height * (0.04 + 0.07 * random())));
  }
  // From here each fill multiplies the alpha already on the canvas, so the two fades combine:
  // where both are 0.5, a quarter is left. This must come last, over the opaque black base.
  ctx.globalCompositeOperation = 'destination-in';
  fillRect(ctx, withAlphas(ctx.createLinearGradient(0, 0, width, 0), FADES.milkyAlong), 0, 0, width, height);
  fillRect(ctx, withAlphas(ctx.createLinearGradient(0, 0, 0, height), FADES.milkyAcross), 0, 0, width, height);
}

let milkyBand: { low: boolean; texture: Texture } | null = null;

/** Only one size is kept: asking for the other releases it. */
export function milkyTexture(low: boolean): Texture {
  // On the first call the band is null, so the comparison fails and one is painted. A texture from
  // an earlier call is disposed when the size changes, so its holder must take the new one.
  if (milkyBand?.low !== low) {
    milkyBand?.texture.dispose();
    const size = low ? MILKY.low : MILKY.full;
    milkyBand = { low, texture: painted(size.width, size.height, (ctx) => paintMilkyWay(ctx, size)) };
  }
  return milkyBand.texture;
}

export const balloonTexture = once(() =>
  painted(64, 128, (ctx) => {
    ctx.strokeStyle = `rgba(${WHITE},0.55)`;
    ctx.lineWidth = 1.5;
    ctx.moveTo(32, 74);
    ctx.bezierCurveTo(26, 90, 38, 100, 31, 126);
    ctx.stroke();
    const rubber = between(ctx.createRadialGradient(24, 26, 2, 32, 36, 30), '#ffffff', '#9a9a9a');
    rubber.addColorStop(0.25, '#f2f2f2');
    ctx.fillStyle = rubber;
    // Without a new path, the fill would also take in the string's curve.
    ctx.beginPath();
    ctx.ellipse(32, 36, 24, 30, 0, 0, 2 * Math.PI);
    ctx.fill();
    // biome-ignore format: the knot
    fillPolygon(ctx, rubber, [[28, 66], [36, 66], [32, 73]]);
  }),
);

/** A star with four rays. */
export const beaconTexture = once(() =>
  painted(128, 128, (ctx) => {
    fillDisc(ctx, withAlphas(around(ctx, 64, 64, 40), GLOW_STOPS.beacon), 64, 64, 40);
    ctx.globalCompositeOperation = 'lighter';
    // The rays are 3 px thick from 62.5, which centres them on 64; where they cross the glow, the
    // light adds up.
    fillRect(ctx, withAlphas(ctx.createLinearGradient(0, 0, 128, 0), FADES.beaconRay), 0, 62.5, 128, 3);
    fillRect(ctx, withAlphas(ctx.createLinearGradient(0, 0, 0, 128), FADES.beaconRay), 62.5, 0, 3, 128);
  }),
);
