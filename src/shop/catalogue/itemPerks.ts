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
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { trBrt } from '@/shell/text/serverTexts';
import { type TextEnd, type TextParams, tr } from '@/shell/text/texts';
import { storeTitle } from '../store/storePlugins';
import '../texts/perkTexts';
import { shortVisualName, visualsIn } from './packFacts';
import { OWNED_MAX, type ShopEntry, type ShopKind, VIP_DAYS } from './shopEntry';
import { FIRST_FACTOR, TIER_TEXTS } from './shopTables';

/** Who is asking, as far as the lines depend on it. */
interface PerkReader {
  /**
   * The loaded catalogue. Bundles look up names and gem prices of their items in it, and the rule
   * for `pack` takes all its names from it.
   */
  catalog: readonly ShopEntry[];
  /** The VIP days that a first top-up brings; 0 for whoever had one. */
  supporterDays: number;
  /** The first top-up, which is doubled, is still to come. */
  firstPurchase: boolean;
}

/** A line that does not apply is no text. */
type Lines = readonly (string | false | null | undefined)[];
/**
 * Rules may leave holes in what they return, so a condition can stand in the list itself as
 * `condition && perk(...)`. `itemPerks` takes the holes out.
 */
type PerkRule = (entry: ShopEntry, reader: PerkReader) => Lines;

/**
 * Keyed by every `ThemeLine`, so a new theme line does not compile until it has its bits here.
 */
const BITS: Record<ThemeLine, TextEnd<'loja.perk.bits.'>> = { sakura: 'petal', toxico: 'bubble', tempestade: 'spark' };
const THEME_PIECES: Readonly<Record<string, TextEnd<'loja.perk.tema.'>>> = {
  paint: 'paint',
  neon: 'neonFx',
  laser: 'laser',
  gct: 'gct',
};

/**
 * Keys without their common start, which `perk` puts back.
 */
type PerkKey = TextEnd<'loja.perk.'>;

const perk = (key: PerkKey, params?: TextParams) => tr(`loja.perk.${key}`, params);
/**
 * For lines without parameters. The arrow matters: with `keys.map(perk)` the index would arrive as
 * `params`.
 */
const perks = (...keys: PerkKey[]) => keys.map((key) => perk(key));
/**
 * For three names the text gets `n` 3 and a `list` of them parted by commas.
 */
const listed = (key: PerkKey, names: readonly string[]) => perk(key, { n: names.length, list: names.join(', ') });

/**
 * Without a theme line this hands on the empty answer, which is filtered out later, so rules can
 * put it in their lists unchecked.
 */
const themeLine = (id: string) => {
  const line = themeLineOf(id);
  return line && perk(`tema.${line}`);
};

/** The season's cars and the exclusive ones are also prizes, where there are prizes. */
function prizeLine(group: 'excl' | 'rb', without: PerkKey): string {
  // This switch wins: while it is on, the luck gate is not asked at all.
  if (switchOn('merito')) return perk(`${group}.merito`);
  return perk(luckHidden() ? without : `${group}.giro`);
}

/**
 * One pick and several have texts of their own: `bundleExclPicks` of 3 gives 'exclPickN' with `n`
 * 3, while a missing count is taken as 1. Without a tier there is no line.
 */
const exclPick = ({ bundleExclPick, bundleExclPicks: n = 1 }: ShopEntry) => {
  const tier = bundleExclPick && tr(TIER_TEXTS[bundleExclPick].nameKey);
  return tier && (n > 1 ? perk('exclPickN', { n, tier }) : perk('exclPick1', { tier }));
};
const gemsIn = ({ bundleGems = 0 }: ShopEntry) => perk('gemsIn', { qty: fmtAmount(bundleGems) });
/**
 * The comparison yields `false` for 0 days. A bare `days && ...` would yield the number 0, which
 * `Lines` does not admit.
 */
const vipDays = ({ vipDays: days }: ShopEntry) => days !== undefined && days > 0 && perk('vipDays', { days });

function dailyOfferLines(entry: ShopEntry): Lines {
  // An offer may bring its own limit for the line on duplicates; otherwise the general `OWNED_MAX`
  // is quoted.
  const { bundlePackPick, items = [], bundleOwnedMax: max = OWNED_MAX } = entry;
  // Whatever is neither the iOS app nor the Play build is told about Pix.
  const payment = isIosApp() ? 'payApple' : isPlayBuild() ? 'payPlay' : 'payPix';
  return [
    bundlePackPick && perk('od.packPick'),
    exclPick(entry),
    ...items.map(({ name, owned }) => {
      const shown = dataText(name);
      return owned ? perk('od.owned', { name: shown }) : shown;
    }),
    gemsIn(entry),
    vipDays(entry),
    perk('od.dupes', { max }),
    trBrt('loja.perk.od.rules'),
    perk(`od.${payment}`),
  ];
}

/**
 * `noAds` is asked before `od`, so an entry with both gets the no-ads lines alone. Only what has
 * neither reaches the general lines below.
 */
function bundleLines(entry: ShopEntry, { catalog }: PerkReader): Lines {
  if (entry.noAds) return perks('noads.a', 'noads.b', 'noads.c', 'noads.d', 'noads.e');
  if (entry.od) return dailyOfferLines(entry);
  const itemLine = (id: string) => {
    // A bundle may name an item that the catalogue lacks; its bare id is then shown as the name.
    const item = catalog.find((candidate) => candidate.id === id);
    // The item's own gem price, cut at `OWNED_MAX`: a dearer item shows the maximum, a cheaper one
    // its price.
    const qty = Math.min(OWNED_MAX, walletAmount(item, 'gems'));
    return perk('bundleItem', { name: dataText(item?.name ?? id), qty });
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
  // The tier tables know the car without the 'x:' of its shop id. A car without a tier is treated
  // as 'red', and so gets the ordinary lines.
  const tier = exclusiveTier(id.slice('x:'.length)) ?? 'red';
  // As a constant beside the constant `tier`, this test also narrows the type: where it holds,
  // `tier` can only be one of the two that have a text under 'excl.'.
  const special = tier === 'secret' || tier === 'hyper';
  return [
    special ? perk(`excl.${tier}`) : perk('visualOnly'),
    perk(special ? 'excl.gemsOnly' : 'excl.both'),
    perk('excl.vitrine'),
    prizeLine('excl', 'excl.forever'),
  ];
}

function carPackLines({ id, includes = [id] }: ShopEntry): Lines {
  // An entry without `includes` is a pack by itself, so its own id is read. The part after the
  // first colon is the pack's key; the cast checks nothing, which is why the next line falls back
  // to an empty list.
  const packs = includes.map((item) => item.split(':')[1] as PackKey);
  const names = packs.flatMap((pack) => PACK_MODELS[pack] ?? []).map((model) => CAR_SPECS[model].name);
  // Several packs together give only the total, so packs of 10 and 8 cars say 18. A single pack
  // lists its cars by name.
  const first = packs.length > 1 ? perk('cars.all', { n: names.length }) : listed('cars.list', names);
  return [first, perk('cars.b'), perk('samePerf'), perk('cars.d')];
}

function customLines({ id }: ShopEntry): Lines {
  // The id decides here, since one kind covers several sorts of thing. Whatever matches none of
  // these three tests gets the 'p2.fx' lines.
  if (id.startsWith('ui:')) return [...perks('ui.a', 'ui.b'), perk('foreverNoExp1')];
  if (id === 'perso:escada') return [...perks('p2.esc.a', 'p2.esc.b'), perk('othersSee'), perk('foreverNoExp')];
  if (id === 'perso:camber') return [...perks('p2.cb.a', 'p2.cb.b'), perk('p2.visual'), perk('othersSee')];
  return [...perks('p2.fx.a', 'p2.fx.b', 'p2.fx.c'), perk('othersSee')];
}

/** What a theme line adds to a flame: the bits that fly with it. */
function flameLines(id: string, [first, plain, last]: readonly [PerkKey, PerkKey, PerkKey]): Lines {
  // With a theme line the plain middle text gives way to two others: for `sakura` the order is
  // first, 'bits.petal', 'tema.sakura', last. Without one there are three lines.
  const line = themeLineOf(id);
  if (!line) return [perk(first), perk(plain), perk(last)];
  return [perk(first), perk(`bits.${BITS[line]}`), perk(`tema.${line}`), perk(last)];
}

function trailLines({ id }: ShopEntry): Lines {
  const exclusive = PREMIUM_TRAILS.some((trail) => `trail:${trail.id}` === id);
  // Trails with a theme line leave out the promise that they do not expire.
  const last = themeLineOf(id) ? [perk('trail.c')] : [perk('trail.c'), perk('foreverNoExp1')];
  return [perk(exclusive ? 'trail.a' : 'trail.one'), themeLine(id), perk('othersSee'), ...last];
}

/**
 * Picked once, as the module loads; the names are put into words at each call.
 */
const SHOP_RIMS = RIM_STYLES.filter(({ shop }) => shop);
const names = (table: readonly { name: string }[]) => table.map(({ name }) => dataText(name));

/** Its cars are those that the season brought. */
const SECOND_SEASON = 'pass:s2';

/**
 * Kinds without a rule, such as `item` or `interior`, get `otherLines`. The order within a rule is
 * the order on the sheet.
 */
const RULES: Partial<Record<ShopKind, PerkRule>> = {
  coins: ({ amount = 0 }, { firstPurchase, supporterDays: days }) => [
    firstPurchase && perk('coins.first', { qty: fmtAmount(FIRST_FACTOR * amount) }),
    days > 0 && perk('coins.supporter', { days }),
    days > 0 && switchOn('xv') && perk('coins.xv'),
    ...perks('coins.a', 'coins.b', 'coins.c'),
  ],
  bundle: bundleLines,
  excl: exclusiveLines,
  rainbow: () => [...perks('rb.a', 'rb.b'), prizeLine('rb', 'rb.noLuck'), perk('visualOnly'), perk('rb.e')],
  acc: () => perks('acc.a', 'acc.b', 'acc.c', 'acc.d'),
  perso: customLines,
  laser: () => perks('laser.a', 'laser.b', 'laser.c', 'laser.d'),
  laserrgb: () => perks('laserRgb.a', 'laserRgb.b', 'laserRgb.c', 'laserRgb.d'),
  plate: () => perks('plate.a', 'plate.b', 'plate.c', 'plate.d'),
  // Days that are not given count as a month. Only exactly `VIP_DAYS.year` gets the yearly text;
  // other terms state their number of days.
  vip: ({ days = VIP_DAYS.month }) => [
    ...perks('vip.a', 'vip.b', 'vip.c', 'vip.d', 'vip.e'),
    switchOn('xv') && perk('vip.xv'),
    days === VIP_DAYS.year ? perk('vip.year') : perk('vip.days', { days }),
  ],
  // Without `descCars` the pass speaks of packs. The second season has its own text for cars only
  // while its look switch is on, and otherwise shares the common one.
  pass: ({ id, descCars }) => [
    perk('pass.a'),
    perk(descCars ? (id === SECOND_SEASON && lookSwitches().s2Cars ? 'pass.carsS2' : 'pass.cars') : 'pass.packs'),
    ...perks('pass.c', 'pass.d', 'pass.e'),
  ],
  passlv: ({ levels = 5 }) => [perk('passlv.a', { n: levels }), ...perks('passlv.b', 'passlv.c', 'passlv.d')],
  cars: carPackLines,
  car: ({ packName }) => [
    packName ? perk('car.a', { pack: dataText(packName) }) : perk('car.pack'),
    perk('car.b'),
    perk('samePerf'),
    perk('car.d'),
  ],
  rims: () => [listed('rims.a', names(SHOP_RIMS)), ...perks('rims.b', 'rims.c', 'rims.d')],
  rim: () => [...perks('rim.a', 'rim.b'), perk('othersSee')],
  kit: () => perks('kit.a', 'kit.b', 'kit.c', 'kit.d', 'kit.e', 'kit.f'),
  // An id without known looks gives an empty list of names, not an error.
  parts: ({ id }) => [
    listed('parts.a', names(partItemLooks(id) ?? [])),
    ...perks('parts.b', 'parts.c'),
    perk('othersSee'),
  ],
  // What stands before the colon tells the piece: an id that starts with 'neon:' reads
  // 'tema.neonFx'. Unlisted beginnings read 'tema.wcol'.
  tema: ({ id }) => [
    perk(`tema.${THEME_PIECES[id.split(':')[0]] ?? 'wcol'}`),
    themeLine(id),
    perk('othersSee'),
    perk('tema.gems'),
  ],
  faixa: ({ id }) => [...perks('faixaTema.a', 'faixaTema.b'), themeLine(id), perk('othersSee')],
  nitro: ({ id }) => flameLines(id, ['nitro.a', 'nitro.b', 'nitro.c']),
  fogo: ({ id }) => flameLines(id, ['turbo.a', 'fogo.b', 'fogo.c']),
  fogo2: ({ id }) => flameLines(id, ['turbo.a', 'fogo.b', 'fogo.c']),
  tow: ({ id }) =>
    themeLineOf(id)
      ? [perk('tow.a'), perk('tema.tow'), themeLine(id), perk('tow.c')]
      : perks('tow.a', 'tow.b', 'tow.c'),
  trail: trailLines,
  ecu: () => [perk('ecu.a'), perk('hear'), perk('ecu.c')],
  filtro: () => [perk('ecu.a'), ...perks('filtro.b', 'filtro.c')],
  turbo: () => perks('turbo.a', 'turbo.b', 'turbo.c', 'turbo.d'),
  part: () => [perk('part.a'), perk('othersSee'), perk('part.c')],
  trails: () => [listed('trails.a', names(TRAILS)), perk('foreverNoExp'), ...perks('trails.c', 'trails.d')],
  // The entry itself is not looked at, because this pack holds every visual in the catalogue.
  // `visualNames` is declared further down, which works since rules run only after the module has
  // loaded.
  pack: (_, { catalog }) => [listed('pack.a', visualNames(catalog)), perk('foreverNoExp'), perk('anyCar')],
};

const otherLines = (): Lines => [perk('foreverNoExp1'), perk('anyCar'), perk('swap')];

const visualNames = (catalog: readonly ShopEntry[]) => visualsIn(catalog).map(shortVisualName);

/**
 * Picks the rule by kind and keeps the order of its lines.
 */
export function itemPerks(entry: ShopEntry, reader: PerkReader): string[] {
  const lines = (RULES[entry.kind] ?? otherLines)(entry, reader);
  // Drops `false`, `null` and `undefined`, and tells the compiler that only texts are left.
  return lines.filter((line): line is string => typeof line === 'string');
}
