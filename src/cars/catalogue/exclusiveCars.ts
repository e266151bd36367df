/**
 * The cars that cannot simply be bought: gold, ruby, ranked and pass editions of base cars, the hypercars and the
 * secret one. An edition borrows shape, factory parts and engine from its base car and wears a fixed paint.
 */

export interface ExclusiveCar {
  readonly id: string;
  /** The car this is an edition of; the hypercars are cars of their own. */
  readonly base?: string;
  /** Follows the base car's name. */
  readonly suffix?: string;
  /** The edition's fixed paint. */
  readonly paint?: string;
  readonly rarity: 'épico' | 'lendário' | 'mítico' | 'secreto';
  readonly hyper?: boolean;
  readonly secret?: boolean;
  readonly ranked?: boolean;
  readonly pass?: boolean;
}

export type ExclusiveTier = 'secret' | 'hyper' | 'gold' | 'red';

export const SECRET_CAR_ID = 'fantasma';

const GOLD = { suffix: 'Ouro', paint: 'excl-gold', rarity: 'lendário' } as const;
const RUBY = { suffix: 'Rubi', paint: 'excl-red', rarity: 'épico' } as const;
const HYPER = { rarity: 'mítico', hyper: true } as const;
const RANKED = { rarity: 'lendário', ranked: true } as const;
const PASS = { rarity: 'lendário', pass: true } as const;

export const EXCLUSIVE_CARS: readonly ExclusiveCar[] = [
  { id: 'aero_ouro', base: 'aero', ...GOLD },
  { id: 'fulmine_ouro', base: 'fulmine', ...GOLD },
  { id: 'kaze_rubi', base: 'kaze', ...RUBY },
  { id: 'ryu_rubi', base: 'ryu', ...RUBY },
  { id: 'stallion_rubi', base: 'stallion', ...RUBY },
  { id: 'tubarao_rubi', base: 'tubarao', ...RUBY },
  { id: 'hiperion', ...HYPER },
  { id: 'sarthe', ...HYPER },
  { id: 'furia', ...HYPER },
  { id: 'quaranta', ...HYPER },
  { id: SECRET_CAR_ID, rarity: 'secreto', hyper: true, secret: true },
  { id: 'rk_s1_mestre', base: 'kaze', suffix: 'Mestre S1', paint: 'rkc-mestre', ...RANKED },
  { id: 'rk_s1_gm', base: 'ryu', suffix: 'Grão-Mestre S1', paint: 'rkc-gm', ...RANKED },
  { id: 'rk_s1_chall', base: 'aero', suffix: 'Challenger S1', paint: 'rkc-chall', ...RANKED },
  { id: 'ps_s1_neon', base: 'stallion', suffix: 'Noite Neon', paint: 'rkc-neon', ...PASS },
  { id: 'ps_s2_vento', base: 'vento', suffix: 'Passe S2', paint: 'rkc-vento', ...PASS },
];

export const EXCLUSIVE_IDS: readonly string[] = EXCLUSIVE_CARS.map((car) => car.id);

const CARS_BY_ID = new Map(EXCLUSIVE_CARS.map((car) => [car.id, car]));

export function exclusiveVariant(id: string): ExclusiveCar | null {
  return CARS_BY_ID.get(id) ?? null;
}

/** The base car of an edition; any other model is its own base. */
export function baseModel(id: string): string {
  return exclusiveVariant(id)?.base ?? id;
}

/** So often the secret car passes through another one. */
export const SECRET_POWER = { everySeconds: 30 } as const;

export function isSecretCar(id: string): boolean {
  return id === SECRET_CAR_ID;
}

export function isRankedOrPass(id: string): boolean {
  const car = exclusiveVariant(id);
  return Boolean(car?.ranked || car?.pass);
}

export function exclusiveTier(id: string): ExclusiveTier | null {
  const car = exclusiveVariant(id);
  if (!car) return null;
  if (car.secret) return 'secret';
  if (car.hyper) return 'hyper';
  return isRankedOrPass(id) || car.paint === GOLD.paint ? 'gold' : 'red';
}

/** The exclusives that a list of cars may show: the secret car and the prizes stay hidden until they are won. */
export function visibleExclusiveIds(owned: readonly string[]): string[] {
  return EXCLUSIVE_IDS.filter((id) => !(isSecretCar(id) || isRankedOrPass(id)) || owned.includes(`x:${id}`));
}
