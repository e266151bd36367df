/** The line above the menu's buttons that says what is special about tonight's sky. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { NightChoice } from '@/scenery/sky/nightCalendar';
import { EVENT_NIGHTS, NIGHT_SKIES } from '@/scenery/sky/skyThemes';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'night.special': 'Noite especial',
  'night.today': 'Céu de hoje',
});

/** The skies of the small hours are left to be discovered, and an event speaks for its own. */
export function showNightNote({ kind, why }: NightChoice, eventTheme: string): void {
  const note = elById('night-note');
  const untold = !kind || why === 'madrugada' || (why !== 'painel' && kind === EVENT_NIGHTS.get(eventTheme));
  setShown(note, !untold);
  if (untold) return;
  const lead = `${why === 'especial' ? tr('night.special') : tr('night.today')}:`;
  const { name } = NIGHT_SKIES[kind];
  setText(elById('night-note-lead'), lead);
  setText(elById('night-note-name'), name);
  note.title = `${lead} ${name}`;
}
