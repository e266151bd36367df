/** What a haunted road does to the night: thicker fog, lights of another colour, and a sky that is no longer there. */
import type { LendaKind } from '@/live/legend/legendRecords';
import type { SkyEnvironment } from './SkyEnvironment';
import { applyFogDensity, applyOpacities, fadeSkyline } from './skyAir';
import { applyLightK } from './skyLights';
import { putOutSky } from './skyNight';

/** At full strength. */
const EXTRA_FOG = { terror: 1.3, tunnel: 0.9, glitch: 0.25 } as const;
const FOG_STEP = 0.002;
/** A glitch leans the dome over, in radians. */
const ROLL = 0.05;
/** The sky is dark from this strength on, and gets there in steps. */
const DARK = { from: 0.45, steps: 50 } as const;

function extraFog(kind: LendaKind | null, k: number, tunnelK: number): number {
  if (kind === 'terror') return EXTRA_FOG.terror * k + EXTRA_FOG.tunnel * tunnelK;
  return kind === 'glitch' ? EXTRA_FOG.glitch * k : 0;
}

/** `k` is the lenda's strength, and `tunnelK` how cursed the tunnel around the car is, both from 0 to 1. */
export function setLenda(env: SkyEnvironment, kind: LendaKind | null, k: number, tunnelK: number): void {
  const { lenda, skyMesh } = env;
  const fog = extraFog(kind, k, tunnelK);
  if (Math.abs(fog - lenda.lendaFog) > FOG_STEP || (fog === 0 && lenda.lendaFog > 0)) {
    lenda.lendaFog = fog;
    applyFogDensity(env);
  }
  const tint = kind === 'glitch' ? k : 0;
  if (tint !== lenda.lendaTint) {
    lenda.lendaTint = tint;
    skyMesh.rotation.z = ROLL * tint;
    applyLightK(env);
  }
  const dark = Math.round(Math.min(1, k / DARK.from) * DARK.steps) / DARK.steps;
  if (dark !== lenda.lendaDark) {
    lenda.lendaDark = dark;
    applyOpacities(env);
    fadeSkyline(env);
  }
  const hidesBy = k > DARK.from ? kind : null;
  if (hidesBy !== lenda.lendaHide) putOutSky(env, hidesBy);
}
