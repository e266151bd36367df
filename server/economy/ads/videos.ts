// Rewarded videos. Each has a nonce that the ad network hands back to this server once the video has been watched to its
// end. It then counts once, for the account that asked for it. Whoever has bought the ads away skips the video, not the
// limit of the day.
import type { BackEnd } from '../../BackEnd';
import { defineReasons, type Reason, refuse } from '../../http/reasons';
import { NO_ADS_ITEM } from '../../shop/moneyList';
import { switchOn } from '../../status/switches';
import { DAY_MS, dayStart } from '../../time/calendar';
import { owns } from '../../wallet/items';
import { earn, type Why } from '../../wallet/ledger';

/** A spin of the wheel, or a cone; and a container that opens at once. */
export const PLACEMENTS = ['giro', 'container_open'] as const;
export type Placement = (typeof PLACEMENTS)[number];

/** Merit gives one cone a day, where the wheel gives its spins. */
const A_DAY = { cones: 1, spins: 10, containers: 2 } as const;
const KEPT_MS = 7 * DAY_MS;
const NONCE_LENGTH = 24;

// The game tells these apart by their words: "confirmado" keeps a video that was watched, "vídeo" offers another one.
const reason = defineReasons({
  'ads.off': 'Não há vídeo disponível agora.',
  'ads.limit': 'O limite de hoje já foi usado. Amanhã tem mais.',
  'ads.unconfirmed': 'O vídeo ainda não foi confirmado. Tente de novo em alguns segundos.',
  'ads.used': 'Este vídeo já foi usado.',
  'ads.noSkip': 'Só quem comprou Sem anúncios recebe sem assistir ao vídeo.',
});

interface Video {
  nonce: string;
  accountId: number;
  placement: Placement;
  verifiedAt: number | null;
  spentAt: number | null;
  why: Why | null;
}

/** Only a stand-in plays the ad network. */
export const videosOn = ({ settings }: BackEnd) => settings.standIns;
export const isPhoneApp = (userAgent: string) => userAgent.includes('CorvenaApp');
export const isIphoneApp = (userAgent: string) => userAgent.includes('CorvenaIOS');

export function hasNoAds(backEnd: BackEnd, accountId: number): boolean {
  return owns(backEnd, accountId, NO_ADS_ITEM);
}

/** The fields of the user record. */
export function adFields(backEnd: BackEnd, accountId: number) {
  return { noAds: hasNoAds(backEnd, accountId), adsToday: usedToday(backEnd, accountId, 'giro') };
}

function usedToday({ store, clock }: BackEnd, accountId: number, placement: Placement): number {
  const midnight = dayStart(clock.now());
  return store.count`
    SELECT COUNT(*) FROM ad_uses
    WHERE account_id = ${accountId} AND placement = ${placement} AND spent_at >= ${midnight}`;
}

/** How many videos may count today, and how many of them are left. */
export function videoAllowance(backEnd: BackEnd, accountId: number, placement: Placement) {
  const perDay =
    placement === 'container_open' ? A_DAY.containers : switchOn(backEnd, 'merito') ? A_DAY.cones : A_DAY.spins;
  return { perDay, left: Math.max(0, perDay - usedToday(backEnd, accountId, placement)) };
}

function checkLimit(backEnd: BackEnd, accountId: number, placement: Placement): void {
  if (videoAllowance(backEnd, accountId, placement).left === 0) throw refuse(reason('ads.limit'), { status: 409 });
}

/** Answers the nonce that goes with the video. */
export function startVideo(backEnd: BackEnd, accountId: number, placement: Placement): string {
  if (!videosOn(backEnd)) throw refuse(reason('ads.off'));
  checkLimit(backEnd, accountId, placement);
  const nonce = backEnd.random.hex(NONCE_LENGTH);
  backEnd.store.insert('ad_uses', { nonce, accountId, placement, at: backEnd.clock.now() });
  return nonce;
}

function videoOf({ store }: BackEnd, nonce: string): Video | undefined {
  return store.get`SELECT * FROM ad_uses WHERE nonce = ${nonce}`;
}

function spend({ store, clock }: BackEnd, nonce: string, why: Why): void {
  store.run`UPDATE ad_uses SET spent_at = ${clock.now()}, why = ${why} WHERE nonce = ${nonce}`;
}

/** The ad network's word that the video was watched. A spin comes with it; a container is claimed by the player. */
export function confirmVideo(backEnd: BackEnd, nonce: string): void {
  const video = videoOf(backEnd, nonce);
  if (!video || video.verifiedAt !== null) return;
  const { accountId, placement } = video;
  backEnd.store.run`UPDATE ad_uses SET verified_at = ${backEnd.clock.now()} WHERE nonce = ${nonce}`;
  if (placement === 'giro' && videoAllowance(backEnd, accountId, placement).left > 0)
    paySpin(backEnd, accountId, nonce);
}

function paySpin(backEnd: BackEnd, accountId: number, nonce: string): void {
  const why = `video:${nonce}` as const;
  earn(backEnd, accountId, 'tickets', 1, why);
  spend(backEnd, nonce, why);
}

/** What has become of a video: confirmed by the network, and paid out where that needs no further act. */
export function videoStatus(backEnd: BackEnd, accountId: number, nonce: string) {
  const video = videoOf(backEnd, nonce);
  const verified = video?.accountId === accountId && video.verifiedAt !== null;
  const granted = verified && video.placement === 'giro' && video.spentAt !== null;
  const isTooMany = verified && video.spentAt === null && !videoAllowance(backEnd, accountId, video.placement).left;
  return { verified, granted, refusal: isTooMany ? reason('ads.limit') : (null as Reason | null) };
}

/** Spends a watched video. One that was spent on the very same thing is asked for again after a lost answer. */
export function useVideo(backEnd: BackEnd, accountId: number, placement: Placement, nonce: string, why: Why): void {
  const video = videoOf(backEnd, nonce);
  if (video?.accountId !== accountId || video.placement !== placement) throw refuse(reason('ads.used'));
  if (video.spentAt !== null && video.why === why) return;
  if (video.spentAt !== null) throw refuse(reason('ads.used'));
  if (video.verifiedAt === null) throw refuse(reason('ads.unconfirmed'), { status: 409 });
  checkLimit(backEnd, accountId, placement);
  spend(backEnd, nonce, why);
}

/** Spends a video that a player without ads need not watch. */
export function skipVideo(
  backEnd: BackEnd,
  { accountId, userAgent }: { accountId: number; userAgent: string },
  placement: Placement,
  why: Why,
): void {
  if (!hasNoAds(backEnd, accountId) || isIphoneApp(userAgent)) throw refuse(reason('ads.noSkip'), { status: 403 });
  checkLimit(backEnd, accountId, placement);
  const at = backEnd.clock.now();
  const nonce = backEnd.random.hex(NONCE_LENGTH);
  backEnd.store.insert('ad_uses', { nonce, accountId, placement, at, spentAt: at, why });
}

export function forgetOldVideos({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM ad_uses WHERE at < ${clock.now() - KEPT_MS}`;
}
