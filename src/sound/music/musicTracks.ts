/** The recorded music: its loops, where their files are, and which of them follow each other. */
import { once } from '@/base/loading/once';
import { isAndroidApp, isIosApp } from '@/shell/appShell';

/** `loop` is in seconds: the bars at that tempo, rounded to a whole sample at 48 kHz. */
export const MUSIC_TRACKS = {
  menu: { loop: 41.739125, bpm: 92, bars: 16 },
  race: { loop: 54.857146, bpm: 140, bars: 32 },
  chase: { loop: 27.428563, bpm: 140, bars: 16 },
  event: { loop: 45, bpm: 128, bars: 24 },
  quinta: { loop: 45.714292, bpm: 84, bars: 16 },
} as const;

export type LoopId = keyof typeof MUSIC_TRACKS;
/** `noite` is the menu in the small hours: the boot screen's ambience, looped whole and without a beat. */
export type TrackId = LoopId | 'noite';
export type MusicFormat = 'webm' | 'm4a';

/** A file starts with the end of its loop, so the seam holds however much silence a decoder puts in front. */
export const LEAD_IN_SECONDS = 0.5;

/** What is likely to be wanted next. */
export const TRACK_PREFETCH: Readonly<Record<TrackId, readonly TrackId[]>> = {
  menu: ['race'],
  noite: ['race'],
  race: ['chase'],
  chase: ['race'],
  event: ['chase'],
  quinta: [],
};

/** Written on the same tempo and chords: one takes over from the other in the middle of a bar. */
export const TRACK_PARTNERS: Readonly<Partial<Record<TrackId, TrackId>>> = { race: 'chase', chase: 'race' };

const NIGHT_ENDS_AT_HOUR = 7;
const LAST_HOUR = 23;

/** Relative to the page. */
export function trackAddress(id: TrackId, format: MusicFormat): string {
  return id === 'noite' ? `boot/ambience.${format}` : `audio/musica/${id}.${format}?v=1`;
}

export function musicFormat(): MusicFormat {
  if (isIosApp()) return 'm4a';
  if (isAndroidApp()) return 'webm';
  return typeof Audio === 'function' && new Audio().canPlayType('audio/webm; codecs="opus"') ? 'webm' : 'm4a';
}

export function otherMusicFormat(format: MusicFormat): MusicFormat {
  return format === 'webm' ? 'm4a' : 'webm';
}

/** The hour that `?hora=` sets, to hear the night by day. */
export const hourOverride = once((): number | null => {
  const text = new URLSearchParams(globalThis.location?.search).get('hora') ?? '';
  return /^\d{1,2}$/.test(text) && Number(text) <= LAST_HOUR ? Number(text) : null;
});

export function isNightHour(date = new Date()): boolean {
  return (hourOverride() ?? date.getHours()) < NIGHT_ENDS_AT_HOUR;
}
