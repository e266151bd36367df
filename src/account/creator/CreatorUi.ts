/** The profile's card for a player's own creator code: making it, passing it on, and what it has brought in. */
import { html, type Markup } from '@/base/dom/html';
import { fmtAmount, GEM_ICON_HTML, gemsHtml, goldHtml } from '@/economy/currency';
import { spinCountText } from '@/economy/luckGate';
import { isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { DISCORD_URL } from '@/shell/siteLinks';
import { fmtDate } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { ReplyOf } from '../accountUser';
import { deviceId } from '../client/deviceId';
import { call } from '../client/serverCall';
import { INVITATION_REWARD } from '../invitationReward';
import { badgeChipsHtml } from '../tags/playerName';
import { termsPageUrl } from '../terms/termsPages';
import { type CardState, CreatorCard } from './CreatorCard';
import { maskCode } from './creatorCode';
import { creatorLinkOf, linkLineHtml, perksHtml } from './creatorPieces';

type CreatorView = ReplyOf<'GET /api/creator'>['creator'];

const shareText = ({ code, rules }: CreatorView) => tr('criador.share', { code, pct: rules.buyerBonus });
const shareLine = (view: CreatorView) => `${shareText(view)} ${creatorLinkOf(view.code)}`;

function progressHtml({ influencer, buyers, need }: CreatorView): Markup {
  const tag = badgeChipsHtml(['influencer']);
  if (influencer) {
    return html`<div class="cr-goal"><span>${trHtml('criador.youAre', { tag })}</span><small>${tr('criador.forever')}</small></div>
      <p>${tr('criador.tagInfo')}</p>`;
  }
  const left = Math.max(0, need - buyers);
  const percent = Math.min(100, Math.round((100 * buyers) / Math.max(1, need)));
  return html`<div class="cr-goal">
      <span id="cr-goal">${trHtml('criador.progress', { count: html`<b>${fmtAmount(buyers)}</b>`, need, tag })}</span>
      <small>${tr(left === 1 ? 'criador.leftOne' : 'criador.leftMany', { left })}</small>
    </div>
    <div class="bar cr-bar" role="progressbar" aria-labelledby="cr-goal" aria-valuemin="0" aria-valuemax="${need}" aria-valuenow="${buyers}"><i style="--v:${percent}%"></i></div>
    <p>${tr('criador.progressInfo')}</p>`;
}

function pendingHtml({ gemsPending, rules }: CreatorView): Markup {
  return html` <small>${trHtml('criador.pending', { gems: fmtAmount(gemsPending), h: rules.pendingHours })}</small>`;
}

function countersHtml(view: CreatorView): Markup {
  const counters = [
    [tr('criador.statUses'), fmtAmount(view.uses)],
    [tr('criador.statBuyers'), fmtAmount(view.buyers)],
    [tr('criador.statFriends'), fmtAmount(view.friends)],
    [tr('criador.statGems'), html`${gemsHtml(view.gemsReleased)}${view.gemsPending > 0 && pendingHtml(view)}`],
  ];
  return html`<dl class="cr-stats">${counters.map(([name, value]) => html`<div><dt>${name}</dt><dd>${value}</dd></div>`)}</dl>`;
}

function rulesHtml({ rules }: CreatorView): Markup {
  const miles = rules.milestones.map(
    ({ n, gold }, index) => html`${index > 0 && ' · '}${trHtml('criador.milestone', { n, gold: goldHtml(gold) })}`,
  );
  const lines = [
    tr('criador.rule1', { pct: rules.buyerBonus }),
    tr('criador.rule2', { days: rules.linkDays }),
    tr('criador.rule3', { bonus: rules.bonusPct, h: rules.pendingHours, cap: fmtAmount(rules.dailyCap) }),
    trHtml('criador.rule4', { tickets: spinCountText(INVITATION_REWARD.tickets, (spins) => `${spins} + `), miles }),
    html`${tr('criador.rule5')} <a href="${termsPageUrl('#criadores')}" target="_blank" rel="noopener">${tr('criador.terms')}</a>.`,
  ];
  return html`<details class="cr-rules"><summary>${tr('criador.howTitle')}</summary><ol>${lines.map((line) => html`<li>${line}</li>`)}</ol></details>`;
}

function boostHtml(): Markup {
  if (!DISCORD_URL) return html``;
  return html`<a class="row acc-friends-btn cr-boost" href="${DISCORD_URL}" target="_blank" rel="noopener">
    ${icon('film')}
    <span><b>${tr('criador.boostTitle')}</b><small>${tr('criador.boostSub')}</small></span>
    <b class="tag">${tr('criador.boostBtn')}</b>
  </a>`;
}

export class CreatorUi extends CreatorCard<CreatorView> {
  protected readonly copiedMs = 1800;
  /** The account whose form for a new code is open. */
  private changing: CardState<CreatorView> | null = null;

  constructor(account: AccountClient) {
    super(account, 'acc-creator');
  }

  /** The stores allow no rewards for purchases made elsewhere. */
  protected offered(): boolean {
    return !isStoreBuild();
  }

  protected async fetchView(): Promise<CreatorView | null> {
    const reply = await call(this.account, 'GET /api/creator');
    return reply.ok ? reply.creator : null;
  }

  protected heading(): [string, string] {
    return [tr('criador.kicker'), tr('criador.title')];
  }

  protected tooShortText(): string {
    return tr('criador.errLen');
  }

  protected override mask(typed: string): string {
    return maskCode(typed).toUpperCase();
  }

  protected async submit(code: string, state: CardState<CreatorView>): Promise<void> {
    const act = state.view?.code ? 'change' : 'create';
    const reply = await call(this.account, 'POST /api/creator', { act, code, dev: deviceId() });
    state.failed = !reply.ok;
    if (reply.ok) {
      const message = tr(act === 'change' ? 'criador.changed' : 'criador.created', { code });
      state.view = reply.creator;
      state.typed = '';
      state.message = message;
    } else {
      state.message = reply.error || tr('criador.saveFail');
    }
  }

  protected act(act: string, button: HTMLElement): void {
    const { state } = this;
    if (!state.view) return;
    if (act === 'share') void this.share(state.view, button);
    else if (act === 'change') {
      this.changing = this.changing === state ? null : state;
      state.message = '';
      this.paint();
    } else {
      const text = act === 'copy-link' ? creatorLinkOf(state.view.code) : state.view.code;
      void this.copy(button, text, text);
    }
  }

  private async share(view: CreatorView, button: HTMLElement): Promise<void> {
    if (!navigator.share) return this.copy(button, shareLine(view));
    await navigator.share({ title: 'Corvena', text: shareText(view), url: creatorLinkOf(view.code) }).catch(() => {});
  }

  protected content(view: CreatorView): Markup {
    const { supporting, rules } = view;
    const supports =
      supporting &&
      html`<p>${trHtml('criador.supporting', { code: supporting.code, date: fmtDate(supporting.until), pct: rules.buyerBonus })}</p>`;
    return html`${view.code ? this.ownCodeHtml(view) : this.invitationHtml(view)}${supports}${boostHtml()}`;
  }

  private invitationHtml({ rules, need, canCreate }: CreatorView): Markup {
    const perks = perksHtml([
      [html`+${rules.buyerBonus}% ${GEM_ICON_HTML}`, tr('criador.perkBuyer')],
      [html`+${rules.bonusPct}% ${GEM_ICON_HTML}`, tr('criador.perkBack')],
      [badgeChipsHtml(['influencer']), tr('criador.perkTag', { need })],
    ]);
    if (!canCreate) return html`${perks}<p>${tr('criador.cantCreate')}</p>`;
    return html`${perks}${this.formHtml({
      label: tr('criador.createLabel'),
      placeholder: this.mask(this.account.user?.name ?? '') || tr('criador.phCode'),
      button: this.state.request.busy ? tr('criador.creating') : tr('criador.create'),
      hint: tr('criador.createHint'),
    })}`;
  }

  private ownCodeHtml(view: CreatorView): Markup {
    return html`${view.off && html`<p class="acc-msg is-bad">${tr('criador.off')}</p>`}
      <div class="cr-code">
        <div class="plate"><small>${tr('criador.yourCode')}</small><b translate="no">${view.code}</b></div>
        <button type="button" class="btn" data-act="copy-code">${tr('criador.copy')}</button>
      </div>
      <p>${tr('criador.codeBonus', { pct: view.rules.buyerBonus })}</p>
      <div class="acts">
        <a class="btn" href="https://wa.me/?text=${encodeURIComponent(shareLine(view))}" target="_blank" rel="noopener">WhatsApp</a>
        <button type="button" class="btn" data-act="share">${tr('criador.shareBtn')}</button>
        <button type="button" class="btn" data-act="copy-link">${tr('criador.copyLink')}</button>
      </div>
      ${linkLineHtml(view.code)}${progressHtml(view)}${countersHtml(view)}${rulesHtml(view)}${view.canChange && this.changeHtml()}`;
  }

  private changeHtml(): Markup {
    const toggle = (text: string) => html`<button type="button" class="cv-sec" data-act="change">${text}</button>`;
    if (this.changing !== this.state) return toggle(tr('criador.changeOnce'));
    return html`${this.formHtml({
      label: tr('criador.newLabel'),
      placeholder: tr('criador.phNew'),
      button: this.state.request.busy ? tr('criador.saving') : tr('criador.change'),
      hint: tr('criador.oldStill'),
    })}${toggle(tr('criador.cancel'))}`;
  }
}
