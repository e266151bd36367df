/**
 * Winning and trading: containers, the trunk, the warehouse, rewarded videos, the players' market, gifts, merit prizes
 * and the wheel.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ReplyOf } from '@/account/accountUser';
import { deviceId } from '@/account/client/deviceId';
import { lacksRoute } from '@/account/client/missingRoute';
import { call, REPLY_FEATURES } from '@/account/client/serverCall';
import { request } from '@/account/client/session';
import { withNonce } from '@/account/client/withNonce';
import type { GiftList } from '@/economy/gifts/giftRecords';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'conta.marketSoon': 'O Mercado chega na próxima atualização. Volte daqui a pouco!' });

export type ContainerAct = BodyOf<'POST /api/containers'>;
export type GalpaoAct = BodyOf<'POST /api/mercado'>;
type Placement = BodyOf<'POST /api/ads/start'>['placement'];

export function containersState(account: AccountClient) {
  return request(account, 'GET /api/containers');
}

/** After a lost answer the same act may be sent again: a container is hurried and opened once. */
export function containerAct(account: AccountClient, act: ContainerAct) {
  return request(account, 'POST /api/containers', act);
}

export function trunkInstall(account: AccountClient, id: string, car: string) {
  return request(account, 'POST /api/portamalas', { act: 'install', id, car });
}

export function galpaoAct(account: AccountClient, act: GalpaoAct) {
  return request(account, 'POST /api/mercado', act);
}

/** Answers the nonce that goes with one video. */
export function adStart(account: AccountClient, placement: Placement) {
  return request(account, 'POST /api/ads/start', { placement });
}

/** Whether the video has been confirmed, and its reward has come. */
export function adStatus(account: AccountClient, nonce: string) {
  return request(account, 'POST /api/ads/status', { nonce });
}

/** The reward without the video, for whoever has bought the ads away. */
export function adSkip(account: AccountClient, placement: BodyOf<'POST /api/ads/skip'>['placement']) {
  return request(account, 'POST /api/ads/skip', { placement });
}

/** For videos that nobody can confirm. The server grants none of them. */
export function adReward(account: AccountClient) {
  return request(account, 'POST /api/ads/reward');
}

export type MarketAct = BodyOf<'POST /api/market'>;

type MarketReply = ReplyOf<'POST /api/market'>;

/** Each act answers its own part of it; a refused purchase may still tell `forMe`, the price as it is now. */
export interface MarketAnswer extends Omit<MarketReply, 'missing' | 'user'> {
  ok: boolean;
  error?: string;
  net?: boolean;
  /** This server has no market. */
  missing: boolean;
  /** The names of what the seller must own first. */
  lacking?: string[];
}

/** A build that is listed again after a lost answer is listed, and paid for, once. */
export async function market(account: AccountClient, act: MarketAct): Promise<MarketAnswer> {
  const send = (nonce?: string) =>
    request(account, 'POST /api/market', { ...act, ...(nonce && { nonce }), currency: 'gems', dev: deviceId() });
  const reply = await (act.act === 'sell' ? withNonce(account, JSON.stringify(act), send) : send());
  if (lacksRoute(reply)) return { ok: false, missing: true, error: tr('conta.marketSoon') };
  const { missing, ...answer } = reply as Partial<MarketReply> & Pick<MarketAnswer, 'ok' | 'error' | 'net'>;
  return { ...answer, missing: false, ...(Array.isArray(missing) && { lacking: missing }) };
}

export type GiftAct = BodyOf<'POST /api/gift'>;

/** Null when there is no telling. */
export async function giftList(account: AccountClient): Promise<GiftList | null> {
  const reply = await request(account, 'POST /api/gift', { act: 'list' });
  if (!reply.ok || !reply.limits) return null;
  const { items = [], limits } = reply;
  return { in: reply.in ?? [], out: reply.out ?? [], items, limits };
}

export function giftAct(account: AccountClient, act: GiftAct) {
  return request(account, 'POST /api/gift', { ...act, ft: REPLY_FEATURES });
}

export function merit(account: AccountClient) {
  return request(account, 'GET /api/merito');
}

/** A trade that is asked for again after a lost answer is done, and paid for, once. */
export function meritRedeem(account: AccountClient, id: string, pick: string) {
  return withNonce(account, `merit ${id} ${pick}`, (nonce) =>
    request(account, 'POST /api/merito', { id, pick, nonce }),
  );
}

export type SpinCount = NonNullable<BodyOf<'POST /api/spin'>['count']>;

/** Spins that are asked for again after a lost answer are those that were drawn. */
export function spin(account: AccountClient, count: SpinCount = 1) {
  return withNonce(account, `spin ${count}`, (nonce) =>
    request(account, 'POST /api/spin', { pay: 'ticket', count, nonce }),
  );
}

export type EarnGuide = ReplyOf<'GET /api/earn'>;
export type EarnWay = EarnGuide['gold'][number];

/** Every way to earn gold and gems; null when there is no telling. */
export async function earnGuide(account: AccountClient): Promise<EarnGuide | null> {
  const reply = await call(account, 'GET /api/earn', undefined, { token: null });
  return reply.ok ? reply : null;
}
