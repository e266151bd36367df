/** The dialog in which a private room is created, or entered with its code and its password. */
import { fieldById, say } from '@/account/formControls';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, markActive, onClick, onSubmit, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { keysOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { modeName } from '@/online/modeTexts';
import { codeCharacters, parseRoomCode, ROOM_CODE_LENGTH } from '@/online/roomCode';
import { FREE_ROOM, ONLINE_GOAL, PRIVATE_ROOM, ROOM_PASSWORD } from '@/online/roomRules';
import type { RoomPrefs } from '@/online/screens/roomPrefs';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { enterFree, enterRace } from '../queueEntry';
import markup from './privateRoom.lazy.html?raw';
import '@/account/accountForms.lazy.css';
import './privateRoom.lazy.css';

// Lets the player create a private room or join one, in one dialog with two tabs. Each opening
// picks a tab, which clears the old error, fills in the texts and sets the focus. On submit the
// fields are checked: a bad one leaves the dialog open with a message, and good ones close it and
// go to enterFree or enterRace. The dialog only collects and checks; entering is left to those
// two.
registerTexts({
  'soc.priv.hint.free': 'Entra e sai a qualquer hora, com a sua turma.',
  'soc.priv.hint.survival': 'Todos largam juntos quando você mandar. Quem ficar por último vence.',
  'soc.priv.needPw': 'Digite a senha da sala.',
});
// The second argument fills the placeholders, so the names in braces must match the keys of the
// rules object. That way the texts follow the rules when a number changes.
registerTexts(
  { 'soc.priv.npc': 'Com {ownDrivers} pilotos NPC', 'soc.priv.npcNote': 'Sem NPC, cabem {places} amigos na sala.' },
  FREE_ROOM,
);
registerTexts(
  {
    'soc.priv.codeHint': '{letters} letras ou números',
    'soc.priv.badCode': 'Código inválido: são {letters} letras ou números.',
  },
  { letters: ROOM_CODE_LENGTH },
);
registerTexts(
  {
    'soc.priv.pwHint': '{min} a {max} letras ou números',
    'soc.priv.pwRule': 'A senha precisa ter de {min} a {max} letras ou números (sem espaço).',
  },
  ROOM_PASSWORD,
);
registerTexts(
  {
    'soc.priv.hint.classic':
      'Corrida até {metres} m: quem cruzar a chegada primeiro vence. Todos largam juntos quando você mandar.',
    'soc.priv.hint.finish': 'Corrida de {metres} m. Todos largam juntos quando você mandar.',
    'soc.priv.hint.racha':
      'Sem trânsito. Radares chamam a polícia. Nitro no vácuo e na recarga lenta. Corrida de {metres} m, todos largam juntos.',
  },
  ONLINE_GOAL,
);

type Tab = 'create' | 'join';

/** What stands beside the fields, by its element. */
const HINTS = {
  'priv-pw-hint': 'soc.priv.pwHint',
  'priv-npc-name': 'soc.priv.npc',
  'priv-npc-note': 'soc.priv.npcNote',
  'priv-code-hint': 'soc.priv.codeHint',
} as const;

export class PrivateRoomDialog {
  private readonly root = mountMarkup(markup);
  /**
   * The mode picked in this dialog. It starts from the online screen's choice but is not written
   * back to it.
   */
  private mode: RoomPrefs['mode'] = 'free';

  constructor(private readonly game: Game) {
    onClick('priv-close', () => this.close());
    for (const button of elById('priv-tabs').querySelectorAll('button')) {
      button.addEventListener('click', () => this.showTab(button.dataset.tab as Tab));
    }
    for (const button of elById('priv-modes').querySelectorAll('button')) {
      button.addEventListener('click', () => this.setMode(button.dataset.pmode as RoomPrefs['mode']));
    }
    const code = fieldById('priv-code');
    code.addEventListener('input', () => {
      // Cleans while the player types or pastes. A code set by openJoin fires no input event, so
      // join parses the field again for itself.
      code.value = codeCharacters(code.value).slice(0, ROOM_CODE_LENGTH);
    });
    onSubmit(elById('priv-create'), () => this.create());
    onSubmit(elById('priv-join'), () => this.join());
  }

  /** Opens the form with the mode that is chosen on the online screen. */
  openCreate(): void {
    // Done at every opening, so a mode picked here earlier gives way to the online screen's.
    this.setMode(this.game.queue.prefs.mode);
    this.open('create');
  }

  /** The message is the relay's, after a try that it refused. */
  openJoin({ code = '', message = '' } = {}): void {
    // Filled in before open, which looks at this field to choose the focus. Without a new code,
    // what was typed before stays.
    if (code) fieldById('priv-code').value = code;
    this.open('join');
    // Must follow open, since showing the tab clears the error line.
    say('priv-error', message, 'bad');
  }

  close(): void {
    closeDialog(this.root);
  }

  /** The rooms and passwords of one player are not for the next. */
  forgetPlayer(): void {
    for (const form of ['priv-create', 'priv-join']) elById<HTMLFormElement>(form).reset();
  }

  private open(tab: Tab): void {
    this.showTab(tab);
    for (const id of keysOf(HINTS)) setText(elById(id), tr(HINTS[id]));
    setShown(elById('priv-friends-row'), this.game.account.loggedIn);
    const close = () => this.close();
    // The first field that still needs typing: the password when creating, or when the code is
    // already there, and otherwise the code.
    const first = tab === 'create' ? 'priv-pw' : fieldById('priv-code').value ? 'priv-jpw' : 'priv-code';
    openDialog(this.root, { focus: elById(first), onEscape: close, onBackdrop: close });
  }

  private showTab(tab: Tab): void {
    for (const button of elById('priv-tabs').querySelectorAll('button')) markActive(button, button.dataset.tab === tab);
    for (const part of ['create', 'join']) {
      // The form and its submit button are separate elements, so both are switched.
      setShown(elById(`priv-${part}`), part === tab);
      setShown(elById(`priv-${part}-go`), part === tab);
    }
    say('priv-error');
  }

  private setMode(mode: RoomPrefs['mode']): void {
    // With its switch off, racha becomes free here, whereas the online form falls back to finish.
    this.mode = mode === 'racha' && !switchOn('racha') ? 'free' : mode;
    const isFree = this.mode === 'free';
    // Survival has two descriptions: with classico on it is a race to the finish line, otherwise
    // the last one left wins. The result picks the hint's key below, so each mode needs a text
    // under that prefix.
    const isClassic = this.mode === 'survival' && switchOn('classico');
    for (const button of elById('priv-modes').querySelectorAll('button')) {
      markActive(button, button.dataset.pmode === this.mode);
      if (button.dataset.pmode === 'survival') setText(button.children[0], modeName('survival'));
    }
    setText(elById('priv-goal'), tr('online.goal'));
    setShown(elById('priv-mode-racha'), switchOn('racha'));
    setShown(elById('priv-npc-row'), isFree);
    setShown(elById('priv-fine'), !isFree);
    setText(elById('priv-mode-hint'), tr(`soc.priv.hint.${isClassic ? 'classic' : this.mode}`));
  }

  private create(): void {
    // Spaces around the password are dropped, while one inside it fails the rule.
    const pw = fieldById('priv-pw').value.trim();
    if (!PRIVATE_ROOM.password.test(pw)) {
      say('priv-error', tr('soc.priv.pwRule'), 'bad');
      return;
    }
    const { game, mode } = this;
    // Removing the signs can bare a space at the edge, so the trim comes after it: '< Ana>'
    // becomes ' Ana' and then 'Ana'.
    const name = fieldById('priv-name').value.replace(/[<>&"'`]/g, '');
    // The friends box counts only with a login, because it may still be ticked while its row is
    // hidden.
    const room = {
      act: 'create',
      pw,
      name: name.trim().slice(0, PRIVATE_ROOM.longestName),
      npc: fieldById('priv-npc').checked,
      friends: game.account.loggedIn && fieldById('priv-friends').checked,
    } as const;
    this.close();
    // A free room needs no mode; the other modes are passed on together with the room.
    if (mode === 'free') enterFree(game, { priv: room });
    else enterRace(game, mode, room);
  }

  private join(): void {
    const room = parseRoomCode(fieldById('priv-code').value);
    const pw = fieldById('priv-jpw').value.trim();
    // The code is judged first: with both fields wrong, the player reads about the code.
    if (!room || !pw) {
      say('priv-error', tr(room ? 'soc.priv.needPw' : 'soc.priv.badCode'), 'bad');
      return;
    }
    this.close();
    // Goes through enterFree whatever the room plays, as this form knows its code but not its
    // mode.
    enterFree(this.game, { room, priv: { act: 'join', pw } });
  }
}
