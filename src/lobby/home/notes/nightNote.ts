/** The line above the menu's buttons that says what is special about tonight's sky. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { once } from '@/base/loading/once';
import type { NightChoice } from '@/scenery/sky/nightCalendar';
import { EVENT_NIGHTS, NIGHT_SKIES } from '@/scenery/sky/skyThemes';
import { dataText } from '@/shell/text/dataTexts';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'night.special': 'Noite especial',
  'night.today': 'Céu de hoje',
});

let repaint: () => void;
/** On a first visit the language arrives after the sky. */
const followLanguage = once(() => onLangChange(() => repaint()));

export function showNightNote(choice: NightChoice, eventTheme: string): void {
  repaint = () => paintNote(choice, eventTheme);
  repaint();
  followLanguage();
}

/** The skies of the small hours are left to be discovered, and an event speaks for its own. */
function paintNote({ kind, why }: NightChoice, eventTheme: string): void {
  const note = elById('night-note');
  const untold = !kind || why === 'madrugada' || (why !== 'painel' && kind === EVENT_NIGHTS.get(eventTheme));
  setShown(note, !untold);
  if (untold) return;
  const lead = `${why === 'especial' ? tr('night.special') : tr('night.today')}:`;
  const name = dataText(NIGHT_SKIES[kind].name);
  setText(elById('night-note-lead'), lead);
  setText(elById('night-note-name'), name);
  note.title = `${lead} ${name}`;
}
