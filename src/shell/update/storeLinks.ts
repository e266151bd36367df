/**
 * Where the apps are had, and whether a newer one is out. The addresses are settings of the build: one that is not set
 * is empty, and nothing offers it.
 */
import { numberIn } from '@/base/fields';
import { inAppShell, isIosApp, isStoreBuild } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';
import { fetchFresh } from './freshFile';
import { nativeBuildCode } from './overTheAir';

export const APP_STORE_PAGE: string = import.meta.env?.VITE_APP_STORE_URL ?? '';
export const PLAY_PAGE: string = import.meta.env?.VITE_PLAY_URL ?? '';
/** The Android app outside the store. */
export const APK_LINK: string = import.meta.env?.VITE_APK_URL ?? '';
/** Our download page, which leads out of the browsers that can't open a store. */
export const ANDROID_PAGE = PLAY_PAGE && './baixar/';
/** Where each store's customers end the club's subscription. */
export const APPLE_SUBSCRIPTIONS_PAGE: string = import.meta.env?.VITE_APPLE_SUBSCRIPTIONS_URL ?? '';
export const PLAY_CLUB_PAGE: string = import.meta.env?.VITE_PLAY_CLUB_URL ?? '';
/** The installer of the Windows app. */
export const PC_SETUP_LINK: string = import.meta.env?.VITE_PC_SETUP_URL ?? '';

/** The game's page in the store's own app. */
export const PLAY_MARKET_LINK = PLAY_PAGE && `market://details?${PLAY_PAGE.split('?')[1] ?? ''}`;
export const STORE_PAGE = isIosApp() ? APP_STORE_PAGE : PLAY_PAGE;
export const APP_UPDATE_LINK = isStoreBuild() ? STORE_PAGE : APK_LINK;

/** The generation of apps that this game is made for. A higher one in `app.json` ends online play for them. */
const APP_COMPAT = 2;

let mandatory = false;

/** In an app: tells of a newer one, and whether this one is too old to play online. */
export async function checkStoreVersion(onNewer: (isMandatory: boolean) => void): Promise<void> {
  const newest = inAppShell() ? await fetchFresh(siteUrl('app.json')) : null;
  if (!newest) return;
  const installed = await nativeBuildCode();
  const told = (name: string): number => numberIn(newest[name], 0, Infinity, 0);
  const ownStore = isIosApp() ? 'ios' : 'play';
  mandatory = told('compat') > APP_COMPAT;
  if (mandatory || told(isStoreBuild() ? ownStore : 'code') > installed) onNewer(mandatory);
}

export function storeUpdateMandatory(): boolean {
  return mandatory;
}

/** The link that brings a friend along, for a query such as `sala=ABCD`. A store's app links only to its store. */
export function inviteLink(query: string): string {
  if (isStoreBuild()) return STORE_PAGE;
  return inAppShell() ? siteUrl(`?${query}`) : `${location.origin}${location.pathname}?${query}`;
}
