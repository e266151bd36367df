/*
 * These tests play runs in a headless game and read from the page what each one leaves behind:
 * closing line, invitation, prizes, toasts and share sheet. Nobody drives the distance: a test
 * starts a run, writes distance and time onto it, and ends it with a crash. Where the answer of
 * the back end matters, that is moved on first by more than the run claims, such as 60_000 against
 * a `raceTime` of 55. The answers come later than the crash, so tests wait for the text or element
 * that shows them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { claimDaily } from '@/account/api/progression';
import { closeDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { perfBenchHost } from '@/coach/training/benchHost';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame({ account: 'Ana Lu' });

/**
 * The finished run is counted as well, so the stored count starts one lower: `races = 11` stores
 * 10, and the summary then sees 11. The distance is written after the start, so that it lands on
 * the run that `finishRace` ends.
 */
function finishAt(distance: number, { best = 0, races = 50 } = {}): void {
  const { game } = headless();
  game.bests.best = best;
  game.onb.data.races = races - 1;
  game.commands.startMode('classic');
  game.run.distance = distance;
  game.commands.finishRace('crash');
}

function closeDialogs(): void {
  for (const dialog of document.querySelectorAll<HTMLElement>('.support:not(.hidden)')) closeDialog(dialog);
}

afterEach(() => vi.restoreAllMocks());

// 750 is the first step above 743, and 50,000 is the last step, so nothing follows it. 1000 is
// below three quarters of 1500 (1125), so only a newcomer, up to race 10, hears of the missing 500
// m. 1400 is above 1125 and gets its line in any race.
test.each([
  [743, 0, 3, 'Próxima meta: passar de 750 m'],
  [50_000, 0, 3, ''],
  [1000, 1500, 10, 'Faltaram 500 m para o seu recorde'],
  [1000, 1500, 11, ''],
  [1400, 1500, 11, 'Quase! Faltaram 100 m para o seu recorde'],
])('%i m against a best of %i m, in race %i: "%s"', (distance, best, races, line) => {
  finishAt(distance, { best, races });
  // A hidden line counts as empty, whatever text it still holds.
  expect(isUnhidden(elById('go-close')) ? elById('go-close').textContent : '').toBe(line);
});

test('the lobby asks for a flag after the tenth race, and not again after the next', async () => {
  const drive = headless();
  await import('@/account/names/CountryDialog');
  // The day's reward would have the page's one popup, and so would the level that a run of the later tests brings.
  await claimDaily(drive.game.account);
  // The day's reward stands in the lobby since the start, and has had the page's one popup.
  closeDialogs();
  // Nor is it given to the note about the chat.
  localStorage.setItem('corvena.chatOi', '1');
  // The switch is set at the back end, and the launch data is fetched afterwards so that the page
  // can learn of it.
  drive.backEnd.setSwitch('avisos', false);
  await fetchLaunch();
  const asked: boolean[] = [];
  for (const races of [9, 10, 11]) {
    finishAt(100, { races });
    drive.game.commands.toMenu();
    await drive.advance(3.5);
    asked.push(document.querySelector('#cc-pick.cc-invite') !== null);
    // An invitation left open would still be found in the next round, and race 11 would wrongly
    // count as asked.
    document.getElementById('cc-later')?.click();
  }
  expect(asked).toEqual([false, true, false]);
});

test('a container that the run has brought stands on its summary, when it comes during the replay', async () => {
  const drive = headless();
  const { backEnd, game } = drive;
  // The replay bar is loaded before `fetch` is held back, and the run goes on until the replay has
  // something to show.
  await drive.clock.runUntil(game.screens.replayBar.warm());
  game.commands.startMode('classic');
  await drive.until(() => game.replay.instant.hasData);
  backEnd.advance(60_000);
  Object.assign(game.run, { distance: 1500, raceTime: 55 });
  const realFetch = fetch;
  let answer = () => {};
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(globalThis, 'fetch').mockImplementation((...request) => held.then(() => realFetch(...request)));
  game.commands.finishRace('crash');
  elById('btn-replay').click();
  await drive.until(() => game.state === 'replay');
  answer();
  await drive.until(() => elById('go-coins').textContent?.includes('Mochila') === true);
  // Gold and container are set as one piece of markup with nothing between them, hence
  // "corridaVocê" without a space.
  expect(elById('go-coins').textContent).toMatch(/de ouro pela corridaVocê ganhou uma Mochila · está no Porta-malas$/);
  expect(game.backdrop.container).toBe('mochila');
});

test('a long run tells of its medal, and of the missions that it has completed', async () => {
  const drive = headless();
  const { backEnd, game } = drive;
  const toasts: string[] = [];
  // Toasts follow each other and do not stay, so each is noted as it is added. The medal is queued
  // ahead of the missions, and is therefore in the list once the first mission shows.
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) for (const node of addedNodes) toasts.push(node.textContent ?? '');
  }).observe(elById('toast'), { childList: true });
  game.commands.startMode('classic');
  await drive.until(() => game.state === 'running');
  backEnd.advance(2_000_000);
  Object.assign(game.run, { distance: 101_000, raceTime: 1900, nearMisses: 300, escapes: 9, boostTime: 60 });
  game.commands.finishRace('crash');
  await drive.until(() => toasts.some((text) => text.startsWith('Missão concluída: ')));
  expect(toasts).toContain('Medalha de 100 km! · já está no seu perfil');
});

test('a training ends without what the run before it has brought', async () => {
  const drive = headless();
  const { backEnd, game } = drive;
  // The level strip must exist and the gold goal must be visible. The test waits for both, since
  // otherwise the training would have nothing to clear away.
  const brought = () => [document.getElementById('go-xp') !== null, isUnhidden(elById('go-goal'))];
  game.commands.startMode('classic');
  await drive.until(() => game.state === 'running');
  backEnd.advance(60_000);
  Object.assign(game.run, { distance: 1500, raceTime: 55 });
  game.commands.finishRace('crash');
  await drive.until(() => brought().every(Boolean));
  game.commands.toMenu();
  game.treino.armed = true;
  game.commands.startMode('classic');
  game.commands.finishRace('crash');
  // Read right after the end, without any wait: the old lines must go at once, not when some
  // answer arrives.
  expect([game.treino.active, ...brought()]).toEqual([true, false, false]);
});

test.each([
  ['takes it', null, false],
  ['is closed', 'AbortError', false],
  ['fails', 'NotAllowedError', true],
])('the share sheet %s', async (_, failure, downloads) => {
  // Rejects with the error of the row, as a share sheet does. Only a real failure leads to a
  // download; closing the sheet is the player's own choice.
  const share = vi.fn(async (_data: ShareData) => {
    if (failure) throw new DOMException('', failure);
  });
  Object.assign(navigator, { share, canShare: () => true });
  Object.assign(document, { fonts: { load: async () => [] } });
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) => done(new Blob(['card'])));
  const download = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  await import('@/hud/end/recordShareCard');
  finishAt(999.6);
  const button = elById('btn-share-run');
  button.click();
  // The first press has marked the button as busy before its first wait, so this one returns at
  // once and `share` is called a single time.
  button.click();
  await headless().until(() => button.ariaBusy === 'false');
  expect(share.mock.calls.map(([{ text }]) => text)).toEqual([
    'Fiz 999 m no Corvena 🏁 Me passa? http://localhost/baixar/?ref=Ana%20Lu',
  ]);
  expect(download.mock.calls.length > 0).toBe(downloads);
});

test("the benchmark's bot drives round a slow car, and leaves the player's record and training as they were", async () => {
  const drive = headless();
  const { game } = drive;
  // The options are copied, as the comparison at the end would otherwise be of an object with
  // itself.
  const before = [game.bests.best, { ...game.treino.opts }];
  const host = perfBenchHost(game);
  expect(host.start({ police: false, traffic: 'light', slow: 1, obstacles: false }, html`Teste`)).toBe(true);
  await drive.until(() => host.raceTime() > 0.5);
  // The sedan stands in the bot's own path. A state of `running` four seconds later means that the
  // bot went round it.
  drive.placeCar('sedan', 0);
  await drive.advance(4);
  expect([host.state(), host.canStart()]).toEqual(['running', false]);
  host.quit();
  expect([host.state(), game.bests.best, game.treino.opts]).toEqual(['menu', ...before]);
});
