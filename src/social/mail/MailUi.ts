/**
 * The mailbox: letters of the team with their rewards, and gifts from friends. It also keeps the count on the lobby's
 * button, so it is made soon after the menu stands.
 */
import { type Letter, mail, mailAct } from '@/account/api/money/mail';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, elementCenter, isUnhidden, onClick, onClickIn, onPressIn, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { serverNow, setServerClock } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { flyCoins } from '@/economy/wallet/flyCoins';
import { joinGroup } from '@/group/squad/squadLobbyFlow';
import { showToast } from '@/hud/race/Notices';
import { loadRewardStage, revealPrize } from '@/scenery/stages/stageHold';
import { animateEntrance, hasSkeleton, skeletonHtml } from '@/shell/menu/skeletons';
import { onLangChange, tr } from '@/shell/text/texts';
import { PixLembrete } from '@/shop/offers/PixLembrete';
import { playEscape } from '@/sound/cues/gameCues';
import { medalsFor } from '../profile/kmMedals';
import { haulOf, haulText, PARCEL, stageItemsOf } from './letterRewards';
import { type LetterPress, letterHtml, noteHtml, signInHtml } from './letterRows';
import markup from './mail.lazy.html?raw';
import { answerGift, reportGift } from './mailGift';
import { mayGo, mayShow, waits, wantsAttention } from './mailLetters';
import './mailTexts';
import './mail.lazy.css';

type Act = Parameters<typeof mailAct>[1];

const SKELETON_ROWS = 3;
const MOST_COUNTED = 9;
/** Letters that are older are fetched again while the player is in the menu. */
const FRESH_MS = 120_000;
/** How many coins and how many gems fly out of a parcel. */
const PIECES = 8;

export class MailUi {
  readonly root = mountMarkup(markup);
  /** Letters are being collected or thrown away, or a gift is being answered. */
  private act = new OneAtATime();
  private readonly list = elById('mail-list');
  private letters: Letter[] = [];
  /** The letter that is unfolded. */
  private opened: Letter['id'] | null = null;
  /** Whose letters they are, and how many medals have brought one. */
  private owner = '';
  private medals = 0;
  /** Counts the requests: what an earlier one tells is out of date. */
  private asked = 0;
  /** By the device's clock, which goes on while a phone sleeps. */
  private askedAt = -Infinity;

  /** What a letter's buttons do, by their `data-ml`. */
  private readonly presses: Readonly<Record<Exclude<LetterPress, 'login'>, (letter: Letter) => unknown>> = {
    toggle: (letter) => this.toggle(letter),
    claim: (letter) => this.claim(letter),
    accept: ({ gift }) => gift && answerGift(this, gift, 'accept'),
    decline: ({ gift }) => gift && answerGift(this, gift, 'decline'),
    report: ({ gift }) => gift && reportGift(this, gift),

    email: () => this.linkEmail(),
    pix: ({ pix }) => this.showPix(pix ?? ''),
    party: ({ grupo }) => this.joinParty(grupo ?? ''),
    terms: () => this.leaveTo(this.game.screens.suporte),
    review: () => this.leaveTo(this.game.screens.review),
  };

  constructor(readonly game: Game) {
    onClick('mail-close', () => this.hide());
    onClick('mail-all', () => void this.claimAll());
    onClick('mail-clean', () => void this.handle('delete'));
    onPressIn(this.root, 'data-ml', this.presses, (button) => (this.act.busy ? null : this.letterOf(button)));
    onClickIn(this.root, '[data-ml="login"]', () => {
      this.hide();
      void game.commands.openAccount();
    });
    onLangChange(() => void this.refresh());
    this.followAccount();
  }

  /** An answer may take so long that the player is on the road by now. What it brings is then told, and not staged. */
  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /** After every change of the account. What one player was written is not for the next. */
  followAccount(): void {
    const { user, playerKey } = this.game.account;
    const { owner, medals } = this;
    this.owner = playerKey;
    this.medals = medalsFor(user?.odo ?? 0).length;
    if (this.owner !== owner) {
      this.act = new OneAtATime();
      this.opened = null;
      this.take([]);
    }
    if (this.owner !== owner || this.medals > medals) void this.refresh();
  }

  /**
   * After every change of screen, and now and then: in the menu the letters may be old; and no other screen has the
   * mailbox over it.
   */
  followScreen(screen: string): void {
    if (screen !== 'menu') this.hide();
    else if (Date.now() - this.askedAt > FRESH_MS) void this.refresh();
  }

  /** Answers whether the letters are up to date. */
  async refresh(): Promise<boolean> {
    if (!this.owner) return true;
    const nth = ++this.asked;
    this.askedAt = Date.now();
    const reply = await mail(this.game.account);
    if (nth !== this.asked) return true;
    if (!reply.ok) return false;
    setServerClock(reply.now);
    this.take(reply.mail);
    return true;
  }

  async open(): Promise<void> {
    const close = () => this.hide();
    this.opened = null;
    const visit = openDialog(this.root, { focus: elById('mail-close'), onEscape: close, onBackdrop: close });
    if (!this.owner) {
      this.render();
      return;
    }
    redraw(this.list, skeletonHtml(SKELETON_ROWS, 'row', 'li'));
    setShown(elById('mail-tools'), false);
    const isFresh = await this.refresh();
    if (visit.aborted) return;
    if (isFresh || this.letters.length > 0) this.render();
    else redraw(this.list, noteHtml(tr('soc.mail.offline')));
  }

  hide(): void {
    closeDialog(this.root);
  }

  /** A refusal is only told. */
  say(text: string, isReward = false): void {
    showToast(this.game.hud, html`<strong>${text}</strong>`);
    if (isReward) playEscape(this.game.audio);
  }

  /** All buttons wait until the work is done. */
  async alone<Answer>(work: () => Promise<Answer>): Promise<Answer | undefined> {
    try {
      return await this.act.run(() => {
        this.render();
        return work();
      });
    } finally {
      this.render();
    }
  }

  private take(letters: readonly Letter[]): void {
    this.letters = letters.filter(mayShow);
    const count = this.letters.filter(wantsAttention).length;
    const badge = elById('mail-badge');
    setText(badge, count > MOST_COUNTED ? `${MOST_COUNTED}+` : String(count));
    setShown(badge, count > 0);
    elById('btn-mail').classList.toggle('has-new', count > 0);
    this.render();
  }

  private render(): void {
    if (!this.isOpen) return;
    if (!this.owner) {
      redraw(this.list, signInHtml());
      setShown(elById('mail-tools'), false);
      return;
    }
    const { letters, opened, list } = this;
    const { busy } = this.act;
    const toCollect = letters.filter(waits).length;
    const all = elById<HTMLButtonElement>('mail-all');
    redraw(all, html`${tr('soc.mail.claimAll')}${toCollect > 0 && html` <b>${toCollect}</b>`}`);
    all.disabled = busy || toCollect === 0;
    setShown(all, busy || toCollect > 0);
    elById<HTMLButtonElement>('mail-clean').disabled = busy || !letters.some(mayGo);
    setShown(elById('mail-tools'), letters.length > 0);

    const hasWaited = hasSkeleton(list);
    const now = serverNow();
    const rows = letters.map((letter) => letterHtml(letter, letter.id === opened, now));
    redraw(list, rows.length > 0 ? html`${rows}` : noteHtml(tr('soc.mail.empty')));
    if (hasWaited) animateEntrance(list);
  }

  private letterOf(button: HTMLElement): Letter | null {
    const id = Number(button.closest<HTMLElement>('[data-letter]')?.dataset.letter);
    return this.letters.find((letter) => letter.id === id) ?? null;
  }

  private leaveTo({ ui }: Game['screens']['suporte' | 'review']): void {
    this.hide();
    void ui.open();
  }

  private joinParty(code: string): void {
    this.hide();
    joinGroup(this.game, code);
  }

  /** Opening a letter reads it. When the server cannot be told, it is new again next time. */
  private toggle(letter: Letter): void {
    this.opened = this.opened === letter.id ? null : letter.id;
    if (letter.read) this.render();
    else {
      this.take(this.letters.map((each) => (each === letter ? { ...each, read: true } : each)));
      void this.send('read', letter.id);
    }
    this.list.querySelector('.ml-letter.open')?.scrollIntoView({ block: 'nearest' });
  }

  private async linkEmail(): Promise<void> {
    const { commands, screens } = this.game;
    this.hide();
    await commands.openAccount();
    await screens.account.inst?.focusEmail();
  }

  private async showPix(charge: string): Promise<void> {
    const refusal = await new PixLembrete(this.game).fromMail(charge);
    if (refusal === null) this.hide();
    else this.say(refusal);
  }

  /** Null when the answer belongs to a player who has left. */
  private async send(act: Act, id: Letter['id'] | '*') {
    const { account } = this.game;
    const { token } = account;
    const reply = await mailAct(account, act, id);
    // Another device may have emptied the letter, or thrown it away.
    if (!reply.ok && !reply.net) await this.refresh();
    if (account.token !== token) return null;
    if (reply.ok) {
      this.asked++;
      this.take(reply.mail);
    }
    return reply;
  }

  /** Answers what was collected; null when nothing was, and the player has been told why. */
  private async handle(act: Act, id: Letter['id'] | '*' = '*') {
    const reply = await this.alone(() => this.send(act, id));
    if (!reply) return null;
    if (!reply.ok) this.say(reply.error || tr('soc.mail.failRetry'));
    if (!reply.ok || reply.got.length === 0) return null;
    const haul = haulOf(reply.got);
    this.say(tr('soc.mail.got', { itens: haulText(haul) }), true);
    return haul;
  }

  private async claim(letter: Letter): Promise<void> {
    // It comes while the server answers. `revealPrize` copes with a failure.
    void loadRewardStage().catch(() => undefined);
    const haul = await this.handle('claim', letter.id);
    const items = haul ? stageItemsOf(haul) : [];
    if (!haul || items.length === 0 || !this.isOpen) return;
    await revealPrize({
      ...PARCEL,
      title: letter.title,
      tag: tr('soc.mail.title'),
      items,
      coins: haul.gold > 0 ? PIECES : 0,
      gems: haul.gems > 0 ? PIECES : 0,
    });
  }

  private async claimAll(): Promise<void> {
    const from = elementCenter(elById('mail-all')) ?? undefined;
    const haul = await this.handle('claim');
    if (haul) await flyCoins({ gold: haul.gold, gems: haul.gems, from });
  }
}
