// Four rounds of the five tiers in one pause. The first two meet every material; the others must add nothing.
import { pause } from '@/flow/run/pause';
import { setUltraCapable } from '@/render/quality/gfxOptions';
import { QUALITY_ROW } from '@/settings/panes/gfxPane';
import { Drive } from '../../game/Drive';
import { enterRace } from '../../game/race';
import type { Scene } from '../../scene';

/** Long enough for the road ahead to be built anew. */
const SETTLES_S = 1;

export default {
  about: 'What the GPU holds after ten and after twenty changes of tier, as numbers',
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    const { info } = game.renderer.renderer;
    await enterRace(drive, params);
    pause(game);
    setUltraCapable(true);

    const twoRounds = async () => {
      for (const [tier] of [...QUALITY_ROW.options, ...QUALITY_ROW.options]) {
        QUALITY_ROW.set(game, tier);
        await drive.advance(SETTLES_S);
        await drive.draw();
      }
      return { ...info.memory, programs: info.programs?.length ?? 0 };
    };
    return { warm: await twoRounds(), last: await twoRounds() };
  },
} satisfies Scene;
