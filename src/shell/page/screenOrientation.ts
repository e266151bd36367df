/** Turns the screen of the phone apps. In a browser there is no such plugin and nothing happens. */
import { inAppShell, isAndroidApp } from '../appShell';
import { callPlugin, hasPlugin } from '../shellBridge';

const PLUGIN = 'CorvenaTela';

/** Only the Android app can let the screen follow the sensor. */
export function hasRotationPlugin(): boolean {
  return isAndroidApp() && hasPlugin(PLUGIN);
}

export function setScreenRotation(free: boolean): void {
  if (hasRotationPlugin()) void callPlugin(PLUGIN, 'setRotation', { free });
}

/** `v` is upright; anything else lies. Answers whether the shell did it. */
export async function setScreenOrientation(orientation: string): Promise<boolean> {
  if (!inAppShell() || !hasPlugin(PLUGIN)) return false;
  return (await callPlugin(PLUGIN, 'setOrientation', { o: orientation === 'v' ? 'v' : 'h' })).ok;
}
