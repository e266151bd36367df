/** The form through which players tell the team of bugs and ideas, with a picture of what they just saw. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, onSubmit, setShown, within } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { stirScene } from '@/core/frame/pausedScene';
import type { Game } from '@/core/Game';
import { perfSource } from '@/core/graphics/perfSource';
import { GEM_ICON_HTML } from '@/economy/currency';
import { collectDeviceReport } from '@/render/perf/device/deviceReport';
import { deviceReportRows } from '@/render/perf/device/deviceReportRows';
import { captureBugShot } from '@/shell/bugShot/bugShot';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import markup from './feedback.lazy.html?raw';
import { ReportPictures } from './ReportPictures';
import { REPORT_GEMS, REPORT_TEXT } from './reportRules';
import type { TeamLine } from './TeamLine';
import './feedback.lazy.css';

registerTexts({
  'roadmap.fbTitle': 'Achou um bug ou tem uma ideia? Conta pra gente!',
  'roadmap.warn':
    '<b>Achou um jeito de ganhar moeda ou burlar o jogo?</b> Conta só aqui e não use: quem usa perde a recompensa e pode ser banido.',
  'roadmap.sending': 'Enviando…',
  'roadmap.doneLogged': 'A equipe vai olhar com carinho. Acompanhe a situação em "Meus envios", na tela Em breve.',
  'roadmap.doneGuest': 'A equipe vai olhar com carinho. Obrigado por avisar!',
  'roadmap.nothingLogged': 'Nada do aparelho vai junto. Só o que você escreveu e o seu apelido (para a recompensa).',
  'roadmap.nothingGuest': 'Nada do aparelho vai junto. Só o que você escreveu e o seu apelido de convidado, se tiver.',
  'roadmap.region': 'Região aproximada',
  'roadmap.regionVal': 'estado/cidade, pela conexão (o servidor anota na hora; seu IP não é guardado)',
  'roadmap.alsoLogged':
    'Também vai o seu apelido (para a recompensa). Imagens só vão se você anexar. Nunca enviamos localização exata, contatos ou o seu IP.',
  'roadmap.alsoGuest':
    'Também vai o seu apelido de convidado, se tiver. Nunca enviamos localização exata, contatos ou o seu IP.',
});
// `{least}` is filled from the same object that `send` checks against, so the message and the
// limit cannot drift apart.
registerTexts({ 'roadmap.tooShort': 'Conta um pouco mais (mínimo {least} letras).' }, REPORT_TEXT);
// The amounts come from `REPORT_GEMS` here, while `{gem}` is left open until `toggleScale` passes
// the icon.
registerTexts(
  {
    'roadmap.scale.idea':
      '<b>{gem}{idea} e {nextIdea}</b><span>Ideia aprovada pela equipe: {idea} diamantes na primeira e {nextIdea} nas próximas. Só ganham as ideias que combinam com o jogo.</span>',
    'roadmap.scale.slip': '<b>{gem}{slip}</b><span>Bug pequeno (algo visual, texto errado)</span>',
    'roadmap.scale.nuisance':
      '<b>{gem}{nuisance}</b><span>Bug que atrapalha jogar (som, controle, tela, travadinhas)</span>',
    'roadmap.scale.grave': '<b>{gem}{grave}</b><span>Bug grave (jogo fecha, trava, perde progresso ou compra)</span>',
    'roadmap.scale.worst':
      '<b>{gem}{worst} a {most}</b><span>Bug crítico (ganhar moeda ou itens de graça, entrar na conta dos outros, derrubar o jogo para todo mundo)</span>',
  },
  REPORT_GEMS,
);

/**
 * These are the values of the form's `fb-type` inputs, and they go to the server unchanged as the
 * report's `type`.
 */
export type ReportKind = 'bug' | 'ideia' | 'lento' | 'outro';
type Frequency = '' | 'sempre' | 'asvezes' | 'umavez';

interface Opening {
  /** Over the title or the pause there is no way to the account screen. */
  from?: 'pause' | 'title';
  /**
   * Left out, the kind chosen before stays chosen.
   */
  kind?: ReportKind;
  title?: string;
}

/**
 * The order of the list on screen. Each name is also the end of a `roadmap.scale.` text key, so a
 * new one needs its text above.
 */
const REWARDED = ['idea', 'slip', 'nuisance', 'grave', 'worst'] as const;
const DRAFT_KEY = 'corvena.fbDraft';
const DEVICE_KEY = 'corvena.fbDev';
/** The on-screen keyboard comes up with the focus, and must not be in the picture. */
const FOCUS_AFTER_MS = { guest: 300, atMost: 5000 } as const;

export class FeedbackForm {
  /**
   * Must stay the first field: initialisers run in order, and those below, `ReportPictures`
   * included, look up elements by id.
   */
  private readonly root = mountMarkup(markup);
  private readonly form = elById<HTMLFormElement>('fb-form');
  private readonly text = elById<HTMLTextAreaElement>('fb-text');
  private readonly repro = elById<HTMLTextAreaElement>('fb-repro');
  private readonly deviceBox = elById<HTMLInputElement>('fb-dev');
  private readonly pictures = new ReportPictures();
  /**
   * Undefined when the form was opened from neither the pause nor the title. It decides how the
   * picture is taken and whether signing in is offered.
   */
  private from: Opening['from'];

  /** @param onSent the player's own reports have changed */
  constructor(
    private readonly game: Game,
    private readonly line: TeamLine,
    private readonly onSent: () => void,
  ) {
    // The form object outlives each visit, so the stored draft is read just once; later visits
    // find the text still in the fields.
    this.restoreDraft();
    onSubmit(this.form, () => this.send());
    // One listener serves the whole form because input events bubble. Values set by code fire no
    // such event, which is why `open` calls `followKind` and `deliver` calls `saveDraft`
    // themselves.
    this.form.addEventListener('input', ({ target }) => {
      if (target === this.text || target === this.repro) this.saveDraft();
      else if (target === this.deviceBox) this.chooseDeviceReport();
      else this.followKind();
    });
    // The toggle event does not bubble, so it is heard on the element itself. The report is
    // collected when the player unfolds it, not at each opening.
    elById('fb-what').addEventListener('toggle', () => void this.paintDeviceReport());
    onClick('fb-how', () => this.toggleScale());
    onClick('fb-guest-login', () => this.signIn());
    for (const id of ['fb-close', 'fb-done-ok']) onClick(id, () => this.close());
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /**
   * Resets what the last visit left behind (message, thanks, guest state) before the dialog shows,
   * but leaves the written text alone. The picture comes last, since it needs the signal of this
   * visit to know whether the player has left.
   */
  open({ from, kind, title = tr('roadmap.fbTitle') }: Opening = {}): void {
    this.from = from;
    setText(elById('fb-title'), title);
    setHtml(elById('fb-warn'), trHtml('roadmap.warn'));
    this.say('');
    this.showThanks(false);
    this.followGuest();
    if (kind) this.field('fb-type', kind).checked = true;
    this.followKind();
    const close = () => this.close();
    const visit = openDialog(this.root, { focus: elById('fb-title'), onEscape: close, onBackdrop: close });
    void this.prepare(visit);
  }

  private close(): void {
    closeDialog(this.root);
  }

  /** Takes the picture of the game, and then lets the player write. */
  private async prepare(visit: AbortSignal): Promise<void> {
    // Guests' reports go without pictures, so for them there is just a short wait before the
    // focus.
    if (this.line.isSignedIn) {
      const isPaused = this.from === 'pause';
      const without = [this.root, elById('rm-pop'), isPaused ? elById('pause') : null];
      // Only a frame that is being drawn can be read.
      stirScene(this.game.loop);
      // The form, the board and, from the pause, the pause screen are handed over as what the
      // picture is to do without. `showRace` is needed only from the pause, where the race's own
      // display is altered.
      const capture = () => captureBugShot(without, isPaused ? showRace : undefined);
      const shot = this.pictures.takeShot(capture, () => !visit.aborted && this.kind !== 'ideia');
      // The race ends the waiting, not the capture. If the picture takes seven seconds, the player
      // can write after five, and the picture is still attached at seven unless the form was
      // closed or the kind is an idea by then.
      await Promise.race([shot, sleep(FOCUS_AFTER_MS.atMost)]);
    } else await sleep(FOCUS_AFTER_MS.guest);
    if (!visit.aborted) this.text.focus({ preventScroll: true });
  }

  /**
   * Read from the form at each call, so `prepare` sees a choice made while the picture was being
   * taken.
   */
  private get kind(): ReportKind {
    return new FormData(this.form).get('fb-type') as ReportKind;
  }

  private field(name: string, value: string): HTMLInputElement {
    return within(this.form, `[name="${name}"][value="${value}"]`);
  }

  /**
   * How often something happens is not asked about an idea; `deliver` blanks the answer to match.
   */
  private followKind(): void {
    setShown(elById('fb-freq'), this.kind !== 'ideia');
  }

  /** Whenever somebody has signed in or out, too. */
  followGuest(): void {
    // Signing out drops the pictures at once, along with one still being taken, as `clear` makes
    // late ones stale.
    const isGuest = !this.line.isSignedIn;
    this.root.classList.toggle('fb-is-guest', isGuest);
    setShown(elById('fb-guest'), isGuest);
    setShown(elById('fb-guest-login'), this.from === undefined);
    if (isGuest) this.pictures.clear();
    else this.pictures.paint();
  }

  /**
   * Both dialogs are closed before the account screen opens. What was written stays in the fields
   * and in the stored draft.
   */
  private signIn(): void {
    this.close();
    closeDialog(elById('rm-pop'));
    void this.game.commands.openAccount();
  }

  private toggleScale(): void {
    const scale = elById('fb-scale');
    // Built anew at each press, before the list is shown or hidden.
    const rewards = REWARDED.map((what) => html`<li>${trHtml(`roadmap.scale.${what}`, { gem: GEM_ICON_HTML })}</li>`);
    setHtml(elById('fb-gems'), html`${rewards}`);
    setShown(scale, !isUnhidden(scale));
    // Read back after the change, so that the attribute tells the new state.
    elById('fb-how').setAttribute('aria-expanded', String(isUnhidden(scale)));
  }

  /**
   * Stored data can have any shape, so each part is taken only if it is a string.
   */
  private restoreDraft(): void {
    const { text, repro } = readRecord(DRAFT_KEY);
    if (typeof text === 'string') this.text.value = text;
    if (typeof repro === 'string') this.repro.value = repro;
    // A missing key counts as agreed: the box is unticked only by a stored "off", which is why
    // ticking it removes the key.
    this.deviceBox.checked = readText(DEVICE_KEY) !== 'off';
    this.countText();
  }

  /**
   * Runs at each input in either text field, and after a report has gone out. Two empty fields
   * remove the key rather than store an empty draft.
   */
  private saveDraft(): void {
    const [text, repro] = [this.text.value, this.repro.value];
    if (text || repro) writeJson(DRAFT_KEY, { text, repro });
    else removeKey(DRAFT_KEY);
    this.countText();
  }

  private countText(): void {
    // Counts the raw text, whereas `send` measures it trimmed: "oi" with three spaces on either
    // side shows as 8 here but counts as 2 there.
    setText(elById('fb-count'), `${this.text.value.length}/${this.text.maxLength}`);
  }

  private chooseDeviceReport(): void {
    if (this.deviceBox.checked) removeKey(DEVICE_KEY);
    else writeText(DEVICE_KEY, 'off');
    void this.paintDeviceReport();
  }

  /**
   * Null means that the player has declined. Otherwise this is a promise, and callers await either
   * one alike.
   */
  private deviceReport() {
    return this.deviceBox.checked ? collectDeviceReport(perfSource(this.game)) : null;
  }

  /**
   * Runs on unfolding and at each change of the box, so two runs can overlap. It shows what would
   * go along, from the same `deviceReport` that `deliver` uses.
   */
  private async paintDeviceReport(): Promise<void> {
    if (!elById<HTMLDetailsElement>('fb-what').open) return;
    const report = await this.deviceReport();
    const who = this.line.isSignedIn ? 'Logged' : 'Guest';
    const rows = report && [...deviceReportRows(report), [tr('roadmap.region'), tr('roadmap.regionVal')]];
    // The box may have been changed while the device was answering.
    if (this.deviceBox.checked !== (report !== null)) return;
    const list =
      rows && html`<dl>${rows.map(([label, value]) => html`<dt>${label}</dt><dd translate="no">${value}</dd>`)}</dl>`;
    // The key is put together from two choices: no report and a guest give "roadmap.nothingGuest".
    // All four combinations need a text.
    setHtml(elById('fb-what-body'), html`${list}<p>${tr(`roadmap.${report ? 'also' : 'nothing'}${who}`)}</p>`);
  }

  private async send(): Promise<void> {
    const submit = elById<HTMLButtonElement>('fb-submit');
    const text = this.text.value.trim();
    // The disabled button doubles as the lock against a second report while the first is under
    // way.
    if (submit.disabled) return;
    if (text.length < REPORT_TEXT.least) {
      this.say(tr('roadmap.tooShort'), 'bad');
      this.text.focus();
      return;
    }
    submit.disabled = true;
    this.say(tr('roadmap.sending'));
    try {
      await this.deliver(text);
    } finally {
      // In `finally`, so that a failed delivery or an exception does not leave the form locked.
      submit.disabled = false;
    }
  }

  /**
   * The button is already locked by `send` here. On success it empties the form; on failure it
   * leaves everything in place for another try.
   */
  private async deliver(text: string): Promise<void> {
    const { kind, line } = this;
    // A frequency chosen before switching to an idea is still in the hidden field, so it is
    // blanked here. With no choice made, `get` answers null, which becomes the empty string too.
    const freq = kind === 'ideia' ? '' : ((new FormData(this.form).get('fb-freq') ?? '') as Frequency);
    // The getter gives a new array, so adding or removing pictures during the awaits below does
    // not change what is sent.
    const { images } = this.pictures;
    const dev = this.deviceBox.checked ? { ...(await this.deviceReport()) } : null;
    const written = { type: kind, text, repro: this.repro.value.trim(), freq, dev };
    const outcome = await line.send(written, images, (progress) => this.say(progress));
    if (!outcome.sent) {
      // Text and pictures stay. After an ended session the message asks for another press, which
      // then goes out as a guest.
      this.say(outcome.text, 'bad');
      return;
    }
    this.text.value = this.repro.value = '';
    // With both fields empty this removes the stored draft and sets the counter back to zero.
    this.saveDraft();
    this.pictures.clear();
    // Asked after sending, because the answer may differ from what it was when the form opened.
    setText(elById('fb-done-text'), tr(line.isSignedIn ? 'roadmap.doneLogged' : 'roadmap.doneGuest'));
    setText(elById('fb-done-note'), outcome.note);
    setShown(elById('fb-done-note'), outcome.note !== '');
    this.showThanks(true);
    this.onSent();
  }

  private showThanks(isSent: boolean): void {
    setShown(this.form, !isSent);
    setShown(elById('fb-done'), isSent);
    // The player may have closed the form while the report was on its way; the focus must then
    // stay where it is.
    if (isSent && this.isOpen) elById('fb-done-ok').focus({ preventScroll: true });
  }

  private say(text: string, tone: 'ok' | 'bad' = 'ok'): void {
    const line = elById('fb-msg');
    setText(line, text);
    // Replaces the whole class, so the tone of the last message goes with it.
    line.className = `fb-msg ${tone}`;
  }
}

/** The race as it looked before the pause. */
function showRace(): () => void {
  const [hud, controls] = [elById('hud'), elById('controls')];
  const [wasPaused, wereHidden] = [hud.classList.contains('is-paused'), !isUnhidden(controls)];
  hud.classList.remove('is-paused');
  setShown(controls, true);
  return () => {
    hud.classList.toggle('is-paused', wasPaused);
    setShown(controls, !wereHidden);
  };
}
