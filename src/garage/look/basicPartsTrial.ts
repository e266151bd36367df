/** The basic body parts are lent to a new account for a while, and an older account keeps those that it had on. */
import type { AccountUser } from '@/account/accountUser';
import { basicKeep } from '@/account/api/money/shop';
import { rightsOnCar } from '@/cars/owned/lookRights';
import { rightsOf } from '@/cars/owned/pageLooks';
import { BASIC_SLOTS, basicPartItem } from '@/cars/parts/basicPartItems';
import {
  basicClaimed,
  basicTrialExpired,
  keptBasicParts,
  markBasicClaimed,
  markBasicEnded,
  setBasicPartsAccount,
} from '@/cars/parts/basicParts';
import { PART_DEFAULTS, partAllowed } from '@/cars/parts/partSlots';
import type { Game } from '@/core/Game';
import { fmtAmount } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { BASIC_PART_GOLD } from '@/shop/knownPrices';
import { priceOf } from '@/shop/prices';
import { takeLook } from './applyLook';
import { withPatch } from './shownLook';

registerTexts({
  'garh.trialOver': 'O teste grátis das peças acabou. Gostou de alguma? Cada uma custa {price} de ouro na garagem.',
});

/** After every change of the user record, before anything judges the look. */
export function syncBasicParts(game: Game): void {
  const { user, playerKey } = game.account;
  setBasicPartsAccount(playerKey, user?.basicTrial);
  if (!user || !switchOn('pecasBasicas')) return;
  if (user.basicTrial === undefined && !basicClaimed()) void claimKeptParts(game, playerKey);
  endBasicTrial(game);
}

/** An open garage is left first. */
export function endBasicTrial(game: Game): void {
  const { user } = game.account;
  const isOver = user && switchOn('pecasBasicas') && basicTrialExpired();
  if (isOver && game.state === 'menu' && !game.garage.garageOpen) takeOffTrialParts(game, user);
}

/** A request that fails is made again with the next user record. */
async function claimKeptParts({ account, garage }: Game, playerKey: string): Promise<void> {
  const reply = await garage.basicKeep.run(() => basicKeep(account, keptBasicParts()));
  if (reply?.ok) markBasicClaimed(playerKey);
}

function takeOffTrialParts(game: Game, user: AccountUser): void {
  const { look } = game;
  const rights = rightsOnCar(rightsOf(user.vip, user.owned), look.model);
  const lost = BASIC_SLOTS.filter((slot) => basicPartItem(slot, look[slot]) && !partAllowed(slot, look[slot], rights));
  if (lost.length === 0) return;
  const gold = priceOf(basicPartItem(lost[0], look[lost[0]]) ?? '')?.gold ?? BASIC_PART_GOLD;
  takeLook(game, withPatch(look, PART_DEFAULTS, lost));
  if (markBasicEnded(game.account.playerKey)) showToast(game.hud, tr('garh.trialOver', { price: fmtAmount(gold) }));
}
