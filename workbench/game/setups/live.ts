// live=neon_rain.gold_x2: these live modifiers are in force. by=show: they are a show's; by=Ana: that host's event.
import { MINUTE_MS } from '@/base/durations';
import { readMods } from '@/live/liveAnswer';
import { liveNow, setPolledLive } from '@/live/liveState';
import type { Setup } from '../race';

const LASTS_MS = 25 * MINUTE_MS;
const MULTIPLIERS: Readonly<Record<string, number>> = { gold_x2: 2, gold_x3: 3 };
const SHOW = { ev: 'show', evt: 'Sexta do Neon', evc: 'neon' } as const;

export default (async ({ game }, params) => {
  const ids = params.text('live', '').split('.').filter(Boolean);
  if (ids.length === 0) return;
  const by = params.text('by', '');
  const owner = by === 'show' ? SHOW : by && { host: by, hue: 190 };
  const now = liveNow();
  const mods = ids.map((mod) => {
    const mult = MULTIPLIERS[mod];
    const kind = mult || mod === 'gift_rain' ? 'econ' : 'visual';
    return { id: `bench-${mod}`, mod, kind, mult, unit: 25, start: now, until: now + LASTS_MS, ...(owner || {}) };
  });
  await game.live.warm();
  // A real race would wait for its shaders.
  if (game.live.inst) game.live.inst.group.visible = true;
  setPolledLive({ mods: readMods(mods), soon: [], shows: [], done: [], role: '' });
}) satisfies Setup;
