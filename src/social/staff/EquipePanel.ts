/** The staff's panel: a player, what can be done about them, and the log of all that was. The server decides each act. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf } from '@/account/accountUser';
import { equipeAct, equipeGet } from '@/account/api/staff';
import { NICK_LENGTH } from '@/account/nickname';
import { html, type Markup } from '@/base/dom/html';
import { oneOf } from '@/base/fields';
import { logHtml, playerHtml, rulesHtml } from './equipePanes';
import { headHtml, StaffFrame, tabsHtml } from './StaffFrame';
import {
  type EquipeInfo,
  type EquipeLook,
  type EquipeQuota,
  type ModLogEntry,
  REASON_LENGTH,
  SILENCE_KINDS,
  SILENCE_TERMS,
  type SilenceKind,
  type SilenceTerm,
} from './staffRecords';
import { ROLE_WORDS, wordFor } from './staffWords';

const TABS = { player: 'Jogador', log: 'Registro', rules: 'Regras' } as const;
/**
 * The ids again as a list, because a tab button hands back its `data-v` as plain text, which
 * `press` has to match against known values.
 */
const TAB_IDS = ['player', 'log', 'rules'] as const;
const TITLE = 'Painel da equipe';

interface Draft {
  name: string;
  reason: string;
  kind: SilenceKind;
  dur: SilenceTerm;
  /** Of the log. */
  filter: string;
}

const newDraft = (): Draft => ({ name: '', reason: '', kind: 'chat', dur: '1h', filter: '' });

type Act = BodyOf<'POST /api/equipe'>;
/** These need a reason, and a warning doesn't. */
const REASONED = ['mute', 'unmute', 'rename', 'restore'];
/**
 * An act listed here goes through `pressAct`, with its checks and its second press. One left out
 * would only clear the message and redraw. `unwarnall` is the panel's own word: `bodyOf` sends it
 * as `unwarn` with `all: true`.
 */
const NEEDS_ANSWER = [...REASONED, 'warn', 'unwarn', 'unwarnall'];

export class EquipePanel {
  tab: keyof typeof TABS = 'player';
  role = '';
  can: EquipeInfo['can'] | null = null;
  left: EquipeQuota | null = null;
  reasonMax: number = REASON_LENGTH.most;
  look: EquipeLook | null = null;
  log: readonly ModLogEntry[] = [];
  draft = newDraft();
  /**
   * Enter in the log's filter reloads the log, and Enter in another field looks the player up.
   * Both take the same road as a pressed button.
   */
  readonly frame = new StaffFrame('equipe', 'eq-title', {
    onPress: (act, value) => void this.press(act, value),
    onType: (id, value) => this.type(id, value),
    onEnter: (id) => void this.press(id === 'eq-filter' ? 'log' : 'lookup', ''),
  });
  /** Whose drafts and finds these are. */
  private owner = '';
  /** Counts the look-ups: an earlier answer that comes late shows another player. */
  private asked = 0;

  constructor(readonly account: AccountClient) {}

  /** @param named the player to show, if any */
  async open(named = ''): Promise<void> {
    const { frame, account } = this;
    const signal = frame.open();
    // This has to come before `begin`, since it may replace the draft that `begin` writes the name
    // into.
    this.forgetOther(account.playerKey);
    const name = named.trim().slice(0, NICK_LENGTH.max);
    if (name) this.begin(name);
    this.info('Carregando…');

    const info = await equipeGet(account);
    // The panel was closed during the wait, so the answer is dropped before it changes any field.
    if (signal.aborted) return;
    if (!info.ok || !info.role) {
      const why = info.ok ? 'Sua conta não tem cargo na equipe agora.' : info.error;
      this.info(why || 'Sem conexão com o servidor. Tente de novo.');
      return;
    }
    this.role = info.role;
    this.can = info.can ?? null;
    this.left = info.left ?? null;
    // With `||` a limit of 0 also falls back on the shared constant, not only a missing one.
    this.reasonMax = info.limits.reasonMax || REASON_LENGTH.most;
    const { durs = [] } = info.can ?? {};
    // The draft outlives a visit, so its term may not be among those this member may give now. The
    // first permitted term replaces it, or `1h` when there is none.
    if (!durs.includes(this.draft.dur)) this.draft.dur = durs[0] ?? '1h';
    // Awaited before the first full draw, so that the panel appears with the player already in it.
    if (name) await this.lookup();
    if (signal.aborted) return;
    this.paint();
    // The tab is kept from the last visit, so the log may be the one showing. It is painted first
    // with the old entries and again once the new ones arrive.
    if (this.tab === 'log') await this.loadLog();
  }

  close(): void {
    this.frame.close();
  }

  /** An act that waits for its second press holds only for what its button says: the player, and all that was chosen. */
  readonly keyOf = (act: string, value: string | number = ''): string =>
    [act, value, this.look?.name, ...(act === 'mute' ? [this.draft.kind, this.draft.dur] : [])].join('|');

  /**
   * The same player finds the draft and the last look-up as they were left. For another one they
   * are emptied, so that nothing written or found under one account shows under the next.
   */
  private forgetOther(owner: string): void {
    if (this.owner === owner) return;
    this.owner = owner;
    this.look = null;
    this.log = [];
    this.draft = newDraft();
  }

  /**
   * A reason already typed survives only if it was for the same name, compared without regard to
   * case: `Lua` after `lua` keeps it, `Sol` after `lua` empties it.
   */
  private begin(name: string): void {
    const { draft } = this;
    this.tab = 'player';
    this.look = null;
    if (name.toLowerCase() !== draft.name.toLowerCase()) draft.reason = '';
    draft.name = name;
  }

  private info(text: string): void {
    this.frame.draw(html`${headHtml('eq-title', 'Equipe', TITLE)}<p class="st-info" role="status">${text}</p>`);
  }

  /**
   * The message is read from the frame while drawing, so `frame.say` must be called before this to
   * be seen.
   */
  private paint(): void {
    const { frame, left, tab, role } = this;
    const panes: Record<typeof tab, (panel: EquipePanel) => Markup> = {
      player: playerHtml,
      log: logHtml,
      rules: rulesHtml,
    };
    frame.draw(html`${headHtml('eq-title', 'Equipe', TITLE, wordFor(ROLE_WORDS, role))}
      ${left && html`<p class="st-quota">Nesta hora: <b>${left.acts}</b> ações · hoje: <b>${left.names}</b> nomes para remover</p>`}
      ${tabsHtml(TABS, tab)}${frame.msgHtml()}<div class="st-pane">${panes[tab](this)}</div>`);
  }

  /**
   * The name and the filter are trimmed because they are sent as they stand here. The reason is
   * kept exactly as typed, and is trimmed only to measure its length.
   */
  private type(id: string, value: string): void {
    const { draft } = this;
    if (id === 'eq-name') draft.name = value.trim();
    else if (id === 'eq-filter') draft.filter = value.trim();
    else draft.reason = value;
  }

  private async press(act: string, value: string): Promise<void> {
    const { frame, draft } = this;
    if (NEEDS_ANSWER.includes(act)) {
      await this.pressAct(act, value);
      return;
    }
    // Picking a kind or a term leaves the message standing, while the other presses handled here
    // clear it.
    if (act === 'kind') draft.kind = oneOf(value, SILENCE_KINDS, draft.kind);
    else if (act === 'dur') draft.dur = oneOf(value, SILENCE_TERMS, draft.dur);
    else frame.say('');
    if (act === 'tab') this.tab = oneOf(value, TAB_IDS, 'player');
    if (act === 'lookup') await this.lookup();
    this.paint();
    // Runs after the repaint, so the tab changes at once and the entries follow when the server
    // answers.
    if (act === 'log' || (act === 'tab' && this.tab === 'log')) await this.loadLog();
  }

  private async pressAct(act: string, value: string): Promise<void> {
    const { frame, draft, look } = this;
    if (!look?.found) return;
    // Checked before `isSure`, so a reason that is too short never arms the button. Spaces at
    // either end don't count towards the length.
    if (REASONED.includes(act) && draft.reason.trim().length < REASON_LENGTH.least) {
      frame.say('Escreva o motivo (o que a pessoa fez).', 'bad');
      this.paint();
      // Only after `paint`, which replaces the fields: focus given earlier would go to an element
      // about to be removed.
      frame.focus('eq-reason');
      return;
    }
    // The first press only stores the key and redraws the button with its question. A mute of
    // `Lua` has the key `mute||Lua|chat|1h`, and the press that follows must give the same key.
    // Picking another term in between is itself a press, so it drops the confirmation.
    if (!frame.isSure(this.keyOf(act, value))) {
      this.paint();
      return;
    }
    // The name comes from the player who was found and is shown, not from the field, which may
    // have been edited since.
    const body = this.bodyOf(act, value, look.name);
    if (body) await this.carryOut(body);
  }

  private bodyOf(act: string, value: string, name: string): Act | null {
    const { reason, kind, dur } = this.draft;
    if (act === 'mute') return { act, name, reason, kind, dur };
    if (act === 'unmute') return { act, name, reason, kind: oneOf(value, SILENCE_KINDS, 'chat') };
    if (act === 'rename' || act === 'restore' || act === 'warn') return { act, name, reason };
    // Button values are text, so the warning's id is turned back into a number: `'12'` is sent as
    // 12.
    if (act === 'unwarn') return { act, name, wid: Number(value) };
    return act === 'unwarnall' ? { act: 'unwarn', name, all: true } : null;
  }

  private async carryOut(body: Act): Promise<void> {
    const { frame, draft } = this;
    const reply = await frame.act.run(() => equipeAct(this.account, body));
    if (!reply) return;
    if (reply.ok) {
      this.left = reply.left ?? this.left;
      // Taking back a warning sends no reason, so text typed for another act is left in its field.
      if (body.act !== 'unwarn') draft.reason = '';
      // A name in the reply wins, so that after a rename the look-up below asks for the name the
      // player has now. Otherwise the name acted on is put back, in case the field was edited
      // during the wait.
      if (reply.name) draft.name = reply.name;
      else if ('name' in body && body.name) draft.name = body.name;
      // Goes before the success message because a failed look-up sets a message of its own, which
      // would otherwise hide that the act was done.
      await this.lookup();
      frame.say(reply.msg ?? 'Feito.');
    } else frame.say(reply.error || 'Não deu agora. Tente de novo.', 'bad');
    this.paint();
  }

  private async lookup(): Promise<void> {
    const { draft, frame } = this;
    if (!draft.name) return;
    // Look-ups can overlap. If number 1 is still waiting when number 2 starts, `asked` is 2, and
    // the answer to number 1 is dropped below whenever it arrives.
    const nth = ++this.asked;
    const reply = await equipeAct(this.account, { act: 'look', name: draft.name });
    if (nth !== this.asked) return;
    this.look = reply.ok && reply.act === 'look' ? reply : null;
    if (!reply.ok) frame.say(reply.error || 'Não deu agora.', 'bad');
    else if (this.look?.found) draft.name = this.look.name;
  }

  private async loadLog(): Promise<void> {
    const { filter } = this.draft;
    // An empty filter spreads to nothing, so the request then carries no `name` at all.
    const reply = await equipeAct(this.account, { act: 'log', ...(filter && { name: filter }) });
    if (reply.ok) {
      this.log = reply.list ?? [];
      this.left = reply.left ?? this.left;
    } else this.frame.say(reply.error || 'Não deu para carregar.', 'bad');
    // The member may have changed tabs during the wait. The entries are stored all the same and
    // show the next time the log is painted.
    if (this.tab === 'log') this.paint();
  }
}
