/** The RAINBOW collection is sold by the server's clock. */
import { setServerClock } from '@/cars/owned/rainbowSale';
import type { AccountClient } from '../AccountClient';
import { request } from '../client/session';

export async function loadRainbow(account: AccountClient): Promise<void> {
  const reply = await request(account, 'GET /api/rainbow');
  if (reply.ok) setServerClock(reply.rainbow?.now);
}
