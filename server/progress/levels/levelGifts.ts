// What each level gives. The cars are not given: they open for whoever has reached the level (`garage/levelCars.ts`).
import { LEVEL_TAGS } from '@/account/tags/levelTags';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { itemId } from '@/cars/owned/ownedItems';
import type { LevelGift, LevelRarity } from '@/progress/levels/levelRecords';
import { avatarPiece } from '@/social/avatar/avatarPieces';
import { carsOfLevel } from '../../garage/levelCars';
import type { Reward } from '../../wallet/rewards';

export const GOLD_A_LEVEL = 50;
const BOOST = { everyLevels: 5, minutes: 30 } as const;

const LOOKS: Readonly<Record<number, string>> = {
  10: 'paint:lv_asfalto',
  15: 'neon:lv_poste',
  20: 'av:lv_bone_neon',
  30: 'paint:lv_farol',
  40: 'av:lv_moletom_raio',
  45: 'neon:lv_madrugada',
  60: 'paint:lv_lua',
  75: 'av:lv_jaqueta_noite',
  90: 'paint:lv_neblina',
  120: 'paint:lv_cobre',
  150: 'neon:lv_aurora',
  175: 'paint:lv_obsidiana',
  225: 'av:lv_tenis_ouro',
  250: 'paint:lv_safira',
  275: 'neon:lv_vulcao',
  350: 'paint:lv_realeza',
  450: 'paint:lv_eclipse',
  475: 'av:lv_terno_corvena',
  550: 'neon:lv_cometa',
  650: 'paint:lv_supernova',
  750: 'av:lv_jaqueta_cromo',
  850: 'neon:lv_horizonte',
  999: 'paint:lv_infinito',
};

/** Of a level that gives more than gold and a boost: the rarest whose first level has come. */
const RARITIES: readonly [from: number, LevelRarity][] = [
  [700, 'm'],
  [300, 'l'],
  [100, 'e'],
  [0, 'r'],
];

function lookGift(item: string): LevelGift[] {
  const [kind, id] = item.split(':');
  if (kind === 'av') {
    const piece = avatarPiece(id);
    return piece ? [{ k: 'av', id, name: piece.name, hex: piece.color }] : [];
  }
  const entry = kind === 'paint' ? eventPaint(id) : eventNeon(id);
  return entry ? [{ k: kind === 'paint' ? 'paint' : 'neon', id, name: entry.name, hex: entry.hex }] : [];
}

/** The rare ones first. */
export function giftsOf(level: number, withCars: boolean): LevelGift[] {
  const tag = `lv${level}`;
  const cars = withCars ? carsOfLevel(level) : [];
  return [
    ...cars.map((id): LevelGift => ({ k: 'car', id, name: CAR_SPECS[id].name })),
    ...(LOOKS[level] ? lookGift(LOOKS[level]) : []),
    ...(Object.hasOwn(LEVEL_TAGS, tag) ? [{ k: 'tag', id: tag, name: LEVEL_TAGS[tag].label } as const] : []),
    ...(boostMinutes(level) > 0 ? [{ k: 'x2', min: boostMinutes(level) } as const] : []),
    { k: 'gold', n: GOLD_A_LEVEL },
  ];
}

export function rarityOf(level: number, gifts: readonly LevelGift[]): LevelRarity {
  if (gifts.every(({ k }) => k === 'gold' || k === 'x2')) return 'c';
  return RARITIES.find(([from]) => level >= from)?.[1] ?? 'r';
}

export const boostMinutes = (level: number): number => (level % BOOST.everyLevels === 0 ? BOOST.minutes : 0);

/** What reaches the account's items and wallet. Levels for old runs bring their items only. */
export function levelReward(level: number, forOldRuns: boolean): Reward {
  const items = giftsOf(level, false).flatMap((gift) => ('id' in gift ? [itemId(gift.k, gift.id)] : []));
  return { items, gold: forOldRuns ? 0 : GOLD_A_LEVEL };
}
