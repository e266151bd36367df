/** Tells the server of the starter car that was chosen on this device, once there is an account to hold it. */
import { loadLook, rememberedWhole } from '@/cars/look/lookStore';
import { patchStarter, readStarter } from '@/cars/owned/starterCar';
import { basicItemsOf } from '@/cars/parts/basicPartItems';
import type { AccountClient } from '../AccountClient';
import type { ServerResult } from '../accountUser';
import { call } from './serverCall';

/** Longer than any request lives, so that there is never a second one under way. */
const CLAIM_AGAIN_MS = 60_000;

/** The basic parts on the first car. The player may have gone on to another since. */
function partsOn(model: string): string[] {
  const look = loadLook();
  return basicItemsOf((look.model === model ? look : rememberedWhole(model)) ?? {});
}

/** What the server answered, if it was asked: the user record then has the starter in it. */
export async function sendStarterClaim(account: AccountClient): Promise<ServerResult<'POST /api/starter'> | null> {
  const choice = readStarter();
  const { user, playerKey: by } = account;
  if (!user || !choice || (choice.claim && choice.by === by)) return null;
  if (user.starter) {
    patchStarter({ claim: 'ok', by });
    return null;
  }
  if (performance.now() - account.starterAt < CLAIM_AGAIN_MS) return null;
  account.starterAt = performance.now();
  const { model } = choice;
  const reply = await call(account, 'POST /api/starter', { model, parts: partsOn(model) });
  if (reply.ok) patchStarter({ claim: 'ok', by });
  else if (reply.notNew === true) patchStarter({ claim: 'old', by });
  return reply;
}
