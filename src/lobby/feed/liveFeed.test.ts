// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { cardsOf } from './feedCards';
import { LiveFeed, loopSeconds } from './LiveFeed';

/**
 * Taken from the parameter of `cardsOf` itself, so a change to what it accepts shows up here as a
 * type error.
 */
type News = Parameters<typeof cardsOf>[0];

/**
 * Handed to `cardsOf` as the present, and every `at` is counted back from it, so the ages in the
 * expected words do not depend on when the tests run.
 */
const NOW = Date.UTC(2026, 9, 14);
const MINUTE = 60_000;
const NO_LEADERS = { solo: undefined, chase: undefined };
const bought = (name: string): News['events'][number] => ({
  t: 'buy',
  item: 'paint:chrome',
  itemName: 'Pintura',
  name,
  at: NOW - 5 * MINUTE,
});
/**
 * Goes through a real element so that entities are decoded and tags drop out. Texts of
 * neighbouring elements then touch, which is why the expected lines read "Perseguição12,34 km"
 * with no space between.
 */
const textsOf = (news: News, catalogue: Parameters<typeof cardsOf>[1] = []) =>
  cardsOf(news, catalogue, NOW).map((card) => {
    const element = document.createElement('p');
    element.innerHTML = String(card.html);
    return [card.kind, element.textContent?.trim().replace(/\s+/g, ' ')].join(': ');
  });

test('what happened is told in words, two cards about people to one about a board', () => {
  const events: News['events'] = [
    { t: 'rec', board: 'chase', pos: 1, value: 12_340, beat: '<Beto>', name: 'Ana', at: NOW - 1000 },
    { t: 'rec', board: 'solo', pos: 3, value: 900, name: 'Caio', at: NOW - 26 * 60 * MINUTE },
    { t: 'win', value: 12, name: 'Duda', at: NOW - 3 * 60 * MINUTE },
    { t: 'rec', board: 'daily', pos: 1, value: 5000, name: 'Lia', at: NOW - 3 * 24 * 60 * MINUTE },
  ];
  const tops = { solo: { name: 'Ana', value: 52_310 }, chase: { name: 'Beto', value: 8000 } };
  // Two events, then one leader, and so on: four events and two leaders alternate as 2, 1, 2, 1.
  // Metres become kilometres only for long distances (12340 is "12,34 km", 900 stays "900 m"), and
  // 26 hours ago is already "ontem". `<Beto>` survives as text only if it was escaped; as a tag it
  // would vanish.
  expect(textsOf({ events, tops })).toEqual([
    'rec: Ana pegou o TOP 1 da Perseguição12,34 km · passou <Beto> · agora',
    'rec: Caio entrou no TOP 3 do Recorde900 m · ontem',
    'top: Ana lidera o ranking com 52,31 kmConsegue passar?',
    'rec: Duda venceu uma corrida online12ª vitória · há 3 h',
    'rec: Lia venceu o Desafio do dia5,00 km · há 3 dias',
    'top: Beto fugiu 8,00 km da políciaRecorde da Perseguição',
  ]);
  // More purchases than the board takes, and no leaders to mix in: 20 events are cut to 14 cards.
  const many = Array.from({ length: 20 }, (_, nth) => bought(`P${nth}`));
  expect(textsOf({ events: many, tops: NO_LEADERS })).toHaveLength(14);
});

test('cars that were won are named, but not the secret one, and a pack of the shop has its price', () => {
  const events: News['events'] = [
    { t: 'merit', car: 'kaze', name: 'Ana', at: NOW },
    { t: 'spin', car: 'fantasma', name: 'Beto', at: NOW },
    { t: 'gift', item: 'vip:30', itemName: 'VIP por 30 dias', name: 'Caio', at: NOW },
  ];
  const pack = { id: 'cars:br', kind: 'cars', name: 'Pacote BR', gems: 300 } as const;
  // With no leaders, the shop's pack takes the place after two people.
  expect(textsOf({ events, tops: NO_LEADERS }, [pack])).toEqual([
    'buy: Ana trocou cones por Kaze 2J nos Prêmios de Méritoagora',
    'buy: Beto ganhou ??? no Giro Corvenaagora',
    'news: Pacote BR por 300Na loja',
    'buy: Caio ganhou VIPagora',
  ]);
});

test('an item shows its picture, and an app store’s game tells of nothing that was sold for another price', () => {
  const items = ['paint:chrome', 'paint:hw26_gore', 'coins:480', 'starter'];
  const events = items.map((item) => ({ ...bought('Ana'), item }));
  // A function, so that the same events are drawn again once `navigator` has been replaced.
  const signs = () =>
    cardsOf({ events, tops: NO_LEADERS }, [], NOW).map(({ html }) => /shop\/[\w-]+|#i-\w+/.exec(String(html))?.[0]);
  expect(signs()).toEqual(['shop/paint-chrome', '#i-shop', '#i-gem', 'shop/gift-roleta']);
  vi.stubGlobal('navigator', { userAgent: 'iPhone CorvenaApp CorvenaIOS' });
  expect(signs()).toEqual(['shop/paint-chrome', '#i-shop']);
  vi.unstubAllGlobals();
});

test('the board keeps its pace, and passes on undisturbed while its news are the same', () => {
  // A fifth of the length gets more than a fifth of the time: 18 seconds, where plain proportion
  // would give 10.
  expect([loopSeconds(1900), loopSeconds(380)]).toEqual([50, 18]);
  vi.useFakeTimers();
  // Never settles, so no reply can repaint the board between the assertions.
  vi.stubGlobal('fetch', () => new Promise(() => undefined));
  document.body.innerHTML = '<div id="menu"><div class="menu-topbar"></div></div>';
  const board = new LiveFeed({ account: { token: null } } as Game);
  const track = () => document.querySelector('.feed-track');
  board.paint(cardsOf({ events: [bought('Ana')], tops: NO_LEADERS }, [], NOW));
  const first = track();
  board.paint(cardsOf({ events: [bought('Ana')], tops: NO_LEADERS }, [], NOW));
  // The second list is a new array with equal content, so this holds only if `paint` compares
  // content and keeps the element.
  expect(track()).toBe(first);
  board.paint(cardsOf({ events: [bought('<img src=x>')], tops: NO_LEADERS }, [], NOW));
  expect(track()).not.toBe(first);
  expect(track()?.querySelector('[data-profile]')?.textContent).toBe('<img src=x>');
  board.paint([]);
  expect(track()).toBeNull();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
