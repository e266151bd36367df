// Asks the provider where a streamer is at home how many follow them. The streamer has just allowed it there, and brings
// the code that proves it; neither the page nor the game sees what the code opens.
import { asRecord, isFiniteNumber } from '@/base/fields';
import type { BackEnd } from '../../BackEnd';
import { STAND_IN_SIGN_IN, standInChannel } from '../../standIns/followerSignIn';
import { SECOND_MS } from '../../time/calendar';
import type { Channel } from './streamers';

const PATIENCE_MS = 10 * SECOND_MS;
const SCOPE = 'user.info.basic,user.info.stats';

export function canCheckFollowers({ settings: { standIns, followerCheck } }: BackEnd): boolean {
  return standIns || Object.values(followerCheck).every(Boolean);
}

/** Where the streamer allows it. */
export function signInAddress({ settings: { standIns, followerCheck } }: BackEnd, state: string): string {
  if (standIns) return `${STAND_IN_SIGN_IN}?${new URLSearchParams({ state })}`;
  const url = new URL(followerCheck.signInUrl);
  url.search = new URLSearchParams({
    client_key: followerCheck.clientKey,
    scope: SCOPE,
    response_type: 'code',
    redirect_uri: followerCheck.returnUrl,
    state,
  }).toString();
  return url.href;
}

/** Null when the provider does not accept the code, or cannot be reached. */
export async function channelOf(
  { settings: { standIns, followerCheck } }: BackEnd,
  code: string,
): Promise<Channel | null> {
  if (standIns) return standInChannel(code);
  const { clientKey, clientSecret, apiUrl, returnUrl } = followerCheck;
  const form = new URLSearchParams({
    client_key: clientKey,
    client_secret: clientSecret,
    code,
    grant_type: 'authorization_code',
    redirect_uri: returnUrl,
  });
  const { access_token: token } = await ask(new URL('/v2/oauth/token/', apiUrl), { method: 'POST', body: form });
  if (typeof token !== 'string') return null;
  const headers = { Authorization: `Bearer ${token}` };
  const answer = await ask(new URL('/v2/user/info/?fields=open_id,follower_count', apiUrl), { headers });
  const { open_id: id, follower_count: followers } = asRecord(asRecord(answer.data).user);
  return typeof id === 'string' && id ? { id, followers: isFiniteNumber(followers) ? followers : null } : null;
}

async function ask(url: URL, request: RequestInit) {
  try {
    const response = await fetch(url, { ...request, signal: AbortSignal.timeout(PATIENCE_MS) });
    return asRecord(await response.json());
  } catch {
    return asRecord(null);
  }
}
