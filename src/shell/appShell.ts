/** Which of the game's app shells the page runs in, if any. The shells put their marks in the user agent. */
import { deviceNavigator, isIosDevice, mediaMatches, userAgent } from './device';

const SOCIAL_APPS = /BytedanceWebview|musical_ly|TikTok|trill|Kwai|Instagram|FBAN|FBAV|FB_IAB|Line\/|Snapchat|Twitter/i;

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

/** The browser inside somebody else's app, where Google refuses to sign in and nothing can be downloaded. */
export function inAppBrowser(): boolean {
  const agent = userAgent();
  return SOCIAL_APPS.test(agent) || (/Android/i.test(agent) && agent.includes('; wv)') && !inAppShell());
}
