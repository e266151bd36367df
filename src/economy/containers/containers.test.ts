// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { register } from '@/account/api/signIn';
import type { Markup } from '@/base/dom/html';
import { HOUR_MS } from '@/base/durations';
import type { Game } from '@/core/Game';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { ContainersPanel } from './ContainersPanel';
import { speedUpCost } from './containerRecords';
import { escapeContainers, mountContainers, unmountContainers } from './containersRoom';
import { refreshContainers } from './containersView';
import { containerTimeText } from './containerTexts';

// No 3D here: the page draws the crates itself.
vi.mock('@/scenery/stages/ContainerRoom3d', () => ({ ContainerRoom3d: { create: async () => null } }));

const toasts: string[] = [];
// Vitest lifts this call above the imports, before `toasts` exists. That works because the array
// is touched only when a notice is shown, not when the factory runs. The tags are cut out so that
// tests compare plain words.
vi.mock('@/hud/race/Notices', () => ({
  showToast: (_: object, content: Markup) => toasts.push(String(content).replace(/<[^>]*>/g, '')),
}));

const panelOf = (account: AccountClient) => new ContainersPanel({ account, audio: {}, renderer: {} } as Game);

let server: TestServer;
let account: AccountClient;
let panel: ContainersPanel;

const signUp = (name: string) => register(account, name, TEST_PASSWORD, true);
const find = <E extends HTMLElement = HTMLElement>(selector: string) => document.querySelector<E>(selector);
/**
 * Templates put line breaks between their elements, so each run of white space becomes one space.
 * A missing element gives undefined.
 */
const words = (selector: string) => find(selector)?.textContent?.replace(/\s+/g, ' ').trim();

/**
 * Waits for the element, clicks it and waits until the panel is no longer busy. The last wait
 * checks at once, so it covers an action only if the click itself sets `busy`.
 */
async function press(selector: string): Promise<void> {
  await vi.waitFor(() => expect(find(selector)).not.toBeNull());
  find(selector)?.click();
  await vi.waitFor(() => expect(panel.act.busy).toBe(false), 10_000);
}

/**
 * The scene is the first of the two divs, but `mountContainers` takes the body first. The room
 * counts as entered once the server's rules are there and the 3D hall has turned out to be
 * missing.
 */
async function enter(): Promise<void> {
  const [scene, body] = document.querySelectorAll<HTMLElement>('.cx-room > div');
  mountContainers(panel, body, scene);
  await vi.waitFor(() => expect([panel.info, panel.ready3d]).toEqual([expect.anything(), 'no']));
}

// The order matters: storage is emptied before the client is made, and `fetch` leads to the test
// server before anybody signs up. `toasts` is emptied in place, because the mock above writes to
// this same array.
beforeEach(async () => {
  localStorage.clear();
  document.body.innerHTML = '<div id="app"><div class="cx-room"><div></div><div></div></div></div>';
  server = new TestServer();
  vi.stubGlobal('fetch', server.fetch);
  account = new AccountClient();
  await signUp('Ana');
  toasts.length = 0;
  panel = panelOf(account);
});

test.each([
  [3_725_000, '1 h 02 min'],
  [3_599_999, '1 h 00 min'],
  [59_001, '1:00'],
  [0, '0:00'],
])('%i ms read as %s', (ms, text) => expect(containerTimeText(ms)).toBe(text));

test('a wait costs gold by the started minute, and never less than 10', () => {
  // 90 s are 2 started minutes, and 2 * 3 = 6 is raised to 10. Ten minutes at 5 cost 50, one
  // millisecond more starts the eleventh and costs 55, and 240 minutes at 3 cost 720.
  const costs = [speedUpCost(90_000, 3), speedUpCost(600_000, 5), speedUpCost(600_001, 5), speedUpCost(4 * HOUR_MS, 3)];
  expect(costs).toEqual([10, 50, 55, 720]);
});

test('a container is started, waited for and opened for the piece that was chosen', async () => {
  await server.admin('container', 'Ana', 'mochila');
  await server.admin('container', 'Ana', 'caixote');
  await enter();
  // Two containers were given, so the other two cards are free bays.
  expect(document.querySelectorAll('.cx-card')).toHaveLength(4);
  expect(words('[data-r="mochila"] .cx-has')).toBe(
    'Vem: 40 de ouro + mais 400 de ouro ou 1 item à sua escolha (3 opções)',
  );

  await press('[data-r="mochila"] [data-act="start"]');
  // The wait is 15 minutes, and a second may have passed by the time the text is read.
  expect(words('[data-r="mochila"] .cx-state')).toMatch(/^Abre em 1[45]:\d\d$/);
  expect(find<HTMLButtonElement>('[data-r="caixote"] [data-act="start"]')?.disabled).toBe(true);

  // Only the server's clock moves, so the page has to ask again before it shows the container as
  // ready.
  server.advance(HOUR_MS);
  await refreshContainers(panel);
  const pick = find<HTMLSelectElement>('[data-pick]');
  if (!pick) throw new Error('There is nothing to choose.');
  // The first option is the gold, so the second is the first item.
  const [, piece] = pick.options;
  pick.value = piece.value;
  // Setting a value from code fires no event, so the change has to be announced by hand.
  pick.dispatchEvent(new Event('change', { bubbles: true }));
  await press('[data-act="open"]');
  expect(words('.cx-stage, .cx-room')).toContain(piece.textContent);
  expect(account.user?.trunk).toMatchObject([{ item: piece.value }]);
  // The first escape closes the opening; the second finds nothing left to close.
  expect([escapeContainers(panel), escapeContainers(panel)]).toEqual([true, false]);
});

test('where chance decides, the sheet shows the odds and the cards keep their secret', async () => {
  // Has to happen before the room is entered, since the panel takes its rules from the server's
  // answer.
  server.setSwitch('merito', false);
  await server.admin('container', 'Ana', 'cheio', 'pass');
  await enter();
  expect(find('.cx-bays')?.textContent).not.toContain('Vem:');
  await press('#cx-chances');
  expect(words('.cx-sheet')).toMatch(/^Chances.*cerca de 35%.*Mochila62%.*60 de ouro50%/);
  await press('#cx-sheet-close');
  await press('#cx-passe');
  expect(words('.cx-sheet .cx-card')).toMatch(/^Container cheio Lendário · do Passe Abre sozinho em 12 h 00 min/);
  // The elements are evaluated from left to right, so `sheet` is read after the escape has closed
  // it.
  expect([escapeContainers(panel), panel.sheet]).toEqual([true, null]);
});

test('a lost answer leaves the panel usable, and one that comes late is for its own player alone', async () => {
  await server.admin('container', 'Ana', 'mochila');
  await enter();
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  await press('[data-act="start"]');
  expect(words('.cx-msg')).toBe('Sem conexão com o servidor. Tente de novo.');

  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // The server handles the request at once, still for Ana, but the reply is held back until
  // `answer` is called.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof server.fetch>) => {
    const reply = await server.fetch(...request);
    await answered;
    return reply;
  });
  // This request has to reach the slow `fetch` before the next line puts the direct one back for
  // Bia's sign-up.
  const late = refreshContainers(panel);
  vi.stubGlobal('fetch', server.fetch);
  await signUp('Bia');
  answer();
  await late;
  await refreshContainers(panel);
  // Ana's container came in after the change of player and must not show up in Bia's list.
  expect([panel.player, panel.list]).toEqual(['bia', []]);
});

test('a prize that comes after the player has left is told in passing', async () => {
  await server.admin('container', 'Ana', 'mochila');
  await enter();
  await press('[data-act="start"]');
  server.advance(HOUR_MS);
  await refreshContainers(panel);
  // Not `press`, which would wait for the answer: the room has to be left while the request is
  // still under way.
  find('[data-act="open"]')?.click();
  unmountContainers(panel);
  // Nothing was picked, so gold is taken: 40 sure and 400 in place of the item.
  await vi.waitFor(() => expect(toasts).toEqual(['Mochila · 440 de ouro']));
});

test('a guest is led to the account, and the server is not asked', () => {
  // The setup has signed Ana in. Without this the new client could find her session and would be
  // no guest.
  localStorage.clear();
  const guest = panelOf(new AccountClient());
  const fetch = vi.spyOn(globalThis, 'fetch');
  const [scene, body] = document.querySelectorAll<HTMLElement>('.cx-room > div');
  mountContainers(guest, body, scene);
  expect([words('.cx-foot'), words('.cx-msg')]).toEqual(['Entrar para ganhar containers', undefined]);
  expect(fetch).not.toHaveBeenCalled();
});

test('a name from the server never becomes a tag', async () => {
  await enter();
  const name = '<img src=x>';
  // The id holds a quote and a bracket, which would end an attribute if they were not escaped; the
  // name would become an image.
  panel.list = [{ id: '"><b>', r: 'mochila', name, rarity: name, state: 'idle', left: 1, total: 1, from: name }];
  mountContainers(panel, panel.el as HTMLElement, panel.sceneEl as HTMLElement);
  expect([find('.cx-card img'), find('.cx-card h3')?.textContent]).toEqual([null, name]);
});
