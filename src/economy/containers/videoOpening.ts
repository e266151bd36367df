/**
 * Opens a container at once for a watched video, or without one for a player who bought the ads away. A video that the
 * server has not confirmed yet is remembered, so that nobody has to watch it twice.
 */
import type { AccountClient } from '@/account/AccountClient';
import { containerAct } from '@/account/api/money/economy';
import { html, type Markup } from '@/base/dom/html';
import { type RewardedResult, rewardedAvailable, showRewarded } from '@/economy/ads/rewardedAds';
import { icon } from '@/shell/look/icon';
import { srvOriginal } from '@/shell/text/serverTexts';
import { tr } from '@/shell/text/texts';
import type { ContainerAdConfig, ContainerRecord } from './containerRecords';

const PLACEMENT = 'container_open';
const PENDING_MS = 120_000;

type ContainerReply = Awaited<ReturnType<typeof containerAct>>;

/** Both are absent when the video said it all, or nothing came of it. */
export interface AdOpening {
  reply?: ContainerReply;
  message?: string;
}

/** A watched video that was not redeemed yet. It opens whichever container is tapped next. */
let pending: { nonce: string; at: number; player: string } | null = null;

export function adButtonHtml(
  cxAd: ContainerAdConfig | null,
  { id, state }: ContainerRecord,
  speedUpAd: boolean,
): Markup | false {
  const hasVideo = rewardedAvailable(PLACEMENT);
  if (!cxAd) return speedUpAd && hasVideo && buttonHtml(id, 'play', tr('cx.ad.legacy'));
  if (cxAd.ios || state === 'ready' || (!cxAd.skip && !hasVideo)) return false;
  const day = tr('cx.ad.today', { v: `${cxAd.perDay - cxAd.left}/${cxAd.perDay}` });
  if (cxAd.left <= 0) return buttonHtml(id, 'play', tr('cx.ad.openNow'), tr('cx.ad.limit', { day }), true);
  if (cxAd.skip) return buttonHtml(id, 'bolt', tr('cx.ad.openNow'), `${tr('cx.ad.noAds')} · ${day}`);
  return buttonHtml(id, 'play', tr('cx.ad.openNowAd'), `${tr('cx.ad.optional')} · ${day}`);
}

function buttonHtml(id: string, symbol: string, label: string, note?: string, disabled = false): Markup {
  return html`<button type="button" class="ghost cx-video" id="cx-ad-${id}" data-act="ad" ${disabled && 'disabled'}>${icon(symbol)}<span>${label}${note && html`<small>${note}</small>`}</span></button>`;
}

export async function adOpenFlow(
  account: AccountClient,
  cxAd: ContainerAdConfig | null,
  id: string,
  speedUpAd: boolean,
): Promise<AdOpening> {
  if (!cxAd) return speedUpAd ? speedByVideo(account, id) : {};
  if (cxAd.skip) return outcome(await containerAct(account, { act: 'adopen', id, skip: true }));
  return (await openWithPending(account, id)) ?? openByNewVideo(account, id);
}

async function speedByVideo(account: AccountClient, id: string): Promise<AdOpening> {
  const video = await showRewarded(PLACEMENT);
  if (!video.ok) return {};
  return { reply: await containerAct(account, { act: 'speedad', id, nonce: video.nonce }) };
}

function outcome(reply: ContainerReply): AdOpening {
  return reply.ok ? { reply } : { message: reply.error || tr('cx.ad.cant') };
}

function remember(account: AccountClient, nonce: string): void {
  pending = { nonce, at: Date.now(), player: account.playerKey };
}

/** Null when there is no such video, or it is worth nothing any more: then a new one is due. */
async function openWithPending(account: AccountClient, id: string): Promise<AdOpening | null> {
  if (pending && (Date.now() - pending.at > PENDING_MS || pending.player !== account.playerKey)) pending = null;
  if (!pending) return null;
  const reply = await containerAct(account, { act: 'adopen', id, nonce: pending.nonce });
  const said = reply.ok ? '' : srvOriginal(reply.error);
  if (reply.net || said.includes('confirmado')) return outcome(reply);
  pending = null;
  return reply.ok || (said && !/vídeo|anúncio/i.test(said)) ? outcome(reply) : null;
}

async function openByNewVideo(account: AccountClient, id: string): Promise<AdOpening> {
  const video = await showRewarded(PLACEMENT);
  if (!video.ok) return { message: failureText(account, video) };
  if (!video.nonce) return { message: tr('cx.ad.noVideo') };
  const reply = await containerAct(account, { act: 'adopen', id, nonce: video.nonce });
  // The player has done their part: without a connection the video must not be lost.
  if (reply.net) remember(account, video.nonce);
  return outcome(reply);
}

function failureText(account: AccountClient, { reason, message, nonce }: RewardedResult & { ok: false }) {
  switch (reason) {
    case 'dismissed':
      return tr('cx.ad.dismissed');
    case 'pending':
      if (nonce) remember(account, nonce);
      return tr('cx.ad.pending');
    case 'limit':
    case 'login':
      return message || tr('cx.ad.cant');
    case 'busy':
      return undefined;
    default:
      return tr('cx.ad.noVideo');
  }
}
