/** In the lobby of a player who is alone: ranked duels bring more with a friend. */
import { elById, setShown } from '@/base/dom/elements';
import { redraw } from '@/base/dom/redraw';
import { bannerHtml } from '@/lobby/home/menuBanner';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { DUO_BONUS } from '../duel/duelPromises';

registerTexts({
  'rk.duo.long': 'Jogue DUO com seu amigo',
  'rk.duo.go': 'Chamar',
});
// DUO_BONUS fills {percent} in all three texts here, so `set` can read them without values and the
// promised bonus is written in one place.
registerTexts(
  {
    'rk.duo.aria': 'Jogue DUO com seu amigo e ganhe {percent}% a mais de PR na Ranqueada. Chamar um amigo',
    'rk.duo.short': 'DUO: +{percent}% de PR',
    'rk.duo.sub': 'Vença a Ranqueada em grupo e ganhe {percent}% a mais de PR. Convide ele!',
  },
  DUO_BONUS,
);

export class DuoBanner {
  private readonly el = Object.assign(document.createElement('button'), {
    id: 'duo-banner',
    type: 'button',
    className: 'ev-banner hidden',
  });

  constructor(onCall: () => void) {
    this.el.addEventListener('click', onCall);
  }

  /**
   * May be called again and again: RankedLobby does so at each repaint. The words are read anew
   * each time the banner is shown, which is how a change of language reaches it.
   */
  set(isShown: boolean): void {
    setShown(this.el, isShown);
    if (!isShown) return;
    // The button enters the page the first time it is shown, so 'menu-list' need not exist before
    // that. Later calls find it connected and leave it where it is.
    if (!this.el.isConnected) elById('menu-list').before(this.el);
    this.el.ariaLabel = tr('rk.duo.aria');
    // The names on the left must keep the order of the list on the right.
    const [long, short, sub, go] = (['long', 'short', 'sub', 'go'] as const).map((part) => tr(`rk.duo.${part}`));
    redraw(this.el, bannerHtml({ icon: icon('group'), long, short, sub, go }));
  }
}
