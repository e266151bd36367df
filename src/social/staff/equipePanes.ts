/** What stands under each tab of the staff's panel. */
import { NICK_LENGTH } from '@/account/nickname';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import type { EquipePanel } from './EquipePanel';
import { actHtml, factsHtml, picksHtml } from './StaffFrame';
import { type EquipeLook, isForGood, type ModLogEntry, SILENCE_KINDS, type WarnRecord } from './staffRecords';
import {
  actWord,
  endText,
  KIND_WORDS,
  nextWarningText,
  ROLE_WORDS,
  reportsText,
  stepText,
  TERM_WORDS,
  timeText,
  WARNING_LADDER,
  wordFor,
} from './staffWords';

/**
 * Draws the player tab from panel state alone, in three stages: before a lookup there is the
 * search box with a hint, after a failed one the box with a "nobody" line, and after a good one
 * the facts and forms. The search box leads all three, so another name can be looked up from any
 * of them. Values typed earlier are written back from the draft, or a redraw would wipe them.
 */
export function playerHtml(panel: EquipePanel): Markup {
  const { draft, look } = panel;
  const search = html`<div class="st-search">
    <input class="field" id="eq-name" maxlength="${NICK_LENGTH.max}" autocomplete="off" autocapitalize="off" spellcheck="false" placeholder="Apelido do jogador" aria-label="Apelido do jogador" value="${draft.name}">
    ${actHtml({ act: 'lookup', text: 'Consultar' })}
  </div>`;
  if (!look) {
    const hint = 'Consulte o jogador para ver os silêncios, o apelido e o que o seu cargo pode fazer.';
    return html`${search}<p class="st-hint">${hint}</p>`;
  }
  if (!look.found) return html`${search}<p class="st-hint">Ninguém com o apelido ${look.name}.</p>`;
  // Acting needs both an empty guard and a known set of rights. This one flag opens the silence,
  // lift and nickname forms together, so none of them checks the guard again.
  const mayAct = !look.guard && panel.can !== null;
  // The parts follow different conditions. The reason box needs just an empty guard, while
  // warnings also show on a guarded account that has some, so that its record stays readable. The
  // template counts on html writing nothing for false and null.
  return html`${search}
    <div class="st-cols">
      <div>${statusHtml(look)}${!look.guard && reasonHtml(panel)}${mayAct && silenceHtml(panel, look)}${mayAct && freeHtml(panel, look)}</div>
      <div>${mayAct && nameHtml(panel, look)}${(!look.guard || look.warns.length > 0) && warnsHtml(panel, look)}
        ${look.hist.length > 0 && html`<fieldset><legend>Histórico da moderação</legend><ul class="st-log">${look.hist.map(lineHtml)}</ul></fieldset>`}</div>
    </div>
    <p class="st-hint">Tudo fica registrado com o seu nome, a hora e o motivo.</p>`;
}

/**
 * Turns the account's state into pairs of a text and a flag; the flag is true for what stands
 * against the player or limits them. A missing openReports counts as 0, so the last fact still
 * reads as a number.
 */
function statusHtml(look: EquipeLook): Markup {
  const { name, guard, mutes, chatBan, suspended, nameBlocked, removed, openReports = 0 } = look;
  // One fact for each kind of silence, in the order of SILENCE_KINDS, whether it is running or
  // not. A chat silence given by Ana reads "Chat silenciado até … · Ana"; without a giver the dot
  // goes too. The `as const` keeps text and flag as a pair, which a plain array literal would
  // lose.
  const silences = SILENCE_KINDS.map((kind) => {
    const mute = mutes[kind];
    const { silenced, free } = KIND_WORDS[kind];
    return mute
      ? ([`${silenced} ${endText(mute)}${mute.by ? ` · ${mute.by}` : ''}`, true] as const)
      : ([free, false] as const);
  });
  // Entries that don't apply are left as false in the list. The reports entry is there at any
  // count, but its flag is set from one open report upwards.
  return html`<div class="st-who"><b>${name}</b>${factsHtml([
    guard !== '' && [`Protegido: ${guard}`, true],
    ...silences,
    chatBan && ['Removido do chat (painel)', true],
    suspended && ['Suspenso do online', true],
    nameBlocked && ['Apelido bloqueado (painel)', true],
    removed !== undefined && [`Nome removido: era ${removed.from}`, true],
    [reportsText(openReports), openReports > 0],
  ])}</div>`;
}

/**
 * One reason box serves the forms below it, and its text lives in the draft. The limit comes from
 * the panel, not from a constant here.
 */
function reasonHtml({ draft, reasonMax }: EquipePanel): Markup {
  return html`<label class="st-label" for="eq-reason">Motivo (obrigatório, vai para o registro)</label>
    <textarea class="field" id="eq-reason" rows="2" maxlength="${reasonMax}">${draft.reason}</textarea>`;
}

/**
 * The button needs two presses: it shows `text` first, and `sure` once frame.confirm equals the
 * key of this act. The confirmation spells out name, place and length from the same draft that the
 * picks show, so the second press agrees to exactly what is on the screen.
 */
function silenceHtml({ can, draft, keyOf, frame }: EquipePanel, { name }: EquipeLook): Markup {
  const { kind, dur } = draft;
  const { there } = KIND_WORDS[kind];
  // A silence without end needs its own wording, because "por" before "Sem prazo" would not read
  // as Portuguese. A draft of 24h gives "por 24 horas".
  const length = dur === 'perm' ? 'sem prazo' : `por ${TERM_WORDS[dur]}`;
  const sure = `Confirmar: silenciar ${name} ${there} ${length}`;
  return html`<fieldset><legend>Silenciar</legend>
    ${picksHtml(
      'Onde',
      'kind',
      (can?.kinds ?? []).map((each) => [each, KIND_WORDS[each].name]),
      kind,
    )}
    ${picksHtml(
      'Tempo',
      'dur',
      (can?.durs ?? []).map((each) => [each, TERM_WORDS[each]]),
      dur,
    )}
    ${actHtml({ act: 'mute', text: `Silenciar ${there}`, sure }, frame.confirm === keyOf('mute'))}
  </fieldset>`;
}

/**
 * Gives each running silence either a button that lifts it or a line saying who gave it. Returns
 * null when nothing is running, so that no empty box is drawn.
 */
function freeHtml({ keyOf, frame }: EquipePanel, { mutes }: EquipeLook): Markup | null {
  // flatMap lets a kind that isn't silenced vanish by returning an empty list; the others return a
  // list of one.
  const running = SILENCE_KINDS.flatMap((kind) => {
    const mute = mutes[kind];
    if (!mute) return [];
    const { name, there } = KIND_WORDS[kind];
    // Without the right to lift it, the silence is still listed, so the staff member sees why
    // there is no button. A silence with no known giver is put down to the team.
    if (!mute.canUndo)
      return [html`<p>${name}: dado ${mute.by ? `por ${mute.by}` : 'pela equipe'}. Só cargo igual ou maior tira.</p>`];
    const text = `Tirar o silêncio ${there} (${endText(mute)})`;
    const sure = `Confirmar: tirar o silêncio ${there}`;
    // The kind goes into both the button's value and the confirmation key. Without it in the key,
    // a first press on the chat button would also arm the one for voice.
    return [actHtml({ act: 'unmute', value: kind, text, sure }, frame.confirm === keyOf('unmute', kind))];
  });
  return running.length > 0 ? html`<fieldset><legend>Tirar o silêncio</legend>${running}</fieldset>` : null;
}

/**
 * Holds two opposite acts, taking a name away and giving it back, each with its own confirmation
 * key. Both may show at once, since canRename and removed are independent of each other.
 */
function nameHtml({ keyOf, frame }: EquipePanel, { name, canRename, removed }: EquipeLook): Markup | null {
  if (!canRename && !removed) return null;
  // The empty fallback never reaches the screen: `from` is used just in the restore button, which
  // needs `removed` to be there.
  const from = removed?.from ?? '';
  return html`<fieldset><legend>Apelido</legend>
    ${
      canRename &&
      html`<p>Troca o apelido por um nome neutro (Piloto e um número). Recordes, carros, amigos, clã e compras continuam na conta. O apelido antigo fica bloqueado e a pessoa pode escolher outro de graça.</p>
      ${actHtml(
        { act: 'rename', text: 'Remover o nome', sure: `Confirmar: remover o nome ${name}`, isDanger: true },
        frame.confirm === keyOf('rename'),
      )}`
    }
    ${
      removed?.canRestore &&
      actHtml(
        { act: 'restore', text: `Devolver o apelido ${from}`, sure: `Confirmar: devolver ${from}` },
        frame.confirm === keyOf('restore'),
      )
    }
    ${removed && !removed.canRestore && html`<p>Só a administração devolve um apelido removido.</p>`}
  </fieldset>`;
}

/**
 * Lists the chat warnings and offers to add one, withdraw one or clear them all. It checks guard
 * itself, because playerHtml also calls it for guarded accounts that have warnings.
 */
export function warnsHtml({ keyOf, frame }: EquipePanel, { name, guard, warns, canUnwarn }: EquipeLook): Markup {
  const count = warns.length;
  // The button announces what the next warning will cost. With 2 on record it is the third,
  // nextWarningText(2) gives "3 h", and the text reads "Advertir no chat (3ª: 3 h sem chat)". The
  // act itself carries neither the number nor the length.
  const next = `${count + 1}ª`;
  const step = nextWarningText(count);
  const warn = {
    act: 'warn',
    text: `Advertir no chat (${next}: ${step} sem chat)`,
    sure: `Confirmar: advertir ${name} (${next}, ${step} sem chat)`,
    isDanger: true,
  };
  // Numbers run down, which counts on the list coming newest first: of 3 warnings, index 0 is the
  // 3ª and index 2 the 1ª. The id in the confirmation key keeps a first press on one row from
  // arming the others.
  const warningHtml = ({ id, min, at, by, role, reason, x }: WarnRecord, index: number) => html`<li>
    <b>${count - index}ª advertência · ${stepText(min)} sem chat</b>
    <small>${signedHtml(at, by, role)}</small>
    ${reason && html`<p>Motivo: ${reason}</p>`}${x && html`<p>Mensagem: ${x}</p>`}
    ${canUnwarn && actHtml({ act: 'unwarn', value: id, text: 'Retirar', sure: 'Confirmar: retirar' }, frame.confirm === keyOf('unwarn', id))}
  </li>`;
  const clear = {
    act: 'unwarnall',
    text: 'Zerar todas as advertências',
    sure: `Confirmar: zerar as ${count} advertências`,
  };
  // An account with no warnings gets neither the list nor the button that clears it. The guard
  // holds back the new warning alone; withdrawing depends on canUnwarn.
  return html`<fieldset><legend>Advertências no chat (${count})</legend>
    <p>Cada advertência silencia no chat: ${WARNING_LADDER}. O motivo é opcional. Só o CEO retira.</p>
    ${!guard && actHtml(warn, frame.confirm === keyOf('warn'))}
    ${count > 0 && html`<ul class="st-log">${warns.map(warningHtml)}</ul>`}
    ${canUnwarn && count > 0 && actHtml(clear, frame.confirm === keyOf('unwarnall'))}
  </fieldset>`;
}

/**
 * Time and name are filtered before joining, so a missing one leaves no stray dot. An empty role
 * drops the brackets, and `more` lets a log line add the answer to a refused attempt.
 */
function signedHtml(at: number, by: string | undefined, role: string, more: HtmlValue = ''): Markup {
  const signed = [timeText(at), by].filter(Boolean).join(' · ');
  return html`${signed}${role && html` (${wordFor(ROLE_WORDS, role)})`}${more}`;
}

/**
 * Takes the three forms in which a log entry may hold a length. Nothing, or 0, gives an empty text
 * that the caller filters out; a number is minutes, so 1800 becomes "30 h"; a usual term is looked
 * up. "perm" is written here in lower case because it stands in the middle of a line.
 */
function termText(dur: ModLogEntry['dur']): string {
  if (!dur) return '';
  if (typeof dur === 'number') return stepText(dur);
  return dur === 'perm' ? 'sem prazo' : wordFor(TERM_WORDS, dur);
}

/**
 * Draws one log entry for both the player's history and the shared log. Both pass it straight to
 * map, which also hands over an index, so a second parameter here would silently receive that
 * number.
 */
export function lineHtml(entry: ModLogEntry): Markup {
  // `new` is a reserved word and cannot become a variable of that name, so the old and new
  // nicknames are read from `entry` further down.
  const { act, ok, tgt, by, role, at, why, reason, wn, kind, dur, x, prev, prevBy } = entry;
  // Empty texts are filtered out before joining, so an entry shows just what it holds. A silence
  // of 24h in the chat gives "no chat · 24 horas".
  const details = [
    act === 'eqwarn' && wn ? `${wn}ª advertência` : '',
    kind ? KIND_WORDS[kind].there : '',
    termText(dur),
    x ? `"${x}"` : '',
    entry.old || entry.new ? `${entry.old ?? ''} para ${entry.new ?? ''}` : '',
  ].filter(Boolean);
  // The earlier silence is measured from the time of the entry, not from now. Measured from now,
  // the distance to its end would shrink as the entry ages, and an endless silence could turn into
  // one with a date.
  const before = prev ? `antes: ${isForGood(prev, at) ? 'sem prazo' : `até ${timeText(prev)}`}` : '';
  return html`<li class="${!ok && 'refused'}">
    <p><b>${!ok && 'Tentativa recusada: '}${actWord(entry)}</b>${tgt && html` · ${tgt}`}${details.length > 0 && html` · ${details.join(' · ')}`}</p>
    <small>${signedHtml(at, by, role, !ok && html` · recusado: ${why}`)}</small>
    ${(reason || before) && html`<p>${reason && html`Motivo: ${reason}`} ${before}${prevBy && before && html` (${prevBy})`}</p>`}
  </li>`;
}

/**
 * Draws panel.log as it stands. The filter field does not narrow the list here; it just shows the
 * draft's text again after a redraw.
 */
export function logHtml({ draft, log }: EquipePanel): Markup {
  return html`<div class="st-search">
      <input class="field" id="eq-filter" maxlength="${NICK_LENGTH.max}" autocomplete="off" spellcheck="false" placeholder="Filtrar por apelido (opcional)" aria-label="Filtrar por apelido (opcional)" value="${draft.filter}">
      ${actHtml({ act: 'log', text: 'Ver' })}
    </div>
    ${
      log.length > 0
        ? html`<p class="st-hint">Ações da equipe e do Suporte nos últimos 7 dias. Ninguém apaga este registro.</p>
          <ul class="st-log">${log.map(lineHtml)}</ul>`
        : html`<p class="st-hint">Nenhuma ação nos últimos 7 dias.</p>`
    }`;
}

/**
 * Text for reading, not the source of any right: the forms go by panel.can and by the flags of the
 * look. After the name of the act, the cells must follow the order of RIGHTS_HEAD, so a new role
 * needs a cell in every row.
 */
const RIGHTS = [
  ['Silenciar chat, rádio e voz', 'até 24 h (chat e voz)', '1 h, 24 h ou 7 dias', '1 h, 24 h, 7 dias ou sem prazo'],
  ['Tirar o silêncio', 'só o próprio', 'de Suporte e Moderação', 'qualquer um'],
  ['Remover o nome', 'não', 'sim (10 por dia)', 'sim'],
  ['Devolver o nome', 'não', 'não', 'sim'],
  ['Ver o registro', 'só o próprio', 'todo (7 dias)', 'todo (7 dias)'],
] as const;
const RIGHTS_HEAD = ['Suporte', 'Moderador', 'Admin'] as const;

/**
 * Once the row's name is split off, a cell's index is also its index in RIGHTS_HEAD, and that is
 * how `data-of` gets the column's name. Without rights the hourly limit shows as 0.
 */
export function rulesHtml({ role, can }: EquipePanel): Markup {
  return html`<p>Seu cargo: <b>${wordFor(ROLE_WORDS, role)}</b>. Ninguém age sobre a própria conta, sobre as contas do dono nem sobre quem tem cargo igual ou maior. Motivo sempre obrigatório.</p>
    <table class="st-rights" aria-label="Quem pode o quê">
      <thead><tr><th scope="col">Ação</th>${RIGHTS_HEAD.map((name) => html`<th scope="col">${name}</th>`)}</tr></thead>
      <tbody>${RIGHTS.map(
        ([right, ...cells]) =>
          html`<tr><th scope="row">${right}</th>${cells.map((cell, index) => html`<td data-of="${RIGHTS_HEAD[index]}">${cell}</td>`)}</tr>`,
      )}</tbody>
    </table>
    <p class="st-hint">O jogador recebe uma carta no correio (sem dizer quem foi). Limite por hora: ${can?.actsHour ?? 0} ações no seu cargo.</p>`;
}
