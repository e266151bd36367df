/** The server's word on the live-stream mode: whether there is one, where, and by which rules its runs are driven. */
import { Listeners } from '@/base/collections/Listeners';
import { asRecord, keysOf } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { removeKey } from '@/base/storage';
import { isAndroidApp, isIosApp } from '@/shell/appShell';
import { devOverride } from '@/shell/launch/devParams';
import { readTrusted, writeStamped } from '@/shell/launch/trustedRecords';

const KEY = 'corvena.streamerKeys';

/** Each with its member of the launch object. */
const MEMBERS = {
  on: 'streamer',
  android: 'streamerAndroid',
  ios: 'streamerIos',
  segue: 'streamerSegue',
  procurado: 'streamerProcurado',
} as const;
type StreamerFlags = Readonly<Record<keyof typeof MEMBERS, boolean>>;

const changes = new Listeners();
let held: StreamerFlags | null = null;

function flagsBy(isOn: (flag: keyof typeof MEMBERS) => boolean): StreamerFlags {
  return {
    on: isOn('on'),
    android: isOn('android'),
    ios: isOn('ios'),
    segue: isOn('segue'),
    procurado: isOn('procurado'),
  };
}

function flags(): StreamerFlags {
  if (held) return held;
  const stored = asRecord(readTrusted(KEY).v);
  held = flagsBy((flag) => stored[flag] === true);
  return held;
}

export function applyStreamerFlags(launch: LaunchAnswer): void {
  const before = flags();
  const now = flagsBy((flag) => launch[MEMBERS[flag]] === true);
  held = now;
  if (now.on) writeStamped(KEY, { v: now });
  else removeKey(KEY);
  if (keysOf(now).some((flag) => now[flag] !== before[flag])) changes.tell();
}

/** Called when any of them has changed. */
export function onStreamerFlags(listener: () => void): void {
  changes.add(listener);
}

/** The mode is offered here. Each app store has to allow it for itself. */
export function streamerAvailable(): boolean {
  const { on, ios, android } = flags();
  const isOffered = on && (ios || !isIosApp()) && (android || !isAndroidApp());
  return devOverride('streamer') ?? isOffered;
}

/** Its runs have lives, and police who want the streamer in particular. */
export function streamerProcuradoOn(): boolean {
  return flags().procurado;
}
