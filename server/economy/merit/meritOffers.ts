// The prizes that cones are traded for, and whether a player may have each one now.
import { numbered } from '@/base/numberedText';
import { PACK_MODELS } from '@/cars/catalogue/modelIds';
import { itemId } from '@/cars/owned/ownedItems';
import { MERIT_MONTH, type MeritItem, type MeritState } from '@/economy/spin/spinRecords';
import type { BackEnd } from '../../BackEnd';
import { runsSince } from '../../runs/runLog';
import { itemHeld } from '../../shop/catalogue';
import { missingExclusives } from '../../shop/goods';
import { nameOfItem } from '../../shop/itemNames';
import { DAY_MS, weekStart } from '../../time/calendar';
import { ownedItems } from '../../wallet/items';
import { walletOf } from '../../wallet/ledger';

interface MeritOffer {
  id: string;
  name: string;
  desc: string;
  cost: number;
  /** What must have been driven in the last `MERIT_MONTH`. */
  runs: number;
  km: number;
  per: 'week' | 'month';
  max: number;
  gold?: number;
  vipDays?: number;
  /** The items to choose from that the player does not have yet. */
  choices?(owned: readonly string[]): string[];
}

const missingPackCars = (owned: readonly string[]) =>
  Object.values(PACK_MODELS)
    .flat()
    .map((model) => itemId('car', model))
    .filter((item) => !itemHeld(item, owned));

const missingRubies = (owned: readonly string[]) => missingExclusives(owned, 'red').map((car) => itemId('x', car));

const ofGold = (gold: number) => ({ name: numbered('{n} de ouro', gold), gold });
const ofVip = (vipDays: number) => ({ name: numbered('VIP por {n} dias', vipDays), vipDays });

export const MERIT_OFFERS: readonly MeritOffer[] = [
  {
    id: 'ouro',
    ...ofGold(2000),
    desc: 'Cai na hora no seu saldo.',
    cost: 3,
    runs: 5,
    km: 10,
    per: 'week',
    max: 2,
  },
  {
    id: 'vip',
    ...ofVip(3),
    desc: 'Visual liberado e nome dourado. Soma com o VIP que você já tem.',
    cost: 5,
    runs: 10,
    km: 25,
    per: 'week',
    max: 1,
  },
  {
    id: 'carro',
    name: 'Carro de um pacote',
    desc: 'Você escolhe qual, e ele é seu para sempre.',
    cost: 12,
    runs: 30,
    km: 100,
    per: 'month',
    max: 1,
    choices: missingPackCars,
  },
  {
    id: 'rubi',
    name: 'Carro exclusivo Rubi',
    desc: 'Você escolhe qual, e ele é seu para sempre.',
    cost: 25,
    runs: 60,
    km: 250,
    per: 'month',
    max: 1,
    choices: missingRubies,
  },
];

const MONTH_MS = MERIT_MONTH.days * DAY_MS;
const ofMonth = (phrase: string) => numbered(phrase, MERIT_MONTH.days);
/** Shorter runs are no merit. */
const LEAST_METRES = 1000;

/** How cones are earned. */
const CONE_RULES = [
  'Diária: no 7º dia seguido.',
  'Missões do dia: quando as três estão feitas.',
  'Desafio do dia: para os dez que vão mais longe.',
  'Convites: para você e para o amigo, depois das primeiras corridas dele.',
  'Correio: nas cartas e nos presentes da equipe.',
  'Cones não se compram.',
];

/** The game knows these sentences by their words. */
const WHY = {
  all: 'Você já tem todos.',
  merit: 'Falta mérito.',
  week: 'Limite desta semana atingido.',
  month: ofMonth('Limite de {n} dias atingido.'),
} as const;
const missingCones = (left: number) => (left === 1 ? 'Falta 1 cone.' : `Faltam ${left} cones.`);

function usedOf({ store, clock }: BackEnd, accountId: number, { id, per }: MeritOffer): number {
  const since = per === 'week' ? weekStart(clock.now()) : clock.now() - MONTH_MS;
  return store.count`
    SELECT COUNT(*) FROM merit_trades WHERE account_id = ${accountId} AND prize = ${id} AND at >= ${since}`;
}

export function noteTrade({ store, clock }: BackEnd, accountId: number, prize: string, pick: string): void {
  store.insert('merit_trades', { accountId, prize, pick, at: clock.now() });
}

export function meritState(backEnd: BackEnd, accountId: number): MeritState {
  const { tickets } = walletOf(backEnd, accountId);
  const owned = ownedItems(backEnd, accountId);
  const stats = runsSince(backEnd, accountId, backEnd.clock.now() - MONTH_MS, LEAST_METRES);

  const items = MERIT_OFFERS.map((offer): MeritItem => {
    const { id, name, desc, cost, per, max, choices } = offer;
    const options = choices?.(owned).map((item) => ({ id: item, name: nameOfItem(item) }));
    const used = usedOf(backEnd, accountId, offer);
    const reqs = [
      { k: 'runs', label: ofMonth('Corridas nos últimos {n} dias'), need: offer.runs, have: stats.runs },
      { k: 'km', label: ofMonth('Quilômetros nos últimos {n} dias'), need: offer.km, have: stats.km },
    ].map((req) => ({ ...req, ok: req.have >= req.need }));
    const why =
      (options?.length === 0 && WHY.all) ||
      (used >= max && WHY[per]) ||
      (reqs.some(({ ok }) => !ok) && WHY.merit) ||
      (tickets < cost && missingCones(cost - tickets)) ||
      undefined;
    return { id, name, desc, cost, ok: !why, why, reqs, per, used, max, options };
  });
  return { tickets, stats, items, rules: CONE_RULES };
}
