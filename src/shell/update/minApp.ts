/** The oldest builds of the phone apps that the server still plays with, and whether this one is among them. */
import { asRecord, oneOf } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { isIosApp, isPlayBuild } from '@/shell/appShell';
import { BUILD_TAG } from '@/shell/buildSettings';

const CHANNELS = ['play', 'apk', 'ios'] as const;
type Channel = (typeof CHANNELS)[number];

export interface AppVersionInfo {
  channel: Channel;
  /** The build of the app around the game; null when it does not tell. */
  nativeCode: number | null;
  /** When the game inside it was built, in ms; 0 when that is unknown. */
  gameSeq: number;
}

/** A native version code for each channel, and a build time for the bundle that comes over the air. */
let minimums: Partial<Record<Channel | 'ota', number>> = {};

const positiveWhole = (value: unknown): number | null =>
  Number.isSafeInteger(value) && Number(value) > 0 ? Number(value) : null;

export function takeMinApp(launch: LaunchAnswer): void {
  const asked = asRecord(launch.minApp);
  minimums = Object.fromEntries([...CHANNELS, 'ota'].map((name) => [name, positiveWhole(asked[name]) ?? 0]));
}

/** From what the update plugin says about the app. The iPhone's version code comes as text. */
export function appVersionFrom(pluginInfo: unknown, bundleCode = 0): AppVersionInfo {
  const { channel: told, versionCode } = asRecord(pluginInfo);
  const channel = oneOf(told, CHANNELS, isIosApp() ? 'ios' : isPlayBuild() ? 'play' : 'apk');
  const iosCode = String(versionCode).trim();
  const nativeCode =
    channel === 'ios'
      ? positiveWhole(/^\d{1,12}$/.test(iosCode) && Number(iosCode))
      : (positiveWhole(versionCode) ?? positiveWhole(bundleCode));
  return { channel, nativeCode, gameSeq: BUILD_TAG === 'dev' ? 0 : Number.parseInt(BUILD_TAG, 36) || 0 };
}

/** Where an outdated app must get its update. A build that is not known is let through. */
export function requiredUpdate({ channel, nativeCode, gameSeq }: AppVersionInfo): 'store' | 'ota' | null {
  if (nativeCode !== null && nativeCode < (minimums[channel] ?? 0)) return 'store';
  return gameSeq > 0 && gameSeq < (minimums.ota ?? 0) ? 'ota' : null;
}
