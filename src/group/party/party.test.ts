// The real game of one player in a party with friends, on the real back end: going somewhere together, and every way in
// which a party can end without the player's doing.
import { beforeAll, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { closeMp } from '@/online/queue/queueEntry';
import { joinFriend } from '@/online/queue/roomEntry';
import { ROOM_NUMBERS } from '@/online/roomCode';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { PartyService } from '../../../server/group/party/PartyService';
import { blockedNames } from '../../../server/social/blocks';
import { makeFriends } from '../../../server/social/friends/friendships';
import { TestMember } from '../../../server/testing/TestMember';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsOf } from '../../../tests/support/game/pageWords';
import { send } from './link/partyLink';
import { loadPartySession } from './link/partySession';

const headless = useHeadlessGame({ account: 'Ana' });
let beto: TestPlayer;
let ana: number;

const game = () => headless().game;
const isOpen = () => isUnhidden(elById('party'));
const isSearching = () => game().queue.mpOpen;

/** Beto opens a party, and the player comes in by its code. */
async function joinBeto(): Promise<TestMember> {
  const drive = headless();
  const host = new TestMember(drive.backEnd, beto).send({ t: 'create' });
  game().screens.party.ui.join(host.party?.code ?? '');
  await drive.until(({ party }) => party.code === host.party?.code);
  return host;
}

beforeAll(async () => {
  const drive = headless();
  beto = await drive.backEnd.signUp('Beto');
  [ana] = drive.backEnd.backEnd.store.column<number>`SELECT id FROM accounts WHERE name = 'Ana'`;
  makeFriends(drive.backEnd.backEnd, ana, beto.id);
  // The party's own screen is for when the squad's lobby is switched off.
  drive.backEnd.setSwitch('squad', false);
  await drive.clock.runUntil(fetchLaunch());
  await drive.clock.runUntil(drive.game.screens.party.warm());
  await drive.clock.runUntil(drive.game.screens.partyInvites.warm());
  await drive.clock.runUntil(drive.game.screens.online.warm());
});

test('a friend is called into a party that is made for them, and leads it to the road', async () => {
  const drive = headless();
  // The second name takes the place of the first, and is called into the same party.
  for (const name of ['Caio', 'Beto']) void game().screens.partyInvites.ui.invite(name);
  await drive.until(({ party }) => party.called.has('beto'));
  const { invites } = await beto.ok('GET /api/party/inbox');
  const friend = new TestMember(drive.backEnd, beto).send({ t: 'join', code: invites[0].code });
  await drive.until(({ party }) => party.online.length === 2);
  expect(wordsOf('pt-main')).toBe('Esperando Beto');
  friend.send({ t: 'ready', on: true });
  await drive.until(() => wordsOf('pt-main') === 'Ir para a pista livre');
  elById('pt-main').click();
  await drive.until(({ party }) => party.partyGo);
  // The friend hears of the room all the same.
  game().party.line.socket?.close();
  await drive.until(({ online }) => online.match?.mode === 'free');
  await drive.until(() => friend.last('go')?.room !== undefined);
  expect(friend.last('go')?.room).toBe(game().online.match?.room);
  await drive.until(() => friend.party?.members?.[0].busy === true);
  game().commands.toMenu();
  await drive.until(isOpen);
  friend.send({ t: 'leave' });
});

test('whoever waits for a leader is let go when the leader is gone, cancels, or throws them out', async () => {
  const drive = headless();
  const host = await joinBeto();
  const order = async () => {
    elById('pt-main').click();
    await drive.until(() => host.party?.members?.[1].ready === true);
    host.send({ t: 'start', mode: 'free' });
    await drive.until(isSearching);
    expect(wordsOf('mp-search-text')).toContain('O líder está abrindo');
  };
  await order();
  host.send({ t: 'cancel' });
  await drive.until(isOpen);
  await order();
  elById('mp-cancel').click();
  await drive.until(() => host.last('cancel')?.by === 'Ana');
  expect(isOpen()).toBe(true);
  await order();
  host.frames.length = 0;
  joinFriend(game(), { name: 'Caio', st: 'free', room: 1, cc: '' });
  await drive.until(() => host.last('cancel')?.by === 'Ana');
  closeMp(game());
  game().screens.party.ui.open();
  await order();
  host.send({ t: 'kick', id: game().party.state?.me ?? 0 });
  await drive.until(({ party }) => !party.inParty);
  expect([isSearching(), loadPartySession()]).toEqual([false, null]);
});

test("a friend's call outlasts a stranger's that was refused, and a yes on the road leads into the party from the menu", async () => {
  const drive = headless();
  const caio = await drive.backEnd.signUp('Caio');
  const host = new TestMember(drive.backEnd, beto).send({ t: 'create' });
  new TestMember(drive.backEnd, caio).join(host);
  const code = host.party?.code ?? '';
  const card = () => document.querySelector<HTMLElement>('.pt-invite:not(.hidden)');
  const answer = (value: 'yes' | 'no') => card()?.querySelector<HTMLElement>(`[value=${value}]`)?.click();
  for (const player of [caio, beto]) await player.ok('POST /api/party/invite', { to: 'Ana', code });
  await drive.until(() => card()?.textContent?.includes('Caio'));
  answer('no');
  await drive.until(() => card()?.textContent?.includes('Beto'));
  game().commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  answer('yes');
  game().commands.toMenu();
  await drive.until(card, 5);
  answer('yes');
  await drive.until(({ party }) => party.code === code);
  host.send({ t: 'leave' });
});

test('whoever follows a friend into another party no longer waits in the queue of the last one', async () => {
  const drive = headless();
  const host = await joinBeto();
  elById('pt-main').click();
  await drive.until(() => host.party?.members?.[1].ready === true);
  host.send({ t: 'start', mode: 'finish', size: 8 });
  await drive.until(({ mp }) => mp.searching);
  const friend = new TestMember(drive.backEnd, await drive.backEnd.signUp('Duda')).send({ t: 'create' });
  game().screens.party.ui.join(friend.party?.code ?? '');
  await drive.until(({ party }) => party.code === friend.party?.code);
  expect([game().mp.searching, game().party.partyGo]).toEqual([false, null]);
  friend.send({ t: 'leave' });
  host.send({ t: 'leave' });
});

test("whoever is turned away by the leader's room is on no way any more, and the others go on", async () => {
  const drive = headless();
  const host = await joinBeto();
  elById('pt-main').click();
  await drive.until(() => host.party?.members?.[1].ready === true);
  host.send({ t: 'start', mode: 'private', race: 'finish' });
  await drive.until(isSearching);
  host.send({ t: 'at', key: host.last('go')?.key ?? '', room: ROOM_NUMBERS.last, pw: 'abcd2345' });
  await drive.until(({ party }) => !party.partyGo);
  elById('mp-party').click();
  expect([isOpen(), host.last('cancel')]).toEqual([true, undefined]);
  host.send({ t: 'leave' });
  await drive.until(() => wordsOf('pt-main') !== 'Estou pronto');
});

test('whoever calls the trip off while the line is cut is not taken along on their return', async () => {
  const drive = headless();
  const host = await joinBeto();
  const { party } = game();
  elById('pt-main').click();
  await drive.until(() => host.party?.members?.[1].ready === true);
  host.send({ t: 'start', mode: 'free' });
  await drive.until(isSearching);
  party.line.socket?.close();
  await drive.until(() => host.party?.members?.[1].off === true);
  elById('mp-cancel').click();
  host.send({ t: 'at', key: host.last('go')?.key ?? '', room: 7 });
  await drive.until(() => !party.isLinkLost);
  await drive.until(() => host.last('cancel')?.by === 'Ana');
  expect([isOpen(), game().mp.searching, game().online.match]).toEqual([true, false, null]);
  host.send({ t: 'leave' });
});

test('whoever loses the line on the way to the leader arrives all the same', async () => {
  const drive = headless();
  const host = await joinBeto();
  elById('pt-main').click();
  await drive.until(() => host.party?.members?.[1].ready === true);
  host.send({ t: 'start', mode: 'free' });
  await drive.until(isSearching);
  host.send({ t: 'at', key: host.last('go')?.key ?? '', room: 1 });
  await drive.until(({ mp }) => mp.searching);
  game().mp.ws?.close();
  game().party.line.socket?.close();
  await drive.until(({ online }) => online.match?.mode === 'free');
  expect(host.last('cancel')).toBeUndefined();
  game().commands.toMenu();
  host.send({ t: 'leave' });
});

test('a cut line leads back into the party, and a restarted server leaves nobody in an old one', async () => {
  const drive = headless();
  const host = await joinBeto();
  const { party } = game();
  const links = vi.spyOn(party.events, 'onLink');
  host.send({ t: 'vc', on: true });
  await drive.until(() => party.state?.members[0].voice === true);
  party.line.socket?.close();
  await drive.until(() => party.isLinkLost);
  await drive.until(() => !party.isLinkLost);
  expect(party.online.map(({ name }) => name)).toEqual(['Beto', 'Ana']);
  expect(links.mock.calls).toEqual([[true], [false]]);

  const { backEnd } = drive.backEnd;
  Object.assign(backEnd, { parties: new PartyService(backEnd) });
  party.line.socket?.close();
  await drive.until(() => !party.inParty);
  await drive.until(() => party.line.socket === null);
  expect([party.wantOpen, loadPartySession(), wordsOf('pt-msg')]).toEqual([false, null, 'Esse grupo não existe mais.']);
});

test('whoever asks for a party that is gone while the line is lost is back in their own, however long that took', async () => {
  const drive = headless();
  const host = await joinBeto();
  const { party, screens } = game();
  party.line.socket?.close();
  await drive.until(() => party.isLinkLost);
  // The game goes on telling what it does, and the service hears only so much at once.
  for (let told = 0; told < 50; told++) send(party, { t: 'st', busy: true });
  screens.party.ui.join('Z'.repeat(party.code.length));
  await drive.until(() => !party.isLinkLost);
  expect([party.code, host.shown]).toEqual([host.party?.code, 'Beto*, Ana']);
  host.send({ t: 'leave' });
});

test('a line that has died without a word is noticed within a minute, and the player hears the friends again', async () => {
  const drive = headless();
  const host = await joinBeto();
  drive.server.swallow();
  host.send({ t: 'ready', on: true });
  await drive.until(({ party }) => party.state?.members[0].ready, 60);
  host.send({ t: 'leave' });
});

test('a member is blocked by the second press on the button', async () => {
  const drive = headless();
  await joinBeto();
  const button = () => document.querySelector<HTMLElement>('[data-pt="block"]');
  await drive.until(() => button() !== null);
  const blocked = () => blockedNames(drive.backEnd.backEnd, ana);
  button()?.click();
  expect([button()?.textContent, blocked()]).toEqual(['Confirmar', []]);
  button()?.click();
  await drive.until(() => wordsOf('pt-msg')?.startsWith('Beto bloqueado') === true);
  expect(blocked()).toEqual(['Beto']);
});
