/*
 * Checks how a player climbs, from the first races to the words of the level-up card. The first
 * two tests share one headless game and read the page as a player would, by the text of its
 * elements. `race` stands in for driving by writing a distance and a time into the run and ending
 * it, after which the tests wait for the page to follow. The last test needs no game: it renders
 * the trail from made-up rows.
 */
import { expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import type { LevelRow } from './levels/levelRecords';
import { trailHtml } from './levels/levelTrail';

/** A name that every object knows, and no account has been told of. */
const headless = useHeadlessGame({ account: 'constructor', newcomers: true });

/**
 * Undefined when the element is missing, which the tests use to tell that a popup is not there.
 * Runs of white space become one space, so that a pattern can span several elements.
 */
const textOf = (id: string) => document.getElementById(id)?.textContent?.replace(/\s+/g, ' ').trim();
/**
 * An open dialog from the lobby could stand in the way of the next race, so those not hidden are
 * closed by their own buttons.
 */
const closeDialogs = () => {
  for (const button of document.querySelectorAll<HTMLElement>('.support:not(.hidden) [id$="-close"]')) button.click();
};

/**
 * For 1.2 km the back end is advanced by 24 000, and the run gets 1200 for its distance and 21.6
 * for its time. The run must be `running` before its fields are written.
 */
async function race(km: number): Promise<void> {
  const drive = headless();
  const { game, backEnd } = drive;
  closeDialogs();
  game.commands.startMode('classic');
  await drive.until(() => game.state === 'running');
  backEnd.advance(km * 20_000);
  Object.assign(game.run, { distance: km * 1000, raceTime: km * 18 });
  game.commands.finishRace('crash');
}

test('a new account follows the journey to its lent car, and is told once of each level', async () => {
  const drive = headless();
  const { game } = drive;
  game.onb.data.races = 0;
  await drive.until(() => textOf('menu-level')?.startsWith('NV 1') === true);
  expect(document.getElementById('lvup')).toBeNull();

  const toasts: string[] = [];
  // Toasts are collected as they are added to the page, so the later checks do not depend on one
  // still being there.
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) {
      for (const node of addedNodes) {
        if (node instanceof Element && node.matches('.toast-item')) toasts.push(node.textContent ?? '');
      }
    }
  }).observe(document.body, { childList: true, subtree: true });

  await race(1.2);
  await drive.until(() => document.getElementById('go-j10') !== null && document.getElementById('go-xp') !== null);
  expect(textOf('go-j10')).toMatch(/^Jornada 1\/10 Prêmio: \+150 Corrida 2: 200 de ouro, falta 1 corrida$/);
  await drive.until(() => /^NV 2.*\+60 XP/.test(textOf('go-xp') ?? ''));
  // Nothing covers the result. The page has one popup, and a new car goes before its level.
  expect(textOf('pcnew')).toBeUndefined();
  // The new car is announced in the lobby, not over the result, so the test has to go back to the
  // menu to see it.
  game.commands.toMenu();
  await drive.until(() => textOf('pcnew')?.startsWith('Garagem Novo carro liberado!') === true);
  // The journey does not move with each race: it reads 3 after the third and again after the
  // fourth, then 4 and 5 after the next two.
  for (let n = 2; n <= 6; n++) {
    await race(1);
    await drive.until(() => textOf('go-j10')?.startsWith(`Jornada ${n > 3 ? n - 1 : n}/10`) === true);
  }
  expect(toasts).toContainEqual(expect.stringMatching(/^Jornada: .+ emprestado por 3 dias\. Teste na Garagem$/));
  expect(game.account.owned).toContain('car:hachi');
  game.commands.toMenu();
  await drive.until(() => textOf('fgoals')?.includes('Corra online') === true);
  expect(isUnhidden(elById('fgoals'))).toBe(true);
  // The rise in level comes as a toast here, and is awaited because it follows the other news.
  await drive.until(() => toasts.some((text) => text.startsWith('Você subiu de nível!')));
});

test('the moment of a level names what all the levels since the last one have brought', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  closeDialogs();
  // The experience is granted on the back end, so that the account really stands where the card
  // will say.
  await backEnd.admin('xp', 'constructor', '20000');
  const show = async () => {
    await game.screens.levels.ui.showLevelUp({ from: 9, to: 20, credited: 0 });
    return textOf('lvup');
  };
  expect(await show()).toMatch(
    /^Nível · Rara 9 Do nível 9 para o 20\. Kaze 2J.*550 de ouro.*Boné Neon.*Ativar 2x XP agora/,
  );
  // With the network gone the card must still open, but without a word about a prize.
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'));
  // Nobody knows then whether there was a prize.
  expect(await show()).not.toContain('prêmio');
  vi.restoreAllMocks();
});

test('the trail joins secret levels, and names of players stay text', () => {
  const day = { eff: 0, full: 3000, cap: 6000 };
  const me = { n: 5, xp: 400, a: 400, b: 600, x2u: 0, x2: [90], day };
  const row = (l: number, st: LevelRow['st']): LevelRow => ({ l, st, by: '<i>Zé</i>', p: [{ k: 'gold', n: 50 }] });
  // Levels 2 to 5 are taken, 6 is locked and 7 to 19 are hidden. The bold claim of a name in `by`
  // is markup on purpose: the next check looks for an `i` element made from it.
  const rows = Array.from({ length: 18 }, (_, i) => row(i + 2, i < 4 ? 'got' : i === 4 ? 'locked' : 'hidden'));
  const trail = mountMarkup(html`<div>${trailHtml({ rows, max: 999 }, me, undefined)}</div>`);
  expect(trail.querySelector('i i, small i')).toBeNull();
  expect(trail.querySelector('.nvl-old')?.textContent).toContain('Níveis 2 a 3');
  // Of the thirteen hidden levels the first nine and the last two are listed, and the gap stands
  // for 16 and 17.
  expect([...trail.querySelectorAll('.nvl-numbers > li')].map((each) => each.textContent).join(' ')).toBe(
    '7 8 9 10 11 12 13 14 15 … 18 19',
  );
  // The one boost in `x2` is 90, which the button words as 1.5 h.
  expect(trail.querySelector('#nvl-boost')?.textContent).toBe('Ativar 1.5 h de 2x');
});
