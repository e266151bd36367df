/** The sheet of one item, beside the car that wears it: what it is, what it holds, and below that how to buy it. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { fmtAmount } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { itemPerks } from '../catalogue/itemPerks';
import { entryKindText } from '../catalogue/kindLabel';
import { packContents, packContentsHtml } from '../catalogue/packFacts';
import type { ShopEntry, ShopKind } from '../catalogue/shopEntry';
import { bonusDays } from '../list/gemsPane';
import { premiumGold } from '../list/passCards';
import type { ShopUi } from '../ShopUi';
import { stopPoll } from '../shopState';
import { showOnCar } from '../showOnCar';
import { iapOfferPrice } from '../store/storePrices';
import { renderBuy } from './buyArea';
import { paintPart } from './paintPart';
import { renderPassStrip } from './passTrack';

/** The card's view is opened by the card sheet itself. */
export type SheetView = 'info' | 'pay' | 'done' | 'card';

const VIEWS: readonly SheetView[] = ['info', 'pay', 'done'];

/** Several variants, between which the arrows step. */
const WITH_VARIANTS: readonly ShopKind[] = ['cars', 'trails', 'plate', 'rims', 'parts', 'kit'];
/** Their contents say it all. */
const WITHOUT_DESCRIPTION: readonly ShopKind[] = ['rims', 'parts', 'trails'];
const HEARD: readonly ShopKind[] = ['ecu', 'filtro', 'turbo'];
/** Nothing on the car to turn to. */
const NOT_ON_A_CAR: readonly ShopKind[] = ['vip', 'coins', 'pass', 'passlv'];

const canBeTurned = ({ kind, noAds }: ShopEntry) => !noAds && !NOT_ON_A_CAR.includes(kind);

export function show({ selected, card }: ShopUi, view: SheetView): void {
  if (view !== 'card') card.close();
  for (const each of VIEWS) setShown(elById(`sheet-${each}`), each === view);
  setShown(elById('sheet-hint'), view === 'info' && selected !== null && canBeTurned(selected));
}

/** Answers whether there are any. */
function paintContents(shop: ShopUi, entry: ShopEntry): boolean {
  const contents = packContents(entry, shop.stock.catalog);
  scanThumbs(paintPart('sheet-contents', contents.length > 0 && packContentsHtml(contents)));
  return contents.length > 0;
}

function paintPerks(shop: ShopUi, entry: ShopEntry, hasContents: boolean): void {
  const { stock, account } = shop;
  const lines = itemPerks(entry, {
    catalog: stock.catalog,
    supporterDays: bonusDays(shop),
    firstPurchase: account.user?.firstCoins === true,
  });
  // The first line lists the contents, which stand above.
  const shown = [...passGoldLine(shop, entry), ...(hasContents ? lines.slice(1) : lines)];
  paintPart('sheet-perks', shown.length > 0 && shown.map((line) => html`<li>${line}</li>`));
}

function passGoldLine({ account }: ShopUi, { kind }: ShopEntry): string[] {
  const per = kind === 'pass' ? premiumGold(account) : 0;
  const total = per * (account.progressState?.pass.tiers ?? 0);
  return total > 0 ? [tr('loja.sheet.passGold', { total: fmtAmount(total), per: fmtAmount(per) })] : [];
}

function paintInfo(shop: ShopUi, entry: ShopEntry): void {
  const { kind, name, desc = '' } = entry;
  paintPart('sheet-kind', entryKindText(entry)).classList.toggle('rb-name', kind === 'rainbow');
  setText(elById('sheet-name'), dataText(name));
  setShown(elById('sheet-cars'), WITH_VARIANTS.includes(kind));
  const hasContents = paintContents(shop, entry);
  const described = !(hasContents && WITHOUT_DESCRIPTION.includes(kind));
  paintPart('sheet-desc', described && (kind === 'coins' ? tr('loja.sheet.recharge') : dataText(desc)));
  paintPart('sheet-listen', HEARD.includes(kind) && [icon('sound'), tr('loja.listen')]);
  paintPerks(shop, entry, hasContents);
  void renderPassStrip(shop);
}

/** Which of several the car is wearing: "Sakura · 2 de 5". */
export function paintVariant({ game }: ShopUi): void {
  setText(elById('sheet-car-name'), game.garage.preview.pvName);
}

/** An app store sells gems straight from the list, and only the offers that it knows. */
export function openSheet(shop: ShopUi, entry: ShopEntry): void {
  const { root, place, payment, game } = shop;
  if (isStoreBuild() && (entry.kind === 'coins' || (entry.kind === 'bundle' && !iapOfferPrice(shop, entry)))) return;
  stopPoll(payment);
  payment.paymentId = '';
  payment.expired = false;
  if (!root.classList.contains('showcase')) place.listTop = elById('shop-list').scrollTop;
  shop.selected = entry;

  root.classList.add('showcase');
  const sheet = elById('shop-sheet');
  sheet.className = `shop-sheet sheet car-sheet sheet-${entry.kind}`;
  sheet.scrollTop = 0;
  show(shop, 'info');
  paintInfo(shop, entry);
  setShown(elById('shop-form'), false);
  renderBuy(shop);
  showOnCar(game, entry.kind === 'coins' ? null : entry.id);
  paintVariant(shop);
  // Not onto a way to pay: whoever has pressed Enter may press it twice.
  elById('sheet-close').focus({ preventScroll: true });
}
