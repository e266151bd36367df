/** Which of the game's app shells the page runs in, if any. The shells put their marks in the user agent. */
import { deviceNavigator, isIosDevice, mediaMatches, userAgent } from './device';

/** Inside one of the phone apps. */
export function inAppShell(): boolean {
  return userAgent().includes('CorvenaApp');
}

export function isIosApp(): boolean {
  return userAgent().includes('CorvenaIOS');
}

export function isAndroidApp(): boolean {
  return inAppShell() && !isIosApp();
}

export function isPlayBuild(): boolean {
  return userAgent().includes('CorvenaPlay');
}

/** Installed from a store, unlike the Android package that is downloaded directly. */
export function isStoreBuild(): boolean {
  return isPlayBuild() || isIosApp();
}

export function storeName(): 'App Store' | 'Play Store' | '' {
  if (isIosApp()) return 'App Store';
  return isPlayBuild() ? 'Play Store' : '';
}

/** An iOS browser tab, which can fill the screen only once the game is added to the home screen. */
export function needsIosInstall(): boolean {
  if (!isIosDevice() || inAppShell()) return false;
  const installed =
    deviceNavigator().standalone === true ||
    mediaMatches('(display-mode: fullscreen)') ||
    mediaMatches('(display-mode: standalone)');
  return !installed && !document.fullscreenEnabled;
}
