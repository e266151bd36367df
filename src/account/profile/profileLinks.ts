/** A player's name leads to that player's profile, wherever on the page it carries `data-profile`. */
import { html, type Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';

/** The attributes of a name that leads there. Inside another button it has only `data-profile`, for the mouse. */
export function leadsToProfile(name: string): Markup {
  return html`class="pf-link" role="button" tabindex="0" data-profile="${name}" translate="no"`;
}

/** Before any other listener: the name may stand in a row or a card that does something of its own. */
export function bindProfileLinks({ screens }: Game): void {
  const openProfile = (event: MouseEvent) => {
    const link = event.target instanceof Element ? event.target.closest<HTMLElement>('[data-profile]') : null;
    if (!link?.dataset.profile) return;
    event.preventDefault();
    event.stopPropagation();
    void screens.profile.ui.open(link.dataset.profile);
  };
  addEventListener('click', openProfile, true);
}
