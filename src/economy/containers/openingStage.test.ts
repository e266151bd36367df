// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { setA11y } from '@/shell/a11y/a11yState';
import { ContainersPanel, type ContainersRoom } from './ContainersPanel';
import type { ContainerOpenResult } from './containerRecords';
import { closeStage, playOpen } from './openingStage';

/**
 * One prize of each sort: a duplicate paid out as 120 gold, and a new item whose `tk` picks the
 * subtitle about the trunk. The duplicate has no name, so its line falls back on the general words
 * for the item. The tags in the other name must show up as plain text on the card.
 */
const RESULT: ContainerOpenResult = {
  r: 'container',
  name: 'Container',
  rarity: 'épico',
  items: [
    { kind: 'dupe', amount: 120, id: 'x' },
    { kind: 'item', id: 'y', name: '<i>Roda</i>', tk: true },
  ],
  capped: true,
};

let panel: ContainersPanel;
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const words = (selector: string) => [...document.querySelectorAll(selector)].map((element) => element.textContent);

beforeEach(() => {
  vi.useFakeTimers();
  setA11y('motion', 'off');
  document.body.innerHTML =
    '<p id="spoken"></p><div class="cx-room"><div class="cx-room-ui"><div id="body"></div></div></div>';
  // The panel's element lies inside `.cx-room`, which `playOpen` looks for with `closest`; the
  // stage is therefore mounted in the room and not in the body, and `.cx-room-ui` can turn inert.
  panel = new ContainersPanel({ account: { user: null }, audio: {} } as Game);
  panel.el = find('#body');
});

test('the card comes when the container has opened, and tells what happened to each prize', async () => {
  playOpen(panel, RESULT, 'c1');
  expect([find('.cx-box') !== null, find('.cx-room-ui')?.inert]).toEqual([true, true]);
  // The card is due at 1900 ms of opening plus 380 ms, so 2280 ms: this stops 10 ms before it, and
  // the next step goes 10 ms past it.
  await vi.advanceTimersByTimeAsync(2270);
  expect(find('.shown')).toBeNull();
  await vi.advanceTimersByTimeAsync(20);
  expect(find('.shown')).not.toBeNull();
  expect(words('.st3-item b')).toEqual(['+120 de ouro', '<i>Roda</i>']);
  expect(words('.st3-item small')).toEqual([
    'Você já tinha o item, então virou ouro',
    'Foi para o porta-malas: escolha em qual carro instalar',
  ]);
  expect(find('#spoken')?.textContent).toContain('+120 de ouro Você já tinha o item');
  expect(find('.st3-note')?.textContent).toMatch(/^Épico · chance de cair\nLimite diário/);

  closeStage(panel, { refresh: false });
  // The stage stays for 220 ms to fade before it is removed.
  await vi.advanceTimersByTimeAsync(230);
  expect([panel.stage, find('.cx-opening'), find('.cx-room-ui')?.inert]).toEqual([null, null, false]);
});

test('a tap cuts it short, and a second opening takes its place', async () => {
  const hall = { reveal: vi.fn(), skip: vi.fn(), endReveal: vi.fn() };
  panel.room3d = hall as Partial<ContainersRoom> as ContainersRoom;
  playOpen(panel, RESULT, 'c1');
  expect(hall.reveal.mock.calls[0].slice(0, 4)).toEqual([
    'c1',
    'container',
    { gold: true, itemSvg: expect.any(String) },
    1.9,
  ]);
  find('.cx-opening')?.click();
  expect([hall.skip.mock.calls.length, find('.shown.skip') !== null, find('.cx-box')]).toEqual([1, true, null]);

  setA11y('motion', 'on');
  playOpen(panel, { ...RESULT, items: [] }, 'c2');
  // With reduced motion the card is due after 10 ms. The first stage was removed at once, without
  // its fade, so a single one is left.
  await vi.advanceTimersByTimeAsync(12);
  expect([document.querySelectorAll('.cx-opening').length, find('.shown.calm') !== null]).toEqual([1, true]);
});
