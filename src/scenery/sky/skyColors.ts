/** The three colours of the night, how they ease toward a highway's theme, and how the dome is painted from them. */
import { Color } from 'three';
import type { HighwayTheme } from '@/track/routeModel';
import type { SkyEnvironment } from './SkyEnvironment';
import type { SkyTint } from './skyThemes';
import { FLASH_COLOR, OVERCAST_SKY, SKY_LAYOUT, sameColor } from './skyTuning';

/** What the sky reads of a highway's theme. It keeps the record and compares it by identity. */
export type SkyTheme = Pick<HighwayTheme, 'fog' | 'skyTop' | 'skyHorizon'>;

const EASE_PER_S = 0.8;
/** By the sine of the elevation: how soon the horizon's colour gives way above and below, and what weather adds. */
const DOME = { toTop: 2.2, toGround: 12, groundShade: 0.55, overcast: 0.6, flash: 0.32, flashFalloff: 1.2 } as const;

export class SkyColors {
  readonly fog = new Color(0x0a1022);
  readonly top = new Color(0x02030a);
  readonly horizon = new Color(0x1a2448);
  /** The theme being eased toward. */
  target: SkyTheme | null = null;
  /** The target under the tint that it was last mixed with. */
  readonly goal = { fog: new Color(), top: new Color(), horizon: new Color() };
  goalTint: SkyTint | null = null;
  /** The colours have reached the goal, and the dome needs no more painting. */
  settled = false;
  /** The lightning in the dome's last painting; it takes one more to wipe it off. */
  paintedFlash = 0;
}

const scratch = new Color();
const domeColor = new Color();

/** The mountain highway keeps its own colours on any night, but not for a live, or while all players watch a long run. */
function activeTint({ serraSky, night, nightOwn, ev, e5Ev, stEv }: SkyEnvironment): SkyTint | null {
  if (stEv) return stEv;
  if (e5Ev) return e5Ev;
  if (serraSky) return null;
  return (nightOwn ? (night?.sky ?? ev) : (ev ?? night?.sky)) ?? null;
}

function mixGoal(colors: SkyColors, theme: SkyTheme, tint: SkyTint | null): void {
  const { fog, top, horizon } = colors.goal;
  fog.setHex(theme.fog);
  top.setHex(theme.skyTop);
  horizon.setHex(theme.skyHorizon);
  if (tint) {
    fog.lerp(scratch.setHex(tint.fog), tint.k);
    top.lerp(scratch.setHex(tint.top), tint.k);
    horizon.lerp(scratch.setHex(tint.horizon), tint.k);
  }
  colors.goalTint = tint;
  colors.settled = false;
}

/** Moves by a share of the way, and snaps to the goal once the rest cannot be seen. */
function moveToGoal(colors: SkyColors, share: number): void {
  const { fog, top, horizon, goal } = colors;
  fog.lerp(goal.fog, share);
  top.lerp(goal.top, share);
  horizon.lerp(goal.horizon, share);
  colors.settled = sameColor(fog, goal.fog) && sameColor(top, goal.top) && sameColor(horizon, goal.horizon);
  if (!colors.settled) return;
  fog.copy(goal.fog);
  top.copy(goal.top);
  horizon.copy(goal.horizon);
}

/** The dome's colour where the sine of the elevation is `height`. */
export function skyColorAt({ colors, weather }: SkyEnvironment, height: number, out: Color): Color {
  out.copy(colors.horizon);
  if (height < 0) {
    return out.lerp(scratch.copy(colors.fog).multiplyScalar(DOME.groundShade), Math.min(1, -DOME.toGround * height));
  }
  return out
    .lerp(colors.top, Math.min(1, DOME.toTop * height))
    .lerp(OVERCAST_SKY, DOME.overcast * weather.overcast)
    .lerp(FLASH_COLOR, DOME.flash * weather.flash * (1 - Math.min(1, DOME.flashFalloff * height)));
}

export function paintDome(env: SkyEnvironment): void {
  const { position, color } = env.skyMesh.geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    skyColorAt(env, position.getY(i) / SKY_LAYOUT.domeRadius, domeColor);
    color.setXYZ(i, domeColor.r, domeColor.g, domeColor.b);
  }
  color.needsUpdate = true;
  env.colors.paintedFlash = env.weather.flash;
}

export function aimSkyColors(env: SkyEnvironment, theme: SkyTheme, instant: boolean): void {
  env.colors.target = theme;
  mixGoal(env.colors, theme, activeTint(env));
  if (!instant) return;
  moveToGoal(env.colors, 1);
  paintDome(env);
}

export function easeSkyColors(env: SkyEnvironment, dt: number): void {
  const { colors, weather } = env;
  if (!colors.target) return;
  const tint = activeTint(env);
  if (tint !== colors.goalTint) mixGoal(colors, colors.target, tint);
  const easing = !colors.settled;
  if (easing) moveToGoal(colors, 1 - Math.exp(-EASE_PER_S * dt));
  if (easing || weather.flash > 0 || colors.paintedFlash > 0) paintDome(env);
}
