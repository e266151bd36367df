/** Draws the dead thicket that grows in from one edge of the screen. It is the same every time. */
import { html, type Markup } from '@/base/dom/html';
import { type Random, seededRandom } from '@/base/seededGenerators';

/** In the drawing's own units. A thicket grows from x = 0 toward `depth`, and is turned to fit its edge. */
const THICKETS = {
  l: { seed: 31, depth: 100, along: 200, stems: 9, turn: 'matrix(1 0 0 1 0 0)', box: '0 0 100 200', fit: 'xMinYMid' },
  r: {
    seed: 77,
    depth: 100,
    along: 200,
    stems: 9,
    turn: 'matrix(-1 0 0 1 100 0)',
    box: '0 0 100 200',
    fit: 'xMaxYMid',
  },
  t: { seed: 13, depth: 56, along: 440, stems: 20, turn: 'matrix(0 1 1 0 0 0)', box: '0 0 440 56', fit: 'xMidYMin' },
} as const;
const GROWTH = { joints: 6, kink: 0.9, forkChance: 0.5, forkShare: 0.5, thornLength: 2.6, girth: 0.034 } as const;

interface Shoot {
  x: number;
  y: number;
  heading: number;
  length: number;
  girth: number;
  forksLeft: number;
}

const corner = (x: number, y: number): string => `${x.toFixed(1)} ${y.toFixed(1)}`;

/** One tapering outline, with a thorn or a smaller shoot at each joint. */
function grow({ x, y, heading, length, girth, forksLeft }: Shoot, random: Random): string[] {
  const [left, right]: string[][] = [[], []];
  const offshoots: string[] = [];
  for (let joint = 0; joint <= GROWTH.joints; joint++) {
    const half = girth * (1 - joint / GROWTH.joints);
    const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
    left.push(corner(x + sin * half, y - cos * half));
    right.unshift(corner(x - sin * half, y + cos * half));
    if (joint === GROWTH.joints) break;

    const aside = heading + (joint % 2 ? -1 : 1) * (0.6 + 0.5 * random());
    if (forksLeft > 0 && random() < GROWTH.forkChance) {
      const shoot = { x, y, heading: aside, length: length * GROWTH.forkShare, girth: half * 0.6 };
      offshoots.push(...grow({ ...shoot, forksLeft: forksLeft - 1 }, random));
    } else if (forksLeft > 0) {
      const reach = half + GROWTH.thornLength;
      const tip = corner(x + Math.cos(aside) * 1.6 * reach, y + Math.sin(aside) * 1.6 * reach);
      offshoots.push(`M${corner(x - cos, y - sin)} ${tip} ${corner(x + 2 * cos, y + 2 * sin)}Z`);
    }
    x += (cos * length) / GROWTH.joints;
    y += (sin * length) / GROWTH.joints;
    heading += (random() - 0.5) * GROWTH.kink;
  }
  return [...offshoots, `M${[...left, ...right].join(' ')}Z`];
}

export function thornsMarkup(edge: keyof typeof THICKETS): Markup {
  const { seed, depth, along, stems, turn, box, fit } = THICKETS[edge];
  const random = seededRandom(seed);
  const wood = Array.from({ length: stems }, (_, stem) => {
    const way = (stem + random()) / stems;
    // Longest in the corners, and leaning toward the middle: the road stays in view.
    const length = depth * (0.45 + 0.7 * Math.abs(way - 0.5) + 0.15 * random());
    const heading = 0.9 * (0.5 - way) + 0.6 * (random() - 0.5);
    return grow({ x: -3, y: way * along, heading, length, girth: GROWTH.girth * length, forksLeft: 2 }, random);
  });
  const paths = wood.flat().map((outline) => html`<path d="${outline}"/>`);
  return html`<svg viewBox="${box}" preserveAspectRatio="${fit} slice"><g transform="${turn}">${paths}</g></svg>`;
}
