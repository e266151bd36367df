/** The lines that the sheet of an item promises: what it is, where it is worn, and how long it stays. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { PACK_MODELS, type PackKey } from '@/cars/catalogue/modelIds';
import { type ThemeLine, themeLineOf } from '@/cars/cosmetics/themeLines';
import { PREMIUM_TRAILS, TRAILS } from '@/cars/cosmetics/trails';
import { RIM_STYLES } from '@/cars/cosmetics/wheels';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { partItemLooks } from '@/cars/parts/partSlots';
import { fmtAmount, walletAmount } from '@/economy/currency';
import { luckHidden } from '@/economy/luckGate';
import { isIosApp, isPlayBuild, isStoreBuild } from '@/shell/appShell';
import { meritoOn, xvOn } from '@/shell/launch/launchSwitches';
import { dataText, itemName } from '@/shell/text/dataTexts';
import { trBrt } from '@/shell/text/serverTexts';
import { type TextParams, tr } from '@/shell/text/texts';
import { storeTitle } from '../store/storePlugins';
import '../texts/perkTexts';
import { shortVisualName, visualsIn } from './packFacts';
import { OWNED_MAX, type ShopEntry, type ShopKind } from './shopEntry';
import { TIER_TEXTS } from './shopTables';

/** Who is asking, as far as the lines depend on it. */
interface PerkReader {
  catalog: readonly ShopEntry[];
  /** The VIP days that a first top-up brings; 0 for whoever had one. */
  supporterDays: number;
  /** The first top-up, which is doubled, is still to come. */
  firstPurchase: boolean;
}

/** A line that does not apply is no text. */
type Lines = readonly (string | false | null | undefined)[];
type PerkRule = (entry: ShopEntry, reader: PerkReader) => Lines;

const BITS: Record<ThemeLine, string> = { sakura: 'petal', toxico: 'bubble', tempestade: 'spark' };
const THEME_PIECES: Readonly<Record<string, string>> = { paint: 'paint', neon: 'neonFx', laser: 'laser', gct: 'gct' };

const perk = (key: string, params?: TextParams) => tr(`loja.perk.${key}`, params);
const perks = (group: string, letters: string) => [...letters].map((letter) => perk(`${group}.${letter}`));
const listed = (key: string, names: readonly string[]) => perk(key, { n: names.length, list: names.join(', ') });

const themeLine = (id: string) => {
  const line = themeLineOf(id);
  return line && perk(`tema.${line}`);
};

/** The season's cars and the exclusive ones are also prizes, where there are prizes. */
function prizeLine(group: 'excl' | 'rb', without: string): string {
  if (meritoOn()) return perk(`${group}.merito`);
  return perk(`${group}.${luckHidden() ? without : 'giro'}`);
}

const exclPick = ({ bundleExclPick, bundleExclPicks: n = 1 }: ShopEntry) => {
  const tier = bundleExclPick && tr(TIER_TEXTS[bundleExclPick].nameKey);
  return tier && (n > 1 ? perk('exclPickN', { n, tier }) : perk('exclPick1', { tier }));
};
const gemsIn = ({ bundleGems = 0 }: ShopEntry) => perk('gemsIn', { qty: fmtAmount(bundleGems) });
const vipDays = ({ vipDays: days }: ShopEntry) => days !== undefined && days > 0 && perk('vipDays', { days });

function dailyOfferLines(entry: ShopEntry): Lines {
  const { bundlePackPick, items = [], bundleOwnedMax: max = OWNED_MAX } = entry;
  const payment = isIosApp() ? 'payApple' : isPlayBuild() ? 'payPlay' : 'payPix';
  return [
    bundlePackPick && perk('od.packPick'),
    exclPick(entry),
    ...items.map(({ id, name, owned }) => {
      const shown = itemName(id, name);
      return owned ? perk('od.owned', { name: shown }) : shown;
    }),
    gemsIn(entry),
    vipDays(entry),
    perk('od.dupes', { max }),
    trBrt('loja.perk.od.rules'),
    perk(`od.${payment}`),
  ];
}

function bundleLines(entry: ShopEntry, { catalog }: PerkReader): Lines {
  if (entry.noAds) return perks('noads', 'abcde');
  if (entry.od) return dailyOfferLines(entry);
  const itemLine = (id: string) => {
    const item = catalog.find((candidate) => candidate.id === id);
    const qty = Math.min(OWNED_MAX, walletAmount(item, 'gems'));
    return perk('bundleItem', { name: itemName(id, item?.name ?? id), qty });
  };
  return [
    exclPick(entry),
    entry.bundleFreeCars && perk('freeCars'),
    ...(entry.bundleItems ?? []).map(itemLine),
    gemsIn(entry),
    vipDays(entry),
    isStoreBuild() ? perk('onceStore', { store: storeTitle() }) : perk('oncePix'),
  ];
}

function exclusiveLines({ id }: ShopEntry): Lines {
  const tier = exclusiveTier(id.slice('x:'.length)) ?? 'red';
  const special = tier === 'secret' || tier === 'hyper';
  return [
    special ? perk(`excl.${tier}`) : perk('visualOnly'),
    perk(special ? 'excl.gemsOnly' : 'excl.both'),
    perk('excl.vitrine'),
    prizeLine('excl', 'forever'),
  ];
}

function carPackLines({ id, includes = [id] }: ShopEntry): Lines {
  const packs = includes.map((item) => item.split(':')[1] as PackKey);
  const names = packs.flatMap((pack) => PACK_MODELS[pack] ?? []).map((model) => CAR_SPECS[model].name);
  const first = packs.length > 1 ? perk('cars.all', { n: names.length }) : listed('cars.list', names);
  return [first, perk('cars.b'), perk('samePerf'), perk('cars.d')];
}

function customLines({ id }: ShopEntry): Lines {
  if (id.startsWith('ui:')) return [...perks('ui', 'ab'), perk('foreverNoExp1')];
  if (id === 'perso:escada') return [...perks('p2.esc', 'ab'), perk('othersSee'), perk('foreverNoExp')];
  if (id === 'perso:camber') return [...perks('p2.cb', 'ab'), perk('p2.visual'), perk('othersSee')];
  return [...perks('p2.fx', 'abc'), perk('othersSee')];
}

/** What a theme line adds to a flame: the bits that fly with it. */
function flameLines(id: string, [first, plain, last]: readonly [string, string, string]): Lines {
  const line = themeLineOf(id);
  if (!line) return [perk(first), perk(plain), perk(last)];
  return [perk(first), perk(`bits.${BITS[line]}`), perk(`tema.${line}`), perk(last)];
}

function trailLines({ id }: ShopEntry): Lines {
  const exclusive = PREMIUM_TRAILS.some((trail) => `trail:${trail.id}` === id);
  const last = themeLineOf(id) ? [perk('trail.c')] : [perk('trail.c'), perk('foreverNoExp1')];
  return [perk(exclusive ? 'trail.a' : 'trail.one'), themeLine(id), perk('othersSee'), ...last];
}

const SHOP_RIMS = RIM_STYLES.filter(({ shop }) => shop);
const names = (table: readonly { name: string }[]) => table.map(({ name }) => dataText(name));

/** Its cars are those that the season brought. */
const SECOND_SEASON = 'pass:s2';

const RULES: Partial<Record<ShopKind, PerkRule>> = {
  coins: ({ amount = 0 }, { firstPurchase, supporterDays: days }) => [
    firstPurchase && perk('coins.first', { qty: fmtAmount(2 * amount) }),
    days > 0 && perk('coins.supporter', { days }),
    days > 0 && xvOn() && perk('coins.xv'),
    ...perks('coins', 'abc'),
  ],
  bundle: bundleLines,
  excl: exclusiveLines,
  rainbow: () => [...perks('rb', 'ab'), prizeLine('rb', 'noLuck'), perk('visualOnly'), perk('rb.e')],
  acc: () => perks('acc', 'abcd'),
  perso: customLines,
  laser: () => perks('laser', 'abcd'),
  laserrgb: () => perks('laserRgb', 'abcd'),
  plate: () => perks('plate', 'abcd'),
  vip: ({ days = 30 }) => [
    perk('vip.a'),
    perk('vip.b', { n: TRAILS.length }),
    ...perks('vip', 'cde'),
    xvOn() && perk('vip.xv'),
    days === 365 ? perk('vip.year') : perk('vip.days', { days }),
  ],
  pass: ({ id, descCars }) => [
    perk('pass.a'),
    perk(descCars ? (id === SECOND_SEASON && lookSwitches().s2Cars ? 'pass.carsS2' : 'pass.cars') : 'pass.packs'),
    ...perks('pass', 'cde'),
  ],
  passlv: ({ levels = 5 }) => [perk('passlv.a', { n: levels }), ...perks('passlv', 'bcd')],
  cars: carPackLines,
  car: ({ pack, packName }) => [
    packName ? perk('car.a', { pack: itemName(pack ?? '', packName) }) : perk('car.pack'),
    perk('car.b'),
    perk('samePerf'),
    perk('car.d'),
  ],
  rims: () => [listed('rims.a', names(SHOP_RIMS)), ...perks('rims', 'bcd')],
  rim: () => [...perks('rim', 'ab'), perk('othersSee')],
  kit: () => perks('kit', 'abcdef'),
  parts: ({ id }) => [listed('parts.a', names(partItemLooks(id) ?? [])), ...perks('parts', 'bc'), perk('othersSee')],
  tema: ({ id }) => [
    perk(`tema.${THEME_PIECES[id.split(':')[0]] ?? 'wcol'}`),
    themeLine(id),
    perk('othersSee'),
    perk('tema.gems'),
  ],
  faixa: ({ id }) => [...perks('faixaTema', 'ab'), themeLine(id), perk('othersSee')],
  nitro: ({ id }) => flameLines(id, ['nitro.a', 'nitro.b', 'nitro.c']),
  fogo: ({ id }) => flameLines(id, ['turbo.a', 'fogo.b', 'fogo.c']),
  fogo2: ({ id }) => flameLines(id, ['turbo.a', 'fogo.b', 'fogo.c']),
  tow: ({ id }) =>
    themeLineOf(id) ? [perk('tow.a'), perk('tema.tow'), themeLine(id), perk('tow.c')] : perks('tow', 'abc'),
  trail: trailLines,
  ecu: () => [perk('ecu.a'), perk('hear'), perk('ecu.c')],
  filtro: () => [perk('ecu.a'), ...perks('filtro', 'bc')],
  turbo: () => perks('turbo', 'abcd'),
  part: () => [perk('part.a'), perk('othersSee'), perk('part.c')],
  trails: () => [listed('trails.a', names(TRAILS)), perk('foreverNoExp'), ...perks('trails', 'cd')],
  pack: (_, { catalog }) => [listed('pack.a', visualNames(catalog)), perk('foreverNoExp'), perk('anyCar')],
};

const otherLines = (): Lines => [perk('foreverNoExp1'), perk('anyCar'), perk('swap')];

const visualNames = (catalog: readonly ShopEntry[]) => visualsIn(catalog).map(shortVisualName);

export function itemPerks(entry: ShopEntry, reader: PerkReader): string[] {
  const lines = (RULES[entry.kind] ?? otherLines)(entry, reader);
  return lines.filter((line): line is string => typeof line === 'string');
}
