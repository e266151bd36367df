// The garage's own tabs, and the cars that say something under their name. `stickers` and `ownGapcam` need an account.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';
import type { TestServer } from '../../../server/testing/TestServer';
import { nameOf } from '../../people/company';

/**
 * Reaches each picture of the garage by presses alone, always starting from the lobby's garage
 * button. `inGarage` builds such a walk and `option` builds on it for a tab with sections. Two
 * walks need goods on the account, so `own` gives them and visits the page before the presses
 * begin.
 */
const inGarage =
  (...presses: string[]) =>
  ({ press }: Player) =>
    press('#btn-garage', ...presses);

/**
 * The tab is pressed before the section, and whatever is in `then` comes last, once the section is
 * there.
 */
const option = (tab: string, sub: string, ...then: string[]) =>
  inGarage(`[data-tab="${tab}"]`, `[data-sub="${sub}"]`, ...then);

/**
 * Gives first and visits afterwards, so that the page starts with the new items.
 */
async function own(player: Player, backEnd: TestServer, ...items: string[]): Promise<void> {
  backEnd.give(await nameOf(player), { items });
  await player.visit();
}

export default {
  colors: inGarage('[data-tab="colors"]'),
  hoodColor: inGarage('[data-part="hoodColor"]'),
  parts: option('parts', 'wing'),
  exhaust: option('parts', 'exhaust'),
  wheels: option('wheels', 'rim'),
  camber: option('wheels', 'camber'),
  extras: option('extras', 'neon'),
  tape: option('extras', 'fitax'),
  plate: option('extras', 'plate'),
  tow: option('extras', 'tow'),
  gapcam: option('extras', 'gapcam'),
  // Both items are given before the option is switched on, as the picture is of a gapcam that is
  // owned.
  async ownGapcam(player, { backEnd }) {
    await own(player, backEnd, 'acc:gapcam', 'gct:sakura');
    await option('extras', 'gapcam', '.gc-on [data-value="on"]')(player);
  },
  trail: option('extras', 'trail'),
  stripes: option('extras', 'faixas', '#fx-edit', '#ed-type-d'),
  // The editor is opened on a decal the player owns, then its turn control is used.
  async stickers(player, { backEnd }) {
    await own(player, backEnd, 'decal:tovan01');
    await option('extras', 'decal', '#decal-edit', '#ed-turn-on')(player);
  },
  tryOn: option('wheels', 'rim', '[data-value="star5"]'),
  lockedPack: inGarage('[data-pack="jdm"]'),
  exclusive: inGarage('[data-pack="roleta"]'),
  rainbow: inGarage('[data-pack="rainbow"]'),
} satisfies Walks;
