// Evenings at the meet: the real game in the real rooms, from the card to the way back into the pit.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { useHeadlessGame } from '../../../tests/support/headlessGame';

const headless = useHeadlessGame({ account: 'Ana' });
const panel = () => elById('qn-body').textContent ?? '';
const press = (selector: string) => document.querySelector<HTMLElement>(selector)?.click();

beforeEach(() => {
  vi.stubGlobal('confirm', () => true);
  const drive = headless();
  const { game } = drive;
  drive.beforeFrame = () => {
    if (game.state !== 'running') return;
    drive.keepClearAt ??= game.player.x;
    if (game.cambio.active && game.cambio.box.perfectNow) game.cambio.pendUp = 1;
    // A good drift, which the wheel of a test cannot hold.
    if (game.player.drift2) game.player.drift2.chain.banked = 640;
  };
});

afterEach(() => {
  const drive = headless();
  drive.keepClearAt = null;
  drive.beforeFrame = () => {};
});

async function enterRoom(time: string): Promise<void> {
  const drive = headless();
  drive.backEnd.setTime(time);
  await drive.game.screens.meet.ui.open();
  await drive.until(() => document.querySelector('#qn-enter'));
  press('#qn-enter');
  await drive.until(({ qnGlue }) => qnGlue.backdrop.on && qnGlue.venue);
}

const road = ({ route }: Game) => [route.seed, route.circuit?.id];

test.each([
  { heat: 'drag', night: '2026-10-29 20:05', metres: 402, popup: 'Chegada!', result: /Seu tempo: \d+,\d{3} s/ },
  { heat: 'drift', night: '2026-10-29 20:30', metres: 0, popup: 'Fim da bateria!', result: /Seu drift: 640 pts/ },
  { heat: 'kart', night: '2026-11-05 20:05', metres: 8640, popup: 'Bandeirada!', result: /Sua melhor volta: \d/ },
])('$heat: called from the pit, driven to its end, and back with a result', { timeout: 120_000 }, async (evening) => {
  const { heat, night, metres, popup, result } = evening;
  const drive = headless();
  const { game } = drive;
  await enterRoom(night);
  const pitRoad = road(game);
  press(`[data-act="fila"]:is([data-prova="${heat}"], :not([data-prova]))`);
  await drive.until(() => document.querySelector('#qn-call:not(.hidden)'));
  press('#qn-pronto');

  await drive.until(({ state }) => state === 'running', 30);
  if (heat !== 'drift') expect(road(game)).toEqual(pitRoad);
  expect([game.cambio.active, game.player.drift2 !== null]).toEqual([heat === 'drag', heat === 'drift']);
  await drive.until(({ state }) => state !== 'running', 300);
  expect(game.hud.notices.popupTitle.textContent).toBe(popup);
  expect(game.run.distance).toBeGreaterThanOrEqual(metres);
  expect(game.traffic.cars).toEqual([]);

  await drive.until(({ state, qnGlue }) => state === 'menu' && qnGlue.backdrop.on, 40);
  expect(panel()).toMatch(result);
  game.screens.meet.ui.close();
  await drive.until(({ qnGlue, mp }) => !qnGlue.backdrop.on && !mp.qn);
  expect([game.qnGlue.venues.size, game.qnGlue.crowd?.items.length, game.route.seed]).toEqual([0, 0, undefined]);
});
