/** What both sides of the noise suppressor know. */

/** The name of its processor. */
export const DENOISER = 'rnnoise-denoiser';
