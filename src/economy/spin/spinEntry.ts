/** The lobby's way to the prizes: those for merit, or the wheel while the server has merit switched off. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showScreen } from '@/hud/Hud';
import { switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { luckShown } from '../luckGate';

registerTexts({
  'giro.menuMerit': 'Prêmios de Mérito',
  'giro.menuSpin': 'Giro Corvena',
  'giro.note': 'Cones ganhos jogando · você escolhe',
  'giro.noteCones': { one: '{n} cone para trocar', other: '{n} cones para trocar' },
  'giro.oldNote': 'Grátis · giros ganhos jogando',
  'giro.oldNoteSpins': { one: '{n} giro grátis para girar', other: '{n} giros grátis para girar' },
});

/** The icon, the label and the two notes of each kind of prizes. */
const MERIT = { icon: '#i-cone', label: 'giro.menuMerit', none: 'giro.note', some: 'giro.noteCones' } as const;
const WHEEL = { icon: '#i-spin', label: 'giro.menuSpin', none: 'giro.oldNote', some: 'giro.oldNoteSpins' } as const;

export const spinPanel = ({ screens }: Game) => (switchOn('merito') ? screens.spin : screens.spinOld);

export function bindSpin(game: Game): void {
  onLangChange(() => paintSpinEntry(game));
  paintSpinEntry(game);
}

/** From the menu. */
export async function openSpin(game: Game): Promise<void> {
  const { hud } = game;
  const from = hud.current;
  const panel = await spinPanel(game).fetch();
  if (!panel || hud.current !== from || game.state !== 'menu' || !luckShown()) return;
  showScreen(hud, 'spin');
  panel.open();
}

/** The player, or one of the server's switches, has changed. */
export function followSpins(game: Game): void {
  const { hud, screens } = game;
  paintSpinEntry(game);
  const isOpen = spinPanel(game).inst?.isOpen;
  if (hud.current === 'spin' && (!luckShown() || !isOpen)) showScreen(hud, 'menu');
  screens.spin.ui.refresh();
  screens.spinOld.ui.refresh();
}

function paintSpinEntry({ account }: Game): void {
  const words = switchOn('merito') ? MERIT : WHEEL;
  const entry = elById('btn-spin');
  const n = account.user?.tickets ?? 0;
  setShown(entry, luckShown());
  entry.querySelector('use')?.setAttribute('href', words.icon);
  setText(elById('menu-spin'), tr(words.label));
  setText(elById('menu-spin-note'), n > 0 ? tr(words.some, { n }) : tr(words.none));
}
