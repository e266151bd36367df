/** What the containers room sounds like. A container's opening plays as long as the tier is worth. */
import type { RevealAudio } from '@/economy/reveal/revealVoices';
import { creakSweep, noiseBurst, playThrough, thumpSound } from '@/economy/reveal/revealVoices';
import { gainNode, oscillatorNode, rampBetween, SILENCE, strike } from '@/sound/graph/nodes';

const CX_CHIME_NOTES = [523.25, 659.25, 783.99, 987.77, 1174.66, 1567.98] as const;
const OPENING = { seconds: 1.5, perTier: 0.2, leadS: 0.03 } as const;
/**
 * The riser climbs further for a better tier: to 900 Hz at tier 0, and to 900 + 3 * 350 = 1950 Hz
 * at tier 3.
 */
const RISER = { fromS: 0.7, fromHz: 300, toHz: 900, perTierHz: 350, peak: 0.05, tailS: 0.25 } as const;
const ARPEGGIO = { apartS: 0.09, lengthS: 0.45, peak: 0.1 } as const;
/** The tier from which each ornament plays. */
const FROM_TIER = { higher: 2, thump: 2, shimmer: 3 } as const;

/** Starts the sound of an opening. Answers its seconds, also where nothing can play. */
export function cxOpenChime(audio: RevealAudio | null, tier: number): number {
  // Tier 0 takes 1.5 s and tier 3 takes 2.1 s. This is the time up to the opening; the arpeggio
  // and its ornaments sound after it.
  const lengthS = OPENING.seconds + OPENING.perTier * tier;
  // A null `audio` ends here too, since undefined is not 'running'. In a suspended context the
  // clock stands still, and sounds scheduled on it would wait for the resume.
  if (audio?.ctx.state !== 'running') return lengthS;
  const start = audio.ctx.currentTime + OPENING.leadS;
  const opened = start + lengthS;
  noiseBurst(audio, start, { filter: 'highpass', hz: 2200, q: 1, dur: 0.05, peak: 0.16 });
  thumpSound(audio, start + 0.05, 0.14);
  creakSweep(audio, start + 0.25, 0.8, 'rises');
  riser(audio, start + RISER.fromS, opened, tier);
  for (let note = 0; note < 2 + tier; note++) {
    // From tier 2 the notes begin one step higher. Tier 0 plays indices 0 and 1, tier 3 plays 1 to
    // 5, and beyond that the last note repeats instead of running off the list.
    const hz = CX_CHIME_NOTES[Math.min(5, note + (tier >= FROM_TIER.higher ? 1 : 0))];
    cxChimeTone(audio, opened + ARPEGGIO.apartS * note, hz, ARPEGGIO.lengthS, ARPEGGIO.peak);
  }
  if (tier >= FROM_TIER.thump) thumpSound(audio, opened, 0.16);
  if (tier >= FROM_TIER.shimmer) {
    noiseBurst(audio, opened, { filter: 'bandpass', hz: 4200, q: 0.8, dur: 0.6, peak: 0.07 });
  }
  return lengthS;
}

function riser(audio: RevealAudio, from: number, opened: number, tier: number): void {
  const { fromHz, toHz, perTierHz, peak, tailS } = RISER;
  const [source, gain] = [oscillatorNode(audio.ctx, 'sine', fromHz), gainNode(audio.ctx, SILENCE)];
  rampBetween(source.frequency, fromHz, toHz + perTierHz * tier, from, opened - from);
  rampBetween(gain.gain, SILENCE, peak, from, opened - 0.1 - from);
  // An exponential ramp cannot end at zero, so SILENCE has to lie above it. The fade sets in where
  // the ramp before it ends, 0.1 s ahead of the opening, and carries the sound across it.
  gain.gain.exponentialRampToValueAtTime(SILENCE, opened + tailS);
  playThrough(source, [gain], audio.out, from, opened + tailS + 0.05);
}

export function cxChimeTone(audio: RevealAudio, at: number, hz: number, lengthS: number, peak: number): void {
  const [source, gain] = [oscillatorNode(audio.ctx, 'triangle', hz), gainNode(audio.ctx, SILENCE)];
  strike(gain.gain, at, peak, 0.015, lengthS);
  playThrough(source, [gain], audio.out, at, at + lengthS + 0.05);
}

/** Two notes that confirm an act: upwards for a beginning, downwards for a payment. */
export function cxActionChime(audio: RevealAudio | null, up = true): void {
  if (audio?.ctx.state !== 'running') return;
  const at = audio.ctx.currentTime + 0.01;
  cxChimeTone(audio, at, up ? 660 : 440, 0.12, 0.07);
  // This note starts 0.07 s after the first, which lasts 0.12 s, so the two overlap.
  cxChimeTone(audio, at + 0.07, up ? 880 : 330, 0.14, 0.06);
}
