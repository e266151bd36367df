// The crash sheet of the open road, over a crash of the real game. It takes the parameters of the scene `game`.
import { elById } from '@/base/dom/elements';
import { CrashSheet } from '@/online/crashSheet/CrashSheet';
import { showAutoContinueToggle } from '@/online/crashSheet/crashSheetOptions';
import { Drive } from '../../game/Drive';
import { enterRace } from '../../game/race';
import type { Scene } from '../../scene';

const OPENS_AFTER_S = 0.6;
const BEST_M = 12_480;

export default {
  about:
    'The crash sheet: tab (tags, hud, trail, neon, paint), pick (an id on it); pause=1 shows its checkbox in the pause',
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    await enterRace(drive, params);
    if (params.flag('pause')) {
      game.commands.pause();
      showAutoContinueToggle(true);
    } else {
      game.commands.crash({ x: game.player.x + 1, z: -3 });
      await drive.advance(OPENS_AFTER_S);
      // Somebody who owns every trail.
      Object.defineProperty(game.account, 'owned', { value: ['trails:all'] });
      new CrashSheet(game).show(BEST_M);
      document.querySelector<HTMLElement>(`.tb [data-tab="${params.text('tab', 'tags')}"]`)?.click();
      if (params.text('pick', '')) elById(`tb-pick-${params.text('pick', '')}`).click();
    }
    await drive.draw();
    for (const animation of document.getAnimations()) animation.cancel();
  },
} satisfies Scene;
