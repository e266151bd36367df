/**
 * The prize wheel, which stands in the place of the merit prizes while the server has those switched off. Spins are
 * earned by playing; the server draws, by the published odds, and the reel only shows what was drawn.
 */
import { type SpinCount, spin } from '@/account/api/money/economy';
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { COIN_ICON_HTML, fmtAmount, walletAmount } from '@/economy/currency';
import { vibrate } from '@/shell/device';
import { icon } from '@/shell/look/icon';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import { playSpinStart, playSpinTick, playSpinWin } from '@/sound/cues/rewardCues';
import { rewardedAvailable, rewardedPending, warmRewarded } from '../ads/rewardedAds';
import { mercadoOn } from '../luckGate';
import { type Rarity, rarityColor, rarityLabel, rarityLevel, rarityLine } from '../reveal/rarities';
import { revealQuick } from '../reveal/revealKit';
import type { WheelPrize } from './spinRecords';
import { SpinPanel } from './spinScreen';
import { watchVideo } from './spinVideo';
import { WheelReel } from './WheelReel';
import markup from './wheel.lazy.html?raw';
import {
  DUPLICATE_EXCLUSIVE_GOLD,
  DUPLICATE_GOLD,
  NO_CAR_LEFT_GOLD,
  oddsOf,
  WHEEL_ODDS,
  WHEEL_PITY,
  type WheelOdds,
} from './wheelPrizes';
import { oddsColour, rarityTag, tileHtml, wheelTile } from './wheelTiles';

// Runs the wheel's panel: the player picks a count, spin() asks the server for that many prizes,
// the reel slides to the best one, and only then does celebrate() tell them. One `act` covers
// spins and videos, and while it is busy render() disables the controls and holds back the figures
// that would give the result away. spin() and watch() remember `owner` before they wait and drop
// the outcome if refresh() has changed it since. The text registered here takes its amounts from
// the same constants as the wheel's prizes, so a change there reaches the words as well.
registerTexts(
  {
    'giro.oldDupes':
      'Prêmio que você já tem vira ouro (carro {car}, Rubi {red}, Ouro {gold}, hiper {hyper}, ??? {secret}, rastro ' +
      '{trail}, pintura ou placa {paint}). Garantia: no {pity}º giro sem carro sai um carro de pacote (ou Rubi/Ouro, ' +
      'se já tiver todos); sem nenhum para ganhar, {noCarLeft} de ouro. O Giro nunca dá diamantes.',
  },
  { ...DUPLICATE_GOLD, ...DUPLICATE_EXCLUSIVE_GOLD, pity: WHEEL_PITY, noCarLeft: NO_CAR_LEFT_GOLD },
);

export const WHEEL_ADS_PER_DAY = 10;
const BUZZ_MS = { big: [30, 40, 60], small: 20 } as const;
/** From "Raro" on. */
const BIG_FROM_LEVEL = 2;
const SPIN_WORDS = {
  plus: 'giro.oldPlus',
  fail: 'giro.oldFail',
  pending: 'giro.oldPending',
  dismissed: 'giro.oldDismissed',
} as const;

/** The editions of exclusive cars among the rarities. */
const EDITION_RARITY = { rubi: 'épico', ouro: 'lendário' } as const;
/**
 * The odds table lists the exclusive editions as rarities of their own, which the colours and
 * lines of a reveal do not take. So "rubi" becomes "épico", "ouro" becomes "lendário", and the
 * rest pass unchanged.
 */
const rarityOfOdds = ({ rarity }: WheelOdds): Rarity =>
  rarity === 'rubi' || rarity === 'ouro' ? EDITION_RARITY[rarity] : rarity;

const isGold = ({ kind }: WheelPrize) => kind === 'gold';
/**
 * Exclusive cars are a kind of their own but can be worn like the others, so both count.
 */
const isCar = ({ kind }: WheelPrize) => kind === 'car' || kind === 'excl';
/**
 * Prizes of 500 gold, a car and 200 gold give 700. Without gold the sum is 0, which showHaul()
 * takes as the sign to leave the gold tile out.
 */
const goldOf = (prizes: readonly WheelPrize[]) => prizes.filter(isGold).reduce((sum, { amount }) => sum + amount, 0);

export class SpinUiOld {
  private readonly panel: SpinPanel;
  private readonly reel: WheelReel;
  private count: SpinCount = 1;
  /** Spins or a video are under way. */
  private act = new OneAtATime();
  /**
   * Written by celebrate() right before it shows the button that reads it.
   */
  private wonCar = '';
  /** Whose spins they are. An answer for somebody else is dropped. */
  private owner = '';

  constructor(private readonly game: Game) {
    // Has to come before the reel and the lookups below, whose elements are part of the panel's
    // markup.
    this.panel = new SpinPanel(game, markup, () => this.render());
    const { audio } = game;
    this.reel = new WheelReel(elById('spin-reel'), elById('spin-window'), (pace) => playSpinTick(audio, pace));
    // The odds are constants, so they are written once here and render() leaves them alone.
    setHtml(elById('spin-odds-list'), oddsHtml());
    onClick('spin-ad', () => void this.watch());
    onClick('spin-go', () => void this.spin());
    onClick('spin-use', () => void this.panel.wear(this.wonCar));
    onClick('spin-odds', () => {
      const isOpen = !elById('spin-odds-list').classList.toggle('hidden');
      elById('spin-odds').ariaExpanded = String(isOpen);
    });
    onClickIn(elById('spin-count'), '[data-n]', ({ dataset }) => {
      // The choice stays put during a spin or a video, so the count on show is the one being
      // played.
      if (this.act.busy) return;
      // The number is not checked here, so each data-n in the markup has to be one of the values
      // of SpinCount.
      this.count = Number(dataset.n) as SpinCount;
      this.render();
    });
  }

  get isOpen(): boolean {
    return this.panel.isOpen;
  }

  open(): void {
    this.refresh();
    // The panel must be visible before clear(), because the idle reel centres itself by measured
    // offsets, and a hidden tile measures 0.
    this.panel.show();
    funnel('spin');
    warmRewarded('giro');
    // When the panel is reopened during a spin, the reel and its text are left as they are.
    if (!this.act.busy) this.clear();
  }

  /** After every change of the account. */
  refresh(): void {
    const { playerKey } = this.game.account;
    if (playerKey !== this.owner) {
      this.owner = playerKey;
      // Frees the new player from a spin still running for the former one, whose outcome the owner
      // check then drops.
      this.act = new OneAtATime();
      // A closed panel could not be measured for the idle reel. open() clears it later in any
      // case.
      if (this.isOpen) this.clear();
    }
    this.render();
  }

  private clear(): void {
    this.reel.idle();
    this.say(trHtml('giro.oldIntro'));
    this.hideWinnings();
  }

  /**
   * Runs before each spin as well as on clearing, so that nothing of the last win stands beside a
   * new one.
   */
  private hideWinnings(): void {
    this.panel.root.classList.remove('secret-hit');
    for (const id of ['spin-use', 'spin-haul']) setShown(elById(id), false);
  }

  private say(text: HtmlValue): void {
    setHtml(elById('spin-result'), html`${text}`);
  }

  private render(): void {
    const { count } = this;
    const { busy } = this.act;
    const { user } = this.game.account;
    const have = user?.tickets ?? 0;
    setShown(elById('spin-login'), user === null);
    setShown(elById('spin-actions'), user !== null);
    setText(elById('spin-tickets'), String(have));
    // The account may already hold the new gold while the reel still turns. The render() that ends
    // spin() catches up.
    if (!busy) this.renderWinnings();
    setText(elById('spin-sub'), tr('giro.oldFree'));
    this.renderVideo();

    const go = elById<HTMLButtonElement>('spin-go');
    go.disabled = busy || have < count;
    const ready = count > 1 ? tr('giro.spinN', { n: count }) : tr('giro.spin1');
    // With 10 chosen, 12 tickets offer the spin, 3 tell the player how many there are, and 0 says
    // that there are none.
    setText(go, have >= count ? ready : have > 0 ? tr('giro.have', { n: have }) : tr('giro.noSpins'));
    for (const button of elById('spin-count').querySelectorAll('button')) {
      const isChosen = Number(button.dataset.n) === count;
      button.disabled = busy;
      button.classList.toggle('active', isChosen);
      button.ariaChecked = String(isChosen);
    }
  }

  /** What would tell the prizes before the reel has stopped. */
  private renderWinnings(): void {
    const { user } = this.game.account;
    setText(elById('spin-coins'), fmtAmount(walletAmount(user, 'gold')));
    // Counts down to the guaranteed car and stops at 1, even if the account's count has reached
    // the limit. A missing count reads as 0 and gives the full distance.
    const left = Math.max(1, WHEEL_PITY - (user?.spinPity ?? 0));
    setHtml(elById('spin-pity'), trHtml('giro.pity', { n: left }));
  }

  private renderVideo(): void {
    const isPending = rewardedPending('giro');
    const n = this.game.account.user?.adsToday ?? 0;
    const isDone = n >= WHEEL_ADS_PER_DAY;
    const button = elById<HTMLButtonElement>('spin-ad');
    // A pending video keeps the button in view, locked, even when none can be played.
    setShown(button, isPending || rewardedAvailable('giro'));
    button.classList.toggle('is-soon', isPending);
    // With the limit at 10, the ninth video of the day leaves the button enabled and the tenth
    // disables it.
    button.disabled = this.act.busy || isDone || isPending;
    // Pending is asked first, so it also hides the wording for a day that is used up.
    const [symbol, label, note] = isPending
      ? ['lock', tr('giro.oldAdSoon'), tr('giro.oldAdSoonSub')]
      : ['play', tr(isDone ? 'giro.oldAdsDone' : 'giro.adWatch'), tr('giro.oldAdSub', { n, max: WHEEL_ADS_PER_DAY })];
    redraw(button, html`${icon(symbol)}<span>${label}<small>${note}</small></span>`);
  }

  /** Pressed again after a lost answer, it shows what was drawn then. */
  private async spin(): Promise<void> {
    const { count, owner, game } = this;
    await this.act.run(async () => {
      // Drawn inside run(), where `act` is busy, so the buttons are disabled before the request
      // goes out.
      this.render();
      this.hideWinnings();
      const reply = await spin(game.account, count);
      if (owner !== this.owner) return;
      // Nothing has moved yet at this point, so a refusal needs only its text. The render() after
      // run() enables the buttons again.
      if (!reply.ok) {
        this.say(reply.error || tr('giro.spinFail'));
        return;
      }
      this.say(tr('giro.spinning'));
      playSpinStart(game.audio);
      const { prize: best, prizes } = reply;
      // The best prize comes a second time within the list, as a separate object, so the two are
      // compared by their JSON, which needs the same order of keys. Only the first match is left
      // out: of gold, car, car with that car as the best, gold and the second car still pass by.
      // Without a match the index is -1 and all of them stay.
      const bestAt = prizes.findIndex((prize) => JSON.stringify(prize) === JSON.stringify(best));
      const tile = await this.reel.spin(
        best,
        prizes.filter((_, nth) => nth !== bestAt),
      );
      // Asked again because the slide takes seconds, in which the player can change too.
      if (owner === this.owner) this.celebrate(best, prizes, tile);
    });
    // Stands outside run(), when `act` is free: the controls come back, and the gold and the
    // guarantee are brought up to date.
    this.render();
  }

  private celebrate(best: WheelPrize, prizes: readonly WheelPrize[], tile: HTMLElement): void {
    const { game, panel } = this;
    const level = rarityLevel(best.rarity);
    const isBig = level >= BIG_FROM_LEVEL;
    const isSecret = best.kind === 'excl' && exclusiveTier(best.id) === 'secret';
    // Set both ways, so an ordinary win also takes the mark off.
    panel.root.classList.toggle('secret-hit', isSecret);
    let chance: HtmlValue = null;
    if (mercadoOn()) {
      const odds = oddsOf(best);
      const rarity = rarityOfOdds(odds);
      const extra = prizes.length > 1 ? tr('giro.chancePer') : undefined;
      chance = html`<small class="rv-chance" style="color:${rarityColor(rarity)}">${rarityLine(rarity, odds.pct, extra)}</small>`;
      // Not awaited, so the text, the sound and the buzz come together with the effect on the
      // tile.
      void revealQuick(tile, rarity, null);
    }
    this.say([resultHtml(best, prizes, isBig), chance]);
    if (prizes.length > 1) showHaul(prizes);
    // Only the best prize can be put on from here. Other cars of the same haul are shown without a
    // button.
    if (isCar(best)) {
      this.wonCar = best.id;
      setShown(elById('spin-use'), true);
    }
    playSpinWin(game.audio, level);
    vibrate(isBig ? BUZZ_MS.big : BUZZ_MS.small);
  }

  private async watch(): Promise<void> {
    const { owner, game } = this;
    const said = await this.act.run(() => {
      this.render();
      return watchVideo(game.account, SPIN_WORDS);
    });
    // undefined means that there is no outcome to tell. Unlike the merit panel, nothing is loaded
    // afterwards, as what is drawn here comes from the account.
    if (said === undefined || owner !== this.owner) return;
    this.say(said);
    this.render();
  }
}

/** "LENDÁRIO!", or a cry of its own for an exclusive car. */
function headline({ kind, id, rarity }: WheelPrize): string {
  // False for anything but an exclusive car, which then falls through to the name of its rarity.
  const tier = kind === 'excl' && exclusiveTier(id);
  if (tier === 'secret') return '???';
  if (tier) return tr(tier === 'hyper' ? 'giro.hyperWin' : 'giro.exclWin');
  return `${rarityLabel(rarity).toLocaleUpperCase()}!`;
}

function resultHtml(best: WheelPrize, prizes: readonly WheelPrize[], isBig: boolean): Markup {
  const n = prizes.length;
  // When gold is the best of several prizes, the sum says more than the single tile: 500 and 200
  // are told as 700.
  if (n > 1 && isGold(best)) return trHtml('giro.multiGold', { n, gold: fmtAmount(goldOf(prizes)) });
  const { colour, label } = wheelTile(best);
  const line = n > 1 ? trHtml('giro.multiBest', { n, prize: label }) : trHtml('giro.youWon', { prize: label });
  return html`${isBig && html`<strong class="spin-big ${colour}">${headline(best)}</strong> `}${line}`;
}

/** The rarest first, and all the gold together at the end. */
function showHaul(prizes: readonly WheelPrize[]): void {
  // filter() makes a new array, so the sort leaves the reply's own order alone.
  const things = prizes
    .filter((prize) => !isGold(prize))
    .sort((a, b) => rarityLevel(b.rarity) - rarityLevel(a.rarity))
    .map(wheelTile);
  const gold = goldOf(prizes);
  // Built by hand in the shape that wheelTile() gives, so that tileHtml() can draw it among the
  // others.
  const goldTile = { colour: 'r1', picture: COIN_ICON_HTML, text: `+${fmtAmount(gold)}`, tag: rarityTag('incomum') };
  const list = elById('spin-haul-list');
  setHtml(list, html`${[...things, ...(gold > 0 ? [goldTile] : [])].map(tileHtml)}`);
  setShown(elById('spin-haul'), true);
  // Has to follow setHtml(), since it works on the tiles just written.
  scanThumbs(list);
}

function oddsText({ key, amount: [least, most] = [0, 0] }: WheelOdds): string {
  // The upper amount goes in twice, formatted as `gold` and plain as `n`, and each text uses what
  // it needs: [100, 500] gives 100, 500 and 500. Odds without an amount pass zeros.
  return tr(key, { least: fmtAmount(least), gold: fmtAmount(most), n: most });
}

function oddsHtml(): Markup {
  const row = (odds: WheelOdds) =>
    html`<li class="${oddsColour(odds)}"><span>${oddsText(odds)}</span><b>${fmtNumber(odds.pct, { maximumFractionDigits: 2 })}%</b></li>`;
  return html`${WHEEL_ODDS.map(row)}<li>${tr('giro.oldDupes')}</li><li>${tr('giro.oldFree')} ${tr('giro.oldVitrine')}</li>`;
}
