/**
 * The streamer's panel: what still lies between the game and a live, from the right to play one to the bridge on the
 * streamer's computer, and the start of the run. It makes the runtime that such a run needs.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClickIn } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { MINUTE_MS } from '@/base/durations';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { siteUrl } from '@/shell/siteLinks';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { bridgeLink, overlayLink, PAIRING_CODE_MS } from '@/site/stream/streamProtocol';
import { LiveRuntime } from './LiveRuntime';
import markup from './streamerPanel.lazy.html?raw';
import './streamerPanel.lazy.css';

registerTexts({
  'stream.access': 'Acesso',
  'stream.loading': 'Conferindo a sua conta…',
  'stream.byTeam': 'Liberado pela equipe',
  'stream.byFollowers': 'Liberado com {n} seguidores',
  'stream.fewFollowers':
    'O TikTok mostrou {n} seguidores. A liberação automática pede {min}; a equipe também pode liberar.',
  'stream.checkFirst': 'Quem tem {min} seguidores no TikTok entra na hora. A equipe também pode liberar.',
  'stream.check': 'Verificar seguidores',
  'stream.unlink': 'Desvincular TikTok',
  'stream.link': 'Conexão',
  'stream.linkFirst': 'A ponte roda no computador da live e traz os presentes para o jogo.',
  'stream.pair': 'Conectar a live',
  'stream.copyBridge': 'Copiar link da ponte',
  'stream.unpair': 'Desconectar a ponte',
  'stream.end.bridge': 'Ponte',
  'stream.end.overlay': 'Overlay',
  'stream.elsewhere': 'O jogo está aberto em outra aba, que ficou com a live.',
  'stream.overlay': 'Overlay para o OBS',
  'stream.overlayHow': 'Alertas, meta e top da live por cima da imagem. Não mostre este link.',
  'stream.copyOverlay': 'Copiar link do overlay',
  'stream.copied': 'Link copiado.',
  'stream.notCopied': 'O navegador não deixou copiar.',
  'stream.close': 'Voltar',
  'stream.finish': 'Encerrar sessão',
  'stream.start': 'Começar corrida Live',
});
// The minutes come from the constant by which StreamSession times the code out, so what the
// streamer reads and the timer cannot drift apart.
registerTexts(
  { 'stream.codeHow': 'Digite este código na ponte, no computador da live. Vale {min} minutos e serve uma vez.' },
  { min: PAIRING_CODE_MS / MINUTE_MS },
);

/** What the buttons do. They answer what the streamer should read about it, or the empty text. */
const ACTIONS = {
  close({ root }) {
    closeDialog(root);
    return '';
  },
  // Answers the empty text even when start() refuses, so a refused start shows no message.
  start(panel) {
    panel.start();
    return '';
  },
  check: ({ session }) => session.check(),
  unlink: ({ session }) => session.unlink(),
  pair: ({ session }) => session.pair(),
  unpair: ({ session }) => session.unpair(),
  finish: ({ session }) => session.end(),
  // linkRow offers this button only beside a code. The link takes the code as the server gave it,
  // without the gap that linkRow shows in the middle.
  copyBridge: ({ session }) => copy(bridgeLink(siteUrl(''), session.code ?? '')),
  // The key of the overlay is part of the standing's session and not a field of StreamSession. Its
  // button is drawn only while a session is open.
  copyOverlay({ session: { standing } }) {
    const { sid = '', overlay = '' } = standing?.session ?? {};
    return copy(overlayLink(siteUrl(''), sid, overlay));
  },
} satisfies Record<string, (panel: StreamerPanel) => Promise<string> | string>;
/**
 * Derived from the keys of ACTIONS, which "satisfies" keeps exact, so button() cannot name an
 * action that nothing handles. A new action also needs a text called 'stream.' plus its name,
 * since button() builds its label from that.
 */
type Action = keyof typeof ACTIONS;

export class StreamerPanel {
  readonly root = mountMarkup(markup);
  private readonly runtime: LiveRuntime;

  /**
   * The runtime has to exist before the session is touched, because the getter reads it from
   * there. StreamerMode finds the same runtime through game.streamer.rt, and its begin() makes no
   * run a live without it.
   */
  constructor(private readonly game: Game) {
    this.runtime = new LiveRuntime(game);
    this.session.onChange = () => this.paint();
    game.streamer.rt = this.runtime;
    onClickIn(this.root, 'button', (button) => void this.act(button));
  }

  get session() {
    return this.runtime.session;
  }

  /**
   * Paints first with what is already known, which is the loading text while there is no standing,
   * and asks the server afterwards. A good reply repaints through onChange. A failed one changes
   * no row, and only its error appears in the message line.
   */
  async open(): Promise<void> {
    if (!canStart(this.game)) return;
    const close = () => closeDialog(this.root);
    setText(elById('stream-msg'), '');
    this.paint();
    openDialog(this.root, { onEscape: close, onBackdrop: close });
    setText(elById('stream-msg'), await this.session.refresh());
  }

  /**
   * The order of the checks matters: releasePlayer is called only once the other two have passed.
   * The mode has to be armed before startMode, because StreamerMode.begin() reads that flag to
   * decide whether the run is a live.
   */
  start(): void {
    if (!canStart(this.game) || !this.runtime.ready || !releasePlayer(this.game)) return;
    this.game.streamer.armed = true;
    closeDialog(this.root);
    this.game.commands.startMode('classic');
  }

  /** After every change of the account. */
  followAccount(): void {
    // The session answers true only when it held a standing for another token. It has dropped that
    // standing and hung up by then, so the dialog closes on rows that are already emptied.
    if (this.session.followAccount()) closeDialog(this.root);
  }

  /**
   * The button stays disabled until its action has answered, so a second click cannot send the
   * same request twice. The answer replaces the message in any case, and an empty one wipes what
   * an earlier action left there.
   */
  private async act(button: HTMLButtonElement): Promise<void> {
    button.disabled = true;
    const message = await ACTIONS[button.dataset.act as Action](this);
    button.disabled = false;
    setText(elById('stream-msg'), message);
  }

  /**
   * Runs on every change of the session, also while the dialog is closed. Each row depends on the
   * step before it: the bridge needs an unlocked account, while the overlay row and the buttons to
   * finish and to start need an open session.
   */
  private paint(): void {
    const { session } = this;
    // What unlocked holds is the ground for the access, such as 'team', and not a flag, so it is
    // turned into a boolean before it decides about the row.
    const isUnlocked = Boolean(session.standing?.unlocked);
    redraw(
      elById('stream-rows'),
      html`${accessRow(session)}${isUnlocked && linkRow(session)}${session.isOpen && overlayRow()}`,
    );
    redraw(
      elById('stream-acts'),
      html`${button('close', 'ghost')}${session.isOpen && html`${button('finish', 'btn')}${button('start', 'primary chev')}`}`,
    );
  }
}

type Session = LiveRuntime['session'];

/**
 * Asked when the panel opens and again at the start, since the game may have moved on or found an
 * online match in between.
 */
function canStart({ state, online }: Game): boolean {
  return isBetweenRuns(state) && !online.match;
}

async function copy(link: string): Promise<string> {
  return tr((await copyText(link)) ? 'stream.copied' : 'stream.notCopied');
}

/**
 * The action's name gives the id, the data-act that act() looks up, and the label: 'pair' becomes
 * stream-do-pair with the text of 'stream.pair'.
 */
const button = (act: Action, look: string): Markup =>
  html`<button type="button" id="stream-do-${act}" class="${look}" data-act="${act}">${tr(`stream.${act}`)}</button>`;

const row = (title: string, note: Markup | string, actions: Markup): Markup =>
  html`<div class="setting"><span>${title}<small>${note}</small></span><div>${actions}</div></div>`;

/**
 * The check is offered only while the account is still locked and the server allows one. Unlinking
 * depends on the link alone, so it remains after the unlocking.
 */
function accessRow({ standing }: Session): Markup {
  if (!standing) return row(tr('stream.access'), tr('stream.loading'), html``);
  const { unlocked, linked, canCheck } = standing;
  const isAsked = canCheck && !unlocked;
  const actions = html`${isAsked && button('check', 'primary')}${linked && button('unlink', 'btn')}`;
  return row(tr('stream.access'), accessText(standing), actions);
}

/**
 * A count of null means that no number is known, and asks for the check. A count of 0 is a real
 * result and is shown as too few. Any unlocking comes before both, so an account that the team let
 * in never reads that it lacks followers.
 */
function accessText({ unlocked, followers, min }: NonNullable<Session['standing']>): string {
  const [n, least] = [fmtNumber(followers ?? 0), fmtNumber(min)];
  if (unlocked === 'team') return tr('stream.byTeam');
  if (unlocked) return tr('stream.byFollowers', { n });
  return followers === null ? tr('stream.checkFirst', { min: least }) : tr('stream.fewFollowers', { n, min: least });
}

/**
 * The bridge decides first, then a waiting code, and only without either is there a button to
 * pair. A code such as ABCD1234 is shown as "ABCD 1234", and translate="no" keeps a browser's
 * translation from altering it. Pairing is the primary button only without a session, since the
 * start takes that look afterwards. A session taken over by another tab is no longer open, so its
 * note stands without lamps.
 */
function linkRow({ code, ends, isOpen, isElsewhere }: Session): Markup {
  const lamp = (name: string, isOn: boolean) => html`<span class="${isOn && 'live'}">${name}</span>`;
  const lamps = html`<span class="stream-ends">${lamp(tr('stream.end.bridge'), ends.bridge)}${lamp('TikFinity', ends.tf)}${lamp(tr('stream.end.overlay'), ends.overlays > 0)}</span>`;
  const note = isElsewhere ? tr('stream.elsewhere') : tr(code ? 'stream.codeHow' : 'stream.linkFirst');
  const actions = ends.bridge
    ? button('unpair', 'btn')
    : code
      ? html`<b class="plate" id="stream-code" translate="no"><b>${code.slice(0, 4)} ${code.slice(4)}</b></b>${button('copyBridge', 'btn')}`
      : button('pair', isOpen ? 'btn' : 'primary');
  return row(tr('stream.link'), html`${note}${isOpen && lamps}`, actions);
}

const overlayRow = (): Markup => row(tr('stream.overlay'), tr('stream.overlayHow'), button('copyOverlay', 'btn'));
