// What is the same for everybody, such as the shop's prices, is worked out once and kept, however many ask for it.
import type { BackEnd } from '../BackEnd';
import { MINUTE_MS } from '../time/calendar';

/**
 * Gives `make` a memory. What the admin tool changes, the launch switches and a new minute, such as midnight, show at
 * once. What else it reads from the store is told late, for which `keptMs` sets a bound. So a player's own money, things
 * and results have no place in it.
 */
export function sameForAll<Value, About extends [] | [id: number]>(
  make: (backEnd: BackEnd, ...about: About) => Value,
  keptMs = MINUTE_MS,
): (backEnd: BackEnd, ...about: About) => Value {
  return (backEnd, ...about) => {
    const { kept } = backEnd.store;
    const span = Math.floor(backEnd.clock.now() / keptMs);
    let known = kept.get(make) as { span: number; values: Map<number | undefined, Value> } | undefined;
    if (known?.span !== span) {
      known = { span, values: new Map() };
      kept.set(make, known);
    }
    const [id] = about;
    if (!known.values.has(id)) known.values.set(id, make(backEnd, ...about));
    return known.values.get(id) as Value;
  };
}
