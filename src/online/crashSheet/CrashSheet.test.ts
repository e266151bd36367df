import { expect, test, vi } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { takeLook } from '@/garage/look/applyLook';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { CrashSheet } from './CrashSheet';
import { watchOthers } from './crashPause';
import { crashSheetMode, showAutoContinueToggle } from './crashSheetOptions';
import { currentPick, tbApply } from './sheetLook';

// Nobody has crashed.
vi.mock('./crashPause', async (actual) => ({ ...(await actual<object>()), watchOthers: vi.fn(), driveOn: vi.fn() }));

const headless = useHeadlessGame({ account: 'Ana' });
let sheet: CrashSheet;

const find = <T extends HTMLElement>(selector: string) => document.querySelector(selector) as T;
const press = (...selectors: string[]) => selectors.map((selector) => find(selector).click());

function show(best = 0): void {
  const { game } = headless();
  sheet ??= new CrashSheet(game);
  sheet.show(best);
}

test('settings apply at once and dim what they make pointless', () => {
  const dimmed = () => [...document.querySelectorAll<HTMLElement>('.tb .disabled')].map(({ dataset }) => dataset.row);
  show(12_479.6);
  expect(elById('tb-best').textContent).toBe('Seu recorde: 12.480 m');
  press('#tb-tagShow-mark');
  expect(dimmed()).toEqual(['tagDim']);
  press('#tb-tagShow-none');
  expect(dimmed()).toEqual(['tagWho', 'tagDim', 'tagSize', 'tagDist']);
  press('.tb [data-tab="hud"]', '#tb-distCounter-on', '#tb-distUnit-km', '#tb-profile-simple', '#tb-close');
  expect(headless().game.settings).toMatchObject({
    tagShow: 'none',
    distCounter: true,
    distUnit: 'km',
    hudStyle: 'simple',
  });
  expect(sheet.open).toBe(false);
  expect(watchOthers).toHaveBeenCalledOnce();
});

test('only what is owned is offered; it waits for "Continuar", and a trail alone builds no new car', async () => {
  const { game, backEnd } = headless();
  show();
  expect(isUnhidden(find('.tb [data-tab="trail"]'))).toBe(false);
  backEnd.give('Ana', { item: 'trail:ghost' });
  await refresh(game.account);
  show();
  press('.tb [data-tab="trail"]', '#tb-pick-ghost', '#tb-pick-off');
  expect([elById('tb-pane').children.length, isUnhidden(elById('tb-pending'))]).toEqual([2, false]);
  press('#tb-pick-ghost');
  expect([isUnhidden(elById('tb-pending')), game.look.trail === 'ghost']).toEqual([true, false]);
  const { model } = game.player;
  press('#tb-go');
  expect([game.look.trail, game.player.slot.want, game.player.model === model]).toEqual(['ghost', null, true]);

  show();
  press('.tb [data-tab="paint"]', '.tb .swatch:not(.active)', '#tb-go');
  await headless().until(({ player }) => player.model !== model, 10);
  expect(game.player.slot.shown?.look).toMatchObject({ trail: 'ghost', paint: game.look.paint });
});

test('a car with a paint of its own is painted over', async () => {
  const { game } = headless();
  takeLook(game, { ...game.look, model: 'aero_ouro', repaint: '' });
  tbApply(game, { ...currentPick(game), neon: 'off' });
  expect(game.look.repaint).toBe('');
  tbApply(game, { ...currentPick(game), paint: game.look.paint });
  expect(game.look.repaint).toBe('aero_ouro');
});

test('"Continuar automático" skips the sheet until it is unticked in the pause', () => {
  show();
  press('.tb [data-auto]');
  expect([sheet.open, crashSheetMode(true, true), crashSheetMode(false, true)]).toEqual([true, 'auto', 'none']);
  sheet.hide();
  showAutoContinueToggle(true);
  press('#btn-resume + .tb-auto-pause input');
  expect(crashSheetMode(true, true)).toBe('panel');
});
