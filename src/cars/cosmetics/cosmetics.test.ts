/*
 * Holds the cosmetic tables to one another and to the functions that read them. The first tests
 * resolve ids through the lookups and check that each finds its own entry, while an unknown id
 * gives a fallback or null. The next ones compare tables kept in separate modules: sets with
 * prices and collection colours, nitro ids with their glows. The last group follows season rewards
 * from their dates and ids through to a worn look. The id 'constructor' recurs because plain
 * objects inherit a property of that name, so a careless keyed lookup would find something there.
 */
import { Color } from 'three';
import { describe, expect, test } from 'vitest';
import { EXCLUSIVE_CARS } from '@/cars/catalogue/exclusiveCars';
import { lookFrom } from '@/cars/owned/pageLooks';
import {
  isRankChallColor,
  NITRO_COLOR_IDS,
  NITRO_GLOW,
  nitroParticle,
  rainbowNitroColor,
} from '@/render/exhaust/nitroColors';
import { THEME_PRICES } from '@/shop/knownPrices';
import { colorEntry, zoneColorName } from './colorEntry';
import { CLUB_NEONS, CLUB_PAINTS, EVENT_NEONS, EVENT_PAINTS, eventLooks } from './eventLooks';
import { laserName, NEON_SPECIAL, NEONS } from './lights';
import { LOOK_SETS } from './lookSets';
import { EXCLUSIVE_PAINTS, exclusivePaintStyle, ORIGINAL_PAINT, PAINT_ZONES, PAINTS, SPECIAL_PAINTS } from './paints';
import {
  currentSeason,
  parseSeasonLook,
  seasonColors,
  seasonPrizeTable,
  seasonRecord,
  seasonReward,
} from './rankingSeasons';
import { THEME_NEONS, THEME_PAINTS, THEME_WHEEL_COLORS, themeLineOf } from './themeLines';
import { trailName } from './trails';
import { WHEEL_COLORS } from './wheels';

// colorEntry searches the free table, then the sold ones, then the earned ones, and stops at the
// first match. An id used twice in a family would therefore make the later entry unreachable.
test('no id hides another in its family', () => {
  for (const tables of [
    [PAINTS, SPECIAL_PAINTS, EXCLUSIVE_PAINTS, THEME_PAINTS, EVENT_PAINTS],
    [NEONS, NEON_SPECIAL, THEME_NEONS, EVENT_NEONS],
    [WHEEL_COLORS, THEME_WHEEL_COLORS],
  ]) {
    // Identity matters twice here. A duplicate with equal contents still fails toBe, and tables[0]
    // has to be the very array that keys the family map, since a copy would find no family and
    // lose its sold and earned colours.
    for (const entry of tables.flat()) expect(colorEntry(tables[0], entry.id)).toBe(entry);
  }
  // The loop above would pass on an empty table, so the sizes are pinned; adding or removing a
  // look means changing these numbers.
  expect([EVENT_PAINTS, EVENT_NEONS, CLUB_PAINTS, CLUB_NEONS].map((list) => list.length)).toEqual([29, 21, 6, 6]);
  // The original paint does not survive as a look's paint: it ends as black, just like a paint id
  // that the field may not hold.
  expect(lookFrom({ paint: ORIGINAL_PAINT }).paint).toBe('black');
});

test('every value of a look has a name, and an unknown one none of its own', () => {
  // A custom colour is its own id. The digits after the # are read as base 16, and only the name
  // is put in capitals.
  expect(colorEntry(PAINTS, '#ab12cd')).toEqual({ id: '#ab12cd', name: 'Personalizada #AB12CD', hex: 0xab12cd });
  // One id for each path: a finish, a paint from the tables, and an unknown id that falls back to
  // the first of PAINTS. The arrow function is needed because map also passes the index, which
  // zoneColorName would take as its colour list.
  expect(['body', 'hw26_assombrada', 'constructor'].map((id) => zoneColorName(id))).toEqual([
    'Igual à lataria',
    'Assombrada',
    'Laranja Lava',
  ]);
  // Lasers and trails differ from colours: an unknown id gives null instead of the first entry, so
  // callers must handle it.
  expect(['rgb', 'toxico', 'constructor'].map(laserName)).toEqual(['RGB', 'Tóxico', null]);
  expect(['off', 'storm', 'constructor'].map(trailName)).toEqual(['Desligado', 'Tempestade', null]);
  for (const { key } of PAINT_ZONES) expect(lookFrom({ [key]: 'lava' })[key]).toBe('lava');
  // An unknown style id gives a real style, so a missing entry would go unnoticed. The loop below
  // catches it by requiring the paint of each exclusive car to differ from this fallback, which
  // also means that no such car may use the fallback's own style.
  const fallback = exclusivePaintStyle('constructor');
  expect(fallback.name).toBe('Pérola fantasma');
  for (const { paint } of EXCLUSIVE_CARS) if (paint) expect(exclusivePaintStyle(paint)).not.toEqual(fallback);
});

test('every set earns a collection colour, and a theme set holds its whole line', () => {
  const collection = [...EVENT_PAINTS, ...EVENT_NEONS].filter(({ evId }) => evId === 'colecao').map(({ item }) => item);
  // Sorting ignores order but keeps repeats, so a collection colour that no set earns fails, and
  // so does a bonus that matches no collection colour.
  expect(LOOK_SETS.map(({ bonus }) => bonus).sort()).toEqual(collection.sort());
  // Collapsing the lines to a Set demands a single answer per set: its own id for a theme set,
  // null for the others. One stray item adds a second value, and an empty set of items fails too.
  for (const { id, items, theme } of LOOK_SETS)
    expect(new Set(items.map(themeLineOf))).toEqual(new Set([theme ? id : null]));
  // This goes one way only: each priced theme item must belong to some set, while sets may also
  // hold items that have no theme price.
  expect(LOOK_SETS.flatMap(({ items }) => items)).toEqual(expect.arrayContaining(Object.keys(THEME_PRICES)));
});

test('every nitro colour has a glow, or cycles', () => {
  // Only 'rgb' may lack a fixed glow, because its colour is computed from the time; any other id
  // listed here has been left out of NITRO_GLOW.
  expect(NITRO_COLOR_IDS.filter((id) => !(id in NITRO_GLOW))).toEqual(['rgb']);
  expect(NITRO_COLOR_IDS.filter(isRankChallColor)).toEqual(['rks1_chall']);
  // The empty array drops colours without a particle, so what remains follows the order of
  // NITRO_COLOR_IDS.
  expect(NITRO_COLOR_IDS.flatMap((id) => nitroParticle(id) ?? [])).toEqual(['petal', 'bubble', 'spark']);
  const red = (timeS: number) => rainbowNitroColor(timeS, new Color()).r.toFixed(2);
  // At 5.2 s the red is back at its value for 0, and negative times must cycle as well. The tiny
  // negative time is a rounding trap: adding a whole period to -1e-20 gives exactly the period,
  // which could push an index one past the last colour. Values above 1 must come through
  // unclamped.
  expect([0, 0.65, 1.3, 5.2, -1.3, -1e-20].map(red)).toEqual(['1.15', '0.75', '0.35', '1.15', '0.55', '1.15']);
});

describe('seasons', () => {
  // The fixed offset makes the expected instants the same in whatever time zone the tests run.
  const brasilia = (time: string) => Date.parse(`${time}-03:00`);

  test('follow each other without a gap', () => {
    // The end is the last second that belongs to the season, not the first one after it. Season 3
    // thus covers 45 calendar days, counting both 31 December and 13 February.
    expect(seasonRecord(3)).toMatchObject({
      id: 's3',
      start: brasilia('2026-12-31T00:00:00'),
      end: brasilia('2027-02-13T23:59:59'),
    });
    for (let n = 1; n < 6; n++) {
      const { end } = seasonRecord(n);
      // At its end a season is still the current one, and 1000 ms later the next has begun at
      // exactly that instant.
      expect([currentSeason(end).n, currentSeason(end + 1000).start]).toEqual([n, end + 1000]);
    }
    // Season numbers are made usable instead of refused: zero, negatives and text become 1, and
    // 2.9 loses its fraction and becomes 2.
    expect([0, -5, 'x', 2.9].map((n) => seasonRecord(n).n)).toEqual([1, 1, 1, 2]);
    // The colours repeat, so season 9 gets the very same object as season 1.
    expect(seasonColors(9)).toBe(seasonColors(1));
  });

  test.each([1, 25, 250])('what season %i brings can be worn, and is listed for its owner', (n) => {
    for (const tier of ['camp', 'pod', 'top']) {
      const { kind = 'paint', id = '', item = '' } = seasonReward(n, tier)?.look ?? {};
      expect(lookFrom({ [kind]: id })[kind]).toBe(id);
      expect(parseSeasonLook(id)).toEqual({ tier, n, kind });
      // Both kinds are asked for the same owned items, and only the last look of each list is
      // taken. The reward must come last in the list of its own kind and must not be last in the
      // other, which leaves exactly one match; the tag owned beside it must not take that place.
      const listed = (['paint', 'neon'] as const).flatMap(
        (each) => eventLooks(each, [item, 'tag:camps1']).at(-1)?.item,
      );
      expect(listed.filter((each) => each === item)).toEqual([item]);
    }
  });

  test('no other id is taken for a reward', () => {
    // Near misses of a valid id: a number too large, a zero, a leading zero, and a name that plain
    // objects inherit. Season 250 is accepted by the test above, so 1000 lies beyond the limit.
    const ids = ['podio_s1000', 'camp_s0', 'camp_s01', 'constructor'];
    expect([...ids.map(parseSeasonLook), seasonReward(3, 'gold')]).toEqual(Array(5).fill(null));
    // A valid reward id still counts only in its own kind: the champion's paint is no neon and the
    // top 10 neon is no paint, so both fields fall back to their defaults.
    expect([lookFrom({ neon: 'camp_s1' }).neon, lookFrom({ paint: 'top10_s1' }).paint]).toEqual(['purple', 'black']);
  });

  test('the prize table names the season', () => {
    // The paint, neon and tag carry the season number, while the balaclavas do not. Second and
    // third place share a row, so its last entry has to say which balaclava goes to whom.
    expect(seasonPrizeTable(7).map(({ items }) => items)).toEqual([
      ['Pintura Campeão S7', 'Tag CAMPEÃO S7', 'Balaclava Campeão (ouro)'],
      ['Pintura Pódio S7', 'Tag PÓDIO S7', 'Balaclava Vice (prata) (2º) ou Balaclava Pódio (bronze e brasa) (3º)'],
      ['Neon Top 10 S7', 'Tag TOP 10 S7'],
    ]);
  });
});
