// The takes of the car and of the race around it.
import { clamp, smoothstep } from '@/base/maths';
import { ENGINE_SOUNDS, type EngineSound, POLICE_ENGINE_SOUND, V8_KIT_SOUND } from '@/cars/catalogue/engineSounds';
import { gearCountOf } from '@/player/gears/gearTables';
import * as cues from '@/sound/cues/gameCues';
import { cycleRate, cylindersOf } from '@/sound/engine/engineSpectrum';
import { type SoundFrame, setEngine, updateSound } from '@/sound/engine/engineVoice';
import { playPop, playShiftPops, shiftBufsFor } from '@/sound/engine/exhaustSounds';
import { type RemoteEngine, setOthers } from '@/sound/engine/remoteEngines';
import { playTurboStyle } from '@/sound/engine/turboRelease';
import { loadV8Worklet, v8RpmOf } from '@/sound/engine/v8Voice';
import { SOUND_BUSES } from '@/sound/graph/soundGraph';
import { needEcu, playEcu, prime, SoundPartsAudio, updateParts } from '@/sound/parts/SoundPartsAudio';
import type { SoundEngine } from '@/sound/SoundEngine';
import { setMix, setVolume } from '@/sound/soundCore';
import { setTunnel } from '@/sound/world/muffleStage';
import { setHeli, setRain, setSiren, setTireSlip } from '@/sound/world/worldVoices';
import { type PlayFrame, type SoundTake, type TakeFrame, until } from './offlineRender';

const ENGINE_BAND = [30, 6000] as const;

/**
 * A new object at each call, so a take may spread it, override single fields, or keep one and
 * change it from frame to frame as playPursuit does.
 */
function cruising(speed: number): SoundFrame {
  return {
    active: true,
    speed,
    boosting: false,
    braking: false,
    scraping: false,
    rumble: false,
    mute: false,
    pedal: 1,
  };
}

/**
 * The kit's profile is recognised by identity, so a copy of V8_KIT_SOUND would not switch `v8` on.
 */
async function fitEngine(audio: SoundEngine, model: string, profile = ENGINE_SOUNDS[model]): Promise<void> {
  setEngine(audio, { profile, gears: gearCountOf(model), v8: profile === V8_KIT_SOUND });
  // The buffers for gear changes have to be there before the first frame. There is no time limit:
  // if they never come, the take never starts.
  await until(() => shiftBufsFor(audio, profile));
}

/** Updates the player's car, with a burst at each gear change, and answers its firing frequency. */
function drive(audio: SoundEngine, frame: SoundFrame): number {
  // Read before updateSound moves the gauge on: the comparison needs the old gear, and the pops
  // get the revs from before the change.
  const { gear, rpm } = audio.gauge;
  updateSound(audio, frame);
  // The difference keeps its sign: from second to third it is 1, from third to second -1.
  if (audio.gauge.n > 1 && audio.gauge.gear !== gear) playShiftPops(audio, audio.gauge.gear - gear, rpm);
  // Engine cycles a second times cylinders, as each fires once a cycle: 50 cycles with six
  // cylinders make 300 Hz. A take that returns this has it drawn over its spectrogram.
  return cycleRate(audio.engineProfile, audio.gauge.rpm) * cylindersOf(audio.engineProfile.layout);
}

/** Idles for a second, then pulls to 300 km/h. */
function pullAway(time: number): SoundFrame {
  // The speed nears 95 m/s without reaching it: at 10 s it is 95 * (1 - exp(-9 / 4.2)), about 84
  // m/s or 302 km/h. Math.max holds it at zero for the first second, where the exponent would
  // otherwise make it negative.
  return { ...cruising(95 * (1 - Math.exp(-Math.max(0, time - 1) / 4.2))), active: time > 1, spool: 0.8 };
}

/** Without the wind, which would hide the engine, and without `bursts` also what would hide a click. */
function throughTheGears(model: string, bursts = true): SoundTake {
  return {
    seconds: 10,
    band: bursts ? ENGINE_BAND : [30, 20000],
    async start(audio) {
      await fitEngine(audio, model);
      setMix(audio, 'ambient', 0);
      // Only the level of the bus goes to zero. The gear changes still run through drive as in the
      // other takes.
      if (!bursts) setMix(audio, 'exhaust', 0);
      return ({ time }) => drive(audio, pullAway(time));
    },
  };
}

const v8Kit: SoundTake = {
  seconds: 10,
  band: ENGINE_BAND,
  async start(audio) {
    await fitEngine(audio, 'stallion', V8_KIT_SOUND);
    setMix(audio, 'ambient', 0);
    // The offline clock would not wait for the worklet, so it is loaded before the first frame.
    if (audio.context) await loadV8Worklet(audio.context);
    return ({ time }) => {
      drive(audio, pullAway(time));
      // Replaces the pitch that drive answers, because this voice turns at its own revs. A
      // four-stroke cycle takes two turns, hence 120: 6000 rpm are 50 cycles a second, and eight
      // cylinders make 400 Hz of them.
      return (v8RpmOf(audio.gauge.rpm) / 120) * cylindersOf('v8cross');
    };
  },
};

/** Three pulls and lifts, one for each style of turbo. */
const liftOff: SoundTake = {
  seconds: 12,
  async start(audio) {
    await fitEngine(audio, 'kaze');
    return ({ time, at }) => {
      const onGas = time % 4 < 1.5;
      // Rises from 46 to 55 m/s in 1.5 s on the gas, then falls by 3.6 a second for 2.5 s, back to
      // 46. Both ends meet, so neither the lift nor the next pull begins with a jump in speed.
      const speed = 46 + (onGas ? 6 * (time % 4) : 9 - 3.6 * ((time % 4) - 1.5));
      // The lifts come at 1.5, 5.5 and 9.5 s, when `onGas` turns false. Three pops follow each,
      // soft after the first lift and hard after the others.
      for (const [lift, style] of (['real', 'ks', 'cone'] as const).entries()) {
        if (at(4 * lift + 1.5)) playTurboStyle(audio, style, 0.9);
        for (const after of [1.65, 1.9, 2.3]) if (at(4 * lift + after)) playPop(audio, 0.8, lift ? 'hard' : 'soft');
      }
      return drive(audio, { ...cruising(speed), pedal: Number(onGas), spool: Number(onGas) });
    };
  },
};

/** A kit with a chattering turbo, an open filter and the rattling ECU; then one with twin turbos and the big bang. */
const soundParts: SoundTake = {
  seconds: 10,
  async start(audio) {
    await fitEngine(audio, 'ryu');
    const parts = new SoundPartsAudio(audio);
    const kits = ['cce20', 'fdc30'];
    // Both kits are prepared up front, since the change at 5 s happens in the middle of the
    // rendering.
    for (const sx of kits) prime(parts, sx);
    await until(() => parts.chatterBuf && parts.rel.get('c')?.short && needEcu(parts, 'f').length > 0);
    return ({ time, dt, at }) => {
      // Holds for a take of up to 10 s; from there on the index would run past the two kits.
      const sx = kits[Math.floor(time / 5)];
      const boosting = time % 5 < 2.5;
      // Both moments lie shortly after the throttle closes, at 2.5 and 7.5 s. The first letter of
      // the kit picks the sound: 'c', then 'f'.
      if (at(2.7) || at(8.2)) playEcu(parts, sx[0], 1);
      const hz = drive(audio, { ...cruising(45 + 4 * Math.min(time % 5, 5 - (time % 5))), pedal: Number(boosting) });
      // Comes after drive, so that the parts get the revs of this frame and not of the one before.
      updateParts(parts, dt, { sx, active: true, mute: false, rpm: audio.gauge.rpm, throttle: boosting, boosting });
      return hz;
    };
  },
};

function otherCar(key: string, profile: EngineSound, x: number, z: number, speed: number): RemoteEngine {
  return { key, profile, x, z, speed, boosting: false };
}

/** A V10 goes by on the right at 200 km/h, with the player's own engine silent. */
const passBy: SoundTake = {
  seconds: 7,
  band: [100, 4000],
  start: (audio) => {
    return ({ time, dt }) => {
      updateSound(audio, { ...cruising(0), mute: true });
      // The car starts 196 m away, is level with the player at 3.5 s and ends 196 m beyond. The
      // distance changes by the same 56 m/s that is given as its speed; change both together.
      setOthers(audio, [otherCar('rival', ENGINE_SOUNDS.vento, 4, 56 * (3.5 - time), 56)], dt);
    };
  },
};

/** Blips of the throttle outside, in the tunnel, and outside again; the rain stays outside. */
const tunnel: SoundTake = {
  seconds: 10,
  async start(audio) {
    await fitEngine(audio, 'aero');
    return ({ time }) => {
      // Goes from 0 to 1 between 2.5 and 3.5 s and back between 7 and 8 s. The rain gets the rest,
      // so the two crossfade.
      const inside = smoothstep(2.5, 3.5, time) * (1 - smoothstep(7, 8, time));
      setTunnel(audio, inside);
      setRain(audio, 1 - inside);
      // In each beat of 1.25 s the revs are forced up for 0.3 s and released for 0.1 s, then the
      // engine is silent for 0.85 s.
      updateSound(audio, { ...cruising(20), rpmOverride: time % 1.25 < 0.3 ? 0.9 : null, mute: time % 1.25 > 0.4 });
    };
  },
};

/** A lap of twelve seconds: radar, two cruisers closing in, a helicopter, a near miss, nitro, a bump and the escape. */
export function playPursuit(audio: SoundEngine): PlayFrame {
  const cruisers = [
    otherCar('pol:1', POLICE_ENGINE_SOUND, -3, 0, 60),
    otherCar('pol:2', POLICE_ENGINE_SOUND, 3, 0, 66),
  ];
  // This object, `frame` and the cruisers are made once for each call of playPursuit and changed
  // in place, so two takes share no state.
  const heli = { level: 0, pan: 0, cutoffHz: 4000, rate: 1, slap: 0.4 };
  const frame = cruising(0);
  return ({ time: total, dt }: TakeFrame) => {
    const time = total % 12;
    // The frame's own `at` counts from the start of the take. This one counts within the lap, so
    // the cues sound again if a take runs longer than twelve seconds.
    const at = (seconds: number) => time <= seconds && seconds < time + dt;
    // A parabola with its lowest point at 6 s: 6 m there and 132 m at both ends of the lap, so the
    // cruisers do not jump when it starts over.
    const gapM = 6 + 3.5 * (time - 6) ** 2;
    frame.speed = 48 + 2.5 * time;
    frame.boosting = time > 7 && time < 9.5;
    // Taken before drive, so these are the revs of the frame before.
    frame.spool = audio.gauge.rpm;
    drive(audio, frame);
    cruisers[0].z = gapM;
    cruisers[1].z = gapM + 15;
    setOthers(audio, cruisers, dt);
    setSiren(audio, time > 1.5 && time < 10.5, 1 - gapM / 170, -0.4);
    // The sine is negative until 3 s and again from about 10.5 s, and the clamp keeps the
    // helicopter silent then. It is loudest near 6.8 s.
    heli.level = 0.2 * clamp(Math.sin((time - 3) / 2.4), 0, 1);
    heli.pan = Math.sin(time);
    setHeli(audio, 0, heli);
    setTireSlip(audio, time > 5.6 && time < 6.4 ? 1 : 0);
    if (at(0.3)) cues.playDetectorAlert(audio);
    if (at(0.8) || at(1.1)) cues.playDetector(audio, 'Ka', 0.8);
    // Time lies at or just before the second that `at` asks for, so it is rounded to give exactly
    // 3 and then 4. The side changes between the two.
    if (at(3) || at(4)) cues.playNearMiss(audio, time < 3.5 ? 1 : -1, Math.round(time));
    if (at(6)) cues.playBreak(audio);
    if (at(9.5)) playTurboStyle(audio, 'real', 1, 1.8);
    if (at(9.7)) playPop(audio, 1, 'hard');
    if (at(10.8)) cues.playEscape(audio);
  };
}

/** Everything at once with every slider at its end. */
const loudest: SoundTake = {
  seconds: 4,
  async start(audio) {
    const profile = ENGINE_SOUNDS.perua;
    await fitEngine(audio, 'perua');
    setVolume(audio, 1);
    for (const bus of SOUND_BUSES) setMix(audio, bus, 100);
    // The place is part of the key, which keeps the four cars apart though they share one profile.
    const pack = [-2, -1, 1, 2].map((x) => ({ ...otherCar(`rival:${x}`, profile, x, 0, 95), boosting: true }));
    return ({ time, dt, at }) => {
      // The nitro goes out for the last fifth of each second, so its start is heard again and
      // again.
      updateSound(audio, { ...cruising(105), boosting: time % 1 < 0.8, scraping: true, rumble: true, spool: 1 });
      setOthers(audio, pack, dt);
      setTunnel(audio, 1);
      setRain(audio, 1);
      setSiren(audio, true, 1, 0);
      setTireSlip(audio, 1);
      for (const slot of [0, 1]) setHeli(audio, slot, { level: 1, pan: 0, cutoffHz: 16000, rate: 1, slap: 1 });
      // The single shots fall together at 1 and 2.5 s; what stands above runs in every frame.
      if (!at(1) && !at(2.5)) return;
      for (const cue of [cues.playCrash, cues.playBreak, cues.playBusted]) cue(audio);
      cues.playHornAt(audio, 'truck');
      playPop(audio, 1, 'hard');
      playTurboStyle(audio, 'ks', 1);
    };
  },
};

/**
 * The position is the second at which a cue sounds, and the take's length follows from the count:
 * twelve cues make 12.5 s.
 */
const CUE_ROLL: readonly ((audio: SoundEngine) => void)[] = [
  (audio) => cues.playCountdown(audio, false),
  (audio) => cues.playCountdown(audio, true),
  cues.playBoostStart,
  (audio) => cues.playNearMiss(audio, 1, 3),
  (audio) => cues.playRivalPass(audio, -1),
  (audio) => cues.playBump(audio, 1, 0.1, 1),
  (audio) => cues.playHornAt(audio, 'std'),
  (audio) => cues.playHornAt(audio, 'duck'),
  cues.playBreak,
  cues.playBusted,
  cues.playEscape,
  cues.playCrash,
];

/** One cue a second. */
const cueRoll: SoundTake = {
  seconds: CUE_ROLL.length + 0.5,
  start: (audio) => {
    // The cue at index 3 starts at 3.1 s. In most frames none is due, and find answers undefined.
    return ({ at }) => CUE_ROLL.find((_, second) => at(second + 0.1))?.(audio);
  },
};

/**
 * MUSIC_TAKES starts `loudest` from here by its key and runs it for longer than its own four
 * seconds.
 */
export const RACE_TAKES: Readonly<Record<string, SoundTake>> = {
  i4: throughTheGears('falke12'),
  i6: throughTheGears('falke'),
  flat6: throughTheGears('aero'),
  v8cross: throughTheGears('stallion'),
  v8flat: throughTheGears('fulmine'),
  v10: throughTheGears('vento'),
  bareShifts: throughTheGears('falke', false),
  v8Kit,
  liftOff,
  soundParts,
  passBy,
  tunnel,
  pursuit: { seconds: 12, start: playPursuit },
  loudest,
  cues: cueRoll,
};
