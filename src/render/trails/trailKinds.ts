/** Every trail that a look can name, by its id. */
import { sakura, smoke, toxic } from './kinds/driftingTrails';
import { blueflame, goldspark, heat } from './kinds/fireTrails';
import { ghost, glitch } from './kinds/ghostTrails';
import { redbolt, storm } from './kinds/lightningTrails';
import { challenger, lightwall, neon, rainbow } from './kinds/lightTrails';
import type { TrailKind } from './TrailFrame';

/**
 * The property name is the id, so a shorthand entry is found under the name of its import, and
 * `challenger` only under `rks1_chall`. Renaming an import here would change the id that looks
 * use.
 */
export const TRAIL_KINDS: ReadonlyMap<string, TrailKind> = new Map(
  Object.entries({
    neon,
    blueflame,
    goldspark,
    ghost,
    redbolt,
    heat,
    glitch,
    rainbow,
    rks1_chall: challenger,
    sakura,
    storm,
    smoke,
    lightwall,
    toxic,
  }),
);
