/** The pause's way to report a bug while the race still stands behind it. */
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'roadmap.pauseBtn': 'Mandar bug',
  'roadmap.pauseAria': 'Mandar bug com o print da corrida',
});

/** The button joins the other extras when there are any. Alone it would open a column for itself. */
export function addPauseButton(game: Game, report: () => void): void {
  const pause = elById('pause');
  const panel = pause.querySelector('.panel') ?? pause;
  const extras = panel.querySelector('.pause-extra') ?? panel;
  const button = mountMarkup(
    html`<button type="button" class="cv-sec pause-bug" id="btn-pause-bug" aria-label="${tr('roadmap.pauseAria')}">
      ${icon('bug')}${tr('roadmap.pauseBtn')}</button>`,
    panel,
  );
  button.addEventListener('click', report);

  const place = (): void => {
    if (!isUnhidden(pause)) return;
    setShown(button, !game.online.timed);
    const hasCompany = [...extras.children].some((extra) => extra !== button && isUnhidden(extra));
    const home = hasCompany ? extras : panel;
    if (button.parentElement !== home) home.append(button);
  };
  const watcher = new MutationObserver(place);
  watcher.observe(pause, { attributeFilter: ['class'] });
  watcher.observe(extras, { childList: true, subtree: true, attributeFilter: ['class'] });
  place();
}
