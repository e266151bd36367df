/** Any element of the page opens a guide by carrying `data-play-guide` or `data-escape-guide`. */
import type { Game } from '@/core/Game';

export function installGuideLinks({ screens }: Game): void {
  document.addEventListener('click', (event) => {
    if (!(event.target instanceof Element)) return;
    const link = event.target.closest<HTMLElement>('[data-play-guide], [data-escape-guide]');
    if (!link) return;
    event.preventDefault();
    if (link.hasAttribute('data-play-guide')) void screens.guides.ui.openPlayGuide(link);
    else void screens.guides.ui.openEscapeGuide(link);
  });
}
