/** Where the legal pages are. In an app the game does not run from the site, so there a link needs the full address. */
import { inAppShell } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';

function legalPageUrl(page: string): string {
  return inAppShell() ? siteUrl(page) : `./${page}`;
}

/** @param fragment a section, with its "#" */
export function termsPageUrl(fragment = ''): string {
  return legalPageUrl(`termos.html${fragment}`);
}

export function privacyPageUrl(): string {
  return legalPageUrl('privacidade.html');
}
