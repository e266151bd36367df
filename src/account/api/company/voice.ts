/** How this game's voice chat reaches the other players' games. */
import type { AccountClient } from '@/account/AccountClient';
import { call } from '@/account/client/serverCall';

/** Null when the server cannot be asked. */
export async function iceServers(account: AccountClient): Promise<RTCIceServer[] | null> {
  const reply = await call(account, 'GET /api/turn');
  return reply.ok ? reply.iceServers : null;
}
