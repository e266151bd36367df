/** Addresses outside the game's page. They are settings of the build, and a link whose address is unset is not shown. */
import { httpBase } from './buildSettings';

/** The community's invitation. */
export const DISCORD_URL: string = import.meta.env?.VITE_DISCORD_URL ?? '';

/** Where a partner creator sees what the code has earned. */
export const CREATOR_PANEL_URL: string = import.meta.env?.VITE_CREATOR_PANEL_URL ?? '';

/** The site's own shop, which also takes Pix. */
export const SITE_SHOP_URL: string = import.meta.env?.VITE_SITE_SHOP_URL ?? '';

const SITE_URL: string | undefined = import.meta.env?.VITE_SITE_URL;

/** The full address of a page of the game's site, which is the game's own server unless the build names another. */
export function siteUrl(path: string): string {
  return `${(SITE_URL || httpBase()).replace(/\/+$/, '')}/${path}`;
}
