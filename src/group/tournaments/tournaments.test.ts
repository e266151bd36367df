// The real game of one player in a tournament on the real back end: from the list through a phase among ghosts to the
// next one, and the creators' form.
import { beforeAll, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { HOUR_MS } from '@/base/durations';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { tnCountdown } from '@/shell/text/formats';
import { Relay } from '../../../server/online/Relay';
import { TestContender } from '../../../server/testing/TestContender';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { leaveResults } from '../party/partyLaunch';
import { neighbour, stripDots, tvRows } from './tvRows';

/**
 * Three of the tests play the whole game headless as Ana, against a back end where Nina may create
 * tournaments. They act as a player would, by pressing elements of the page, and wait for its text
 * or the game's state before the next step. That game and back end are shared, so a test that
 * moves the server's clock puts it back. The last two tests need no game and check the countdown
 * text and the rows of the live view with plain values.
 */
const CFG = {
  mode: 'survival',
  goal: 3000,
  traffic: 'muito',
  police: 'sem',
  heli: true,
  sky: 'vermelho',
  biome: 'com',
} as const;

const headless = useHeadlessGame({ account: 'Ana' });
let nina: TestPlayer;

const game = () => headless().game;
const isOpen = () => isUnhidden(elById('tn-ui'));
/**
 * Runs of white space become one space, so a wanted text may stretch over several elements or
 * lines of the markup.
 */
const page = () => elById('tn-body').textContent?.replace(/\s+/g, ' ') ?? '';
/**
 * A selector that finds nothing is passed over silently; the mistake shows up later, when the text
 * that is waited for does not come.
 */
const press = (selector: string) => elById('tn-body').querySelector<HTMLElement>(selector)?.click();
const until = (text: string, mostSeconds?: number) => headless().until(() => page().includes(text), mostSeconds);

beforeAll(async () => {
  const drive = headless();
  nina = await drive.backEnd.signUp('Nina');
  // Nina needs this role before the first test, which creates its tournament in her name.
  await drive.backEnd.admin('role', 'Nina', 'influencer');
  await fetchLaunch();
  await drive.clock.runUntil(drive.game.screens.tournaments.warm());
});

/**
 * Creates the tournament by the API as Nina, so that Ana meets it as a stranger's. The id that
 * comes back is also part of the element id in the list.
 */
async function openTournament(): Promise<string> {
  const fields = { title: 'Copa da Madrugada', now: true, max: 16, car: 'cars:jdm', cfg: CFG } as const;
  return (await nina.ok('POST /api/torneios/criar', fields)).t.id;
}

test('a player signs up, drives a phase among ghosts, and is brought back to the room for the next', async () => {
  const drive = headless();
  const { backEnd } = drive;
  const id = await openTournament();
  void game().screens.tournaments.ui.open();
  await until('Copa da Madrugada');
  press(`#tn-t-${id}`);
  await until('0 de 16 inscritos');
  press('#tn-inscrever');
  await until('Inscrição feita!');
  press('#tn-sala');
  await until('1 piloto na sala');

  // Five rivals with rising speed and crash distance: index 0 has 30 and 320 m, index 4 has 34 and
  // 440 m. With Ana that makes the six in the room.
  for (const index of [0, 1, 2, 3, 4]) {
    const driver = await backEnd.signUp(`Piloto ${index}`);
    await driver.ok('POST /api/torneios/entrar', { id, dev: `device0000${index}` });
    new TestContender(backEnd, driver, id, { speed: 30 + index, crashesAtM: 320 + 30 * index });
  }
  await until('6 pilotos na sala');
  // Nina starts the phase as the tournament's creator. Her contender comes after the count of six,
  // so it plays no part in that number.
  new TestContender(backEnd, nina, id, { speed: 0, crashesAtM: 0 }).send({ t: 'tn', act: 'start' });

  await drive.until(({ online }) => online.match?.tn);
  expect(page()).toContain('Largada em 0:');
  await drive.until(({ state }) => state === 'running', 30);
  drive.keepClearAt = game().player.x;
  game().traffic.sync.noScript = true;
  expect(isOpen()).toBe(false);
  // Five remote cars are the five rivals: Ana's own car is not remote, and Nina has none here.
  await drive.until(({ remotes }) => remotes.cars.length === 5, 10);
  expect(game().remotes.cars.every(({ pending }) => !pending)).toBe(true);
  // The red sky comes from CFG, which shows that the tournament's settings have reached the race.
  expect([game().traffic.external.length, game().run.perfRun, game().season.night.kind]).toEqual([
    0,
    false,
    'vermelho',
  ]);

  await drive.until(({ state }) => state === 'gameover', 90);
  await until('Fim da fase 1', 10);
  expect([game().state, isOpen(), page().includes('Você passou para a próxima fase!')]).toEqual(['menu', true, true]);
  // The next phase begins by itself, also for a player who looks at something else.
  const nextPhase = () =>
    drive.until(({ state, online, mp }) => state === 'running' && mp.inMatch && online.match?.tn?.fase === 2, 90);
  // Used twice with the same condition: after the restart the phase that is driven again is still
  // number 2.
  await nextPhase();
  // A server that has started anew lets it be driven again, and nobody drives on alone until then.
  Object.assign(backEnd.backEnd, { relay: new Relay(backEnd.backEnd) });
  // The relay has to be replaced before the socket is closed, so that the game finds the new one
  // when it connects again.
  game().mp.ws?.close();
  await until('Próxima fase em', 10);
  expect([game().state, isOpen()]).toEqual(['menu', true]);
  await nextPhase();
  drive.keepClearAt = null;
  leaveResults(game());
  expect([game().state, isOpen(), game().season.night.kind]).toEqual(['menu', true, '']);
  // A question put through confirm is answered with yes, so closing is not held up by it.
  globalThis.confirm = () => true;
  void game().screens.tournaments.ui.close();
  expect([game().mp.tn, isOpen()]).toEqual([null, false]);
});

test('a tournament is held at the time that was picked, however wrong the clock of the device is', async () => {
  const drive = headless();
  await drive.backEnd.admin('role', 'Ana', 'influencer');
  // The server is now one hour ahead of the device. The last line of the test takes that hour
  // back.
  drive.backEnd.advance(HOUR_MS);
  void game().screens.tournaments.ui.open();
  await until('Criar torneio');
  press('#tn-criar');
  const form = elById<HTMLFormElement>('tn-form');
  const field = (name: string) => form.elements.namedItem(name) as HTMLInputElement;
  // The event bubbles and can be cancelled, like one from the browser, so handlers further up hear
  // it and can prevent the default.
  const submit = () => form.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true }));
  field('title').value = 'Noite dos Brabos';
  field('who').value = 'priv';
  // The first attempt has no password and must be refused; the same form is then completed and
  // sent again.
  submit();
  await until('Torneio privado precisa de senha.');
  field('pw').value = 'noite47';
  // Read before the form is sent. The test leaves the proposed time as it is and expects exactly
  // that moment back, without the hour between the clocks.
  const picked = field('at').value;
  submit();
  await until('Torneio criado!');
  const { list } = await nina.ok('POST /api/torneios');
  const made = list.find(({ title }) => title === 'Noite dos Brabos');
  expect(made).toMatchObject({ at: new Date(picked).getTime(), pub: false, pw: true });
  drive.backEnd.advance(-HOUR_MS);
});

test('what the relay calls a driver never becomes markup', () => {
  const { ui } = game().screens.tournaments;
  const name = '<img src=x>';
  void ui.onMsg({ t: 'tn', ev: 'erro', text: name });
  void ui.show();
  // Two checks are needed: no element was made of the name, and the name is still there to read,
  // letter for letter.
  expect(elById('tn-ui').querySelector('img')).toBeNull();
  expect(page()).toContain(name);
  void ui.close();
});

// From an hour on, the seconds are dropped: 3,725 s is 1 h 2 min 5 s. Half a second still counts
// as one, and a time that has passed stays at zero.
test.each([
  [3_725_000, '1h02'],
  [65_000, '1:05'],
  [500, '0:01'],
  [-9, '0:00'],
])('%i ms are left as %s', (left, text) => expect(tnCountdown(left)).toBe(text));

test('the live view ranks by distance, shows who is near, and steps no further than its ends', () => {
  const rows = tvRows(
    [
      [1, 100, 0, 50, 'run'],
      [2, 500, -20, 50, 'run'],
      [3, 380, 4, 0, 'crash'],
    ],
    String,
  );
  expect(rows.map(({ id }) => id)).toEqual([2, 3, 1]);
  // Driver 2 is followed at 500 m. Driver 3 is 120 m behind, so 50 - 120 / 600 * 100 = 30 along,
  // and 50 + 4 / 8 * 40 = 70 across. The x of -20 is held at -8, which gives 10. Driver 1 is 400 m
  // behind, beyond the reach of 300 m.
  expect(stripDots(rows, rows[0])).toEqual([
    { id: 2, along: 50, across: 10, runs: true },
    { id: 3, along: 30, across: 70, runs: false },
  ]);
  // In the order 2, 3, 1 a step up from 2 stays at 2, and a step down from 1 stays at 1. Without
  // rows the followed id itself comes back.
  expect([neighbour(rows, 2, -1), neighbour(rows, 2, 1), neighbour(rows, 1, 1), neighbour([], 5, 1)]).toEqual([
    2, 3, 1, 5,
  ]);
});
