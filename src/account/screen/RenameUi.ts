/** "Trocar nome": its row in the profile, and the dialog. The server sets the price, and it takes two presses. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { DAY_MS } from '@/base/durations';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { gemsHtml } from '@/economy/currency';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { type RenameInfo, rename, renameInfo } from '../api/profileSettings';
import { emptyFields, fieldById, onEnter, say } from '../formControls';
import { NICK_LENGTH, NICK_RULE, tidyNickname } from '../nickname';
import { accountEntry } from './accountEntry';

/** The old name is in a dozen places, sockets too: the game starts anew once the player has read the news. */
const RELOAD_AFTER_MS = 1800;

/**
 * The functions below the class do the work and share state through its fields: `info` is the
 * price on offer, `confirming` the name pressed once, `request` the change under way. `paint`
 * derives the button from them, so it has to run after they change.
 */
export class RenameUi {
  readonly btn = accountEntry({
    id: 'acc-rename',
    icon: 'pencil',
    title: tr('conta.renameBtn'),
    note: tr('conta.renameBtnSub'),
    onPress: () => open(this),
  });
  /** The dialog, from its first opening. */
  box: HTMLElement | null = null;
  /**
   * Null while the price is being fetched, when it could not be had, and after a successful
   * change. In those cases `paint` disables the button and `go` returns at once.
   */
  info: RenameInfo | null = null;
  readonly request = new OneAtATime();
  /** The nickname that waits for its second press. */
  confirming = '';

  constructor(readonly account: AccountClient) {}

  render(user: AccountUser | null): void {
    const offered = user !== null && switchOn('rename');
    setShown(this.btn, offered);
    if (!offered) close(this);
  }
}

const typedName = () => tidyNickname(fieldById('rename-name').value);
const showError = (text: string | null = null) => say('rename-error', text, 'bad');

function buildDialog(ui: RenameUi): HTMLElement {
  const box = mountMarkup(html`<div class="support hidden" id="rename">
    <div class="dialog acc-stack" role="dialog" aria-modal="true" aria-labelledby="rename-title">
      <button type="button" class="ico-btn" id="rename-close" aria-label="${tr('conta.close')}">${icon('x')}</button>
      <div><p class="kicker">${tr('conta.yourAccount')}</p><h2 id="rename-title">${tr('conta.renameBtn')}</h2></div>
      <p id="rename-now" role="status"></p>
      <input class="field" id="rename-name" maxlength="${NICK_LENGTH.max}" autocomplete="off" autocapitalize="off" spellcheck="false" placeholder="${tr('conta.nickRule')}" aria-label="${tr('conta.newNick')}">
      <p id="rename-price"></p>
      <p>${tr('conta.renameKeep')}</p>
      <button type="button" class="primary" id="rename-go"></button>
      <p class="acc-msg" id="rename-error" role="alert"></p>
    </div>
  </div>`);
  onClick('rename-close', () => close(ui));
  onClick('rename-go', () => go(ui));
  onEnter('rename-name', () => go(ui));
  elById('rename-name').addEventListener('input', () => {
    ui.confirming = '';
    paint(ui);
  });
  return box;
}

async function open(ui: RenameUi): Promise<void> {
  // Built once and kept, since a second build would repeat the ids. The lines after it look
  // elements up by id, so this has to come first.
  ui.box ??= buildDialog(ui);
  ui.info = null;
  ui.confirming = '';
  emptyFields('rename-name');
  paintName('conta.nickNow', ui.account.user?.name);
  setText(elById('rename-price'), tr('conta.loadingPrice'));
  showError();
  paint(ui);
  const dismiss = () => close(ui);
  const signal = openDialog(ui.box, { focus: elById('rename-name'), onEscape: dismiss, onBackdrop: dismiss });

  const info = await renameInfo(ui.account);
  // The dialog was closed while the server was answering. A later opening has a signal and a
  // request of its own, which this reply must not disturb.
  if (signal.aborted) return;
  elById('rename-price').replaceChildren();
  if (info && typeof info === 'object') ui.info = info;
  else showError(info ?? tr('conta.renameOff'));
  paint(ui);
}

function close({ box }: RenameUi): void {
  if (box) closeDialog(box);
}

function paintName(key: TextKey, name = ''): void {
  setHtml(elById('rename-now'), trHtml(key, { nome: html`<b translate="no">${name}</b>` }));
}

/**
 * Both times come from the server's reply, so the device's clock plays no part. `now` stands still
 * until the info is fetched again.
 */
const mustWait = ({ next, now }: RenameInfo) => next > now;

function priceLine(info: RenameInfo): Markup {
  const { free, promo, price, full, gems, next, now } = info;
  // The wait outranks even a free change. Days are rounded up: 36 hours are 1.5 days and show as
  // 2, and as `next` is later than `now` the result is at least 1.
  if (mustWait(info))
    return trHtml('conta.renameWait', { tempo: tr('conta.days', { n: Math.ceil((next - now) / DAY_MS) }) });
  if (free) return trHtml('conta.price', { preco: html`<b>${tr('conta.freeFirst')}</b>` });
  const preco = html`<b>${gemsHtml(price)}</b>${promo && html` <s>${full}</s> <b>${tr('conta.promo')}</b>`}`;
  return html`${trHtml('conta.price', { preco })}${trHtml('conta.youHave', { qtd: gemsHtml(gems) })}`;
}

function buttonLabel({ info, confirming }: RenameUi): Markup {
  if (!info || !confirming) return trHtml('conta.renameGo');
  if (info.free) return trHtml('conta.confirmBecome', { nome: confirming });
  return trHtml('conta.confirmPay', { preco: gemsHtml(info.price) });
}

function paint(ui: RenameUi): void {
  const { info, request } = ui;
  const button = elById<HTMLButtonElement>('rename-go');
  if (info) setHtml(elById('rename-price'), priceLine(info));
  button.disabled = !info || request.busy || mustWait(info) || !NICK_RULE.test(typedName());
  setHtml(button, buttonLabel(ui));
}

/**
 * Answers the first thing that stands in the way, or null. With a price of 300 and 120 gems it
 * names the 180 that are missing; a free change skips that test.
 */
function objection({ account }: RenameUi, { free, price, gems }: RenameInfo, name: string): string | null {
  if (!NICK_RULE.test(name)) return tr('conta.nickBad');
  if (name === account.user?.name) return tr('conta.nickSame');
  return !free && gems < price ? tr('conta.needGems', { n: price - gems }) : null;
}

async function go(ui: RenameUi): Promise<void> {
  const { info } = ui;
  const name = typedName();
  // Enter in the field leads here even while the button is disabled, so these conditions are
  // tested again.
  if (!info || ui.request.busy || mustWait(info)) return;
  const refusal = objection(ui, info, name);
  showError(refusal);
  if (refusal) return;
  // The first press stores the name, and `paint` then words the button as a confirmation. The
  // second press sends it, if the name is still the same.
  if (ui.confirming === name) await change(ui, name, info.price);
  else ui.confirming = name;
  paint(ui);
}

async function change(ui: RenameUi, name: string, price: number): Promise<void> {
  const error = await ui.request.run(() => {
    paint(ui);
    return rename(ui.account, name, price);
  });
  // Undefined is neither success nor refusal and leaves the dialog as it was. Below, a non-empty
  // value is a refusal to show, and an empty one means success.
  if (error === undefined) return;
  ui.confirming = '';
  if (error) {
    showError(error);
    // Price or balance may have changed since they were shown, so both are asked for again.
    // Without a usable answer the old info stays.
    const fresh = await renameInfo(ui.account);
    if (fresh && typeof fresh === 'object') ui.info = fresh;
    return;
  }
  // Without info the button stays disabled until the reload. `paint` leaves the price line alone
  // in that case, so it is cleared here.
  ui.info = null;
  elById('rename-price').replaceChildren();
  paintName('conta.renamed', name);
  const page = location;
  setTimeout(() => page.reload(), RELOAD_AFTER_MS);
}
