/** What the start does about a failure: it goes on without a nicety, and says why when it cannot go on at all. */
import { userAgent } from '@/shell/device';
import { tr } from '@/shell/text/texts';
import './bootTexts';

/** The browsers inside social apps, which often lack WebGL. Their way out is a real browser. */
const IN_APP_BROWSER = /BytedanceWebview|musical_ly|TikTok|Instagram|FBAN|FBAV|FB_IAB/i;

/** Runs installers that the game can do without, in order. One that throws is logged and skipped. */
export function installOptional(...installers: (() => void)[]): void {
  for (const install of installers) {
    try {
      install();
    } catch (error) {
      console.warn(`[boot] skipped ${install.name || 'an installer'}`, error);
    }
  }
}

export function whyBootFailed(): string {
  return tr(IN_APP_BROWSER.test(userAgent()) ? 'boot.fatalInApp' : 'boot.fatalGl');
}

/** Covers the page for good, in place of the boot screen. */
export function fatalMessage(text: string): void {
  document.getElementById('boot')?.remove();
  const layer = document.createElement('div');
  layer.id = 'fatal';
  layer.setAttribute('role', 'alert');
  layer.textContent = text;
  const page = document.getElementById('app') ?? document.body;
  // Otherwise the keyboard could still reach the buttons under the message.
  for (const covered of page.children) covered.setAttribute('inert', '');
  page.append(layer);
}
