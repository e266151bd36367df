// The iPhone app's plugin for sound beside other apps. `&music=1` in the shell's address lets another app play.
const other = new URLSearchParams(location.search).get('music') === '1';

export const CorvenaAudio = {
  otherAudio: () => ({ other, atLaunch: other }),
  /** Whether the game mixes changes nothing that a browser could play. */
  setMix: () => ({}),
};
