/**
 * The panel of Support's volunteers: the terms of the role, then the players' reports, a short silence, what players
 * have written to the team, and the member's own log.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ReplyOf } from '@/account/accountUser';
import { suporteAct, suporteGet } from '@/account/api/staff';
import { elById } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { oneOf } from '@/base/fields';
import { headHtml, StaffFrame, tabsHtml } from './StaffFrame';
import {
  type FeedbackReport,
  type ModLogEntry,
  type ReportedPlayer,
  SUPPORT_LIMITS,
  type SuporteLook,
  type SuporteQuota,
  type SuporteReport,
  type SuporteState,
  type SuporteTerms,
} from './staffRecords';
import { fbHtml, linkHtml, muteHtml, ownLogHtml, repsHtml, termsHtml } from './suportePanes';

const TABS = { rep: 'Denúncias', mute: 'Silenciar', fb: 'Relatos', log: 'Registro' } as const;
type Tab = keyof typeof TABS;
/**
 * The tabs as a list, to match the text of a pressed button against. `rep` is the one used when
 * nothing matches.
 */
const TAB_IDS: readonly Tab[] = ['rep', 'mute', 'fb', 'log'];
/** The act that asks for a tab's list. */
const LIST_ACTS = { rep: 'reports', fb: 'feedback', log: 'mylog' } as const;
const ROLE = 'Cargo de Suporte';
const PANEL = 'Painel do suporte';

type Act = BodyOf<'POST /api/suporte'>;
/** What can be done to a player. */
type Measure = 'mute' | 'unmute' | 'vunmute' | 'suggest';
/**
 * Has the keys of the built-in limits, so that the server's own can take their place in `load`.
 */
type Limits = { [Name in keyof typeof SUPPORT_LIMITS]: (typeof SUPPORT_LIMITS)[Name] };

interface Draft {
  name: string;
  kind: 'chat' | 'voz';
  /** Of the silence. */
  min: number;
  reason: string;
  /** Of the suspension that is suggested. */
  days: number;
  sreason: string;
  /** The report that is being acted on, and whom it is about. */
  rep: { id: number; target: string } | null;
  /**
   * Written for the feedback report that is open, and emptied when another is opened.
   */
  note: string;
}

/**
 * A function and not a shared object, because the fields are changed in place: each new owner
 * needs a fresh copy.
 */
const newDraft = (): Draft => ({
  name: '',
  kind: 'chat',
  min: 10,
  reason: '',
  days: 1,
  sreason: '',
  rep: null,
  note: '',
});

/**
 * `load` asks the server for the member's state and draws the matching screen. Once that is
 * `active`, `loadTab` fills the open tab. Presses come in through `acts`, change the draft or send
 * an act through `run`, and end in a redraw from these fields. The panes read the panel itself, so
 * whatever should show must be stored here before painting.
 */
export class SuportePanel {
  tab: Tab = 'rep';
  state: SuporteState = 'none';
  terms: SuporteTerms | null = null;
  limits: Limits = SUPPORT_LIMITS;
  left: SuporteQuota | null = null;
  reps: readonly SuporteReport[] = [];
  /** By nickname in lower case. */
  who: Readonly<Record<string, ReportedPlayer>> = {};
  fbs: readonly FeedbackReport[] = [];
  fbOpen: FeedbackReport | null = null;
  look: SuporteLook | null = null;
  draft = newDraft();
  /**
   * Every `data-st` drawn in this panel needs an entry in `acts`, since the press is looked up
   * there with no fallback. Enter counts only in the nickname's field.
   */
  readonly frame = new StaffFrame('suporte', 'sup-title', {
    onPress: (act, value) => void this.acts[act](value),
    onType: (id, value) => this.type(id, value),
    onEnter: (id) => id === 'sup-name' && void this.find(),
  });
  /** While the open tab's list is on its way. */
  isLoading = false;
  /** Or why there is nothing to read yet. */
  private log: readonly ModLogEntry[] | string = '';
  /**
   * The tick is kept here because a redraw replaces the checkbox. `answerHtml` puts it back from
   * this.
   */
  private hasAgreed = false;
  /**
   * The player key of the account whose lists and drafts are held. `open` compares it to know when
   * to empty them.
   */
  private owner = '';
  /**
   * Numbers the look-ups, so that `lookup` can tell a late answer from the latest one.
   */
  private asked = 0;

  /** What the buttons do, by their `data-st`. */
  private readonly acts: Readonly<Record<string, (value: string) => unknown>> = {
    accept: () => this.accept(),
    decline: () => this.decline(),
    terms: () => this.paintTerms({ isReadOnly: true }),
    back: () => this.goBack(),
    leave: () => this.leave(),
    tab: (tab) => this.openTab(oneOf(tab, TAB_IDS, 'rep')),

    // This and the next do the same with the report and differ only in the field that gets the
    // focus: the reason of a silence, or that of a suggested suspension.
    rmute: (report) => this.takeUp(Number(report), 'sup-reason'),
    rsuggest: (report) => this.takeUp(Number(report), 'sup-sreason'),
    repmark: (report) => this.markReport(Number(report)),

    lookup: () => this.find(),
    kind: (kind) => this.choose({ kind: kind === 'voz' ? 'voz' : 'chat' }),
    min: (minutes) => this.choose({ min: Number(minutes) }),
    days: (days) => this.choose({ days: Number(days) }),
    mute: () => this.actOn('mute'),
    unmute: () => this.actOn('unmute'),
    vunmute: () => this.actOn('vunmute'),
    suggest: () => this.actOn('suggest'),

    fbget: (report) => this.openFeedback(Number(report)),
    fbback: () => this.closeFeedback(),
    fbmark: () => this.markFeedback(),
  };

  constructor(readonly account: AccountClient) {}

  async open(): Promise<void> {
    const signal = this.frame.open();
    const owner = this.account.playerKey;
    // Lists and drafts outlive a closed panel, so they are emptied before loading if the account
    // has changed. The state, the terms and the quota need no reset here, as `load` overwrites
    // them.
    if (owner !== this.owner) {
      this.owner = owner;
      this.reps = [];
      this.who = {};
      this.fbs = [];
      this.fbOpen = null;
      this.look = null;
      this.draft = newDraft();
    }
    await this.load(signal);
  }

  close(): void {
    this.frame.close();
  }

  /** An act that waits for its second press holds only for what its button says: the name in the field, and the rest. */
  readonly keyOf = (act: string): string => {
    const { name, kind, min, days } = this.draft;
    return [act, name, ...(act === 'mute' ? [kind, min] : act === 'suggest' ? [days] : [])].join('|');
  };

  /**
   * The signal comes only from `open`, to drop an answer that arrives after closing. `accept`
   * calls this again without one, to read the state anew.
   */
  private async load(signal?: AbortSignal): Promise<void> {
    this.paintInfo(PANEL, 'Carregando…');
    const info = await suporteGet(this.account);
    if (signal?.aborted) return;
    if (!info.ok) {
      this.paintInfo(PANEL, info.error || 'Sem conexão com o servidor. Tente de novo.');
      return;
    }
    this.state = info.state;
    // Agreement holds for one reading of the terms. After each load the box starts empty, so terms
    // that have changed must be ticked anew.
    this.hasAgreed = false;
    this.terms = info.terms ?? null;
    this.limits = info.limits ?? SUPPORT_LIMITS;
    this.left = info.left ?? null;
    // Whether the role is open at all is asked first, whatever the member's own state. Of the
    // rest, only `active` reaches the tabs. The fields are set before this because the screens
    // below read `state` and `terms`.
    if (!info.on) this.paintInfo(ROLE, 'O cargo de Suporte ainda não abriu. Volte mais tarde.');
    else if (this.state === 'invited' || this.state === 'reaccept') this.paintTerms();
    else if (this.state === 'paused') this.paintPause();
    else if (this.state !== 'active') this.paintInfo(ROLE, 'Você não tem convite nem o cargo de Suporte agora.');
    else await this.loadTab();
  }

  private paintInfo(title: string, text: string, more: Markup | null = null): void {
    this.frame.draw(
      html`${headHtml('sup-title', 'Suporte', title)}<p class="st-info" role="status">${text}</p>${more}`,
    );
  }

  private paintPause(): void {
    const text =
      'Seu cargo de Suporte fica pausado enquanto você estiver silenciado ou suspenso. Volta sozinho quando passar.';
    // The link is offered only if the server sent terms. `goBack` leads from them to this screen
    // again, as the state is still `paused`.
    this.paintInfo('Cargo pausado', text, this.terms && linkHtml('terms', 'Ver os termos'));
  }

  /**
   * Serves three cases: an invitation, changed terms that need a new answer, and plain reading
   * from the panel or the pause. The last shows a way back in place of the answer, even when the
   * state is `reaccept`.
   */
  private paintTerms({ isReadOnly = false } = {}): void {
    const { terms, state, frame } = this;
    if (!terms) {
      this.paintInfo(ROLE, 'Não deu para abrir os termos agora.');
      return;
    }
    const isNew = !isReadOnly && state === 'reaccept';
    const kicker = isReadOnly ? 'Suporte' : isNew ? 'Termos novos' : 'Convite da equipe';
    const changed = 'Os termos do cargo mudaram. Leia e aceite de novo para continuar como Suporte.';
    frame.draw(html`${headHtml('sup-title', kicker, terms.title)}
      <p class="st-info">${isNew ? changed : terms.intro}</p>${termsHtml(terms)}
      ${isReadOnly ? linkHtml('back', 'Voltar ao painel') : this.answerHtml(isNew)}`);
  }

  /**
   * The box and the button are both drawn from `hasAgreed`, so a redraw after a failed answer
   * can't leave them at odds.
   */
  private answerHtml(isNew: boolean): Markup {
    const { hasAgreed, frame } = this;
    return html`<div class="st-answer">
      <label class="check"><input type="checkbox" id="sup-agree" ${hasAgreed && 'checked'}><span>Li tudo e concordo com os termos do cargo.</span></label>
      ${frame.msgHtml()}
      <div class="acts">
        <button type="button" class="ghost" id="sup-decline" data-st="decline">${isNew ? 'Sair do cargo' : 'Recusar'}</button>
        <button type="button" class="primary" id="sup-accept" data-st="accept" ${!hasAgreed && 'disabled'}>Aceitar</button>
      </div>
    </div>`;
  }

  private paintPanel(): void {
    const { frame, left, tab, log } = this;
    // Functions, so that only the chosen tab's pane is built.
    const panes: Record<Tab, () => Markup> = {
      rep: () => repsHtml(this),
      mute: () => muteHtml(this),
      fb: () => fbHtml(this),
      log: () => (typeof log === 'string' ? html`<p class="st-hint">${log}</p>` : ownLogHtml(log)),
    };
    // Must be the same word that `leave` gives to `isSure`, or the footer would never ask its
    // question.
    const isLeaving = frame.confirm === 'leave';
    frame.draw(html`${headHtml('sup-title', 'Suporte', PANEL)}
      ${left && html`<p class="st-quota">Nesta hora: <b>${left.acts}</b> ações · <b>${left.mutes}</b> silêncios · hoje <b>${left.sugs}</b> sugestões</p>`}
      ${tabsHtml(TABS, tab)}${frame.msgHtml()}<div class="st-pane">${panes[tab]()}</div>
      <footer class="st-foot">${linkHtml('terms', 'Termos do cargo')}${linkHtml('leave', isLeaving ? 'Toque de novo para sair do cargo' : 'Deixar o cargo')}</footer>`);
  }

  private async loadTab(): Promise<void> {
    const { tab, frame, account } = this;
    // The silence tab has no list, and an open feedback report is already in hand. Both are
    // painted at once with no request, which also leaves only tabs that have an entry in
    // `LIST_ACTS`.
    const isHere = tab === 'mute' || (tab === 'fb' && this.fbOpen !== null);
    // Drops the last log, so that tab shows this text until its entries arrive. The other panes
    // don't read it.
    this.log = 'Carregando…';
    this.isLoading = !isHere;
    this.paintPanel();
    if (isHere) return;
    const reply = await suporteAct(account, { act: LIST_ACTS[tab] });
    // If the member moved on, the flag belongs to the newer tab's request. Going from `rep` to
    // `fb`, the late answer for `rep` must not end the loading of `fb`.
    if (this.tab === tab) this.isLoading = false;
    // Stored even if its tab is no longer open, since `takeList` goes by what the reply says it is
    // and not by the current tab.
    if (reply.ok) this.takeList(reply);
    else {
      const fault = reply.error || 'Não deu para carregar.';
      // The log's pane can show text in place of its entries, so the fault is put there. The other
      // tabs use the message line.
      if (tab === 'log') this.log = fault;
      else frame.say(fault, 'bad');
    }
    // Meanwhile the member may read the terms, or have left.
    if (this.tab === tab && frame.body.querySelector('.st-pane')) this.paintPanel();
  }

  private takeList(reply: ReplyOf<'POST /api/suporte'>): void {
    if (reply.act === 'reports') {
      this.reps = reply.list;
      this.who = reply.who;
    } else if (reply.act === 'feedback') this.fbs = reply.list;
    else if (reply.act === 'mylog') {
      this.log = reply.list;
      this.left = reply.left ?? this.left;
    }
  }

  private type(id: string, value: string): void {
    const { draft } = this;
    if (id === 'sup-agree') {
      this.hasAgreed = elById<HTMLInputElement>(id).checked;
      // Set straight on the button, without a redraw, so the box just ticked stays the same
      // element.
      elById<HTMLButtonElement>('sup-accept').disabled = !this.hasAgreed;
    } else if (id === 'sup-name') {
      // Trimmed here because this value is sent, compared and built into the confirmation key as
      // it stands.
      draft.name = value.trim();
      // Whatever was about to be confirmed was meant for somebody else.
      if (this.frame.disarm()) this.paintPanel();
    } else if (id === 'sup-reason') draft.reason = value;
    else if (id === 'sup-sreason') draft.sreason = value;
    else draft.note = value;
  }

  /**
   * Leaves an open feedback report behind, so coming back to that tab shows the list again.
   */
  private async openTab(tab: Tab): Promise<void> {
    this.tab = tab;
    this.fbOpen = null;
    this.frame.say('');
    await this.loadTab();
  }

  /**
   * By now the press has already dropped any waiting confirmation, so the redraw shows the act
   * buttons unarmed beside the new choice.
   */
  private choose(choice: Partial<Draft>): void {
    Object.assign(this.draft, choice);
    this.paintPanel();
  }

  /**
   * Returns from the terms without asking the server: the panel is painted from what is already
   * held.
   */
  private goBack(): void {
    if (this.state === 'paused') this.paintPause();
    else this.paintPanel();
  }

  private async accept(): Promise<void> {
    const { frame, terms, hasAgreed } = this;
    // A second check beside the disabled button, so the request that states agreement goes out
    // only after the tick.
    if (!hasAgreed) return;
    const reply = await this.run({ act: 'accept', agree: true, v: terms?.v ?? 0 });
    if (reply?.ok) {
      // `run` has just set a success message. It is cleared so that the panel which `load` paints
      // next doesn't open with it.
      frame.say('');
      await this.load();
    } else this.paintTerms();
  }

  private async decline(): Promise<void> {
    const reply = await this.run({ act: 'decline' });
    // On failure the terms are drawn again, because the message set by `run` shows there above the
    // two answers.
    if (reply?.ok) this.paintInfo(ROLE, 'Convite recusado. Obrigado por responder.');
    else this.paintTerms();
  }

  private async leave(): Promise<void> {
    // The first press gets false, sends nothing and falls through to the repaint, where the footer
    // now asks for a second one. A refusal by the server ends in the same repaint, with its
    // message.
    const reply = this.frame.isSure('leave') ? await this.run({ act: 'leave' }) : null;
    if (reply?.ok) this.paintInfo(ROLE, 'Você saiu do cargo. Obrigado pela ajuda!');
    else this.paintPanel();
  }

  /** Brings a report's player to the tab where something can be done about them. */
  private takeUp(id: number, fieldId: string): void {
    const report = this.reps.find((each) => each.id === id);
    // The button may belong to a report that is no longer in the list. Nothing changes then.
    if (!report) return;
    const { target } = report;
    this.draft.name = target;
    // Ties the next measure to this report. The target is kept beside the id so that `measure` can
    // tell whether the name in the field is still the same player.
    this.draft.rep = { id, target };
    this.tab = 'mute';
    // What was found before belonged to another search. No new look-up is made here, so the pane
    // has none to show until one is asked for.
    this.look = null;
    this.frame.say('');
    this.paintPanel();
    // After the paint, because the field exists only once the silence tab has been drawn.
    this.frame.focus(fieldId);
  }

  private async markReport(id: number): Promise<void> {
    const reply = await this.run({ act: 'repmark', id, note: '' }, 'Denúncia marcada.');
    // Only the marked report is replaced by a copy with the server's `seen`. The list is not
    // fetched again.
    if (reply?.ok) this.reps = this.reps.map((each) => (each.id === id ? { ...each, seen: reply.seen } : each));
    this.paintPanel();
  }

  private async openFeedback(id: number): Promise<void> {
    const reply = await suporteAct(this.account, { act: 'fbget', id });
    if (reply.ok) {
      this.fbOpen = reply.report ?? null;
      // Emptied only once the new report has arrived, so a failed request doesn't cost the member
      // a note already typed.
      this.draft.note = '';
    } else this.frame.say(reply.error || 'Não deu agora.', 'bad');
    // If the member has gone to another tab, the report is kept but nothing is drawn over what
    // they are doing.
    if (this.tab === 'fb') this.paintPanel();
  }

  private async closeFeedback(): Promise<void> {
    this.fbOpen = null;
    // With no report open, `loadTab` fetches the list again, so it reflects any mark made in the
    // meantime.
    await this.loadTab();
  }

  private async markFeedback(): Promise<void> {
    const report = this.fbOpen;
    if (!report) return;
    const reply = await this.run({ act: 'fbmark', id: report.id, note: this.draft.note }, 'Relato marcado.');
    // Built from the report held since before the request: the reply brings only the mark, and the
    // text stays as it was.
    if (reply?.ok) this.fbOpen = { ...report, seen: reply.seen };
    this.paintPanel();
  }

  /** Shows what is known of the player in the field. */
  private async find(): Promise<void> {
    // Cleared first, so that a message seen afterwards comes from this look-up.
    this.frame.say('');
    await this.lookup();
    this.paintPanel();
  }

  private async lookup(): Promise<void> {
    const { name } = this.draft;
    if (!name) return;
    const nth = ++this.asked;
    const reply = await suporteAct(this.account, { act: 'lookup', name });
    // A newer look-up has started. With `nth` at 1 and `asked` at 2, this answer is for a name no
    // longer wanted.
    if (nth !== this.asked) return;
    this.look = reply.ok && reply.act === 'lookup' ? reply : null;
    if (!reply.ok) this.frame.say(reply.error || 'Não deu agora.', 'bad');
  }

  private async actOn(act: Measure): Promise<void> {
    const { frame, draft } = this;
    if (!draft.name) frame.say('Escreva o apelido do jogador.', 'bad');
    // The order matters: an empty name never arms a button, and `run` is reached only on the
    // second press with the same key, such as `mute|Lua|chat|10`. The body is built at that
    // moment, so it carries the reason as it then reads.
    if (draft.name && frame.isSure(this.keyOf(act)) && (await this.run(this.measure(act)))?.ok) {
      // Only the reason that was sent is emptied. The other measure's text stays, and a failed act
      // keeps both, so the member can try again.
      if (act === 'mute') draft.reason = '';
      else if (act === 'suggest') draft.sreason = '';
      // The report has been dealt with, so a further measure against the same player doesn't cite
      // it again.
      draft.rep = null;
      // Reads the player anew, so that the pane shows the effect of the measure. If this fails,
      // its error takes the place of the success message.
      await this.lookup();
    }
    this.paintPanel();
  }

  private measure(act: Measure): Act {
    const { name, kind, min: minutes, days, reason, sreason, rep } = this.draft;
    // A report speaks for measures against its own player alone.
    const report = rep?.target.toLowerCase() === name.toLowerCase() ? rep.id : '';
    // A silence by voice is an act of its own on the server, not a field: `voz` with 10 minutes is
    // sent as `vmute` with `minutes: 10`.
    if (act === 'mute') return { act: kind === 'voz' ? 'vmute' : 'mute', name, minutes, reason, report };
    // The two acts that lift a silence need nothing but the name.
    return act === 'suggest' ? { act, name, days, reason: sreason, report } : { act, name };
  }

  /**
   * Sends an act and stores the outcome, but draws nothing: the caller must paint for the message
   * to show. It gives null when no reply came out of `frame.act`, and the callers treat that like
   * a failure.
   */
  private async run(body: Act, done = 'Feito.') {
    const { frame } = this;
    const reply = await frame.act.run(() => suporteAct(this.account, body));
    if (!reply) return null;
    if (reply.ok) {
      // A reply without a quota leaves the last known one standing.
      this.left = reply.left ?? this.left;
      frame.say(reply.msg ?? done);
    } else frame.say(reply.error || 'Não deu agora. Tente de novo.', 'bad');
    return reply;
  }
}
