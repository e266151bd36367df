/** Which light every sign, lamp and stretch of road shows, from the state of its cells. */
import { Color } from 'three';
import { clamp } from '@/base/maths';
import type { PassTrack } from '../passRecords';
import type { RoadCell, RoadCol } from './roadColumns';
import type { RoadLayers } from './roadLayers';

/** Everything that is off, and the start of every fade. */
export const UNLIT = new Color(0x15121c);
/**
 * Base of the pools, which fade by being scaled down to nothing, while faces and edges fade from
 * UNLIT.
 */
const BLACK = new Color(0);
const FACE: Readonly<Record<PassTrack, Color>> = { premium: new Color(0xffe2b0), free: new Color(0xa8ecff) };
const READY = new Color(0xffc23a);
const LOCKED = new Color(0x4a2585);
const EDGE = new Color(0xffa24a);
const NOW = new Color(0xff5fcf);
const POOL = new Color(0xffa860);
/**
 * Cloned first because `lerp` writes into the colour it is called on, and POOL itself is still
 * needed for the other reached columns.
 */
const POOL_NOW = POOL.clone().lerp(new Color(0xd9a0ff), 0.35);

const SHARE = { claimed: 0.9, open: 0.75, haloPremium: 0.95, haloFree: 0.7 } as const;
const ROAD = { now: 0.55, reached: 0.5, poolReady: 0.4, pool: 0.3, brightestPool: 1.8 } as const;
/**
 * The pulse runs between 0.56 and 1, so it dims a colour and never brightens it; one full swing
 * takes 2π × 420 ms, about 2.6 s.
 */
const PULSE = { mean: 0.78, swing: 0.22, ms: 420 } as const;
/** In seconds. */
const FLASH = { lasts: 0.7, gain: 1.6, photoLasts: 1.2, photoGain: 0.25 } as const;

export interface LightNow {
  /** On the clock of the frames, in ms. */
  time: number;
  /** Reduced motion, or the photosensitive mode. */
  calm: boolean;
  photo: boolean;
  /** Nothing pulses. */
  still: boolean;
}

/**
 * Scratch colours shared by all calls, so that painting a frame creates no new ones. `face` holds
 * a result only until the next colour function overwrites it.
 */
const face = new Color();
const shade = new Color();

const pulseOf = ({ time, still }: LightNow) => (still ? 1 : PULSE.mean + PULSE.swing * Math.sin(time / PULSE.ms));

/** A claim lights its cell up for a moment. */
export function flashFactor({ flash }: RoadCol, { time, calm, photo }: LightNow): number {
  // `flash` is a time in ms on the same clock as `time`, and 0 stands for a column that has not
  // flashed.
  const age = (time - flash) / 1000;
  if (flash === 0 || calm || age > FLASH.photoLasts) return 1;
  if (photo) return 1 + FLASH.photoGain * Math.sin(clamp(age / FLASH.photoLasts, 0, 1) * Math.PI);
  // Half a sine wave over 0.7 s: at 0.35 s the factor peaks at 1 + 1.6 = 2.6. From 0.7 s until the
  // cut-off above, the clamp holds the sine at its end, so the factor rests at 1.
  return 1 + FLASH.gain * Math.max(0, Math.sin(clamp(age / FLASH.lasts, 0, 1) * Math.PI));
}

/**
 * Writes into `target` and returns it, so the caller decides which colour is overwritten. `shade`
 * must not be passed in, as the blend uses it.
 */
export function faceColour(col: RoadCol, track: PassTrack, now: LightNow, target: Color): Color {
  const { light, flashed } = col.cells[track];
  // These two return before the fade and the flash, so neither can light such a cell.
  if (light === 'none' || light === 'future') return target.copy(UNLIT);
  if (light === 'locked') target.copy(LOCKED);
  else {
    if (light === 'ready') target.copy(READY).multiplyScalar(pulseOf(now));
    else target.copy(FACE[track]).multiplyScalar(SHARE[light]);
    // `lit` runs the fade: 0 gives UNLIT, 1 the full colour. A locked face skips this and shows
    // its colour whatever `lit` is.
    target.lerpColors(UNLIT, shade.copy(target), col.lit);
  }
  // The time of the flash belongs to the column but `flashed` to the cell, so claiming one track
  // leaves the other sign steady.
  return flashed ? target.multiplyScalar(flashFactor(col, now)) : target;
}

function edgeColour(col: RoadCol, now: LightNow, target: Color): Color {
  if (!col.reached) return target.copy(UNLIT);
  // The order ranks the states: a column with something to claim pulses gold even when it is also
  // the player's current one.
  if (col.isReady) target.copy(READY).multiplyScalar(pulseOf(now));
  else if (col.now) target.copy(NOW).multiplyScalar(ROAD.now);
  else target.copy(EDGE).multiplyScalar(ROAD.reached);
  return target.lerpColors(UNLIT, shade.copy(target), col.lit).multiplyScalar(flashFactor(col, now));
}

function poolColour(col: RoadCol, now: LightNow, target: Color): Color {
  if (!col.reached) return target.copy(BLACK);
  if (col.isReady) target.copy(READY).multiplyScalar(ROAD.poolReady * pulseOf(now));
  else target.copy(col.now ? POOL_NOW : POOL).multiplyScalar(ROAD.pool);
  // Black is the base here, so scaling by `lit` is the whole fade. The cap cuts the flash from its
  // peak of 2.6 down to 1.8 for the pool.
  return target.multiplyScalar(col.lit * Math.min(ROAD.brightestPool, flashFactor(col, now)));
}

function eyeColour({ reached, lit }: RoadCol, target: Color): Color {
  return reached ? target.copy(NOW).multiplyScalar(0.6 + 0.4 * lit) : target.copy(UNLIT);
}

/** A billboard has two floodlights, a panel one line of light. */
function paintHalos({ halo }: RoadLayers, { halo: slot }: RoadCell, count: number, share: number): void {
  // A negative slot means that the layout placed no halo for this cell.
  if (slot < 0) return;
  // Dims the shared `face` in place, so it must still hold the colour of the sign painted just
  // before. Call this right after that sign and before `face` is filled again.
  face.multiplyScalar(share);
  for (let nth = 0; nth < count; nth++) halo.paint(slot + nth, face);
}

/** Colours everything that the last layout placed. */
export function paintRoad(layers: RoadLayers, cols: readonly RoadCol[], now: LightNow): void {
  for (const col of cols) {
    if (!col.shown) continue;
    const { premium, free } = col.cells;
    layers.outLight.paint(premium.sign, faceColour(col, 'premium', now, face));
    paintHalos(layers, premium, 2, SHARE.haloPremium);
    layers.panLight.paint(free.sign, faceColour(col, 'free', now, face));
    paintHalos(layers, free, 1, SHARE.haloFree);
    layers.marcoEye.paint(col.post, eyeColour(col, face));
    edgeColour(col, now, face);
    layers.edge.paint(col.edge, face);
    // An edge takes two neighbouring slots. Without the test, an edge of -1 would come out as slot
    // 0 and recolour another column's edge.
    if (col.edge >= 0) layers.edge.paint(col.edge + 1, face);
    layers.pool.paint(col.pool, poolColour(col, now, face));
  }
  // Committed once per layer after all columns are painted, not once per column.
  for (const layer of Object.values(layers)) layer.commitColours();
}
