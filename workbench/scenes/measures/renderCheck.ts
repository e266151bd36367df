// The renderer's measurements, for the browser tests. It shows nothing.
import { poseAsDriver } from '../../game/driver';
import { checkBatching } from '../../render/batchingCheck';
import { checkBend } from '../../render/bendCheck';
import { checkPost } from '../../render/postCheck';
import { checkWarmup } from '../../render/warmupCheck';
import type { Scene } from '../../scene';

/**
 * These share one call too: the seed goes in, and what comes back is the scene's own result.
 */
const CHECKS = { bend: checkBend, batching: checkBatching, warmup: checkWarmup, post: checkPost };

export default {
  about: 'Measures the renderer on the GPU: check (bend, batching, warmup, post), seed, multidraw',
  show(params) {
    // Has to come before the check: it gets all the parameters, whereas the check itself is handed
    // nothing but the seed.
    poseAsDriver(params);
    return CHECKS[params.text<keyof typeof CHECKS>('check', 'bend')](params.number('seed', 1));
  },
} satisfies Scene;
