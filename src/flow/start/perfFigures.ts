/** What the performance monitor reads the game through, with the link to the other players beside its own figures. */
import type { Game } from '@/core/Game';
import { perfSource } from '@/core/graphics/perfSource';
import { interpStats } from '@/online/cars/motion/remoteSmoothing';
import { netStats, resetNetStats } from '@/online/relay/link/netStats';
import type { PerfSource } from '@/render/perf/PerfMonitor';

export function perfFigures(game: Game): PerfSource {
  const { mp, online, remotes } = game;
  const source = perfSource(game);
  const link = () => online.match && { net: netStats(mp), interp: interpStats(remotes.cars) };
  return { ...source, extra: () => ({ ...source.extra(), ...link() }), reset: () => resetNetStats(mp) };
}
