// The takes of the music and of the police radio, through the same mixer and the same files as in the game.
import { createCopRadio } from '@/core/audio/policeRadio';
import { attachMusic, MusicMixer, type MusicMode, setMusic, setMusicVolume, tickMusic } from '@/sound/music/MusicMixer';
import { type MusicTrackPlayer, playTrack } from '@/sound/music/MusicTrackPlayer';
import { MUSIC_TRACKS, type TrackId } from '@/sound/music/musicTracks';
import { CopRadioFrame, reportPolice, updateRadio } from '@/sound/radio/CopRadio';
import { GROUND_CUES } from '@/sound/radio/copRadioLines';
import type { SoundEngine } from '@/sound/SoundEngine';
import { type PlayFrame, type SoundTake, until } from './offlineRender';
import { playPursuit, RACE_TAKES } from './raceTakes';

const MUSIC_BAND = [40, 16000] as const;
const NIGHT_SECONDS = 48;
const PAST_THE_SEAM_SECONDS = 4;
const NO_EVENTS = { triggered: false, radar: false, backup: false, escaped: false, survived: false, busted: false };

function mixerOn(audio: SoundEngine): { music: MusicMixer; trilha: MusicTrackPlayer } {
  const music = new MusicMixer();
  if (audio.masterOut) attachMusic(music, audio.masterOut, audio.random);
  if (!music.graph) throw new Error('The sound has no context');
  return { music, trilha: music.graph.trilha };
}

/** With its files decoded, since an offline clock does not wait for them. */
async function mixerWith(audio: SoundEngine, ...ids: TrackId[]): Promise<MusicMixer> {
  const { music, trilha } = mixerOn(audio);
  const loops = new Map<TrackId, AudioBuffer>();
  for (const id of ids) {
    const loop = await trilha.library.load(id);
    if (!loop) throw new Error(`The track "${id}" did not load`);
    loops.set(id, loop);
  }
  trilha.library.load = async (id) => loops.get(id) ?? null;
  // The take says whether it is night, not the clock.
  trilha.night = ids.includes('noite');
  trilha.nightAt = Infinity;
  return music;
}

function play(music: MusicMixer, mode: MusicMode, boost = false, intensity = 1): void {
  setMusic(music, mode, boost, intensity);
  tickMusic(music);
}

/** Once through, and across the loop point. */
function piece(id: TrackId): SoundTake {
  return {
    seconds: (id === 'noite' ? NIGHT_SECONDS : MUSIC_TRACKS[id].loop) + PAST_THE_SEAM_SECONDS,
    band: MUSIC_BAND,
    async start(audio) {
      const music = await mixerWith(audio, id);
      return () => play(music, id === 'noite' ? 'menu' : id);
    },
  };
}

/** The countdown's muffled music, the start, the change to the chase, and a crash. */
const phases: SoundTake = {
  seconds: 14,
  band: MUSIC_BAND,
  async start(audio) {
    const music = await mixerWith(audio, 'race', 'chase');
    return ({ time }) => {
      if (time < 3) play(music, 'race', false, 0.45);
      else play(music, time < 7 ? 'race' : 'chase', false, time < 12 ? 0.95 : 0.3);
    };
  },
};

/** The server has none of the files: the synthesiser plays the menu, a race, and the nitro. */
const musicMissing: SoundTake = {
  seconds: 14,
  band: MUSIC_BAND,
  async start(audio) {
    const { music, trilha } = mixerOn(audio);
    const network = window.fetch;
    window.fetch = async () => new Response(null, { status: 404 });
    await until(() => {
      playTrack(trilha, 'race');
      return trilha.failed;
    });
    window.fetch = network;
    return ({ time }) => play(music, time < 4 ? 'menu' : 'race', time > 10);
  },
};

/** Lays the chase's music and the radio over another take: a pursuit begins, and is called off at `endsAt`. */
async function withRadio(audio: SoundEngine, under: PlayFrame, volume: number, endsAt: number): Promise<PlayFrame> {
  const music = await mixerWith(audio, 'chase');
  setMusicVolume(music, volume);
  const radio = createCopRadio(audio, music);
  const frame = Object.assign(new CopRadioFrame(), { state: 'running', police: true });
  updateRadio(radio, 0, frame);
  await until(() => radio.speaker.chirp && radio.clips.bytes.size === GROUND_CUES.length);
  frame.pursuit = true;
  updateRadio(radio, 0, frame);
  await until(() => radio.pending?.ready);
  return (now) => {
    if (now.at(endsAt)) reportPolice(radio, { ...NO_EVENTS, escaped: true, survived: true });
    updateRadio(radio, now.dt, frame);
    play(music, 'chase');
    under(now);
  };
}

export const MUSIC_TAKES: Readonly<Record<string, SoundTake>> = {
  menu: piece('menu'),
  race: piece('race'),
  chase: piece('chase'),
  event: piece('event'),
  quinta: piece('quinta'),
  noite: piece('noite'),
  phases,
  musicMissing,
  radio: { seconds: 12, start: (audio) => withRadio(audio, () => undefined, 0, 6) },
  radioPursuit: { seconds: 12, start: (audio) => withRadio(audio, playPursuit(audio), 0.7, 7) },
  loudestWithMusic: {
    seconds: 6,
    start: async (audio) => withRadio(audio, await RACE_TAKES.loudest.start(audio), 1, Infinity),
  },
};
