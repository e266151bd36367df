/** What the rest of the game shows of the party: how many are in it, and what has just become of it. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { squadSizeWord } from '../squad/squadModes';

registerTexts({
  'soc.party.toast': '<strong>Grupo</strong> · {text}',
  'lobby.squadAria': 'Seu grupo: {nomes}. Abrir o lobby do grupo',
  'lobby.squadAriaNone': 'Grupo: jogar com amigos',
});

/** On every button that leads to the party. */
export function paintPartyCount({ state, online }: Game['party']): void {
  const players = online.length;
  const size = switchOn('squad') ? squadSizeWord(players).toUpperCase() : `${players}/${state?.max}`;
  for (const count of document.querySelectorAll('.party-count')) {
    setShown(count, players > 1);
    setText(count, players > 1 ? size : '');
  }
  const nomes = state?.members.map(({ name }) => name).join(', ') ?? '';
  elById('btn-squad').ariaLabel = players > 1 ? tr('lobby.squadAria', { nomes }) : tr('lobby.squadAriaNone');
}

/** On the party's own screen while that is open, and otherwise over whatever is. */
export function tellOfParty({ screens, hud }: Game, text: string, tone: 'note' | 'bad' = 'note'): void {
  if (!screens.party.inst?.say(text, tone)) showToast(hud, trHtml('soc.party.toast', { text }));
}
