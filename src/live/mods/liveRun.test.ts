// Live modifiers in a run of the real game: what is told, seen, heard and paid, and what the next run finds of it.
import { afterEach, beforeAll, expect, test } from 'vitest';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { setA11y } from '@/shell/a11y/a11yState';
import { objectsPerCall } from '../../../tests/support/allocations';
import { prepareFase } from '../../../tests/support/driving/careerRaces';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { refreshLive } from '../liveClient';
import type { LiveModId } from '../liveRecords';
import { setRoomLive } from '../liveState';
import { glitchHit } from './liveOverlay';

const headless = useHeadlessGame({ account: 'Ana' });
/**
 * The tests spread this and replace `mods`; set as it is, it takes the room's modifiers away
 * again.
 */
const NO_ROOM = { mods: [], ceo: [], adm: [], inf: [], can: null };

/**
 * A missing element reads as an empty string, so expecting '' also covers an element that is gone.
 * Runs of white space shrink to one space, which keeps the line breaks of the markup out of the
 * comparison.
 */
const textOf = (selector: string) => document.querySelector(selector)?.textContent?.replace(/\s+/g, ' ').trim() ?? '';
/**
 * Banners are counted by their own selector because they stand in the HUD's stack and not in the
 * live layer.
 */
const overRace = () => document.querySelectorAll('.lv-hud, .lv-banner, #lv-layer > *').length;

/**
 * The modifiers are started on the back end first; the forced refresh then brings them to the
 * game, and the clock runs until it is done.
 */
async function switchOn(...mods: LiveModId[]): Promise<void> {
  const { backEnd, clock } = headless();
  for (const mod of mods) await backEnd.admin('live', 'start', mod, '30');
  await clock.runUntil(refreshLive(true));
}

/**
 * The endless ghost is set once the run is under way, so that traffic cannot end it. A test that
 * wants a crash must set it back to 0. The second at the end gives the announcements time to
 * appear.
 */
async function startRun(): Promise<void> {
  const drive = headless();
  drive.game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  drive.game.run.ghost = Infinity;
  await drive.advance(1);
}

// The live layer is loaded ahead of the first test, because `game.live.inst` may be missing until
// then.
beforeAll(async () => {
  const { clock, game } = headless();
  await clock.runUntil(game.live.warm());
});

// Everything is undone here, since the tests share one game. What is still in `onSet` tells which
// modifiers to stop; a stop that is refused is ignored, so that the others still get their turn.
afterEach(async () => {
  const { backEnd, game, clock } = headless();
  setA11y('motion', 'auto');
  setRoomLive(NO_ROOM);
  game.commands.toMenu();
  for (const mod of game.live.inst?.onSet ?? []) await backEnd.admin('live', 'stop', mod).catch(() => undefined);
  await clock.runUntil(refreshLive(true));
});

test('gold and gifts of a run are announced, caught, paid once, and gone in the menu', async () => {
  const drive = headless();
  const { game } = drive;
  await switchOn('neon_night', 'gold_x2', 'gift_rain');
  await startRun();
  expect(textOf('.lv-hud')).toMatch(/^Ao vivo OURO x2 \d\d:\d\d.*Noite do Neon.*Chuva de presentes$/);
  expect(textOf('.lv-banner')).toContain('Ao vivo: Noite do Neon · Ouro x2 · Chuva de presentes');
  expect([document.querySelector('.lv-neon') !== null, game.music.mode]).toEqual([true, 'event']);

  const { gifts } = game.live.inst ?? {};
  // Each round waits for a single gift on the road, puts the player and the clear lane at its
  // place, and drives until the count has grown by one. The first value of `caughtBy` is enough,
  // as only one modifier here drops gifts.
  for (let caught = 0; caught < 2; caught++) {
    await drive.until(() => gifts?.gifts.length === 1, 15);
    drive.keepClearAt = game.player.x = gifts?.gifts[0].x ?? 0;
    await drive.until(() => [...(gifts?.caughtBy.values() ?? [])][0] === caught + 1, 10);
  }
  // With the ghost still endless, the crash below would not end the run.
  game.run.ghost = 0;
  game.commands.crash({ x: game.player.x + 1, z: -3 });
  await drive.until(({ hud }) => hud.notices.toasts.textContent?.includes('Chuva de presentes') ?? false, 10);
  // The gold depends on how the run went, so only its form is checked, while the two gifts caught
  // must pay exactly 50 together.
  expect(game.hud.notices.toasts.textContent).toMatch(/Ouro x2: \+🟡\d+.*Chuva de presentes: \+🟡50/);
  // The count is emptied by the payment, so the same gifts cannot be paid a second time.
  expect(gifts?.caughtBy.size).toBe(0);

  game.commands.toMenu();
  await drive.advance(1);
  expect([overRace(), game.music.mode, gifts?.gifts.length]).toEqual([0, 'menu', 0]);
});

test('no gift falls in a fase of the career, which would not pay it', async () => {
  const drive = headless();
  await switchOn('gift_rain');
  const [fase] = CARREIRA_FASES.filter(({ tipo }) => tipo === 'relogio');
  (await prepareFase(drive, fase)).begin();
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = drive.game.player.x;
  // The state is checked along with the gifts: had the run ended early, an empty road would prove
  // nothing.
  await drive.advance(14);
  expect([drive.game.state, drive.game.live.inst?.gifts.gifts.length]).toEqual(['running', 0]);
});

test('a host’s event is one splash, a modifier that comes alone a banner, and neither is told again', async () => {
  const drive = headless();
  await startRun();
  // The times are taken from the back end's own clock, and the modifiers last ten minutes from
  // there.
  const now = drive.backEnd.backEnd.clock.now();
  const common = { name: '', desc: '', kind: 'visual', scope: 'room', start: now, until: now + 600_000 } as const;
  // Both share a host and a start, which should make them one event: one splash with two chips.
  const hosted = (['lava_road', 'rainbow'] as const).map((mod) => {
    return { ...common, id: mod, mod, host: 'Duda', hue: 200 };
  });
  setRoomLive({ ...NO_ROOM, mods: hosted });
  await drive.advance(1);
  expect(textOf('.lvs-splash')).toContain('Evento do Duda');
  expect(document.querySelectorAll('.lvs-splash .lvs-chip').length).toBe(2);
  expect(document.querySelector('.lv-hud')?.classList.contains('lv-brand')).toBe(true);

  // The splash is taken away by hand, so that a repeated announcement would show up as a new one.
  document.querySelector('.lvs-splash')?.remove();
  const alone = { ...common, id: 'alone', mod: 'glitch', name: 'Glitch', desc: 'Tudo treme' } as const;
  // The hosted pair stays in the list, so only the third modifier is news.
  setRoomLive({ ...NO_ROOM, mods: [...hosted, alone] });
  await drive.advance(1);
  // The name and the description run together because they are neighbouring elements with no white
  // space between them.
  expect([textOf('.lvs-splash'), textOf('.lv-banner.live')]).toEqual(['', '⚡ Ao vivo agora: GlitchTudo treme']);

  setRoomLive(NO_ROOM);
  await drive.advance(1);
  expect([textOf('.lv-hud'), document.querySelector('.lv-glitch')]).toEqual(['', null]);
});

test('all sights together leave nothing for the garbage collector', async () => {
  await switchOn('neon_rain', 'lava_road', 'rainbow', 'fireworks_storm', 'snack_rain', 'toy_traffic', 'police_parade');
  await startRun();
  const { inst } = headless().game.live;
  const made = await objectsPerCall(() => {
    if (inst) inst.uiT = 1;
    inst?.update(1 / 60);
  });
  // This is an average over many calls: fewer than one object in two steps, which leaves room for
  // a rare stray one.
  expect(made).toBeLessThan(0.5);
});

test('for a player who asks for calm on the way, nothing jumps any more', async () => {
  await switchOn('glitch', 'lava_road');
  await startRun();
  // Calm is asked for after the washes have been made, so their classes must be renewed on the
  // elements that already stand there.
  setA11y('motion', 'on');
  expect([...document.querySelectorAll('#lv-layer > *')].map(({ className }) => className).sort()).toEqual([
    'lv-glitch calm',
    'lv-lava calm',
  ]);
  // The hit is called directly instead of waiting for its timer. The message is the first of the
  // list, and the counter behind it is never reset, so no earlier test in this file may let a
  // glitch hit.
  glitchHit();
  expect([textOf('.g-msg'), document.querySelector('.hit')]).toEqual(['ERRO 404: freio não encontrado', null]);
});
