// The clans' pages in the real game, on the real back end, with a clan that others act on at the same time.
import { beforeAll, expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { CLAN_RULES } from '../../../server/social/clans/clanActs';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { refreshClan } from '../community/communityState';
import { clanEmblemHtml } from './clanEmblems';

const headless = useHeadlessGame({ account: 'Ana' });
let beto: TestPlayer;
let caio: TestPlayer;

function community() {
  const { inst } = headless().game.screens.community;
  if (!inst) throw new Error('The community has not come.');
  return inst;
}
const found = (selector: string) => elById('cm-body').querySelector<HTMLElement>(selector);
const textOf = (selector: string) => found(selector)?.textContent?.replace(/\s+/g, ' ').trim();
const note = () => elById('cm-note').textContent;
const until = (test: () => unknown) => headless().until(() => Boolean(test()));

async function press(selector: string): Promise<void> {
  await until(() => found(selector));
  found(selector)?.click();
}

function fill(form: string, fields: Record<string, string>): void {
  for (const [name, value] of Object.entries(fields)) {
    const field = elById(form).querySelector<HTMLInputElement>(`[name="${name}"]`);
    if (!field) throw new Error(`${form} has no ${name}.`);
    field.value = value;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}

const send = (form: string) => elById<HTMLFormElement>(form).requestSubmit();

/** What others did meanwhile. */
const follow = () => headless().clock.runUntil(refreshClan(community(), 0));

beforeAll(async () => {
  const { backEnd, clock } = headless();
  [beto, caio] = [await backEnd.signUp('Beto'), await backEnd.signUp('Caio')];
  await clock.runUntil(headless().game.screens.community.warm());
  await clock.runUntil(community().open('clan'));
});

test('founding: the preview follows, a refusal and a refresh keep what was typed, and gold opens the chat', async () => {
  await press('[data-cm="clan-create"]');
  expect(textOf('#cl-preview')).toBe('TAGNome do clã É assim que aparece no chat: TAGAna');
  fill('cm-create', { name: ' Noite <i>Veloz</i> ', tag: 'nv!x9zz', desc: '<img src=x> à noite' });
  expect(textOf('#cl-preview')).toContain('NVX9Noite <i>Veloz</i>');
  fill('cm-create', { name: 'Noite Veloz', tag: 'nv' });
  send('cm-create');
  await until(() => note()?.includes('Ouro insuficiente'));
  expect(textOf('#cl-short')).toContain('Faltam 1.000');
  headless().backEnd.give('Ana', { gold: CLAN_RULES.price + 50 });
  await follow();
  expect(found('#cl-short')?.childElementCount).toBe(0);
  expect(found('[name="name"]')).toHaveProperty('value', 'Noite Veloz');
  send('cm-create');
  await until(() => community().pane === 'chat');
  expect(community().player.mine?.clan).toMatchObject({ name: 'Noite Veloz', tag: 'NV' });
  await until(() => headless().game.account.user?.gold === 50);
});

test("the leader's tools: a request is let in, a removal asks twice within 3 s, and the tag ends the clan", async () => {
  const { player } = community();
  const id = player.mine?.clan?.id ?? 0;
  for (const friend of [beto, caio]) await friend.ok('POST /api/clan', { act: 'join', id });
  await follow();
  community().panel?.clans.presses['clan-profile']?.(document.body);
  expect([textOf('.cl-desc'), found('.cl-desc img')]).toEqual(['<img src=x> à noite', null]);

  const kick = '[data-name="Beto"][data-tool="kick"]';
  await press(kick);
  expect(textOf(kick)).toBe('Confirmar');
  await headless().advance(3.1);
  expect(textOf(kick)).toBe('Tirar');
  await press(kick);
  expect(player.mine?.clan?.n).toBe(3);
  await press(kick);
  await until(() => player.mine?.clan?.n === 2);
  expect((await beto.ok('GET /api/clan')).clan).toBeNull();

  await press('[data-cm="clan-disband"]');
  fill('cm-disband', { confirm: 'xx' });
  send('cm-disband');
  await until(() => note()?.includes('não confere'));
  await press('[data-cm="clan-disband"]');
  fill('cm-disband', { confirm: 'nv' });
  send('cm-disband');
  await until(() => community().pane === 'hub' && textOf('#cm-clanlist')?.includes('Nenhum clã ainda'));
});

test('asking to join goes to the ranking, where the request can be withdrawn; an answer opens the chat', async () => {
  const { player } = community();
  headless().backEnd.give('Beto', { gold: CLAN_RULES.price });
  const look = { desc: '', color: 'cyan', icon: 'wolf', join: 'request' } as const;
  await beto.ok('POST /api/clan', { act: 'create', name: 'Lobos', tag: 'LOB', ...look });
  community().panel?.clans.presses['clan-browse']?.(document.body);
  await press('[data-cm="clan-view"]');
  await until(() => community().pane === 'profile');
  await press('[data-cm="clan-join"]');
  await until(() => textOf('[data-cm="clan-cancel"]') === 'Cancelar pedido');
  expect(community().pane).toBe('hub');
  await press('[data-cm="clan-cancel"]');
  await press('[data-cm="clan-join"]');
  await until(() => player.mine?.requests.length === 1);
  await beto.ok('POST /api/clan', { act: 'accept', name: 'Ana' });
  await follow();
  expect([community().pane, player.clanCh]).toEqual(['chat', `clan-${player.mine?.clan?.id}`]);

  await until(() => player.channels.get(player.clanCh)?.conn.on);
  await beto.ok('POST /api/clan', { act: 'kick', name: 'Ana' });
  await until(() => community().pane === 'hub' && player.clanCh === '');
  expect([...player.channels.keys()]).toEqual(['global']);
});

test('an emblem that is not known is a violet bolt, and light colours take dark ink', () => {
  const markup = (color: string, icon: string) => String(clanEmblemHtml(color, icon));
  expect(markup('toString', 'constructor')).toBe(markup('violet', 'bolt'));
  const light = ['gold', 'white', 'cyan', 'red', 'blue'].map((color) => / light"/.test(markup(color, 'star')));
  expect(light).toEqual([true, true, true, false, false]);
});
