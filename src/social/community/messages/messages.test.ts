// The chat of the real game on the real back end: what is said, answered, called for, given away and blocked in it.
import { beforeAll, expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { setSquadOpen } from '@/group/squad/squadLobbyFlow';
import { showScreen } from '@/hud/Hud';
import { closeMp, enterQueue, openMp } from '@/online/queue/queueEntry';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { updateAccount } from '../../../../server/account/accounts';
import { TestMember } from '../../../../server/testing/TestMember';
import { TestClient } from '../../../../server/testing/TestRelay';
import type { TestPlayer } from '../../../../server/testing/TestServer';
import { TestTalker } from '../../../../server/testing/TestTalker';
import { DAY_MS } from '../../../../server/time/calendar';
import { useHeadlessGame } from '../../../../tests/support/game/headlessGame';
import type { CommunityUi } from '../CommunityUi';

/**
 * Plays the chat through the page as Ana, while Beto speaks from outside through a test
 * connection; both meet on one back end. Steps are pressed or typed in the page, then until waits
 * for what comes back. The tests share the game, the panel and the messages, and must run in
 * order: the last one looks for a line from the first, and Beto keeps the admin role given to him
 * in the second. Those that leave the panel open it again before they read the list.
 */
const headless = useHeadlessGame({ account: 'Ana' });
const PAUSE_MS = 3000;
let beto: TestPlayer;
let talker: TestTalker;
let ui: CommunityUi;

const list = () => elById('cm-list');
/**
 * Templates put line breaks and indents between elements, so runs of white space become one space
 * before texts are compared.
 */
const lines = () => [...list().children].map((item) => item.textContent?.replace(/\s+/g, ' ').trim() ?? '');
const lastLine = () => lines().at(-1) ?? '';
/**
 * The oldest match wins: "bora correr?" finds Beto's line, although Ana's answer below quotes the
 * same words.
 */
const item = (text: string) => [...list().children].find(({ textContent }) => textContent?.includes(text));
const press = (selector: string, root: ParentNode = elById('cm-pop')) =>
  root.querySelector<HTMLElement>(selector)?.click();
const until = (test: () => unknown) => headless().until(() => Boolean(test()));

async function hear(text: string, fields = {}): Promise<void> {
  // The back end's clock moves on before each line, or it would count as sent too soon, as the
  // first test shows on purpose.
  headless().backEnd.advance(PAUSE_MS);
  expect(talker.say(text, fields)).toBeUndefined();
  await until(() => item(text));
}

function write(text: string): void {
  headless().backEnd.advance(PAUSE_MS);
  const input = elById<HTMLInputElement>('cm-input');
  input.value = text;
  // Setting the value from code fires no event, so the one that typing would cause is sent by
  // hand.
  input.dispatchEvent(new Event('input', { bubbles: true }));
  // Unlike submit, requestSubmit fires the submit event that the page's handler listens for.
  elById<HTMLFormElement>('cm-form').requestSubmit();
}

/**
 * A finger that goes sideways only: the height stays the same, and a stop half way makes it a
 * movement rather than a jump.
 */
function swipe(target: Element, px: number): void {
  const at = (type: string, clientX: number) =>
    target.dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        pointerId: 1,
        pointerType: 'touch',
        isPrimary: true,
        clientX,
        clientY: 9,
      }),
    );
  at('pointerdown', 0);
  at('pointermove', px / 2);
  at('pointermove', px);
  at('pointerup', px);
}

beforeAll(async () => {
  const drive = headless();
  beto = await drive.backEnd.signUp('Beto');
  talker = new TestTalker(drive.backEnd, beto);
  // The screens are loaded ahead, since the community one is read from inst just below and the
  // later tests go through the others.
  for (const screen of ['community', 'online', 'squad', 'partyInvites'] as const) {
    await drive.clock.runUntil(drive.game.screens[screen].warm());
  }
  ui = drive.game.screens.community.inst as CommunityUi;
  await until(() => ui.player.channels.get('global')?.conn.on);
  await drive.clock.runUntil(ui.open('global'));
});

test('they talk: one element a message, answers by button and by swipe, and markup stays text', async () => {
  await hear('bora correr? <b>já</b>');
  const first = item('bora correr?') as Element;
  // The tag that Beto typed must show as characters and not become an element.
  expect(first.querySelector('.cm-text b')).toBeNull();
  press('[data-cm="reply"]', first);
  // The bracket that is never closed must come through beside the mention as it was typed.
  write('bora, @Beto (Jr');
  await until(() => lastLine().includes('bora, @Beto (Jr'));
  // The quote stands in the line as name and text, before the answer itself.
  expect(lastLine()).toContain('Beto bora correr?');
  expect(talker.last('msg')?.m).toMatchObject({ n: 'Ana', q: { n: 'Beto' } });
  // The very same element, not an equal one: a new message must leave the earlier ones in place.
  expect(item('bora correr?')).toBe(first);

  // 60 px is too short to answer and 72 px is enough, so the threshold lies between them.
  swipe(first, 60);
  expect(ui.channel?.replyTo).toBeNull();
  swipe(first, 72);
  expect(ui.channel?.replyTo?.x).toContain('bora correr?');
  press('[data-cm="who"]', first);
  // A press right after a swipe does not open the author's sheet.
  expect(ui.player.sheetFor).toBeNull();

  // On a tab without messages Escape closes the panel, and the reply waits in its channel.
  press('[data-tab="dm"]');
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  expect(ui.openNow).toBe(false);
  await headless().clock.runUntil(ui.open('global'));
  expect(ui.channel?.replyTo?.x).toContain('bora correr?');
  press('[data-cm="reply-x"]');

  // Too soon after the last one: the lines come back, and what is being typed stays.
  const field = elById<HTMLInputElement>('cm-input');
  for (const text of ['de novo', 'e de novo', 'só que']) {
    // Sending empties the field at once, before the back end has accepted or refused the line.
    expect(field.value).toBe('');
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
    // The third text is only typed. The two refused lines must come back in front of it, in their
    // order.
    if (text !== 'só que') elById<HTMLFormElement>('cm-form').requestSubmit();
  }
  await until(() => field.value === 'de novo e de novo só que');
  press('[data-tab="influ"]');
  elById('cm-input').dispatchEvent(new Event('change', { bubbles: true }));
  // A change event that arrives after the tab was switched must not carry the text into the new
  // channel's draft.
  expect(ui.channel?.draft).toBe('');
  press('[data-tab="global"]');
  expect(field.value).toBe('de novo e de novo só que');
  ui.channel?.conn.send({ t: 'reauth' });
});

test("pictures come again after a lost connection, and the staff's tools only to staff", async () => {
  const drive = headless();
  updateAccount(drive.backEnd.backEnd, beto.id, { role: 'admin' });
  // The role was changed on the account, so the open connection identifies itself again before it
  // sends a picture.
  await talker.send({ t: 'reauth' });
  const img = 'UklGRhoAAABXRUJQVlA4TA0AAAAvAAAAEAcQERGIiP4HAA==';
  await hear('olha a placa', { img });
  const picture = () => item('olha a placa')?.querySelector('img')?.getAttribute('src') ?? '';
  // The source is a data address, which ends with the base64 text itself.
  await until(() => picture().endsWith(img));
  if (ui.channel) Reflect.get(ui.channel.conn, 'line').socket.close(); // The line breaks.
  // Without this wait, the check for a connection further down could pass on the old one.
  await until(() => !ui.channel?.conn.on);
  // The data is taken away by hand, so that it can only be there again if the list has asked for
  // it on the new connection.
  for (const { im } of ui.channel?.msgs ?? []) if (im) im.data = undefined;
  await until(() => ui.channel?.conn.on && ui.channel.msgs.find(({ im }) => im)?.im?.data);
  // Beto was made staff and Ana was not, so hers is the bar with a single tool.
  expect(elById('cm-tools').children).toHaveLength(1);
});

test('a line in another language is read in the own one, and as it was written', async () => {
  const { clock, backEnd } = headless();
  backEnd.setSwitch('chatTradutor', true);
  // The switch reaches the game only with the launch settings, which are therefore fetched again.
  await clock.runUntil(fetchLaunch());
  await hear('anyone on the free road?', { lg: 'en' });
  // The translation on this back end is the same text with the language in front, so the two can
  // be told apart.
  await until(() => item('[pt] anyone on the free road?'));
  const line = item('anyone');
  expect(line?.querySelector('.is-original')).toBeNull();
  press('[data-cm="tr-orig"]', line);
  expect(line?.querySelector('.is-original')?.textContent).toBe('anyone on the free road?');

  // One that has failed is offered after a while.
  const channel = ui.player.channels.get('global');
  const id = channel?.msgs.at(-1)?.id ?? '';
  // The failure is handed straight to the panel, and the offer to translate must go at once. It
  // comes back when the list's tick finds the translation missing.
  if (channel) ui.hear(channel, { t: 'tr', id, to: 'pt', why: 'fail' });
  expect(line?.querySelector('.cm-tr')).toBeNull();
  await until(() => line?.querySelector('.cm-tr')?.textContent === 'Traduzir');
});

test('a party, a queue and a convoy each take the player in, and their cards end', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  const leader = new TestMember(backEnd, beto).send({ t: 'create' });
  const code = leader.party?.code ?? '';
  await talker.send({ t: 'party', code, mode: 'ranked', size: 4, cid: 'p' });
  await until(() => lastLine().includes('está chamando para o grupo · Ranqueada'));
  press('.cm-card .btn', list().lastElementChild as Element);
  await until(() => game.party.code === code);
  // Following a call closes the chat before it joins, and the squad screen is then the open one.
  expect([ui.isOpen(), game.siege.squadOpen]).toEqual([false, true]);
  // Ana is put out first and the leader leaves after her. The party is then empty, which ends the
  // call on its card.
  leader.send({ t: 'kick', id: game.party.me?.id ?? 0 });
  await until(() => !game.party.inParty);
  leader.send({ t: 'leave' });
  setSquadOpen(game, false);
  await drive.clock.runUntil(ui.open('global'));
  await until(() => lastLine().includes('convite encerrado'));

  const convoy = new TestMember(backEnd, beto).send({ t: 'create' });
  await talker.send({ t: 'comboio', code: convoy.party?.code ?? '', mode: 'free', cid: 'c' });
  await until(() => lastLine().includes('está montando um comboio · Pista livre'));
  press('.cm-card .btn', list().lastElementChild as Element);
  await until(() => game.party.code === convoy.party?.code);
  convoy.send({ t: 'kick', id: game.party.me?.id ?? 0 }, { t: 'leave' });
  await until(() => !game.party.inParty);
  // Being put out of a convoy is told with the name of its caller.
  expect(game.hud.notices.toasts.textContent).toContain('Você saiu do comboio de Beto.');
  setSquadOpen(game, false);
  await drive.clock.runUntil(ui.open('global'));
  await until(() => lastLine().includes('Comboio encerrado'));

  // Beto waits in the queue through a connection of his own, as the talker only speaks in the
  // chat.
  const rival = new TestClient(backEnd);
  await rival.send({
    t: 'queue',
    mode: 'finish',
    size: 3,
    name: 'Beto',
    token: beto.token,
    fx: 1,
    tk: 1,
    bm: 3,
    cl: 1,
  });
  await talker.send({ t: 'queue', mode: 'finish', size: 3, n: 1, cid: 'q' });
  await until(() => lastLine().includes('está na fila · Chegada'));
  press('.cm-card .btn', list().lastElementChild as Element);
  // Beto and Ana make two. The mode and size checked next come from the card, as Ana has chosen
  // neither here.
  await until(() => game.queue.mpQueueCount === 2);
  expect([game.queue.prefs.mode, game.queue.prefs.size, game.hud.current]).toEqual(['finish', 3, 'mp']);
  closeMp(game);
  rival.cut();
});

test('the player calls others too: from the queue, and into a convoy that rests for three minutes', async () => {
  const drive = headless();
  const { game } = drive;
  openMp(game);
  Object.assign(game.queue.prefs, { mode: 'finish', size: 4 });
  enterQueue(game);
  await until(() => game.mp.searching && talker && game.queue.mpQueueCount === 1);
  await drive.advance(1);
  elById('mp-call-global').click();
  await until(() => talker.last('msg')?.m.fq?.size === 4);
  // The card's id has to be known here before the queue is left, since leaving takes that card
  // back.
  await until(() => ui.player.queueCardId);
  closeMp(game);
  // The deletion must name the call itself, which is still the last message heard.
  await until(() => talker.last('del')?.id === talker.last('msg')?.m.id);

  showScreen(game.hud, 'menu');
  elById('btn-squad').click();
  await until(() => document.querySelector('#sq-bar .sq-convoy'));
  document.querySelector<HTMLElement>('#sq-bar .sq-convoy')?.click();
  await until(() => talker.last('msg')?.m.cb);
  // After a call the button counts down to the next one instead of offering it.
  await until(() => document.querySelector('#sq-bar .sq-convoy')?.textContent?.includes('De novo em'));
  // The guest joins by the id of the chat message, as followCall does for a convoy, and needs no
  // party code.
  const guest = new TestMember(drive.backEnd, beto).send({ t: 'join', cb: talker.last('msg')?.m.id });
  await until(() => game.party.online.length === 2);
  await until(() => document.querySelector('.sq-name[data-sq="member"]'));
  document.querySelector<HTMLElement>('.sq-name[data-sq="member"]')?.click();
  elById('sqm-ask').click();
  elById('sqm-kick').click();
  await until(() => guest.last('kicked')?.by === 'Ana');
  setSquadOpen(game, false);
});

test('a giveaway is claimed once, and a block hides the lines at once', async () => {
  const drive = headless();
  drive.backEnd.advance(DAY_MS);
  await drive.clock.runUntil(ui.open('global'));
  await beto.ok('POST /api/drop', { act: 'create', ch: 'global', kind: 'gems', amount: 50, n: 2, minutes: 30 });
  await until(() => lastLine().includes('50 diamantes'));
  // The balance is read before the claim, so the check holds whatever Ana had already.
  const gems = drive.game.account.user?.gems ?? 0;
  press('[data-cm="drop-claim"]');
  await until(() => lastLine().includes('Resgatado ✓'));
  // Two were on offer and Ana took one.
  expect(lastLine()).toContain('1/2 resgatados');
  await until(() => drive.game.account.user?.gems === gems + 50);

  press('[data-cm="who"]', item('bora correr?'));
  press('[data-cm="w-report"]');
  press('[data-why="golpe"]');
  // There is no wait before this: the lines must be gone before the back end has answered the
  // report. Ana's answer still quotes Beto but begins with her own name, so it does not count.
  expect(lines().some((line) => line.startsWith('Beto'))).toBe(false);
  await until(() => elById('cm-note').textContent?.startsWith('Denúncia enviada'));
});
