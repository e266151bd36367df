/** What stands under each tab of Support's panel, and the terms of the role. */
import { NICK_LENGTH } from '@/account/nickname';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { actHtml, picksHtml } from './StaffFrame';
import type { SuportePanel } from './SuportePanel';
import {
  type FeedbackReport,
  isForGood,
  type ModLogEntry,
  type SeenMark,
  type SuporteReport,
  type SuporteTerms,
} from './staffRecords';
import { reportsText, wordFor } from './staffWords';

const FEEDBACK_WORDS = { bug: 'Bug', ideia: 'Ideia', lento: 'Jogo lento', outro: 'Outro' } as const;

/**
 * Said to the person who did them, so the words lack the "(Suporte)" of the shared log. An act
 * that isn't listed shows as its key.
 */
const OWN_ACT_WORDS = {
  mute: 'Silenciou no chat',
  unmute: 'Desfez silêncio',
  vmute: 'Silenciou na voz',
  vunmute: 'Desfez silêncio de voz',
  suggest: 'Sugeriu suspensão',
  fbmark: 'Marcou relato',
  repmark: 'Marcou denúncia',
  accept: 'Aceitou os termos',
  decline: 'Recusou',
  leave: 'Saiu do cargo',
  reports: 'Abriu denúncias',
} as const;

const DATE: Intl.DateTimeFormatOptions = { day: '2-digit', month: '2-digit', hour: '2-digit', minute: '2-digit' };
const CLOCK: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit' };

const dateText = (at: number): string => new Date(at).toLocaleString('pt-BR', DATE);

/** The day is told too, when the end is further away. */
function endText(at: number): string {
  // Support's records bring just a time and no flag for endless silences, so the distance to the
  // end has to tell. This check comes first, or such a silence would show a date far in the
  // future.
  if (isForGood(at)) return 'sem prazo';
  // More than a day away, the hour alone would be ambiguous: an end in 3 hours shows the hour and
  // minute, one in 2 days the day and month as well.
  return `até ${new Date(at).toLocaleString('pt-BR', at - serverNow() > DAY_MS ? DATE : CLOCK)}`;
}

/**
 * Counts on whole hours from 60 upwards: 10 gives "10 min" and 1440 gives "24 h", but 90 would
 * give "1.5 h".
 */
export const lengthText = (minutes: number): string => (minutes < 60 ? `${minutes} min` : `${minutes / 60} h`);

/** A link inside the panel. */
export const linkHtml = (act: string, text: string): Markup =>
  html`<button type="button" class="cv-sec" id="st-${act}" data-st="${act}">${text}</button>`;

/**
 * The note is optional; when it is empty, the colon goes with it.
 */
function seenHtml(seen: SeenMark | undefined): Markup | null {
  if (!seen) return null;
  return html`<small class="st-seen">Visto por ${seen.by} · ${dateText(seen.at)}${seen.note && `: ${seen.note}`}</small>`;
}

/**
 * The tabindex lets the block of terms take the keyboard's focus, so it can be scrolled without a
 * mouse.
 */
export function termsHtml({ v, sections }: SuporteTerms): Markup {
  return html`<div class="st-terms" tabindex="0">${sections.map(
    ({ h, p }) => html`<h3>${h}</h3><ul>${p.map((point) => html`<li>${point}</li>`)}</ul>`,
  )}<small>Versão ${v} dos termos</small></div>`;
}

/** Nothing is said to be empty before it has come. */
const emptyHtml = ({ isLoading }: SuportePanel, text: string): Markup =>
  html`<p class="nothing">${isLoading ? 'Carregando…' : text}</p>`;

/**
 * Joins two sources: the reports, and what is known of each reported player in `who`. The buttons
 * under a report hand its id to the panel, not the player's name.
 */
export function repsHtml(panel: SuportePanel): Markup {
  const { reps, who } = panel;
  if (reps.length === 0) return emptyHtml(panel, 'Nenhuma denúncia aberta agora.');
  const reportHtml = (report: SuporteReport) => {
    const { id, target, reason, at, text, guest, chat, seen } = report;
    // `who` is keyed by nickname in small letters, so the target must be lowered first. There may
    // be no entry, which is why the lines below test for status.
    const status = who[target.toLowerCase()];
    // Reports are counted from 2 upwards, since a single one is the report being read. A silence
    // whose end has passed leaves no mark.
    const marks = [
      status?.guard && 'Só a equipe',
      status && status.muteUntil > serverNow() && `Silenciado ${endText(status.muteUntil)}`,
      status?.suspended && 'Suspenso',
      status && status.open > 1 && `${status.open} denúncias`,
      guest && 'Convidado',
    ].filter(Boolean) as string[];
    // Guests, guarded players and names without an account cannot be acted on. A player missing
    // from `who` still gets the buttons, because just an explicit false for `account` rules them
    // out.
    const mayAct = !status?.guard && !guest && status?.account !== false;
    // No confirmation text is given, so these don't ask twice here; silencing from a report goes
    // on to the form, which does ask.
    const act = (press: string, words: string) => actHtml({ act: press, value: id, text: words });
    // A report can be marked as seen even where the player cannot be acted on, so that button
    // stands outside the mayAct check.
    return html`<li>
      <p><b>${target}</b> ${reason} · ${dateText(at)}</p>
      ${text && html`<blockquote>${text}</blockquote>`}
      ${marks.length > 0 && html`<ul class="st-facts">${marks.map((mark) => html`<li class="on">${mark}</li>`)}</ul>`}
      ${
        chat &&
        chat.ctx.length > 0 &&
        html`<details><summary>Conversa (${chat.where || 'chat'})</summary>
        <ul>${chat.ctx.map(({ n, x }) => html`<li><b>${n}</b> ${x}</li>`)}</ul></details>`
      }
      ${seenHtml(seen)}
      <div class="acts">${mayAct && [act('rmute', 'Silenciar'), act('rsuggest', 'Sugerir suspensão')]}${act('repmark', 'Marcar visto')}</div>
    </li>`;
  };
  return html`<ul class="st-log">${reps.map(reportHtml)}</ul>`;
}

/**
 * Sums up the player looked up, in one line. Null before any lookup, so the form below works
 * without one.
 */
function foundHtml({ look, keyOf, frame }: SuportePanel): Markup | null {
  if (!look) return null;
  if (!look.found) return html`<p class="st-hint">Ninguém com o apelido ${look.name}.</p>`;
  const { name, guard, chatBan, muteUntil, voiceUntil, suspended, openReports = 0, mineMute, mineVMute } = look;
  // An end that has passed, or 0, counts as free. This text is dropped when the player is removed
  // from the chat altogether, since that outweighs a silence.
  const chat = muteUntil > serverNow() ? `chat silenciado ${endText(muteUntil)}` : 'chat livre';
  const facts = [
    guard && 'conta protegida (equipe, Suporte ou você)',
    chatBan ? 'removido do chat' : chat,
    voiceUntil > serverNow() && `voz silenciada ${endText(voiceUntil)}`,
    suspended && 'suspenso do online',
    reportsText(openReports),
  ].filter(Boolean);
  // Offered just for silences this member gave, by the two mine flags. Each undo has its own key,
  // so arming the one for chat leaves the one for voice alone.
  const undo = (act: string, text: string) =>
    actHtml({ act, text, sure: 'Toque de novo para desfazer' }, frame.confirm === keyOf(act));
  return html`<p class="st-found"><b>${name}</b> ${facts.join(' · ')}</p>
    ${mineMute && undo('unmute', 'Desfazer meu silêncio no chat')}${mineVMute && undo('vunmute', 'Desfazer meu silêncio de voz')}`;
}

/**
 * Two forms share the name field but keep separate reasons, `reason` and `sreason`, so a text
 * written for a silence never slips into a suggestion.
 */
export function muteHtml(panel: SuportePanel): Markup {
  const { draft, limits, keyOf, frame } = panel;
  const { name, kind, min, days, reason, sreason } = draft;
  const there = kind === 'voz' ? 'na voz' : 'no chat';
  // The confirmation repeats name, place and length from the draft, as in "Confirmar: silenciar
  // Bia no chat por 10 min". The name comes from the search field, not from the last lookup.
  const silence = {
    act: 'mute',
    text: `Silenciar ${there}`,
    sure: `Confirmar: silenciar ${name} ${there} por ${lengthText(min)}`,
  };
  const suggestion = { act: 'suggest', text: 'Enviar sugestão', sure: 'Confirmar: enviar para a equipe' };
  // The id ties the label to its input, so it must differ between the two forms.
  const reasonField = (id: string, label: string, value: string): HtmlValue =>
    html`<label class="st-label" for="${id}">${label}</label><input class="field" id="${id}" maxlength="${limits.reasonMax}" autocomplete="off" value="${value}">`;
  // The terms on offer come from panel.limits, and lengthText words them here just as it does in
  // the confirmation.
  return html`<div class="st-search">
      <input class="field" id="sup-name" maxlength="${NICK_LENGTH.max}" autocomplete="off" autocapitalize="off" spellcheck="false" placeholder="Apelido do jogador" aria-label="Apelido do jogador" value="${name}">
      ${actHtml({ act: 'lookup', text: 'Consultar' })}
    </div>
    ${foundHtml(panel)}
    <div class="st-cols">
      <fieldset><legend>Silenciar</legend>
        ${picksHtml(
          'Onde',
          'kind',
          [
            ['chat', 'Chat'],
            ['voz', 'Voz do online'],
          ],
          kind,
        )}
        ${picksHtml(
          'Tempo',
          'min',
          limits.muteMin.map((each) => [each, lengthText(each)]),
          min,
        )}
        ${reasonField('sup-reason', 'Motivo (o que a pessoa fez)', reason)}
        ${actHtml(silence, frame.confirm === keyOf('mute'))}
      </fieldset>
      <fieldset><legend>Sugerir suspensão do online</legend>
        <p>A equipe decide. Você não suspende ninguém.</p>
        ${picksHtml(
          'Suspensão',
          'days',
          limits.suspDays.map((each) => [each, each === 1 ? '1 dia' : `${each} dias`]),
          days,
        )}
        ${reasonField('sup-sreason', 'Motivo', sreason)}
        ${actHtml(suggestion, frame.confirm === keyOf('suggest'))}
      </fieldset>
    </div>
    <p class="st-hint">Nunca use o cargo em briga pessoal. Tudo fica registrado.</p>`;
}

/**
 * One tab with two views: while fbOpen is set, the single report takes the place of the list, and
 * the link at the top leads back. The check for an empty list comes after it, so an open report
 * shows even when the list is empty.
 */
export function fbHtml(panel: SuportePanel): Markup {
  const { fbs, fbOpen, draft, limits } = panel;
  if (fbOpen) {
    const { type, name, status, at, text, repro, seen } = fbOpen;
    return html`${linkHtml('fbback', 'Voltar aos relatos')}
      <p><b>${wordFor(FEEDBACK_WORDS, type)} de ${name}</b> ${status} · ${dateText(at)}</p>
      <blockquote>${text}</blockquote>
      ${repro && html`<p>Como acontece: ${repro}</p>`}${seenHtml(seen)}
      <label class="st-label" for="sup-note">Nota para a equipe (opcional)</label>
      <textarea class="field" id="sup-note" rows="2" maxlength="${limits.noteMax}">${draft.note}</textarea>
      ${actHtml({ act: 'fbmark', text: 'Marcar como visto pelo suporte' })}`;
  }
  if (fbs.length === 0) return emptyHtml(panel, 'Nenhum relato aberto agora.');
  // The whole row is one button with the report's id in its value, so a press anywhere on it opens
  // that report.
  const reportHtml = ({ id, type, name, status, at, text, seen }: FeedbackReport) => html`<li>
    <button type="button" class="st-report" id="st-fb-${id}" data-st="fbget" data-v="${id}">
      <b>${wordFor(FEEDBACK_WORDS, type)} · ${name}</b><small>${status} · ${dateText(at)}</small>
      <span>${text}</span>${seen && html`<small class="st-seen">Visto por ${seen.by}</small>`}
    </button>
  </li>`;
  return html`<ul class="st-log">${fbs.map(reportHtml)}</ul>`;
}

/**
 * Shorter than the shared log, as every entry is the reader's own: it needs no name or role. An
 * attempt refused without an answer prints an empty reason instead of "undefined".
 */
export function ownLogHtml(entries: readonly ModLogEntry[]): Markup {
  const lineHtml = ({ act, tgt, at, ok, why }: ModLogEntry) => html`<li class="${!ok && 'refused'}">
    <p><b>${wordFor(OWN_ACT_WORDS, act)}</b>${tgt && ` · ${tgt}`}</p>
    <small>${dateText(at)}${!ok && ` · recusado: ${why ?? ''}`}</small>
  </li>`;
  return html`<p class="st-hint">Suas ações dos últimos 7 dias. A equipe vê tudo isto.</p>
    ${entries.length > 0 ? html`<ul class="st-log">${entries.map(lineHtml)}</ul>` : html`<p class="nothing">Nenhuma ação ainda.</p>`}`;
}
