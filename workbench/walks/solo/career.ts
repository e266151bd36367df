// The career: its card, the map, the sheets over it, and the panel after a run. They need `account=Ana`; the map itself is
// only drawn with `--gpu`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { nameOf } from '../../people/company';

const FASE = 'c1-05';
/** Of a run that the server believes. */
const RUN_MS = 60_000;

const card = async (player: Player) => {
  const { page } = player;
  await player.press('#btn-start');
  await page.waitForSelector('#carreira-card');
  await page.evaluate(() => document.getElementById('carreira-card')?.scrollIntoView({ block: 'center' }));
};

/** Somebody who has come some way, has parts, and is looked for. */
async function getFar(player: Player, { backEnd }: Studio): Promise<void> {
  const name = await nameOf(player);
  await backEnd.admin('career', name, FASE);
  await backEnd.admin('wanted', name, '2');
  backEnd.give(name, { gold: 2400 });
}

const map = async (player: Player, studio: Studio) => {
  await getFar(player, studio);
  await card(player);
  await player.page.evaluate(() => window.game.screens.career.ui.open());
  await player.page.waitForSelector('#cr-road .cr-node:not([hidden])');
};

/** As it is drawn where there is no 3D. */
const road = async (player: Player, studio: Studio) => {
  await getFar(player, studio);
  await card(player);
  await player.page.evaluate(async () => {
    const { career } = window.game.screens;
    await career.fetch();
    if (career.inst) career.inst.mapHost = null;
    await career.ui.open();
  });
  await player.page.waitForSelector('#cr-scroll .cr-node');
};

const sheet = (fase: string) => async (player: Player, studio: Studio) => {
  await map(player, studio);
  await player.page.evaluate((id) => window.game.screens.career.ui.open(id, true), fase);
  await player.page.waitForSelector('#cr-sheet .cr-goals');
};

const parts = async (player: Player, studio: Studio) => {
  await sheet(FASE)(player, studio);
  const motor = '.cr-slots [data-slot="motor"]';
  await player.press(motor, '#cr-sheet [data-part="turbina"]', '#cr-sheet [data-act="equip"]');
  await player.page.waitForSelector('#cr-start');
  await player.press('.cr-slots [data-slot="nitro"]', '#cr-sheet-back', motor);
  await player.page.waitForSelector('#cr-sheet [data-act="equip"]');
};

/** The end of the first fase: won, or left against a wall. */
const result = (isWon: boolean) => async (player: Player, studio: Studio) => {
  const { page } = player;
  await card(player);
  await page.evaluate(() => window.game.screens.career.ui.open('c1-01', true));
  await player.press('#cr-start');
  await page.waitForFunction(() => window.game.state === 'running');
  studio.backEnd.advance(RUN_MS);
  await page.evaluate((isWon) => {
    const { run, player, commands } = window.game;
    if (isWon) Object.assign(run, { distance: 1499, raceTime: 21.42, nearMisses: 4, boostTime: 6.3 });
    else commands.crash({ x: player.x + 1, z: -3 });
  }, isWon);
  await page.waitForFunction(() => document.querySelector('.cr-rewards')?.textContent?.includes('…') === false);
};

export default {
  card,
  map,
  road,
  phase: sheet(FASE),
  /** On a mountain pass, and not open yet. */
  locked: sheet('c1-17'),
  parts,
  won: result(true),
  lost: result(false),
} satisfies Walks;
