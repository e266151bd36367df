// The plugins for the phone's screen. A browser's window neither turns nor changes its rate, so all that happens is that
// the pretend screen says so: its rate in its answers, and the way that it was told to turn in the browser's storage,
// under `standIns.screen`.
const SCREEN_KEY = 'standIns.screen';
const OWN_HZ = 120;
const MODES = [60, 90, OWN_HZ];

let hz = OWN_HZ;

const turn = (wish: object) => localStorage.setItem(SCREEN_KEY, JSON.stringify(wish));

/** In the Android app. */
export const CorvenaHz = {
  info: () => ({ hz, modes: MODES }),
  /** 0 gives the choice back to the phone. */
  setRate({ hz: wanted }: { hz: number }) {
    hz = MODES.includes(wanted) ? wanted : OWN_HZ;
  },
};

/** The iPhone's screen stands or lies as the player has chosen. */
export const IosScreen = { setOrientation: ({ o }: { o: 'v' | 'h' }) => turn({ orientation: o }) };
/** Android's may follow the phone. */
export const AndroidScreen = { setRotation: ({ free }: { free: boolean }) => turn({ free }) };
