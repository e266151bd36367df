/** How strongly lights may glow and flare: the player's setting, for the glow chain, the road's lights and the page. */

export type LightFxMode = 'normal' | 'soft' | 'none';

const STRENGTH: Record<LightFxMode, number> = { normal: 1, soft: 0.5, none: 0 };

export const lightFx: { mode: LightFxMode; k: number } = { mode: 'normal', k: STRENGTH.normal };

export function setLightFxMode(mode: LightFxMode): void {
  lightFx.mode = mode;
  lightFx.k = STRENGTH[mode];
  const classes = globalThis.document?.documentElement?.classList;
  classes?.toggle('lfx-soft', mode === 'soft');
  classes?.toggle('lfx-none', mode === 'none');
}
