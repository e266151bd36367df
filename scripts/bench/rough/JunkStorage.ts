// A device's storage in which every record has been spoilt: by an old version, another tool, or a curious player.
import { fnv1a } from '@/base/hashes';
import { type Random, seededRandom } from '@/base/seededGenerators';

/** What stands in a record that the game asks for and nobody has written yet. */
const JUNK_TEXTS = [
  '',
  'null',
  'true',
  '-1',
  '1e999',
  'NaN',
  '[]',
  '{}',
  '{"half":',
  '"text"',
  '[null,7,"x",{"id":null},[]]',
  '{"__proto__":{"polluted":1},"length":1e9,"constructor":null}',
  '{"v":null,"t":"x","n":-5,"id":{},"name":[],"list":7,"at":1e300}',
  '[[[[[[]]]]]]',
  '9'.repeat(400),
  '\u0000\ud800<img src=x onerror=alert(1)>',
] as const;

/** What takes the place of single values in a record that the game has written itself. */
const JUNK_VALUES = [
  null,
  true,
  -1,
  0.5,
  1e300,
  '',
  'x',
  '__proto__',
  [],
  {},
  [null],
  { id: 7 },
  'ç'.repeat(5000),
] as const;
const SPOILT_SHARE = 0.3;

const pick = <Item>(random: Random, items: readonly Item[]): Item => items[Math.floor(random() * items.length)];

function spoilValue(random: Random, value: unknown): unknown {
  if (random() < SPOILT_SHARE) return structuredClone(pick(random, JUNK_VALUES));
  if (Array.isArray(value)) return value.map((item) => spoilValue(random, item));
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, spoilValue(random, item)]));
}

/** JSON stays JSON of about the same shape, which gets further into the game than any other junk. */
function spoilText(random: Random, text: string): string {
  try {
    return JSON.stringify(spoilValue(random, JSON.parse(text)));
  } catch {
    return random() < SPOILT_SHARE ? pick(random, JUNK_TEXTS) : text;
  }
}

export class JunkStorage {
  /** Null for a key that the game has removed. */
  private readonly texts = new Map<string, string | null>();

  constructor(
    private readonly seed: number,
    /** What the visit before has left, to be spoilt. */
    left: Record<string, string> = {},
  ) {
    for (const [key, text] of Object.entries(left)) this.texts.set(key, spoilText(this.randomFor(key), text));
  }

  get length(): number {
    return this.keys().length;
  }

  key(index: number): string | null {
    return this.keys()[index] ?? null;
  }

  getItem(key: string): string | null {
    const text = this.texts.get(key);
    if (text !== undefined) return text;
    const junk = pick(this.randomFor(key), JUNK_TEXTS);
    this.texts.set(key, junk);
    return junk;
  }

  setItem(key: string, text: string): void {
    this.texts.set(key, String(text));
  }

  removeItem(key: string): void {
    this.texts.set(key, null);
  }

  clear(): void {
    for (const key of this.keys()) this.removeItem(key);
  }

  /** What the device holds now. */
  records(): Record<string, string> {
    return Object.fromEntries([...this.texts].filter((entry): entry is [string, string] => entry[1] !== null));
  }

  private keys(): string[] {
    return Object.keys(this.records());
  }

  /** By the key, so that no record depends on the order in which the game asks. */
  private randomFor(key: string): Random {
    return seededRandom(fnv1a(`${this.seed} ${key}`));
  }
}
