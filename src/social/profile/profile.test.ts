// The real game of one player on the real back end, and what it shows of the others.
import { beforeAll, expect, test } from 'vitest';
import { topDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden } from '@/base/dom/elements';
import { lookFrom } from '@/cars/owned/pageLooks';
import { TestClient } from '../../../server/testing/TestRelay';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { drive as driveRun } from '../../../server/testing/testRuns';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pressAt } from '../../../tests/support/game/pageWords';

/**
 * Plays a headless game as Ana against a running back end and reads from the page what profiles
 * show and do. The setup signs up Beto and Caio, gives Beto a run and warms the screens that the
 * tests open. The tests share that game and its accounts, so what one of them changes on the
 * server is still there for the next.
 */
const headless = useHeadlessGame({ account: 'Ana' });
let beto: TestPlayer;

/**
 * White space is squeezed to single blanks, and a missing element reads as 'nothing', so that a
 * failed expectation shows it instead of throwing.
 */
const words = (selector: string) =>
  document.querySelector(selector)?.textContent?.replace(/\s+/g, ' ').trim() ?? 'nothing';
/**
 * Gives requests and repaints time to finish before the page is read.
 */
const settle = () => headless().advance(0.5);

async function openProfile(name: string): Promise<void> {
  headless().game.screens.profile.ui.open(name);
  await settle();
}

beforeAll(async () => {
  const { backEnd, game, clock } = headless();
  beto = await backEnd.signUp('Beto');
  await backEnd.signUp('Caio');
  // This run is what puts Beto on the record board, where the first test finds him with 900 m.
  await beto.ok('POST /api/score', await driveRun(backEnd, beto, 900));
  for (const screen of [game.screens.profile, game.screens.ranking, game.screens.liveFeed])
    await clock.runUntil(screen.warm());
});

test('a name on a board leads to a profile, which takes a like a day and a request to be friends', async () => {
  await settle();
  expect(words('#live-feed')).toContain('Beto pegou o TOP 1 do Recorde');
  headless().game.screens.ranking.ui.open();
  await settle();
  pressAt('#rank-list [data-profile="Beto"]');
  await settle();
  expect([words('#pf-name'), words('.pf-stats li:nth-child(2)')]).toEqual(['BetoPRO', '900 mRecorde']);

  pressAt('#pf-like');
  await settle();
  expect(words('#pf-like')).toBe('Curtido 1');
  // No settle follows, because the button now says 'liked' and its action shows a message without
  // asking the server.
  pressAt('#pf-like');
  expect(words('#pf-msg')).toContain('Amanhã dá para curtir de novo');
  pressAt('#pf-friend-go');
  await settle();
  expect(words('#pf-friend')).toBe('Pedido enviado');

  // With the ranking hidden, the profile keeps its distance but puts a note in place of the
  // record.
  await beto.ok('POST /api/privacy', { hideRank: true });
  await openProfile('Beto');
  expect([words('.pf-stats'), words('.pf-private')]).toEqual([
    expect.not.stringContaining('Recorde'),
    expect.stringContaining('preferiu não aparecer'),
  ]);
  pressAt('#pf-close');
  expect(isUnhidden(elById('profile-pop'))).toBe(false);
});

test('an answer that comes late changes nobody else’s profile', async () => {
  await headless().backEnd.signUp('Duda');
  await openProfile('Duda');
  // Neither press is followed by a settle, so both answers are still on their way when Caio's
  // profile opens.
  pressAt('#pf-like');
  pressAt('#pf-friend-go');
  await openProfile('Caio');
  expect([words('#pf-name'), words('#pf-like'), words('#pf-friend')]).toEqual(['Caio', 'Curtir 0', 'Adicionar amigo']);
  // The server did take both; a fresh reply for Duda shows them.
  await openProfile('Duda');
  expect([words('#pf-like'), words('#pf-friend')]).toEqual(['Curtido 1', 'Pedido enviado']);
  await openProfile('Ninguém');
  expect(words('#pf-body')).toContain('Piloto não encontrado.');
});

test('the screens that a profile leads to are not covered by the list in which the name was pressed', async () => {
  const { backEnd, game, clock } = headless();
  backEnd.setSwitch('pecasBasicas', false);
  backEnd.give('Beto', { gems: 100 });
  await beto.ok('POST /api/market', { act: 'sell', look: lookFrom({ model: 'kaze' }), name: 'Noite', price: 0 });
  await clock.runUntil(Promise.all([game.screens.friends.warm(), game.screens.market.warm()]));
  game.screens.friends.ui.openFriends();
  await openProfile('Beto');
  pressAt('[data-pf="market"]');
  await settle();
  // No dialog on top means that the friends list has closed as well as the profile.
  expect([game.hud.current, topDialog()]).toEqual(['market', undefined]);
  expect(words('.market-seller')).toContain('Beto');
  game.commands.toMenu();
});

test('a golden guest on the road is offered in the menu, and announced in their room', async () => {
  const drive = headless();
  const lia = await drive.backEnd.signUp('Lia');
  await drive.backEnd.admin('role', 'Lia', 'golden');
  const guest = new TestClient(drive.backEnd);
  await guest.send({ t: 'queue', mode: 'free', size: 8, name: 'Lia', token: lia.token, fx: 1, tk: 1, bm: 3 });
  guest.moveTo(70);
  await drive.until(() => document.querySelector('.gt-live') !== null, 60);
  expect(words('.gt-live')).toContain('Lia');

  pressAt('.gt-live [value="enter"]');
  // The toast is looked for once the race is running, after the menu's offer has led into the
  // guest's room.
  await drive.until(({ state }) => state === 'running', 20);
  expect(drive.game.hud.notices.toasts.textContent).toContain('✦ Lia (Bilhete Dourado) está nesta sala');
  guest.cut();
  drive.game.commands.toMenu();
});
