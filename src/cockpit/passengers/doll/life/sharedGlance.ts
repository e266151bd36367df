/** Every idle doll of the page looks at the camera at the same moments, each after a stagger of its own. */
import { randRange } from '@/base/maths';

const FIRST_S = { least: 12, most: 22 } as const;
const NEXT_S = { least: 16, most: 34 } as const;

let nextAt = 0;
let token = 0;

/** Counts those moments. */
export function glanceToken(): number {
  return token;
}

export function tickGlances(): number {
  const now = performance.now() / 1000;
  if (nextAt === 0) nextAt = now + randRange(FIRST_S.least, FIRST_S.most);
  else if (now >= nextAt) {
    nextAt = now + randRange(NEXT_S.least, NEXT_S.most);
    token++;
  }
  return token;
}
