/** The profile's card for supporting a partner creator: the code to enter, the running support, and its free item. */
import { type ApoioView, apoio, apoioApply } from '@/account/api/money/creatorSupport';
import { buyWithCoins } from '@/account/api/money/shop';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { gemsHtml } from '@/economy/currency';
import { isIosApp, isPlayBuild, isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { CREATOR_PANEL_URL, SITE_SHOP_URL } from '@/shell/siteLinks';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDate } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { openApoioPick } from './apoioModals';
import { type CardState, CreatorCard } from './CreatorCard';
import { creatorLinkOf, linkLineHtml, perksHtml } from './creatorPieces';

type Supporting = NonNullable<ApoioView['supporting']>;

/** Google's store allows no word about gems that are bought elsewhere. */
const showsBonus = (pct: number): boolean => pct > 0 && !isPlayBuild();

function bonusText({ bonusPct: pct, everyPct: every, bonusUsed }: Supporting): string {
  if (every === pct) return tr('criador.apBonusEach', { pct });
  if (bonusUsed) return tr('criador.apBonusUsed', { pct });
  return tr('criador.apBonusNext', { pct, later: every > 0 ? tr('criador.apBonusThen', { every }) : '' });
}

function supportingHtml(supporting: Supporting): Markup {
  const { v, name, code, until, bonusPct: pct } = supporting;
  const date = fmtDate(until);
  if (isIosApp()) return trHtml('criador.apIos', { name: v === 2 ? name : code, date });
  if (v === 2)
    return html`${trHtml('criador.apV2', { name, code, date })}${showsBonus(pct) && ` · ${bonusText(supporting)}`}`;
  return trHtml('criador.apV1', { code, date, bonus: showsBonus(pct) && ` · ${tr('criador.apV1Bonus', { pct })}` });
}

function partnerHtml(code: string): Markup {
  const panel =
    CREATOR_PANEL_URL &&
    !isStoreBuild() &&
    html`<a class="btn" href="${CREATOR_PANEL_URL}" target="_blank" rel="noopener">${tr('criador.apPanel')}</a>`;
  return html`<p>${trHtml('criador.apPartner', { code })}</p>
    <div class="acts">
      <button type="button" class="btn" data-act="copy-code">${tr('criador.apCopyCode')}</button>
      <button type="button" class="btn" data-act="copy-link">${tr('criador.copyLink')}</button>
      ${panel}
    </div>
    ${linkLineHtml(code)}`;
}

function pickHtml(name: string): Markup {
  return html`<p>${trHtml('criador.apPickWait', { name })}</p>
    <button type="button" class="primary" data-act="pick">${tr('criador.apPickBtn')}</button>`;
}

function signedCarHtml({ name, gems, owned }: NonNullable<ApoioView['car']>, creator: string, busy: boolean): Markup {
  const offer = html`<button type="button" class="primary" data-act="car" ${busy ? 'disabled' : ''}>${gemsHtml(gems)}</button>${siteShopHtml()}`;
  return html`<p>${tr('criador.apCarOf', { name: creator })}: <b>${dataText(name)}</b></p>
    ${owned ? html`<p>${tr('criador.apOwned')}</p>` : offer}`;
}

/** The stores allow no word about a purchase made elsewhere. */
function siteShopHtml(): HtmlValue {
  if (!SITE_SHOP_URL || isStoreBuild()) return null;
  const link = html`<a href="${SITE_SHOP_URL}" target="_blank" rel="noopener">${tr('criador.apSiteShop')}</a>`;
  return html`<p>${tr('criador.apPixShop')} ${link}.</p>`;
}

export class ApoioCard extends CreatorCard<ApoioView> {
  protected readonly copiedMs = 1600;

  constructor(account: AccountClient) {
    super(account, 'acc-apoio');
  }

  protected offered(): boolean {
    return switchOn('criadores2');
  }

  protected fetchView(): Promise<ApoioView | null> {
    return apoio(this.account);
  }

  protected heading(): [string, string] {
    return [tr('criador.apKicker'), tr('criador.cpLabel')];
  }

  protected tooShortText(): string {
    return tr('criador.apErrLen');
  }

  protected async submit(code: string, state: CardState<ApoioView>): Promise<void> {
    const reply = await apoioApply(this.account, code, 'manual');
    state.failed = !reply.ok;
    if (!reply.ok) {
      state.message = reply.error || tr('criador.apFail');
      return;
    }
    const name = reply.apoio.supporting?.name ?? code;
    const message = reply.already ? tr('criador.apAlready') : tr('criador.apDone', { name });
    state.view = reply.apoio;
    state.typed = '';
    state.message = message;
    if (!reply.already && state === this.state) this.openPick();
  }

  protected act(act: string, button: HTMLElement): void {
    const code = this.state.view?.partner?.code ?? '';
    if (act === 'pick') this.openPick();
    else if (act === 'car') void this.buyCar(this.state);
    else void this.copy(button, act === 'copy-link' ? creatorLinkOf(code) : code);
  }

  private async buyCar(state: CardState<ApoioView>): Promise<void> {
    const car = state.view?.car;
    if (!car || car.owned) return;
    const reply = await state.request.run(() => {
      this.paint();
      return buyWithCoins(this.account, car.id, 'gems');
    });
    if (!reply) return;
    const bought = tr('criador.apCarYours', { name: dataText(car.name) });
    state.message = reply.ok ? bought : reply.error || tr('criador.apBuyFail');
    state.failed = !reply.ok;
    if (reply.ok) state.view = { ...state.view, car: { ...car, owned: true } } as ApoioView;
    this.paint();
  }

  private openPick(): void {
    const { state } = this;
    if (!state.view) return;
    openApoioPick(this.account, state.view, (view) => {
      state.view = view;
      this.paint();
    });
  }

  /** Apple's store allows no codes that unlock anything, so its app only says what already holds. */
  protected content({ partner, supporting, pick, car, rules }: ApoioView): Markup | null {
    if (isIosApp() && !partner && !supporting) return null;
    const own = partner && partnerHtml(partner.code);
    if (!supporting) return html`${own}${!isIosApp() && this.invitationHtml(rules)}`;
    const gifts = !isIosApp() && [
      pick && pickHtml(pick.name),
      car && signedCarHtml(car, supporting.name, this.state.request.busy),
    ];
    return html`${own}<p>${supportingHtml(supporting)}</p>${gifts}`;
  }

  private invitationHtml({ bonusPct, everyPct, linkDays: days }: ApoioView['rules']): Markup {
    const every = everyPct > 0 ? tr('criador.apPerkEvery', { every: everyPct }) : '';
    const gift = [tr('criador.apFree'), tr('criador.apFreeSub')] as const;
    const bonus = [`+${bonusPct}%`, tr('criador.apPerk', { every, days })] as const;
    return html`${perksHtml(showsBonus(bonusPct) ? [gift, bonus] : [gift])}${this.formHtml({
      label: tr('criador.apCodeLabel'),
      placeholder: tr('criador.apCodePh'),
      button: this.state.request.busy ? tr('criador.apApplying') : tr('criador.apApply'),
      hint: tr('criador.apHint', { days }),
    })}`;
  }
}
