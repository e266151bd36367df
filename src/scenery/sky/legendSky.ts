/** What a haunted road does to the night: thicker fog, lights of another colour, and a sky that is no longer there. */
import type { LegendKind } from '@/live/legend/legendRecords';
import type { SkyEnvironment } from './SkyEnvironment';
import { applyFogDensity } from './skyAir';
import { applyLightK } from './skyLights';
import { putOutSky } from './skyNight';

/** At full strength. */
const EXTRA_FOG = { terror: 1.3, tunnel: 0.9, glitch: 0.25 } as const;
const FOG_STEP = 0.002;
/** A glitch leans the dome over, in radians. */
const ROLL = 0.05;
const HIDES_FROM = 0.45;

function extraFog(kind: LegendKind | null, k: number, tunnelK: number): number {
  if (kind === 'terror') return EXTRA_FOG.terror * k + EXTRA_FOG.tunnel * tunnelK;
  return kind === 'glitch' ? EXTRA_FOG.glitch * k : 0;
}

/** `k` is the legend's strength, and `tunnelK` how cursed the tunnel around the car is, both from 0 to 1. */
export function setLenda(env: SkyEnvironment, kind: LegendKind | null, k: number, tunnelK: number): void {
  const { legend, skyMesh } = env;
  const fog = extraFog(kind, k, tunnelK);
  if (Math.abs(fog - legend.lendaFog) > FOG_STEP || (fog === 0 && legend.lendaFog > 0)) {
    legend.lendaFog = fog;
    applyFogDensity(env);
  }
  const tint = kind === 'glitch' ? k : 0;
  if (tint !== legend.lendaTint) {
    legend.lendaTint = tint;
    skyMesh.rotation.z = ROLL * tint;
    applyLightK(env);
  }
  const hidesBy = k > HIDES_FROM ? kind : null;
  if (hidesBy !== legend.lendaHide) putOutSky(env, hidesBy);
}
