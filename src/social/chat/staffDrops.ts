/**
 * The staff's giveaways ("drops"), as the chat and the rooms of a race show them: the card with the way to claim one,
 * and the form that makes one. The first players who press win.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf } from '@/account/accountUser';
import { deviceId } from '@/account/client/deviceId';
import { takeUser } from '@/account/client/session';
import { contestRulesHtml } from '@/account/terms/contestRules';
import { type HtmlValue, html, type Markup, setText } from '@/base/dom/html';
import { HOUR_MS, MINUTE_MS } from '@/base/durations';
import { clamp } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { GEM_ICON_HTML } from '@/economy/currency';
import { vibrate } from '@/shell/device';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { chatFetch } from './chatFetch';
import { type ChatDrop, DROP_LEAST_MINUTES, DROP_MOST } from './chatRecords';
import './staffDrops.lazy.css';

// Texts with markup in them, such as 'soc.ex.gems' and 'soc.ex.firstN', go through trHtml, the
// others through tr. The keys ending in `over` and `out` are put together from the status in
// actionHtml, so a search for the whole key does not find their use.
registerTexts({
  'soc.ex.gems': '{gem}<b>{qtd}</b> diamantes',
  'soc.ex.ruleDays': { one: 'conta com {n} dia ou mais', other: 'conta com {n} dias ou mais' },
  'soc.ex.ruleRuns': '{qtd}+ corridas',
  'soc.ex.ruleKm': '{qtd}+ km',
  'soc.ex.claimedOk': 'Resgatado ✓',
  'soc.ex.out': 'Esgotado',
  'soc.ex.over': 'Encerrado',
  'soc.ex.yours': 'Seu drop',
  'soc.ex.claim': 'Resgatar',
  'soc.cm.claiming': 'Resgatando…',
  'soc.ex.loginClaim': 'Entre na conta para resgatar',
  'soc.ex.endsIn': 'acaba em {tempo}',
  'soc.ex.kick': 'Drop da equipe',
  'soc.ex.firstN': 'para os <b>{qtd}</b> primeiros',
  'soc.ex.claimedN': '{c}/{qtd} resgatados',
});

registerTexts({
  'soc.drop.new': 'Soltar drop',
  'soc.drop.title': 'Soltar drop · {onde}',
  'soc.drop.text': 'Os primeiros que tocarem em "Resgatar" levam. Sem sorteio, sem nada pago. Fica na auditoria.',
  'soc.drop.prize': 'Prêmio',
  'soc.drop.gems': 'Diamantes',
  'soc.drop.item': 'Item da loja',
  'soc.drop.amount': 'Diamantes por pessoa (até {max})',
  'soc.drop.code': 'Código do item (ex.: paint:matte)',
  'soc.drop.winners': 'Ganhadores (até {max})',
  'soc.drop.minutes': 'Minutos',
  'soc.drop.days': 'Conta com dias (mín. 1)',
  'soc.drop.runs': 'Corridas (mín.)',
  'soc.drop.km': 'Quilômetros (mín.)',
  'soc.drop.fail': 'Não deu para soltar o drop.',
  'soc.cm.cancel': 'Cancelar',
});

const CLAIMED_VIBRATION_MS = 30;
/** An evening's play. Accounts made for the giveaway alone would be the first to press. */
const SUGGESTED = { runs: 5, km: 10 } as const;

export interface DropReader {
  /** Empty for a guest. */
  name: string;
  /** The reader has claimed the giveaway here, whatever the record says yet. */
  hasClaimed: boolean;
}

/**
 * Derives the standing from the counts and the server's clock, since a record may still say 'open'
 * after its end. Being used up comes first: with 10 of 10 claimed the answer is 'out', even when
 * the time has run out too.
 */
function statusOf({ c, n, exp, state }: ChatDrop): 'open' | 'over' | 'out' {
  if (c >= n) return 'out';
  return exp <= serverNow() ? 'over' : state;
}

/**
 * Tells only whether the giveaway still runs. It does not ask whether this reader has claimed it,
 * is a guest or made it.
 */
export const isDropOpen = (drop: ChatDrop): boolean => statusOf(drop) === 'open';

/**
 * A claim by the reader outranks the status in the card's class and in its action. The countdown
 * follows the status alone, so a winner still sees the time left while others can claim.
 */
export function dropCardHtml(drop: ChatDrop, reader: DropReader): Markup {
  const { id, c, n, kind, amount = 0, itemName = '' } = drop;
  const status = statusOf(drop);
  const isMine = reader.hasClaimed || drop.mine === true;
  const prize =
    kind === 'gems' ? trHtml('soc.ex.gems', { gem: GEM_ICON_HTML, qtd: amount }) : html`<b>${dataText(itemName)}</b>`;
  // The bar's fill in percent: 3 of 8 gives 37.5, rounded to 38. The divisor is at least 1 so that
  // `n` of 0 does not divide by zero, and the clamp holds the bar at 100 when `c` exceeds `n`.
  const share = clamp(Math.round((c / Math.max(1, n)) * 100), 0, 100);
  return html`<div class="dp-card dp-${isMine ? 'mine' : status}" data-dropcard="${id}">
    <p><span class="kicker">${tr('soc.ex.kick')}</span>${status === 'open' && html`<small>${endsIn(drop)}</small>`}</p>
    <p class="dp-prize">${prize}</p>
    <p class="dp-rules">${trHtml('soc.ex.firstN', { qtd: n })} · ${rulesOf(drop)}</p>
    <div class="bar lamp"><i style="--v:${share}%"></i></div>
    <div class="dp-act"><span aria-live="polite">${tr('soc.ex.claimedN', { c, qtd: n })}</span>${actionHtml(drop, isMine ? 'mine' : status, reader.name)}</div>
    ${contestRulesHtml()}
  </div>`;
}

/**
 * The rule for the account's age is always named, with one day as the least, so the list is never
 * empty. Rules of 0 become false and are filtered out: 0 days, 5 races and 0 km leave the age of
 * one day and "5+ corridas".
 */
function rulesOf({ minDays, minRuns, minKm }: ChatDrop): string {
  const rules = [
    tr('soc.ex.ruleDays', { n: Math.max(1, minDays) }),
    minRuns > 0 && tr('soc.ex.ruleRuns', { qtd: minRuns }),
    minKm > 0 && tr('soc.ex.ruleKm', { qtd: minKm }),
  ];
  return rules.filter(Boolean).join(' · ');
}

function endsIn({ exp }: ChatDrop): string {
  const leftMs = exp - serverNow();
  // Hours are used only above one full hour, and both units round up: 90 minutes read "2 h",
  // exactly 60 minutes read "60 min". The least that is shown is 1.
  const [unitMs, unit] = leftMs > HOUR_MS ? [HOUR_MS, 'h'] : [MINUTE_MS, 'min'];
  return tr('soc.ex.endsIn', { tempo: `${Math.max(1, Math.ceil(leftMs / unitMs))} ${unit}` });
}

/**
 * The order of the checks matters: a claim made earlier is shown even when the giveaway has ended,
 * and an ended one does not ask a guest to log in. The button is left for a named reader who did
 * not make the giveaway; names are compared without regard to case.
 */
function actionHtml({ id, by }: ChatDrop, status: 'open' | 'over' | 'out' | 'mine', name: string): Markup {
  if (status === 'mine') return html`<b class="dp-got">${tr('soc.ex.claimedOk')}</b>`;
  if (status !== 'open') return html`<b>${tr(`soc.ex.${status}`)}</b>`;
  if (!name) return html`<b>${tr('soc.ex.loginClaim')}</b>`;
  if (name.toLowerCase() === by.toLowerCase()) return html`<b>${tr('soc.ex.yours')}</b>`;
  return html`<button type="button" class="primary" data-cm="drop-claim" data-drop="${id}">${tr('soc.ex.claim')}</button>`;
}

/** As it stands now; null when there is no telling. */
export async function viewDrop(account: AccountClient, id: string): Promise<ChatDrop | null> {
  const reply = await chatFetch(account, 'POST /api/drop', { act: 'view', id });
  // chatFetch answers instead of throwing, so a lost connection ends as null here, just like a
  // refusal.
  return reply.ok ? reply.drop : null;
}

/** What comes of a claim. Also a refusal may tell how the giveaway stands. */
interface Claim {
  id: string;
  ok: boolean;
  /**
   * Can be true only together with `ok`; a refusal leaves it false.
   */
  already: boolean;
  /** The server's words, if it has any. */
  text: string;
  drop: ChatDrop | null;
}

/** @param button the one on its card, which is busy until the answer is there */
export async function claimDrop(account: AccountClient, button: HTMLButtonElement): Promise<Claim> {
  // The id comes from the `data-drop` attribute that actionHtml puts on the button.
  const id = button.dataset.drop ?? '';
  // Disabled while the request is under way, so that a second press sends no second claim. The
  // button is restored before the result is looked at, which lets the player try again after a
  // refusal.
  button.disabled = true;
  setText(button, tr('soc.cm.claiming'));
  const reply = await chatFetch(account, 'POST /api/drop', { act: 'claim', id, dev: deviceId() });
  const drop = reply.drop ?? null;
  button.disabled = false;
  setText(button, tr('soc.ex.claim'));
  if (!reply.ok) return { id, ok: false, already: false, text: reply.error, drop };
  vibrate(CLAIMED_VIBRATION_MS);
  // Only an accepted claim gets this far; a refusal neither vibrates nor hands its reply to
  // takeUser.
  takeUser(account, reply);
  return {
    id,
    ok: true,
    already: 'already' in reply && reply.already === true,
    text: 'msg' in reply ? String(reply.msg) : '',
    drop,
  };
}

/** @param where the place in which it appears, as its staff calls it */
export function dropFormHtml(where: string): Markup {
  // `max` serves twice, as the input's limit and as the number in those labels that have a {max}.
  // The `name` must match what createDrop reads from the form.
  const number = (name: string, text: TextKey, value: number, min: number, max: number) =>
    fieldHtml(
      tr(text, { max }),
      html`<input class="field" type="number" inputmode="numeric" name="${name}" value="${value}" min="${min}" max="${max}" required>`,
    );
  const kind = (value: ChatDrop['kind'], text: TextKey, more: HtmlValue = '') =>
    html`<label class="check"><input type="radio" name="kind" value="${value}" ${more}>${tr(text)}</label>`;
  // The form starts with gems chosen and the item's field disabled, the same state that
  // followDropKind sets for gems. Whoever changes the first choice must change the disabled field
  // with it.
  return html`<form class="dp-form" id="dp-form">
    <h3 id="dp-title">${tr('soc.drop.title', { onde: where })}</h3>
    <p>${tr('soc.drop.text')}</p>
    <div class="dp-kinds" role="radiogroup" aria-label="${tr('soc.drop.prize')}">${kind('gems', 'soc.drop.gems', 'checked')}${kind('item', 'soc.drop.item')}</div>
    ${number('amount', 'soc.drop.amount', 50, 1, DROP_MOST.gems)}
    ${fieldHtml(tr('soc.drop.code'), html`<input class="field" name="item" maxlength="40" autocomplete="off" autocapitalize="off" spellcheck="false" disabled>`)}
    ${number('n', 'soc.drop.winners', 10, 1, DROP_MOST.winners)}
    ${number('minutes', 'soc.drop.minutes', 30, DROP_LEAST_MINUTES, DROP_MOST.minutes)}
    ${number('minDays', 'soc.drop.days', 1, 1, DROP_MOST.days)}
    ${number('minRuns', 'soc.drop.runs', SUGGESTED.runs, 0, DROP_MOST.runs)}
    ${number('minKm', 'soc.drop.km', SUGGESTED.km, 0, DROP_MOST.km)}
    <p class="cm-fault hidden" id="dp-err" role="alert"></p>
    <div class="acts"><button type="button" class="ghost" data-cm="sheet-close" value="">${tr('soc.cm.cancel')}</button>
      <button class="primary" id="dp-go">${tr('soc.drop.new')}</button></div>
  </form>`;
}

/**
 * The label encloses its field, which ties the two together without an id.
 */
const fieldHtml = (text: string, field: Markup): Markup =>
  html`<label class="dp-field"><span>${text}</span>${field}</label>`;

/** Only the field of the chosen prize is there to be filled in. */
export function followDropKind({ elements }: HTMLFormElement): void {
  // Two radio buttons share the name `kind`, so the lookup gives a list whose `value` is that of
  // the checked one.
  const isItem = (elements.namedItem('kind') as RadioNodeList).value === 'item';
  // A disabled field is neither validated nor part of the form's data. The required amount
  // therefore does not block a giveaway of an item, and createDrop does not find the field that
  // was not chosen.
  (elements.namedItem('amount') as HTMLInputElement).disabled = isItem;
  (elements.namedItem('item') as HTMLInputElement).disabled = !isItem;
}

/** @param ch a channel of the chat, or "room" */
export async function createDrop(
  account: AccountClient,
  form: HTMLFormElement,
  ch: string,
): Promise<{ id: string } | { error: string }> {
  const fields = new FormData(form);
  // A missing, empty or unreadable field gives `otherwise`, and so does a 0: `minDays` of 0 is
  // sent as 1. For an item the disabled amount is missing and goes out as 0.
  const number = (name: string, otherwise = 0) => Number(fields.get(name)) || otherwise;
  const body: BodyOf<'POST /api/drop'> = {
    act: 'create',
    ch,
    kind: fields.get('kind') === 'item' ? 'item' : 'gems',
    amount: number('amount'),
    item: String(fields.get('item') ?? '').trim(),
    n: number('n'),
    minutes: number('minutes'),
    minDays: number('minDays', 1),
    minRuns: number('minRuns'),
    minKm: number('minKm'),
  };
  const reply = await chatFetch(account, 'POST /api/drop', body);
  // Callers tell the outcomes apart by the key, `id` or `error`. The id is empty when the server
  // agrees without sending the record, and the general text steps in when a refusal brings no
  // words.
  return reply.ok ? { id: reply.drop?.id ?? '' } : { error: reply.error || tr('soc.drop.fail') };
}
