/**
 * The merit prizes: cones, which are earned by playing and never sold, for a prize of the player's choice. Nothing is
 * drawn. What each prize asks for, and whether the player may have it, is the server's word.
 */
import { adSkip, merit, meritRedeem } from '@/account/api/money/economy';
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { Game } from '@/core/Game';
import { fmtAmount, walletAmount } from '@/economy/currency';
import { isIosApp } from '@/shell/appShell';
import { vibrate } from '@/shell/device';
import { icon } from '@/shell/look/icon';
import { fillAfterSkeleton, hasSkeleton, skeletonHtml } from '@/shell/menu/skeletons';
import { dataText } from '@/shell/text/dataTexts';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import { playSpinWin } from '@/sound/cues/rewardCues';
import { rewardedAvailable, rewardedPending, warmRewarded } from '../ads/rewardedAds';
import markup from './merit.lazy.html?raw';
import { meritCardHtml, prizeText } from './meritCards';
import type { MeritPrize, MeritState } from './spinRecords';
import { SpinPanel } from './spinScreen';
import { watchVideo } from './spinVideo';

/**
 * Drives the merit panel: the constructor wires the controls once, load() fetches the prizes, and
 * render() draws the panel from the fields and the account. redeem() and watch() go through the
 * same `act`, so a trade and a video shut each other out, and render() greys the buttons
 * meanwhile. Every path that awaits the server remembers `owner` first and compares it afterwards,
 * which is what keeps one player's answer off another's screen. refresh() sets that owner, so it
 * has to run before load(), which does nothing without one.
 */
export const MERIT_ADS_PER_DAY = 1;
const SKELETON_CARDS = 4;
const BUZZ_MS = 20;
/** The dearer the prize, the richer its sound. */
const SOUND_TIERS = [
  { cost: 30, tier: 4 },
  { cost: 8, tier: 2 },
  { cost: 0, tier: 0 },
] as const;
/**
 * Handed to watchVideo. takeCone() uses the same keys for success and failure, so a change of
 * either belongs in both places.
 */
const CONE_WORDS = {
  plus: 'giro.plusCone',
  fail: 'giro.coneFail',
  pending: 'giro.adPending',
  dismissed: 'giro.adDismissed',
} as const;

export class SpinUi {
  private readonly panel: SpinPanel;
  /**
   * Null until the first answer for this owner, and drawn as a skeleton or as `msg`. A reload that
   * fails leaves the last good state in place.
   */
  private state: MeritState | null = null;
  /** The chosen option of each prize. */
  private readonly picks = new Map<string, string>();
  /** A trade, or a video. */
  private act = new OneAtATime();
  /**
   * Set by celebrate() just before it shows the button that reads it, so the empty value is not
   * worn.
   */
  private wonCar = '';
  /** Why the prizes could not be loaded. */
  private msg = '';
  /** Whose prizes they are. An answer for somebody else is dropped. */
  private owner = '';

  constructor(private readonly game: Game) {
    // Comes first, because the elements looked up below belong to the markup that the panel is
    // given.
    this.panel = new SpinPanel(game, markup, () => this.render());
    onClick('merit-use', () => void this.panel.wear(this.wonCar));
    onClick('merit-ad', () => void this.watch());
    onClick('merit-odds', () => {
      // toggle() answers true when the class was added, that is when the list has just been
      // hidden, hence the negation.
      const isOpen = !elById('merit-odds-list').classList.toggle('hidden');
      elById('merit-odds').ariaExpanded = String(isOpen);
    });
    const list = elById('merit-list');
    // Both listeners sit on the list and not on the cards, so they also hold for cards that a
    // later render() draws.
    onClickIn(list, '[data-go]', ({ dataset }) => void this.redeem(dataset.go ?? ''));
    list.addEventListener('change', ({ target }) => {
      if (target instanceof HTMLSelectElement) this.picks.set(target.dataset.pick ?? '', target.value);
    });
  }

  get isOpen(): boolean {
    return this.panel.isOpen;
  }

  open(): void {
    this.msg = '';
    this.say('');
    setShown(elById('merit-use'), false);
    // Sets the owner that load() needs, and draws before the panel is shown. Prizes from an
    // earlier opening stay visible until the new answer is in.
    this.refresh();
    this.panel.show();
    funnel('spin');
    warmRewarded('giro');
    void this.load();
  }

  /** After every change of the account. */
  refresh(): void {
    const { playerKey } = this.game.account;
    if (playerKey !== this.owner) {
      this.owner = playerKey;
      this.state = null;
      // A call still running for the former player keeps the old object busy, not this one, so the
      // new player can act at once. Its late answer then fails the owner check.
      this.act = new OneAtATime();
      this.msg = '';
      this.picks.clear();
      this.say('');
      setShown(elById('merit-use'), false);
    }
    this.render();
  }

  /** For another player, and on another day: some prizes are limited by the week. */
  renew(): void {
    // A closed panel can wait, since open() loads anyway.
    if (this.isOpen) void this.load();
  }

  private async load(): Promise<void> {
    const { owner, game } = this;
    if (!owner) return;
    const reply = await merit(game.account);
    // The player may have changed during the request, and refresh() has then already cleared the
    // fields for the new one.
    if (owner !== this.owner) return;
    this.msg = reply.ok ? '' : reply.error || tr('giro.offline');
    if (reply.ok) this.state = reply;
    this.render();
  }

  private say(text: HtmlValue): void {
    setHtml(elById('merit-result'), html`${text}`);
  }

  private render(): void {
    const { state, msg, act, picks } = this;
    const { user } = this.game.account;
    // The account's count wins, even when it is 0: with 0 there and 5 in the state, 0 is shown.
    // The state's count serves only while the account has none.
    const cones = user?.tickets ?? state?.tickets ?? 0;
    setShown(elById('merit-login'), user === null);
    setShown(elById('merit-actions'), user !== null);
    setText(elById('merit-tickets'), String(cones));
    setText(elById('merit-coins'), fmtAmount(walletAmount(user, 'gold')));
    this.renderVideo();
    const rules = state?.rules.length ? state.rules.map(dataText) : [tr('giro.freeSources')];
    setHtml(elById('merit-odds-list'), html`${rules.map((rule) => html`<li>${rule}</li>`)}`);

    const list = elById('merit-list');
    // Without prizes the list itself carries the reason for the failure, or a skeleton while there
    // is none to tell.
    if (!state) {
      const nothing = msg
        ? html`<li class="merit-empty">${msg}</li>`
        : skeletonHtml(SKELETON_CARDS, 'card', 'li', tr('giro.loading'));
      redraw(list, nothing);
      return;
    }
    const cards = html`${state.items.map((item) => meritCardHtml(item, cones, picks.get(item.id) ?? '', act.busy))}`;
    if (hasSkeleton(list)) fillAfterSkeleton(list, cards);
    else redraw(list, cards);
    // Once cards fill the list it has no place for a failed reload, so that is told in the result
    // line.
    if (msg) this.say(msg);
  }

  /** Whoever has bought the ads away takes the cone without the video. */
  private get skipsVideo(): boolean {
    // Inside the iOS app the purchase does not count here, and the video is offered as to anybody
    // else. Without a user the comparison is false.
    return this.game.account.user?.noAds === true && !isIosApp();
  }

  private renderVideo(): void {
    const { skipsVideo } = this;
    const n = this.game.account.user?.adsToday ?? 0;
    const isDone = n >= MERIT_ADS_PER_DAY;
    const button = elById<HTMLButtonElement>('merit-ad');
    setShown(button, skipsVideo || rewardedAvailable('giro'));
    // A pending video holds back only those who have to watch one. With the limit at 1, a single
    // cone taken today disables the button for both kinds of player.
    button.disabled = this.act.busy || isDone || (!skipsVideo && rewardedPending('giro'));
    const [offer, done]: TextKey[] = skipsVideo
      ? ['giro.adSkip', 'giro.adSkipDone']
      : ['giro.adWatch', 'giro.adWatched'];
    const note = tr(skipsVideo ? 'giro.adSkipSub' : 'giro.adSub', { n, max: MERIT_ADS_PER_DAY });
    redraw(
      button,
      html`${icon(skipsVideo ? 'bolt' : 'play')}<span>${tr(isDone ? done : offer)}<small>${note}</small></span>`,
    );
  }

  /** Pressed again after a lost answer, a trade is done and paid for once. */
  private async redeem(id: string): Promise<void> {
    const { state, picks, owner, game } = this;
    const item = state?.items.find((each) => each.id === id);
    if (!state || !item) return;
    const { options = [] } = item;
    // A remembered choice counts only while the prize still offers it. Otherwise the first option
    // is taken, which is also what an untouched select shows, and a prize without options sends an
    // empty id.
    const pick = options.find((option) => option.id === picks.get(id)) ?? options[0];
    // The draw happens inside run() so that it finds `act` busy and disables the buttons. The
    // earlier win's button goes too, before a new prize can change what it wears.
    const reply = await this.act.run(() => {
      this.render();
      setShown(elById('merit-use'), false);
      return meritRedeem(game.account, id, pick?.id ?? '');
    });
    if (!reply || owner !== this.owner) return;
    // A refusal may tell how things stand now.
    const { items = state.items, tickets = state.tickets, stats = state.stats, rules = state.rules } = reply;
    // What the reply leaves out keeps its former value, so a bare refusal does not empty the list.
    this.state = { items, tickets, stats, rules };
    if (reply.ok) this.celebrate(reply.prize);
    else this.say(reply.error || tr('giro.tradeFail'));
    // By now `act` is free again, so this draw is the one that gives the buttons back.
    this.render();
  }

  private celebrate(prize: MeritPrize): void {
    this.say(trHtml('giro.traded', { what: prizeText(prize), n: prize.cost }));
    // An item reads "kind:model", so "car:abc" gives "car" and "abc". A prize without an item
    // gives an empty kind and no button.
    const [kind, model] = (prize.item ?? '').split(':');
    if (kind === 'x' || kind === 'car') {
      this.wonCar = model;
      setShown(elById('merit-use'), true);
    }
    // Takes the first row that the cost reaches, so the table must stay sorted from dear to cheap:
    // a cost of 10 misses 30, reaches 8 and sounds as tier 2.
    playSpinWin(this.game.audio, SOUND_TIERS.find(({ cost }) => prize.cost >= cost)?.tier ?? 0);
    vibrate(BUZZ_MS);
  }

  private async watch(): Promise<void> {
    const { owner, game } = this;
    const said = await this.act.run(() => {
      this.render();
      return this.skipsVideo ? this.takeCone() : watchVideo(game.account, CONE_WORDS);
    });
    if (said === undefined || owner !== this.owner) return;
    this.say(said);
    // Fetches the prizes again, since a new cone can change which of them may be had. Its closing
    // render() also frees the buttons.
    await this.load();
  }

  /**
   * Answers a refusal as text too, so watch() can say either outcome in the same way as a video's.
   */
  private async takeCone(): Promise<HtmlValue> {
    const reply = await adSkip(this.game.account, 'giro');
    return reply.ok ? trHtml('giro.plusCone') : reply.error || tr('giro.coneFail');
  }
}
