// The clans' pages in the community's panel, for a player without a clan and for a leader. They need `account=Ana`.
import type { Player } from '../../scripts/browser/player';
import type { Studio } from '../../scripts/browser/studio';
import type { Walks } from '../../scripts/browser/walks';
import type { BodyOf } from '../../server/api';
import { driveForClan } from '../../server/social/clans/clanWeeks';
import { makeFriends } from '../../server/social/friends/friendships';
import type { TestPlayer } from '../../server/testing/TestServer';

/**
 * Seeds the test back end with clans, then presses through the community panel to the picture
 * wanted. Both kinds of walk begin with `rivals`, which founds four clans once and has two of
 * their leaders turn to the visitor. `led` goes on to make the visitor a leader through the API.
 * Only when that state stands is the panel opened and the selectors pressed in order. The map
 * `met` is shared by the walks, so a name is signed up once and the same player is used again.
 */
const RIVALS = [
  ['Beto', 'Lobos da Serra', 'LOBO', 'blue', 'wolf', 'open', 214_000],
  ['Caio Longo Nome', 'Noite Veloz', 'NV', 'red', 'flame', 'request', 96_500],
  ['WWWWWWWWWWWWWWWW', 'WWWWWWWWWWWWWWWWWWWW', 'WWWW', 'gold', 'crown', 'invite', 41_200],
  ['Duda Rocha', 'Retão 13', 'R13', 'cyan', 'wheel', 'open', 0],
] as const;
/**
 * The order counts. The first guest is promoted later, and the index sets the distance each has
 * driven.
 */
const GUESTS = ['Enzo', 'Fê Martins', 'MMMMMMMMMMMMMMMM'];

/** All pictures of a sheet are taken on one back end. */
const met = new Map<string, TestPlayer>();

/**
 * The first call for a name signs it up; later calls get the same player back from `met`.
 */
async function meet({ backEnd }: Studio, name: string): Promise<TestPlayer> {
  const player = met.get(name) ?? (await backEnd.signUp(name));
  met.set(name, player);
  return player;
}

/**
 * Hands back the answer of the call. The callers here do not look at it, so a refusal shows only
 * in the picture.
 */
const act = (player: TestPlayer, body: BodyOf<'POST /api/clan'>) => player.call('POST /api/clan', body);

/**
 * Credits the metres directly in the server, dated by the back end's own clock, without a run
 * being driven. Callers first let the player found or join a clan.
 */
async function drove({ backEnd: { backEnd } }: Studio, accountId: number, metres: number): Promise<void> {
  driveForClan(backEnd, { accountId, startedAt: backEnd.clock.now(), metres });
}

/** Four clans, one of which has invited the player. */
async function rivals({ page }: Player, studio: Studio): Promise<number> {
  const me = await page.evaluate(() => window.game.account.user?.name ?? '');
  const { backEnd } = studio.backEnd;
  // The page gives only the name, while `makeFriends` needs the account's id.
  const [id] = backEnd.store.column<number>`SELECT id FROM accounts WHERE name = ${me}`;
  for (const [leader, name, tag, color, icon, join, metres] of RIVALS) {
    // A leader already met founded the clan in an earlier walk, so nothing is created or driven
    // twice.
    if (met.has(leader)) continue;
    const player = await meet(studio, leader);
    studio.backEnd.give(leader, { gold: 1000 });
    const desc = tag === 'NV' ? 'Treino toda quinta às nove. <b>Sem desculpa!</b>' : '';
    await act(player, { act: 'create', name, tag, desc, color, icon, join });
    await drove(studio, player.id, metres);
  }
  // Outside the loop above, because it concerns the visitor and so has to run for each walk. The
  // slice takes the leaders at index 1 and 2, whose clans have the join modes `request` and
  // `invite`.
  for (const [leader] of RIVALS.slice(1, 3)) {
    const player = await meet(studio, leader);
    makeFriends(backEnd, id, player.id);
    await act(player, { act: 'invite', name: me });
  }
  return id;
}

async function open({ page }: Player): Promise<void> {
  await page.evaluate(() => window.game.screens.community.ui.open('clan'));
  await page.waitForSelector('#cm-pop:not(.hidden)');
  // The panel has already lost its `hidden` class here; the pause gives its content time to
  // arrive.
  await page.waitForTimeout(600);
}

const page =
  (...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    await rivals(player, studio);
    await open(player);
    for (const selector of presses) {
      await player.press(selector);
      // The next selector may exist only on the page that this press brings up.
      await player.page.waitForTimeout(400);
    }
  };

/** The player leads a clan with three members, and two more ask to be let in. */
const led =
  (...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    const accountId = await rivals(player, studio);
    const { backEnd } = studio.backEnd;
    const me = await player.page.evaluate(() => window.game.account.user?.name ?? '');
    studio.backEnd.give(me, { gold: 1000 });
    const token = await player.page.evaluate(() => window.game.account.token ?? '');
    // The browser's own token makes these calls act for the very account that is signed in on the
    // page.
    const caller = studio.backEnd.withToken(token);
    // The clan starts with `open`, so that the guests below become members as they join.
    const look = { desc: 'Só estrada vazia e farol alto.', color: 'green', icon: 'moon', join: 'open' } as const;
    await caller.call('POST /api/clan', { act: 'create', name: 'Farol Alto', tag: 'FA', ...look });
    const { clan } = await caller.ok('GET /api/clan');
    const id = clan?.id ?? 0;
    for (const [index, name] of GUESTS.entries()) {
      const guest = await meet(studio, name);
      makeFriends(backEnd, accountId, guest.id);
      await act(guest, { act: 'join', id });
      // The three guests get 0, 9000 and 18000 metres.
      await drove(studio, guest.id, 9000 * index);
    }
    await caller.call('POST /api/clan', { act: 'promote', name: GUESTS[0] });
    // Must come after the guests and before the last two names: from here on joining is a request,
    // so those two stay waiting. `look` is spread first, so that its own `join` is overridden.
    await caller.call('POST /api/clan', { act: 'edit', ...look, join: 'request' });
    for (const name of ['Gabi', 'Hugo Serra']) await act(await meet(studio, name), { act: 'join', id });
    await open(player);
    for (const selector of presses) {
      await player.press(selector);
      await player.page.waitForTimeout(400);
    }
  };

export default {
  hub: page(),
  create: page('[data-cm="clan-create"]'),
  other: page('#cm-clanlist li:nth-child(2) .cl-open'),
  chat: led(),
  own: led('[data-cm="clan-profile"]'),
  invite: led('[data-cm="clan-profile"]', '[data-cm="clan-invite"]'),
  edit: led('[data-cm="clan-profile"]', '[data-cm="clan-edit"]'),
  disband: led('[data-cm="clan-profile"]', '[data-cm="clan-disband"]'),
} satisfies Walks;
