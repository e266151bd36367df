/** The turbos and intakes of other players' cars: two voices, for the two nearest cars that have such parts. */
import { parkedGain } from '../graph/loops';
import { pannerNode } from '../graph/nodes';
import type { SoundGraph } from '../graph/soundGraph';
import { forgetWritten, isRunning, lastWritten } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { distanceLevel, followDoppler, freeVoices, panOf, voiceWithKey } from '../world/hearing';
import { PartVoice, rset, writeIntake, writeTurbo } from './PartVoice';
import { type RemotePartsEntry, type RemoteVoice, VOICES } from './RemotePartVoices';
import { prime, type SoundPartsAudio } from './SoundPartsAudio';
import { intakeTypeOf, REMOTE_PARTS_RANGE, turboTypeOf } from './soundPartTables';

/** Called every frame; with an empty list the voices fade. */
export function updateRemote(parts: SoundPartsAudio, entries: readonly RemotePartsEntry[], dt: number): void {
  // Voice assignment and shaft speed advance each frame, while gains, pans and filters are mostly
  // written only when `due`.
  const { audio, remote } = parts;
  const { near } = remote;
  if (!audio.graph) return;
  remote.sinceWrite += dt;
  // The time keeps adding up while the audio is not running, so the first frame after it resumes
  // can write at once.
  const due = remote.sinceWrite >= VOICES.writeEvery && isRunning(audio);
  if (due) remote.sinceWrite = 0;

  near.count = 0;
  for (let i = 0; i < entries.length; i++) {
    const car = entries[i];
    if (car.d < REMOTE_PARTS_RANGE && (turboTypeOf(car.sx) || intakeTypeOf(car.sx))) near.offer(car, car.d);
  }
  if (near.count > 0 && remote.voices.length === 0) remote.voices = buildVoices(audio, audio.graph);
  // Voices must be freed before the loop below, so that a car newly in `near` can take one in the
  // same frame.
  freeVoices(remote.voices, near);

  for (let rank = 0; rank < near.count; rank++) {
    const car = near.cars[rank];
    const voice = voiceWithKey(remote.voices, car.key) ?? takeVoice(parts, car);
    if (!voice) continue;
    followCar(parts, voice, car, dt);
    // A voice whose last written level is 0 does not wait for the next timed write.
    if (due || lastWritten(audio, voice.out.gain) === 0) writeVoice(parts, voice, car);
  }
  // This comes after the loop above, so a voice taken in this frame already has its key and is not
  // faded.
  for (let i = 0; i < remote.voices.length; i++) {
    if (remote.voices[i].key === null) rset(audio, remote.voices[i].out.gain, 0, VOICES.outTau);
  }
}

function buildVoices(audio: SoundEngine, { ctx, buses, noise }: SoundGraph): RemoteVoice[] {
  return Array.from({ length: VOICES.count }, (_, index) => {
    const pan = pannerNode(ctx);
    pan.connect(buses.others);
    const out = parkedGain(audio, pan);
    const sound = new PartVoice(out, out, noise, index * VOICES.noiseOffset);
    return { key: null, lastDist: 0, doppler: 1, sound, out, pan };
  });
}

/**
 * Hands a free voice to a new car and clears what the previous car left in it; null when no voice
 * has a null key.
 */
function takeVoice({ audio, remote }: SoundPartsAudio, car: RemotePartsEntry): RemoteVoice | null {
  const voice = voiceWithKey(remote.voices, null);
  if (!voice) return null;
  voice.key = car.key;
  // Starting from the new car's own distance keeps the previous car's out of the first Doppler
  // step.
  voice.lastDist = car.d;
  voice.doppler = 1;
  voice.sound.spin.reset();
  voice.out.gain.setValueAtTime(0, voice.out.context.currentTime);
  // The line above sets the gain without `rset`, so the remembered value no longer holds.
  forgetWritten(audio, voice.out.gain);
  return voice;
}

function followCar(parts: SoundPartsAudio, voice: RemoteVoice, car: RemotePartsEntry, dt: number): void {
  prime(parts, car.sx);
  const turbo = turboTypeOf(car.sx);
  // The shaft is stepped on every frame with the real `dt`; stepping it only on timed writes would
  // lose the time between them.
  if (turbo) voice.sound.spin.step(turbo, car, true, dt);
  else voice.sound.spin.reset();
  followDoppler(voice, car.d, dt);
}

function writeVoice({ audio, chatterBuf }: SoundPartsAudio, voice: RemoteVoice, car: RemotePartsEntry): void {
  rset(audio, voice.out.gain, distanceLevel(car.d) * VOICES.level * car.gain, VOICES.tau);
  // The node may have no `pan` parameter, and then the voice simply stays unpanned.
  if (voice.pan.pan) rset(audio, voice.pan.pan, panOf(car.x, car.z), VOICES.tau);
  voice.sound.warp = audio.timeWarp * voice.doppler;
  writeTurbo(audio, voice.sound, car, chatterBuf);
  writeIntake(audio, voice.sound, car, car.vol);
}
