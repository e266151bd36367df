/** Where the legal pages are. In an app the game does not run from the site, so there a link needs the full address. */
import { inAppShell } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';

function legalPageUrl(page: string): string {
  return inAppShell() ? siteUrl(page) : `./${page}`;
}

/** The sections that the game links to. */
type TermsSection = '#comunidade' | '#criadores' | '#competicoes';

export function termsPageUrl(section: TermsSection | '' = ''): string {
  return legalPageUrl(`termos.html${section}`);
}

export function privacyPageUrl(): string {
  return legalPageUrl('privacidade.html');
}
