/*
 * Runs the tips inside a headless game and reads the card and the bubble as the player would see
 * them. Some tests call `Tips` directly and move its clock by hand, while others drive the game so
 * that waiting tips come due in its own steps. What has been seen outlasts a race, so each test
 * begins in the menu with the tips switched on anew.
 */
import { beforeEach, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { showScreen } from '@/hud/Hud';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame();

/**
 * Empty when the element is hidden, so one comparison covers both whether something is shown and
 * what it says.
 */
const textOf = (id: string): string => (isUnhidden(elById(id)) ? (elById(`${id}-text`).textContent ?? '') : '');

async function race(mode: 'classic' | 'chase' = 'classic'): Promise<void> {
  const drive = headless();
  drive.game.commands.startMode(mode);
  drive.keepClearAt = drive.game.player.x;
  await drive.until(({ state }) => state === 'running');
}

async function bubbleAfter(races: number): Promise<string | undefined> {
  const drive = headless();
  drive.game.onb.data.races = races;
  showScreen(drive.game.hud, 'menu');
  // Just past the 1.4 s that a bubble waits after the menu appears.
  await drive.advance(1.5);
  return textOf('tip-bubble') ? document.querySelector('.tip-target')?.id : undefined;
}

beforeEach(() => {
  const { commands } = headless().game;
  // Switching the tips on also forgets which were seen; otherwise a tip claimed in one test would
  // be refused in the next.
  commands.toMenu();
  commands.applySetting('tips', true);
});

test('unforced tips come 25 s apart and twice a race, forced ones whenever, and none ever again', async () => {
  await race();
  const { tips } = headless().game;
  // Tells whether a card is up after the request, not which one. The longer pauses outlast its 6.5
  // s, so an earlier card cannot pass for a new one.
  const shows = (afterS: number, ...asked: Parameters<typeof tips.race>): boolean => {
    tips.update(afterS);
    tips.race(...asked);
    return textOf('tip') !== '';
  };
  // Combo is refused at 24 s and let in at 25 s. Draft comes late enough but would be the third of
  // the race, while the forced blitz ignores both limits.
  const first = [shows(0, 'rain'), shows(24, 'combo'), shows(1, 'combo'), shows(30, 'draft'), shows(0, 'blitz', true)];
  expect(first).toEqual([true, false, true, false, true]);
  tips.raceStart();
  // A new race resets the count and the distance but not what was seen, so even the forced blitz
  // stays away.
  expect([shows(0, 'blitz', true), shows(0, 'rain'), shows(0, 'draft')]).toEqual([false, false, true]);
  // Draft stands last because its refusal in the first race did not mark it as seen.
  expect(localStorage.getItem('corvena.tips')).toBe('["rain","combo","blitz","draft"]');
});

test("an unforced tip leaves the place to the ghost's challenge", async () => {
  await race();
  const { tips } = headless().game;
  const card = Object.assign(document.createElement('div'), { id: 'fm-card' });
  document.body.append(card);
  tips.race('rain');
  expect([textOf('tip'), tips.has('rain')]).toEqual(['', false]);
  card.remove();
  tips.race('rain');
  expect(textOf('tip')).not.toBe('');
});

test('a first pursuit explains the radar, and then how to escape while it lasts', async () => {
  const drive = headless();
  const { game } = drive;
  await race();
  // The pursuit has to be real: a waiting escape tip is dropped if the police are not in pursuit
  // when it falls due.
  startPursuit(game.police, spawnAt(game.traffic, 'police', 0, 14, game.player.speed));
  game.commands.tip('radar');
  // The radar tip is due at 1.6 s and the escape tip at 8.6 s. The checks fall at 1.5, 1.7 and 8.7
  // s.
  await drive.advance(1.5);
  expect(textOf('tip')).toBe('');
  await drive.advance(0.2);
  expect(textOf('tip')).toContain('Radar!');
  await drive.advance(7);
  expect(textOf('tip')).toContain('Para despistar');
});

test('a tip that waits does not leak into the next run, and one switches them all off', async () => {
  const drive = headless();
  await race('chase');
  // The chase tip waits 1.8 s, so it is still queued when the next race empties the queue. Two
  // seconds more would have brought it out.
  await drive.advance(1);
  await race();
  await drive.advance(2);
  expect(drive.game.tips.has('chaseMode')).toBe(false);

  await race('chase');
  await drive.until(() => textOf('tip').startsWith('Perseguição'), 2);
  elById('tip-off').click();
  // Being forced does not help here, as `claim` refuses every tip while the setting is off.
  drive.game.commands.tip('blitz');
  expect([textOf('tip'), drive.game.settings.tips]).toEqual(['', false]);
});

test('one bubble for each race count, and none about a button that the player has pressed', async () => {
  // The second visit has the same race count as the bubble just shown, so no timer is started.
  expect([await bubbleAfter(1), await bubbleAfter(1), await bubbleAfter(2)]).toEqual([
    'btn-settings',
    undefined,
    undefined,
  ]);
  // The press marks the chase tip as seen, which would otherwise come before the account's at
  // three races.
  elById('btn-start').click();
  expect([await bubbleAfter(3), await bubbleAfter(4)]).toEqual(['btn-account', 'btn-music']);
  showScreen(headless().game.hud, 'modes');
  expect(textOf('tip-bubble')).toBe('');
});
