/** What a streamer's game asks of the server beside the session's socket: the way in, the pairing and the end. */
import type { AccountClient } from '@/account/AccountClient';
import { call } from '@/account/client/serverCall';

/** Whether the mode is unlocked, by whom, and the session if there is one. */
export function streamerStanding(account: AccountClient) {
  return call(account, 'GET /api/streamer');
}

/** Opens the session if there is none. */
export function newPairingCode(account: AccountClient) {
  return call(account, 'POST /api/streamer/code');
}

export function unpairBridge(account: AccountClient) {
  return call(account, 'POST /api/streamer/close', { what: 'bridge' });
}

export function endStream(account: AccountClient) {
  return call(account, 'POST /api/streamer/close', { what: 'session' });
}

/** Answers the address at which the streamer allows it. */
export function startFollowerCheck(account: AccountClient) {
  return call(account, 'POST /api/streamer/tiktok');
}

export function unlinkFollowers(account: AccountClient) {
  return call(account, 'POST /api/streamer/tiktok/unlink');
}
