// The real game in its menu, on the real back end, while others write: what is counted, shown and kept, over races, lost
// connections and changes of account.
import { beforeAll, expect, test, vi } from 'vitest';
import { logout, register } from '@/account/api/signIn';
import { elById, isUnhidden } from '@/base/dom/elements';
import { claimNotice } from '@/lobby/noticeQueue';
import { conversationOf } from '../../../server/social/chat/channels';
import { makeFriends } from '../../../server/social/friends/friendships';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { TestTalker } from '../../../server/testing/TestTalker';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsOf } from '../../../tests/support/game/pageWords';
import type { CommunityUi } from './CommunityUi';
import { leaveDm } from './conversations';

const headless = useHeadlessGame({ account: 'Ana' });
const PAUSE_MS = 3000;
let beto: TestPlayer;
let talker: TestTalker;
let ui: CommunityUi;

const isOn = (ch = 'global') => ui.player.channels.get(ch)?.conn.on === true;
const unread = () => ui.player.channels.get('global')?.unread;

/** Beto writes, when he may again. */
function say(text: string, fields = {}): void {
  headless().backEnd.advance(PAUSE_MS);
  expect(talker.say(text, fields)).toBeUndefined();
}

beforeAll(async () => {
  const { backEnd, clock, game, until } = headless();
  beto = await backEnd.signUp('Beto');
  talker = new TestTalker(backEnd, beto);
  // The lobby shows one popup on a page, and the day's reward would be first.
  claimNotice('mention');
  await clock.runUntil(game.screens.community.warm());
  ui = game.screens.community.inst as CommunityUi;
  await until.call(headless(), () => isOn());
});

test('with the panel closed, new lines are counted and shown in the menu, from the first visit on', async () => {
  const drive = headless();
  expect([unread(), isUnhidden(elById('cm-dot'))]).toEqual([0, false]);
  say('bora correr?');
  await drive.until(() => unread() === 1);
  expect([isUnhidden(elById('cm-dot')), isUnhidden(elById('cm-badge'))]).toEqual([true, false]);
  expect(wordsOf('cm-peek')).toContain('bora correr?');
});

test('no socket is open in a race; what was written meanwhile waits in the menu, also a mention', async () => {
  const drive = headless();
  drive.game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  expect(ui.player.channels.get('global')?.conn.on).toBe(false);
  say('cadê a @Ana?', { mn: ['Ana'] });
  drive.game.commands.toMenu();
  await drive.until(() => unread() === 2);
  expect(wordsOf('cm-peek')).toContain('cadê a @Ana?');
  ui.player.dms.askedAt = -Infinity;
  await drive.until(() => document.querySelector('.mnp') !== null);
  expect(wordsOf('mnp-title')).toBe('Beto mencionou você');
  elById('mnp-later').click();
  expect((await drive.backEnd.withToken(drive.game.account.token ?? '').ok('GET /api/dm')).mn).toBe(0);
});

test('a lobby that was left alone holds no socket, until somebody touches it', async () => {
  const drive = headless();
  const { menuIdle } = drive.game;
  menuIdle.mayFade = () => true;
  await drive.until(() => !isOn(), 90);
  menuIdle.mayFade = () => false;
  await drive.until(() => isOn(), 5);
});

test('lines whose answers are lost with the connection come back, but for those that had arrived', async () => {
  const drive = headless();
  const channel = () => ui.player.channels.get('global');
  const token = drive.game.account.token ?? '';
  const cut = () => Reflect.get(channel()?.conn ?? {}, 'line').socket.close();
  const written = ['essa chegoooooooou', 'essa não', 'nem essa'];
  for (const text of written) channel()?.sent.set(text, { text, replyTo: null });
  drive.backEnd.advance(PAUSE_MS);
  new TestTalker(drive.backEnd, { token }).say(written[0]);
  cut();
  await drive.until(() => !isOn());
  expect(channel()?.draft).toBe(written.join(' '));
  await drive.until(() => isOn());
  expect(channel()?.draft).toBe('essa não nem essa');
});

test('what a friend writes is read while it is on screen, also after a lost connection, and else it is counted', async () => {
  const drive = headless();
  const { backEnd } = drive.backEnd;
  const ana = drive.backEnd.idOf('Ana');
  makeFriends(backEnd, ana, beto.id);
  const ch = conversationOf(ana, beto.id);
  const news = async () => (await drive.backEnd.withToken(drive.game.account.token ?? '').ok('GET /api/dm')).list[0].u;
  await drive.clock.runUntil(ui.open('dm'));
  const entry = () => document.querySelector<HTMLElement>('[data-cm="dm-open"]');
  await drive.until(entry);
  entry()?.click();
  await drive.until(() => isOn(ch));
  Reflect.get(ui.player.channels.get(ch)?.conn ?? {}, 'line').socket.close();
  await drive.until(() => !isOn(ch));
  drive.backEnd.advance(PAUSE_MS);
  const friend = new TestTalker(drive.backEnd, beto, ch);
  expect(friend.say('chegou?')).toBeUndefined();
  expect(await news()).toBe(1);
  await drive.until(() => isOn(ch));
  await drive.advance(1);
  expect(wordsOf('cm-list')).toContain('chegou?');
  expect(await news()).toBe(0);

  // Whoever comes back to the page writes on at once.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await drive.until(() => !isOn(ch), 90);
  hidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  const input = elById<HTMLInputElement>('cm-input');
  input.value = 'voltei';
  input.dispatchEvent(new Event('input', { bubbles: true }));
  await drive.until(() => isOn(ch));
  expect(input.value).toBe('voltei');

  // Half a line waits for the player, and so does one that nobody has answered.
  const channel = ui.player.channels.get(ch);
  channel?.sent.set('lost', { text: 'cheguei', replyTo: null });
  Object.assign(channel ?? {}, { draft: 'e vo' });
  await drive.clock.runUntil(ui.open('global'));
  expect(isUnhidden(elById('cm-note'))).toBe(false);
  await drive.clock.runUntil(ui.open('dm'));
  await drive.until(() => isOn(ch));
  expect(elById<HTMLInputElement>('cm-input').value).toBe('cheguei e vo');

  leaveDm(ui);
  ui.close();
  drive.backEnd.advance(PAUSE_MS);
  expect(friend.say('bora amanhã')).toBeUndefined();
  ui.player.dms.askedAt = -Infinity;
  await drive.until(() => ui.player.dms.unread === 1);
  // Whoever leaves before the lines are there has not read them.
  await drive.clock.runUntil(ui.open('dm'));
  entry()?.click();
  ui.close();
  await drive.advance(1);
  expect(await news()).toBe(1);
});

test('the next player finds nothing of the last one', async () => {
  const drive = headless();
  ui.player.dropsMine.add('d1');
  const { player } = ui;
  void logout(drive.game.account);
  await drive.until(() => ui.player !== player);
  expect([ui.player.channels.size, ui.player.dropsMine.size, isUnhidden(elById('cm-peek'))]).toEqual([0, 0, false]);
  expect(elById('btn-community').classList.contains('has-new')).toBe(false);
  // Whoever comes for the first time has missed nothing.
  void register(drive.game.account, 'Duda', 'rodovia-noturna', true);
  await drive.until(() => isOn());
  expect([ui.player.name, unread()]).toEqual(['Duda', 0]);
  say('oi Duda');
  await drive.until(() => unread() === 1);
});
