// The trunk and what lies in it. All of these need an account.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { addPiece } from '../../../server/economy/trunk/pieces';
import { nameOf } from '../../people/company';

/**
 * Shows the trunk in its two forms, chosen by the switch `containers`. `withPieces` turns it on
 * and puts single pieces and a container into the account; `classic` turns it off and gives plain
 * items instead. Both visit the page after changing the server. `open` then goes through the
 * garage and waits for the lid before it presses anything inside.
 */
const LID_S = 4;
/**
 * A name listed twice means two pieces, since each entry is added by itself.
 */
const PIECES = ['rim:blade', 'rim:blade', 'paint:chrome', 'neon:rgb', 'plate:custom', 'trail:heat', 'laser:rgb'];
const OWNED = ['wing:swan', 'exhaust:quad', 'kit:premium', 'rim:star5', 'paint:chrome', 'neon:rgb', 'trails:all'];

/** The boxes that tell of new things would lie over the garage. */
const comeQuietly = (backEnd: Studio['backEnd']) => backEnd.setSwitch('chegou', false);

/**
 * Presses inside the trunk count on an open lid, so they come only after the wait.
 */
async function open({ page, press }: Player, ...presses: string[]): Promise<void> {
  await press('#btn-garage', '#btn-garage-trunk');
  // The limit is in milliseconds: 4 times 5000 gives 20 seconds, five times `LID_S`, which leaves
  // room for a slow machine. The `null` fills the place of the argument that the function does not
  // need.
  await page.waitForFunction(() => window.game.screens.trunk.inst?.phase === 'open', null, { timeout: LID_S * 5000 });
  await press(...presses);
}

/**
 * Sets the switches and fills the trunk while the page knows nothing of it; the visit at the end
 * loads the result.
 */
async function withPieces(player: Player, { backEnd }: Studio): Promise<void> {
  comeQuietly(backEnd);
  backEnd.setSwitch('containers', true);
  const name = await nameOf(player);
  for (const item of PIECES) addPiece(backEnd.backEnd, backEnd.idOf(name), item, 'mochila');
  await backEnd.admin('container', name, 'caixote');
  await player.visit();
}

/** Without containers the trunk lists all that is owned. */
async function classic(player: Player, { backEnd }: Studio, ...presses: string[]): Promise<void> {
  backEnd.setSwitch('containers', false);
  comeQuietly(backEnd);
  backEnd.give(await nameOf(player), { items: OWNED });
  await player.visit();
  await open(player, ...presses);
}

export default {
  async lobby(player, studio) {
    await withPieces(player, studio);
  },
  // Stops at the garage's wheels, to show the pieces' effect there and not in the trunk.
  async garage(player, studio) {
    await withPieces(player, studio);
    await player.press('#btn-garage', '[data-tab="wheels"]');
  },
  // Adds no pieces and leaves the switches as they are.
  empty: (player) => open(player),
  async pieces(player, studio) {
    await withPieces(player, studio);
    await open(player);
  },
  async install(player, studio) {
    await withPieces(player, studio);
    await open(player, '[data-piece]');
  },
  // Goes the whole way: choose a piece, choose the car `aero`, confirm, and close the message.
  async installed(player, studio) {
    await withPieces(player, studio);
    await open(player, '[data-piece]', '[data-car="aero"]', '[data-act="ok"]', '[data-act="close"]');
  },
  parts: (player, studio) => classic(player, studio),
  pick: (player, studio) => classic(player, studio, '#trunk-body [data-part]'),
  visual: (player, studio) => classic(player, studio, '[data-tab="visual"]'),
  cars: (player, studio) => classic(player, studio, '[data-tab="carros"]'),
  // Reaches the containers by a button of their own, without the trunk.
  async room(player, studio) {
    await withPieces(player, studio);
    await player.press('#btn-containers');
    await player.page.waitForSelector('.cx-room.go');
  },
} satisfies Walks;
