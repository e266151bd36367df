/** Two page-wide flags that the renderer sets for code which must not depend on it, such as the HUD and the batches. */

let lite = false;
let lowTier = false;

/** The lite mode of the low tier: read-outs update less often and optional preloads are skipped. */
export function gfxLite(): boolean {
  return lite;
}

/** The style sheets switch their decorative animations off under `gfx-lite`. */
export function setGfxLite(on: boolean): void {
  lite = on;
  globalThis.document?.documentElement?.classList.toggle('gfx-lite', on);
}

/** On the low tier, batches collapse materials into a few looks. */
export function coarseBatching(): boolean {
  return lowTier;
}

export function setLowTierFlags(low: boolean): void {
  lowTier = low;
}
