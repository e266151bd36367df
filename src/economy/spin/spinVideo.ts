/** A rewarded video for one more cone or spin, and what is said about it afterwards. */
import type { AccountClient } from '@/account/AccountClient';
import { adReward } from '@/account/api/money/economy';
import type { Markup } from '@/base/dom/html';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { showRewarded } from '../ads/rewardedAds';

/** The keys of what differs between a cone and a spin. */
export interface VideoWords {
  plus: TextKey;
  fail: TextKey;
  pending: TextKey;
  dismissed: TextKey;
}

export async function watchVideo(account: AccountClient, words: VideoWords): Promise<Markup | string> {
  const video = await showRewarded('giro');
  if (video.ok) {
    const reply = video.serverGranted ? { ok: true, error: '' } : await adReward(account);
    return reply.ok ? trHtml(words.plus) : reply.error || tr(words.fail);
  }
  const { reason, message } = video;
  if (reason === 'pending' || reason === 'dismissed') return tr(words[reason]);
  return reason === 'limit' || reason === 'login' ? message || tr(words.fail) : tr('giro.adNone');
}
