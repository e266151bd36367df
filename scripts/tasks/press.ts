// `npm run press`: presses every button of the game, and prints what is broken. Screens that no button leads to are
// reached by the walks of the workbench.
import { parseArgs } from 'node:util';
import { openPlayer } from '../browser/player';
import { ButtonWalk } from '../browser/pressing/ButtonWalk';
import { parseSize } from '../browser/shotList';
import { withStudio } from '../browser/studio';
import { loadWalk } from '../browser/walks';

const BACK_END = /\/(api\/|ping\b|c\/)/;
const PURSE = { gold: 90_000, gems: 9000, tickets: 30 };

const { values: options } = parseArgs({
  options: {
    from: { type: 'string', default: 'drive.menu' },
    account: { type: 'string' },
    minutes: { type: 'string', default: '10' },
    size: { type: 'string', default: '1280x720' },
    touch: { type: 'boolean', default: false },
    offline: { type: 'boolean', default: false },
    shell: { type: 'string' },
  },
});

await withStudio(async (studio) => {
  const { account, shell } = options;
  for (const [nth, place] of options.from.split(',').entries()) {
    const walkTo = await loadWalk(place);
    // A name can be registered only once.
    const name = account && account + (nth || '');
    const player = await openPlayer(studio, {
      ...parseSize(options.size),
      touch: options.touch,
      account: name,
      daily: true,
      path: shell && `/api/stand-ins/app?shell=${shell}`,
    });
    if (name) studio.backEnd.give(name, PURSE);
    // It may come over the buttons of the way. What lies over it in turn comes first.
    await player.page.addLocatorHandler(player.page.locator('#daily-later:not([inert] *)'), (later) => later.click());
    await walkTo(player, studio);
    if (options.offline) {
      await player.page.route(
        ({ pathname }) => BACK_END.test(pathname),
        (route) => route.abort('connectionrefused'),
      );
    }
    const walk = new ButtonWalk(player, (finding, after) => {
      process.exitCode = 1;
      console.log(`  ! after ${after}: ${finding}`);
    });
    await walk.walk(Number(options.minutes) * 60_000);
    console.log(`${place}: ${walk.map.pressed} of ${walk.map.size} buttons pressed`);
    await player.page.close();
  }
});
