// A platform whose microphone and sound run at different rates lets no stream into the sound graph.
import { expect, test, vi } from 'vitest';
import { FakeContext } from '../../../tests/support/standIns/fakeAudio';
import { OwnVoice } from './mic/OwnVoice';
import { PeerSound } from './PeerSound';

const track = { enabled: true } as MediaStreamTrack;
const stream = { getAudioTracks: () => [track] } as MediaStream;
const ctx = Object.assign(new FakeContext(), {
  state: 'running',
  createMediaStreamSource() {
    throw new DOMException('different sample-rate', 'NotSupportedError');
  },
}) as unknown as AudioContext;

test('the microphone is sent as it is', () => {
  const voice = new OwnVoice({ voiceDenoise: 'normal' }, { onChange() {}, onIssue() {} });
  voice.open(stream, ctx, true);
  expect(voice.outgoing()).toBe(track);
});

test('the voice of another player is let go', () => {
  vi.stubGlobal('MediaStream', class {});
  vi.stubGlobal(
    'Audio',
    class {
      play = async () => {};
    },
  );
  const warned = vi.spyOn(console, 'warn').mockReturnValue();
  const sound = new PeerSound();
  sound.track = track;
  sound.play(ctx, null);
  expect([sound.isPlaying, sound.track, warned.mock.calls.length]).toEqual([false, null, 1]);
  vi.unstubAllGlobals();
});
