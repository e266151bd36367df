// Finds what somebody may have meant by a name that does not exist.
import { AdminError } from './adminCommand';

const MOST_SHOWN = 4;
/** How much of the longer name may differ. */
const NEAR = 0.4;

/** How many letters must be added, dropped or changed to make one word of the other. */
function distance(a: string, b: string): number {
  let row = Array.from({ length: b.length + 1 }, (_, i) => i);
  for (const [i, letter] of [...a].entries()) {
    const next = [i + 1];
    for (let j = 0; j < b.length; j++) {
      next.push(Math.min(row[j + 1] + 1, next[j] + 1, row[j] + Number(letter !== b[j])));
    }
    row = next;
  }
  return row[b.length];
}

export function unknownName(what: string, name: string, known: readonly string[]): AdminError {
  const near = known
    .map((each) => ({
      each,
      off: distance(name.toLowerCase(), each.toLowerCase()) / Math.max(name.length, each.length),
    }))
    .filter(({ off }) => off <= NEAR)
    .sort((a, b) => a.off - b.off)
    .slice(0, MOST_SHOWN);
  const advice = near.length > 0 ? ` Did you mean ${near.map(({ each }) => each).join(', ')}?` : '';
  return new AdminError(`There is no ${what} "${name}".${advice}`);
}
