/** The houses of a plot, in a row along the road: shops, flats and hotels, and towers. */
import { scaleColour } from '@/base/cssColor';
import { drawWithin, pickOne } from '@/base/seededGenerators';
import type { RegionKey } from '../../rules/mapRegions';
import { type CityDraft, HEIGHTS, type Land, type Side } from './cityGrid';
import { addRoofKit, type RoofKit } from './roofKits';
import { addRoofSign, HOTEL_SIGN } from './roofSigns';

const WALLS = [0x3b3f47, 0x463f38, 0x4d4944, 0x333840, 0x55493e, 0x3d4450, 0x5c5752, 0x4a3b36] as const;
const GLASS = [0x1d2633, 0x23303d, 0x1a222c, 0x2a2f3c] as const;
const ROOFS = [0x26282d, 0x2e2f33, 0x323338] as const;

/** How much taller the houses of a region are. */
const DENSITY: Partial<Record<RegionKey, number>> = { capital: 1.7, expressa: 1.4, litoranea: 1.25, aurora: 1.1 };
/** How high a house may be, by its column. */
const COLUMN_CAPS = [26, 50, 80] as const;

/**
 * Lengths in metres along the road. A house takes the whole rest of the plot if less than
 * `restAtMost` would remain behind it; `end` is the rest at which a row stops, and a house shorter
 * than `least` is left out.
 */
const ROW = { length: [6.5, 13.5], restAtMost: 4, gap: 0.8, least: 4.5, end: 4, clearance: 0.2 } as const;
/**
 * Column 0 draws its width in metres, the others as a share of the plot's depth.
 */
const WIDTHS = { first: [10, 20], share: [0.55, 1] } as const;

/** The share of each column's houses that are of its first kind. */
const KINDS = { hotels: 0.6, shops: 0.65, flats: 0.7, towers: 0.75 } as const;

const SHOPS = { storeys: [2, 5], storeyM: 3.4, topM: 0.5, lit: 0.45, roof: 0x26282d, signs: 0.55 } as const;
const FLATS = {
  storeys: [
    [3, 8],
    [7, 17],
    [10, 24],
  ],
  hotelStoreys: [7, 16],
  least: 3,
  storeyM: 3,
  topM: 0.4,
  lit: 0.3,
  slits: 0.3,
  footprint: 0.96,
  hotelSigns: 0.7,
  ground: { chance: 0.6, h: 3.6, colour: 0x2a2b30, lit: 0.5 },
} as const;
const TOWER = {
  storeys: [10, 28],
  storeyM: 3.4,
  podium: { storeys: [2, 4], topM: 0.3, colour: 0x2c2e34, lit: 0.55, roof: 0x323338 },
  bands: 0.4,
  footprint: [0.72, 0.87],
  single: 0.45,
  lower: { share: [0.55, 0.7], topM: 0.3 },
  upper: { w: 0.72, d: 0.78 },
  seedPerSection: 0.31,
  lit: 0.3,
  roof: 0x323338,
  ledge: { colour: 0x3a3d44, t: 0.3, h: 0.7 },
  crown: { chance: 0.6, h: 0.45, belowTop: 1.3, wider: 0.08, colour: 0x101114 },
  parapet: { colour: 0x34373e, t: 0.3, h: 1.1 },
} as const;

/** The ground that one house takes: its middle, its size across and along, and its turn. */
interface Site {
  readonly side: Side;
  readonly column: number;
  readonly region: RegionKey;
  readonly x: number;
  readonly z: number;
  readonly w: number;
  readonly d: number;
  readonly ry: number;
  readonly seed: number;
  /**
   * The greatest height in metres, counted from the kerb.
   */
  readonly cap: number;
}

/**
 * Walks from the plot's near end, the higher z, to its far end and sets one house after another.
 * All draws come from the city's one generator, so a draw added, dropped or moved here changes
 * every house that follows.
 */
export function addBuildings(city: CityDraft, region: RegionKey, column: number, plot: Land): void {
  const { o } = city;
  const { rnd } = o;
  const { side } = plot;
  const [near, far] = plot.z;
  const [inner, outer] = plot.d;
  const depth = outer - inner;
  // A house is turned with the road, and its corners must stay off the cross streets.
  const clearance = (depth / 2) * Math.abs(Math.sin(o.ang((near + far) / 2))) + ROW.clearance;
  // The near edge of the next house; it falls with z.
  let cursor = near - clearance;
  for (let left = near - far - 2 * clearance; left > ROW.end; left = cursor - far - clearance) {
    const drawn = drawWithin(rnd, ROW.length);
    // With 15 m left and 12 m drawn, 15 is less than 12 + 4, so the house takes all 15 m instead
    // of leaving a useless strip. With 30 m left it keeps its 12 m.
    const d = left < drawn + ROW.restAtMost ? left : drawn;
    const z = cursor - d / 2;
    cursor -= d + ROW.gap;
    // Only a rest between 4 and 4.5 m gets here, as drawn lengths start at 6.5. The cursor is
    // already past it, so the row ends.
    if (d < ROW.least) continue;
    const w = Math.min(depth, column === 0 ? drawWithin(rnd, WIDTHS.first) : depth * drawWithin(rnd, WIDTHS.share));
    // Column 0 stands flush with the plot's inner edge and draws nothing here; the others shift at
    // random within the depth they leave free.
    const aside = column === 0 ? 0 : rnd() * (depth - w);
    const x = o.offX(z, side, inner + aside + w / 2);
    const cap = Math.min(COLUMN_CAPS[Math.min(column, COLUMN_CAPS.length - 1)], o.capAt(x, z));
    addBuilding(city, { side, column, region, x, z, w, d, ry: o.ang(z), seed: rnd(), cap });
  }
}

/**
 * One draw picks the kind. It is made before the kind's own draws, whichever branch follows.
 */
function addBuilding(city: CityDraft, site: Site): void {
  const kind = city.o.rnd();
  if (site.column > 1) {
    if (kind < KINDS.towers) addTower(city, site);
    else addFlats(city, site, false);
  } else if (site.column === 1) {
    if (kind < KINDS.flats) addFlats(city, site, false);
    else addTower(city, site);
  } else if (site.region === 'litoranea') {
    if (kind < KINDS.hotels) addFlats(city, site, true);
    else addShops(city, site);
  } else if (kind < KINDS.shops) addShops(city, site);
  else addFlats(city, site, false);
}

/** Two to four storeys of shop fronts. */
function addShops(city: CityDraft, site: Site): void {
  const { rnd } = city.o;
  const { storeyM, topM, lit, roof } = SHOPS;
  // Whole storeys that fit under the cap: at 10 m, (10 - 0.5) / 3.4 gives 2, so the shop is at
  // most 7.3 m high.
  const storeys = Math.min(Math.floor(drawWithin(rnd, SHOPS.storeys)), Math.floor((site.cap - topM) / storeyM));
  const h = storeys * storeyM + topM;
  const col = pickOne(rnd, WALLS);
  city.fachadas.box({ ...site, y0: HEIGHTS.kerb, h, col, style: 'comercial', lit, roof });
  finishRoof(city, site, HEIGHTS.kerb + h, 'baixo', col);
  if (rnd() < SHOPS.signs) addRoofSign(city, site, HEIGHTS.kerb + h);
}

function addFlats(city: CityDraft, site: Site, isHotel: boolean): void {
  const { rnd } = city.o;
  const { storeys, hotelStoreys, least, storeyM, topM, footprint, ground, lit } = FLATS;
  // Hotels ignore the region's density. Flats scale with it: 10 storeys drawn in `capital` become
  // 17.
  const drawn = isHotel
    ? drawWithin(rnd, hotelStoreys)
    : drawWithin(rnd, storeys[Math.min(site.column, storeys.length - 1)]) * (DENSITY[site.region] ?? 1);
  const wanted = Math.max(least, Math.round(drawn));
  // The cap comes last and so outranks `least`. At 26 m, 8 storeys of 3 m fit, and the top lies
  // 24.4 m above the kerb.
  const top = HEIGHTS.kerb + Math.min(wanted, Math.floor((site.cap - topM) / storeyM)) * storeyM + topM;
  const col = pickOne(rnd, WALLS);
  let y0: number = HEIGHTS.kerb;
  // The shop floor is taken out of the total height, not added to it: the flats above start at
  // `y0` and still end at `top`. Columns behind the first skip the draw.
  if (site.column === 0 && rnd() < ground.chance) {
    city.fachadas.box({ ...site, y0, h: ground.h, col: ground.colour, style: 'comercial', lit: ground.lit });
    y0 += ground.h;
  }
  // Slightly narrower than the shop floor, which keeps the full site. Roof and sign get this
  // smaller footprint too, so that they fit the walls below them.
  const body = { ...site, w: footprint * site.w, d: footprint * site.d };
  const style = rnd() < FLATS.slits ? 'frisos' : 'residencial';
  city.fachadas.box({ ...body, y0, h: top - y0, col, style, lit, roof: pickOne(rnd, ROOFS) });
  finishRoof(city, body, top, 'residencial', col);
  if (isHotel && rnd() < FLATS.hotelSigns) addRoofSign(city, body, top, HOTEL_SIGN);
}

/** An office tower on a podium of shops, in one section or two. */
function addTower(city: CityDraft, site: Site): void {
  const { rnd } = city.o;
  const { fachadas } = city;
  const { storeyM, podium, ledge, lower, upper, crown, parapet } = TOWER;
  const wanted = Math.round(drawWithin(rnd, TOWER.storeys) * (DENSITY[site.region] ?? 1));
  // Storeys above the podium. The three held back make room for the podium's two or three: a cap
  // of 80 m holds 23, which leaves 20, or 68 m.
  const total = Math.min(wanted, Math.floor(site.cap / storeyM) - 3) * storeyM;
  const style = rnd() < TOWER.bands ? 'faixa' : 'vidro';
  const col = pickOne(rnd, GLASS);

  const podiumH = Math.floor(drawWithin(rnd, podium.storeys)) * storeyM + podium.topM;
  const { colour, lit, roof } = podium;
  fachadas.box({ ...site, y0: HEIGHTS.kerb, h: podiumH, col: colour, style: 'comercial', lit, roof });
  const base = HEIGHTS.kerb + podiumH;
  const { x, z, ry } = site;
  fachadas.parapet(site, base, ledge);

  let w = site.w * drawWithin(rnd, TOWER.footprint);
  let d = site.d * drawWithin(rnd, TOWER.footprint);
  let top = base;
  // Reads `w`, `d` and `top` as they are at the call and raises `top`, so sections must be added
  // from the bottom up.
  const addSection = (section: number, h: number) => {
    // Gives the second section another seed, kept below 1: 0.8 becomes 0.11.
    const seed = (site.seed + TOWER.seedPerSection * section) % 1;
    fachadas.box({ x, z, ry, w, d, y0: top, h, base, col, style, seed, lit: TOWER.lit, roof: TOWER.roof });
    top += h;
  };
  if (rnd() < TOWER.single) addSection(0, total);
  else {
    // Rounded to whole storeys, so that the upper section gets whole ones as well: 0.62 of 68 m is
    // 12.4 storeys, hence 12 below and 8 above.
    const lowerH = Math.round((total * drawWithin(rnd, lower.share)) / storeyM) * storeyM;
    addSection(0, lowerH + lower.topM);
    // Edges the lower roof, so it must come before `w` and `d` shrink.
    fachadas.parapet({ x, z, w, d, ry }, top, ledge);
    w *= upper.w;
    d *= upper.d;
    addSection(1, total - lowerH);
  }
  if (rnd() < crown.chance) {
    // Stands 4 cm out from the wall on each side, so that its faces don't coincide with the wall's
    // and flicker. It ends 0.85 m below the top.
    const band = { x, z, ry, w: w + crown.wider, d: d + crown.wider, y0: top - crown.belowTop, h: crown.h };
    fachadas.box({ ...band, col: crown.colour, style: 'coroa', seed: rnd(), lit: 1 });
  }
  fachadas.parapet({ x, z, w, d, ry }, top, parapet);
  addRoofKit(city, 'torre', { x, z, ry, w, d, y: top, col });
}

const PARAPET = { t: 0.28, h: 0.7 } as const;
const PARAPET_LIGHTER = 1.25;

/**
 * Shared by shops and flats: a parapet in a lighter tone of the wall, then the roof kit. Towers do
 * both themselves, with a fixed parapet colour.
 */
function finishRoof(city: CityDraft, house: Site, y: number, kit: RoofKit, col: number): void {
  const { x, z, w, d, ry } = house;
  city.fachadas.parapet(house, y, { ...PARAPET, colour: scaleColour(col, PARAPET_LIGHTER) });
  addRoofKit(city, kit, { x, z, ry, w, d, y, col });
}
