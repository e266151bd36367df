/*
 * Opens the guides in a headless game by clicking the page's own links and reads the result from
 * the document. The figures in bold are compared item by item, so a changed game constant or a
 * lost placeholder shows up here. The last test leaves the links aside and feeds ended runs
 * straight to the crash counter.
 */
import { expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { resume } from '@/flow/run/pause';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { noteQuickCrash } from './quickCrashOffer';

const headless = useHeadlessGame({ params: { 'set.tips': 'true' } });

/**
 * Warms the screen first: the link's click handler starts the opening without handing back
 * anything to wait for, and the tests look at the guide right after this.
 */
async function openFrom(selector: string): Promise<HTMLElement> {
  await headless().game.screens.guides.warm();
  const link = document.querySelector(selector) as HTMLElement;
  link.click();
  return link;
}

/**
 * Gives one string for each list item, its bold parts joined by spaces; an item without figures
 * gives an empty string.
 */
const figuresOf = (guide: string): string[] =>
  [...elById(guide).querySelectorAll('li')].map((item) =>
    [...item.querySelectorAll('b')].map((b) => b.textContent).join(' '),
  );

test("both guides tell the game's numbers; resuming closes one first, and the focus returns", async () => {
  const { game } = headless();
  game.commands.startMode('classic');
  game.commands.pause();
  const link = await openFrom('#pause [data-play-guide]');
  // The first entry holds `d`, `kmh`, `p1` and `p2` of `dica.pg.h1`. The fourth is 26 alone
  // because the time beside it is put in words.
  expect(figuresOf('play-guide')).toEqual(['1 22 20 30', '3 3', '122 3', '26', '1,1 0,7', '2 1', '3 2', '10', '']);
  elById('pg-police').click();
  expect(figuresOf('escape-guide')).toEqual(['70 90 4', '85 5 170 12', '5', '70 95 20 20', '', '', '8']);

  // With a guide open, the first call closes it and the game stays paused; the second starts the
  // countdown.
  resume(game);
  expect([game.state, document.querySelector('.guide'), document.activeElement]).toEqual(['paused', null, link]);
  resume(game);
  expect(game.state).toBe('countdown');
});

test('without the helicopter the escape guide does not speak of it', async () => {
  vi.spyOn(await import('@/shell/launch/launchSwitches'), 'switchOn').mockImplementation((name) => name !== 'heli');
  await openFrom('#pause [data-escape-guide]');
  expect(elById('escape-guide').textContent).not.toMatch(/helic/i);
  elById('escape-guide-no').click();
});

test('the guide repeats the tutorial', async () => {
  const { game } = headless();
  game.commands.toMenu();
  await openFrom('#modes [data-play-guide]');
  elById('pg-tutorial').click();
  expect([game.onb.replay, document.querySelector('.guide')]).toEqual([true, null]);
});

test('the third early crash of a newcomer offers the guide, once', () => {
  // These are the last values that still count: 1000 m is already too far, and 21 races are too
  // many.
  const early = { crashed: true, distance: 999, races: 20 };
  const runs = [
    early,
    { ...early, distance: 1000 },
    { ...early, crashed: false },
    { ...early, races: 21 },
    early,
    early,
    early,
  ];
  // The counter goes 1, 1, 1, 1, 2, 3, 4, so the sixth run offers the guide. The seventh is past
  // the threshold too, but the tip has been claimed by then.
  const offered = runs.map((run) => {
    noteQuickCrash(headless().game.tips, run);
    return isUnhidden(elById('go-tips'));
  });
  expect(offered).toEqual([false, false, false, false, false, true, false]);
});
