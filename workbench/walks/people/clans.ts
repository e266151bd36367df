// The clans' pages in the community's panel, for a player without a clan and for a leader. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import type { BodyOf } from '../../../server/api';
import { driveForClan } from '../../../server/social/clans/clanWeeks';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { friendsOf, meet, nameOf, sessionOf } from '../../people/company';

/**
 * Fills the back end with clans and opens the clan page of the community's panel on them.
 * `foundRivals` comes first, `beInvited` adds two invitations for the player, and `lead` goes on
 * from there to a clan of the player's own; `page` runs one of these and then makes the presses of
 * the walk. The rows of the table give leader, clan name, tag, colour, icon, way of joining and
 * metres driven. Names made of W take the most width, and the last clan has driven nothing.
 */
const RIVALS = [
  ['Beto', 'Lobos da Serra', 'LOBO', 'blue', 'wolf', 'open', 214_000],
  ['Caio Longo Nome', 'Noite Veloz', 'NV', 'red', 'flame', 'request', 96_500],
  ['WWWWWWWWWWWWWWWW', 'WWWWWWWWWWWWWWWWWWWW', 'WWWW', 'gold', 'crown', 'invite', 41_200],
  ['Duda Rocha', 'Retão 13', 'R13', 'cyan', 'wheel', 'open', 0],
] as const;
const GUESTS = ['Enzo', 'Fê Martins', 'MMMMMMMMMMMMMMMM'];

/** All pictures of a sheet are taken on one back end. */
const founded = new WeakSet<Studio>();

const act = (player: TestPlayer, body: BodyOf<'POST /api/clan'>) => player.call('POST /api/clan', body);

/**
 * The drive is dated by the back end's own clock, not the machine's, so it stays in step when a
 * walk has moved that clock.
 */
async function drove({ backEnd: { backEnd } }: Studio, accountId: number, metres: number): Promise<void> {
  driveForClan(backEnd, { accountId, startedAt: backEnd.clock.now(), metres });
}

async function foundRivals(studio: Studio): Promise<void> {
  if (founded.has(studio)) return;
  // Marked before the first await, so a second call on the same studio returns at once instead of
  // founding the clans again.
  founded.add(studio);
  for (const [leader, name, tag, color, icon, join, metres] of RIVALS) {
    const player = await meet(studio, leader);
    // The gold is handed over before the request to create the clan.
    studio.backEnd.give(leader, { gold: 1000 });
    // Just one clan gets a description, and its text holds markup, so the picture shows what the
    // page makes of tags.
    const desc = tag === 'NV' ? 'Treino toda quinta às nove. <b>Sem desculpa!</b>' : '';
    await act(player, { act: 'create', name, tag, desc, color, icon, join });
    await drove(studio, player.id, metres);
  }
}

/** Four clans, two of which would have the player. */
async function beInvited(player: Player, studio: Studio): Promise<void> {
  await foundRivals(studio);
  // Rows 1 and 2 are taken, the clans that are joined by request and by invitation. The open ones,
  // first and last in the table, send nothing.
  const leaders = RIVALS.slice(1, 3).map(([leader]) => leader);
  const name = await nameOf(player);
  for (const friend of await friendsOf(player, studio, leaders)) await act(friend, { act: 'invite', name });
}

/** The player leads a clan with three members, and two more ask to be let in. */
async function lead(player: Player, studio: Studio): Promise<void> {
  await beInvited(player, studio);
  studio.backEnd.give(await nameOf(player), { gold: 1000 });
  const me = await sessionOf(player, studio);
  // Shared by the create and the edit further down. The clan has to start as 'open', because the
  // guests join it without anybody letting them in.
  const look = { desc: 'Só estrada vazia e farol alto.', color: 'green', icon: 'moon', join: 'open' } as const;
  await me.call('POST /api/clan', { act: 'create', name: 'Farol Alto', tag: 'FA', ...look });
  const { clan } = await me.ok('GET /api/clan');
  const id = clan?.id ?? 0;
  for (const [index, guest] of (await friendsOf(player, studio, GUESTS)).entries()) {
    await act(guest, { act: 'join', id });
    // The index makes the members differ: 0, 9000 and 18000 metres.
    await drove(studio, guest.id, 9000 * index);
  }
  await me.call('POST /api/clan', { act: 'promote', name: GUESTS[0] });
  // `join` stands after the spread and so replaces 'open'. From here on a join is a request, which
  // is why Gabi and Hugo Serra come after this line and the three guests before it.
  await me.call('POST /api/clan', { act: 'edit', ...look, join: 'request' });
  for (const name of ['Gabi', 'Hugo Serra']) await act(await meet(studio, name), { act: 'join', id });
}

/**
 * The clans are made on the back end before the panel opens, so its first load already finds them.
 * Walks that begin with `clan-profile` need `lead`, which gives the player a clan.
 */
const page =
  (prepare: (player: Player, studio: Studio) => Promise<void>, ...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    await prepare(player, studio);
    await player.page.evaluate(() => window.game.screens.community.ui.open('clan'));
    await player.page.waitForSelector('#cm-pop:not(.hidden)');
    await player.page.waitForTimeout(600);
    for (const selector of presses) {
      await player.press(selector);
      await player.page.waitForTimeout(400);
    }
  };

export default {
  hub: page(beInvited),
  create: page(beInvited, '[data-cm="clan-create"]'),
  other: page(beInvited, '#cm-clanlist li:nth-child(2) .cl-open'),
  chat: page(lead),
  own: page(lead, '[data-cm="clan-profile"]'),
  invite: page(lead, '[data-cm="clan-profile"]', '[data-cm="clan-invite"]'),
  edit: page(lead, '[data-cm="clan-profile"]', '[data-cm="clan-edit"]'),
  disband: page(lead, '[data-cm="clan-profile"]', '[data-cm="clan-disband"]'),
} satisfies Walks;
