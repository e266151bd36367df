// The weekly meet from outside and in each of its pits, with other players about. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { TestClient } from '../../../server/testing/TestRelay';
import { meet } from '../../people/company';

/** Thursdays on which the meet comes to each place. */
const NIGHTS = { kartodromo: '2026-10-15', postinho: '2026-10-22', arena: '2026-10-29' } as const;
const MODELS = ['aero', 'falke', 'kaido', 'vento', 'ryu', 'kaze'];

/**
 * Later than each of the `NIGHTS`, so that a jump to it puts any of them in the past. A night
 * added after this date would need a later value.
 */
const LONG_AFTER = '2026-12-24 12:00';
/** The rooms shut by themselves. */
const SHUTTING_MS = 500;

/**
 * The clock first leaps past all the nights and stays there for `SHUTTING_MS`, so that rooms from
 * an earlier walk can shut before the wanted time is set. The time has to be in place before the
 * presses, since the card is opened under it.
 */
async function openCard(player: Player, studio: Studio, time: string): Promise<void> {
  studio.backEnd.setTime(LONG_AFTER);
  await player.page.waitForTimeout(SHUTTING_MS);
  studio.backEnd.setTime(time);
  await player.press('#btn-multiplayer', '#mp-qn');
  await player.page.waitForSelector('#qn-body .qn-hero');
}

async function fillRoom(studio: Studio, count: number): Promise<TestClient[]> {
  const clients: TestClient[] = [];
  for (let index = 0; index < count; index++) {
    // The third mate has a very wide name, to try the layout; the others count on as `Piloto 1`,
    // `Piloto 2`, `Piloto 4`.
    const name = index === 2 ? 'WWWWWWWWWWWWWWWW' : `Piloto ${index + 1}`;
    const { token } = await meet(studio, name);
    const client = new TestClient(studio.backEnd, '/quinta?s=1');
    const look = { model: MODELS[index % MODELS.length] };
    // Models repeat after six, so index 6 is an `aero` again. The index in `dev` gives each mate a
    // device of its own.
    await client.send({ t: 'qn', act: 'join', token, look, dev: `walk${index}abcdefghij` });
    clients.push(client);
  }
  return clients;
}

/**
 * The mates join before the player enters, so the room is already peopled when it first shows.
 * `mates` leaves the player out: 29 of them make a room of 30.
 */
const room = (place: keyof typeof NIGHTS, mates: number) => async (player: Player, studio: Studio) => {
  await openCard(player, studio, `${NIGHTS[place]} 20:10`);
  const clients = await fillRoom(studio, mates);
  await player.press('#qn-enter');
  await player.page.waitForSelector('.qn-room [data-act="fila"]');
  return clients;
};

export default {
  closed: (player, studio) => openCard(player, studio, '2026-10-14 12:00'),
  open: (player, studio) => openCard(player, studio, `${NIGHTS.postinho} 20:10`),
  postinho: room('postinho', 8),
  arena: room('arena', 8),
  kartodromo: room('kartodromo', 8),
  full: room('postinho', 29),
  async called(player, studio) {
    await room('postinho', 4)(player, studio);
    await player.press('.qn-room [data-act="fila"]');
    await player.page.waitForSelector('#qn-call:not(.hidden)');
  },
} satisfies Walks;
