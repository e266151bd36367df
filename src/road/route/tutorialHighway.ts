/** The first highway of the first run: long, level and gentle, with a tunnel wherever the lesson comes to need one. */
import type { Highway } from '@/track/routeModel';
import { pushSegment } from './plainZones';
import type { RouteGenerator } from './RouteGenerator';

/** The film's opening is shot on the straight start, and parks its police on the wide shoulder. */
const GENTLE = {
  stretches: 70,
  chunks: 5,
  straightAtFirst: 3,
  straightEvery: 3,
  curve: 1 / 1100,
  shoulder: 3.2,
} as const;
const TUNNEL = { stretches: 3, shoulder: 1, label: 'Túnel da Fuga', lookAheadM: 1500 } as const;

export function layGentleStretches(route: RouteGenerator, highway: Highway): void {
  for (let index = 0; index < GENTLE.stretches; index++) {
    const straight = index < GENTLE.straightAtFirst || index % GENTLE.straightEvery === 0;
    const segment = pushSegment(route, 'open', GENTLE.chunks, highway);
    segment.curve = straight ? 0 : GENTLE.curve * (index % 2 === 0 ? 1 : -1);
    segment.hill = 0;
    segment.shoulder = GENTLE.shoulder;
  }
}

/** Turns the first open stretches from `d` on into one tunnel. Answers where it begins, or −1 when none fits. */
export function scriptTunnel(route: RouteGenerator, d: number): number {
  if (!route.tutorial) return -1;
  route.ensure(d + TUNNEL.lookAheadM);
  const { segments } = route;
  const index = segments.findIndex(({ start, type, highway }) => start >= d && type === 'open' && highway === 0);
  if (index < 0) return -1;
  const [first, last] = [segments[index], segments[index + TUNNEL.stretches - 1]];
  if (last.highway !== 0 || last.type !== 'open') return -1;

  const { shoulder, label } = TUNNEL;
  segments.splice(index, TUNNEL.stretches, {
    ...first,
    type: 'tunnel',
    end: last.end,
    curve: 0,
    hill: 0,
    shoulder,
    label,
  });
  route.cache = index;
  return first.start;
}
