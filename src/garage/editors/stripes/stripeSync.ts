/**
 * Keeps the device's stripes and the account's the same. What the server did not answer stays on the device, marked,
 * and is sent again before the account's copy is next asked for.
 */
import { request } from '@/account/client/session';
import type { StripeFields } from '@/cars/look/carLook';
import { replaceStripes, sameStripes } from '@/cars/look/stripes';
import { carFaixas, faixasFromServer, markFaixasUnsent, setCarFaixas, unsentFaixas } from '@/cars/sync/faixasStore';
import type { Game } from '@/core/Game';
import { applyLook } from '../../look/applyLook';
import { isHeld, isLeftOver } from '../../look/shownLook';
import type { PanelPart } from '../../panel/panelPart';

const ASK_AGAIN_MS = 60_000;

export type StripePrices = ReadonlyMap<string, number | undefined>;

/** The device has them at once, whatever becomes of the upload. */
export function saveStripes(game: Game, model: string, stripes: StripeFields) {
  setCarFaixas(model, stripes);
  markFaixasUnsent(model, true);
  return upload(game, model);
}

async function upload({ account, garage }: Game, model: string) {
  const { token } = account;
  const stripes = carFaixas(model);
  garage.stripeUploads++;
  const reply = await request(account, 'POST /api/faixas/save', { car: model, ...stripes });
  garage.stripeUploads++;
  const isLatest = token === account.token && sameStripes(stripes, carFaixas(model));
  if (!reply.net && isLatest) markFaixasUnsent(model, false);
  return reply;
}

/** Takes the account's stripes, and answers the prices in gems by item; null when the server said nothing of use. */
export async function fetchStripes(game: Game): Promise<StripePrices | null> {
  const { account, garage } = game;
  const { playerKey: owner } = account;
  if (owner) await Promise.all(unsentFaixas().map((model) => upload(game, model)));
  const uploads = garage.stripeUploads;
  const reply = await request(account, 'POST /api/faixas', {});
  if (!reply.ok || !(reply.on || reply.own)) return null;
  const isCurrent = owner === account.playerKey && uploads === garage.stripeUploads;
  if (owner && reply.cars && isCurrent) adopt(game, owner, reply.cars);
  return Array.isArray(reply.items) ? new Map(reply.items.map(({ id, gems }) => [id, gems])) : null;
}

/** The car may have been picked, or the garage left, before the answer came. Unless it was edited since, it follows. */
function adopt(game: Game, owner: string, cars: unknown): void {
  const { look, garage, accountCar } = game;
  const untouched = sameStripes(look, carFaixas(look.model));
  faixasFromServer(owner, cars);
  const stripes = carFaixas(look.model);
  if ((!garage.garageOpen && isHeld(game)) || !untouched || sameStripes(look, stripes)) return;
  replaceStripes(look, stripes);
  const { known } = accountCar;
  if (known && (known.look.model === look.model || isLeftOver(game))) replaceStripes(known.look, stripes);
  applyLook(game);
}

/** For as long as the garage is open, whichever tab shows: any model may be picked next. */
export function stripesRefresher(game: Game): PanelPart {
  const { account, garage } = game;
  return {
    paint() {
      const [player, at, last] = [account.playerKey, performance.now(), garage.stripesAsked];
      if (!player || (last?.player === player && at - last.at < ASK_AGAIN_MS)) return;
      garage.stripesAsked = { player, at };
      void fetchStripes(game);
    },
    close() {
      if (unsentFaixas().length > 0) garage.stripesAsked = null;
    },
  };
}
