/** The settings row in which the player picks music files to hear in place of the game's. */
import { setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { type MusicMixer, refreshExternal, setExternal } from './MusicMixer';
import { MyTracksPlayer } from './MyTracksPlayer';

// Runs as the module loads, so the texts are there before a row is drawn.
registerTexts({
  'cfg.mt.title': 'Minhas músicas',
  'cfg.mt.desc':
    'Escolha músicas salvas no seu aparelho para tocar no lugar da trilha do jogo, uma depois da outra. Elas ficam só aqui: nada é enviado e a lista some quando você fecha o jogo.',
  'cfg.mt.now': 'Tocando: <b>{nome}</b> · {qtd} na lista',
  'cfg.mt.pick': 'Escolher',
  'cfg.mt.next': 'Próxima',
  'cfg.mt.clear': 'Tirar',
  'cfg.mt.none': '<strong>Minhas músicas</strong> · nenhum arquivo de áudio escolhido',
  'cfg.mt.added': {
    one: '<strong>Minhas músicas</strong> · {n} música na lista',
    other: '<strong>Minhas músicas</strong> · {n} músicas na lista',
  },
});

type Toast = (message: Markup) => void;

/**
 * The row outlives its switch: once made, it is only hidden and emptied. It shares one player with
 * the mixer, and passes refresh() to that player as its callback.
 */
class MyTracksRow {
  readonly root = Object.assign(document.createElement('div'), { id: 'my-tracks', className: 'setting' });
  private readonly label = document.createElement('span');
  /**
   * Out of sight, and opened through the pick button. `accept` is a hint that the user can
   * override, so takePick() goes by the count that set() returns.
   */
  private readonly chooser = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: 'audio/*',
    multiple: true,
    hidden: true,
  });
  /**
   * Each name is also the button's `data-mt` and the end of its text's key, so the three must stay
   * in step. The handlers look up `player` when pressed, since it is null before the first pick.
   */
  private readonly buttons = {
    pick: rowButton('pick', () => this.chooser.click()),
    next: rowButton('next', () => this.player?.skip()),
    clear: rowButton('clear', () => this.empty()),
  };
  /** Made at the first pick. */
  private player: MyTracksPlayer | null = null;

  constructor(
    private readonly music: MusicMixer,
    private readonly toast: Toast,
  ) {
    const acts = Object.assign(document.createElement('div'), { className: 'acts' });
    acts.append(...Object.values(this.buttons));
    this.root.append(this.label, acts, this.chooser);
    this.chooser.addEventListener('change', () => this.takePick());
    this.refresh();
    onLangChange(() => this.refresh());
  }

  /**
   * Does nothing without an active player, so followSwitch() may call it at every announcement
   * while the switch is off.
   */
  empty(): void {
    if (!this.player?.active) return;
    this.player.clear();
    refreshExternal(this.music);
  }

  private takePick(): void {
    this.player ??= new MyTracksPlayer(() => this.refresh());
    setExternal(this.music, this.player);
    // Must read the chosen files before the chooser is emptied, which drops them. `n` counts those
    // taken; at 0 the mixer is not refreshed and the message says that no audio was chosen.
    const n = this.player.set(this.chooser.files ?? []);
    // Or picking the same files again would be no change.
    this.chooser.value = '';
    if (n > 0) refreshExternal(this.music);
    this.toast(n > 0 ? trHtml('cfg.mt.added', { n }) : trHtml('cfg.mt.none'));
  }

  /**
   * Redraws all the row's words, so one method answers both a change of language and the player's
   * callback.
   */
  private refresh(): void {
    const { player, buttons } = this;
    const now = player?.active && trHtml('cfg.mt.now', { nome: player.current, qtd: player.count });
    setHtml(
      this.label,
      html`${tr('cfg.mt.title')}<small>${tr('cfg.mt.desc')}</small><small id="my-tracks-now">${now}</small>`,
    );
    for (const action of keysOf(buttons)) buttons[action].textContent = tr(`cfg.mt.${action}`);
    buttons.next.disabled = buttons.clear.disabled = !player?.active;
  }
}

function rowButton(action: string, onPress: () => void): HTMLButtonElement {
  // The type keeps a press from submitting a form around the row.
  const button = Object.assign(document.createElement('button'), { type: 'button', className: 'btn' });
  button.dataset.mt = action;
  button.addEventListener('click', onPress);
  return button;
}

/** Puts the row into `parent`, and keeps it there for as long as the server's switch is on. */
export function mountMyTracks(parent: Element, music: MusicMixer, toast: Toast): void {
  // Stays null until the switch is first on; after that the same row is shown and hidden.
  let row: MyTracksRow | null = null;
  const followSwitch = (): void => {
    const on = switchOn('minhaMusica');
    if (on && !row) {
      row = new MyTracksRow(music, toast);
      parent.append(row.root);
    }
    if (!row) return;
    setShown(row.root, on);
    if (!on) row.empty();
  };
  followSwitch();
  onLaunchFlags(followSwitch);
}
