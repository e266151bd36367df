// A flat painting of the highway at night, for wherever the real one cannot be drawn.

/** What the page's canvas and Node's have in common. */
type Brush = Pick<
  CanvasRenderingContext2D,
  'beginPath' | 'lineTo' | 'fill' | 'fillRect' | 'createLinearGradient' | 'createRadialGradient'
> & { fillStyle: unknown };

const HORIZON = 0.5;
const LAMPS = { count: 14, side: 2.3, height: 1.75, spacing: 0.9 } as const;
/** Long-exposure streaks: the lateral place in lanes, the near and far end in depth, and the colour. */
const STREAKS = [
  [0.82, 1, 14, '#ff3b30'],
  [1.2, 1, 14, '#ff3b30'],
  [-0.2, 1.5, 20, '#b690ff'],
  [0.2, 1.5, 20, '#b690ff'],
  [-1.2, 2.4, 20, '#ff3b30'],
  [-0.84, 2.4, 20, '#ff3b30'],
] as const;

export function paintNightRoad(brush: Brush, width: number, height: number): void {
  const horizonY = height * HORIZON;
  const dropPx = height - horizonY;
  // A lane's width at depth 1. As `dropPx` is half the height, this comes to 0.3 of the picture's
  // longer side.
  const lanePx = Math.max(width * 0.3, dropPx * 0.6);
  /** Depth 1 is the picture's lower edge. The road bends to the right as it recedes. */
  const screenX = (lanes: number, depth: number) =>
    width / 2 + (lanes * lanePx) / depth + lanePx * 0.12 * Math.log(depth);
  // `up` is a share of the eye's height: 0 is the ground, 1 stays on the horizon at any depth, and
  // the lamps at 1.75 rise above it.
  const screenY = (up: number, depth: number) => horizonY + (dropPx * (1 - up)) / depth;

  function ribbon(lanes: number, halfWidth: number, near: number, far: number, colour: string): void {
    // Depth grows by a constant factor, about 1.25 a step from 1 to 200. Equal steps would jump
    // from 1 to 9 and lose the bend close by.
    const depths = Array.from({ length: 25 }, (_, step) => near * (far / near) ** (step / 24));
    brush.fillStyle = colour;
    brush.beginPath();
    for (const depth of depths) brush.lineTo(screenX(lanes - halfWidth, depth), screenY(0, depth));
    // Coming back along the other edge keeps the outline from crossing itself. `reverse` changes
    // the array in place, so this loop must be the second.
    for (const depth of depths.reverse()) brush.lineTo(screenX(lanes + halfWidth, depth), screenY(0, depth));
    brush.fill();
  }

  function lamp(lanes: number, depth: number): void {
    const [x, y, radius] = [screenX(lanes, depth), screenY(LAMPS.height, depth), (dropPx * 0.5) / depth];
    brush.fillStyle = '#17140f';
    brush.fillRect(x - 2 / depth, y, 4 / depth, screenY(0, depth) - y);
    const glow = brush.createRadialGradient(x, y, 0, x, y, radius);
    glow.addColorStop(0.04, '#fff3d6');
    glow.addColorStop(0.14, '#ffb64099');
    glow.addColorStop(1, '#ff8a1e00');
    brush.fillStyle = glow;
    // The gradient ends fully transparent at `radius`, so the square's corners don't show.
    brush.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
  }

  const night = brush.createLinearGradient(0, 0, 0, height);
  night.addColorStop(0, '#07080f');
  night.addColorStop(HORIZON - 0.14, '#1d1233');
  night.addColorStop(HORIZON, '#5a3420');
  // Two stops this close make a hard edge between the sky's glow and the ground.
  night.addColorStop(HORIZON + 0.002, '#0d0c0b');
  brush.fillStyle = night;
  brush.fillRect(0, 0, width, height);

  ribbon(0, 1.8, 1, 200, '#1c1b1d');
  for (const edge of [-1.55, 1.55]) ribbon(edge, 0.02, 1, 200, edge < 0 ? '#d9a33a' : '#c3c1b6');
  for (let depth = 1.05; depth < 30; depth += 0.8) {
    for (const line of [-0.52, 0.52]) ribbon(line, 0.02, depth, depth + 0.3, '#c3c1b6');
  }
  for (const [lanes, near, far, colour] of STREAKS) {
    // The suffix is an alpha of about 9%, so the colours need six hex digits. Where the three
    // ribbons overlap they add up to about 26%, a halo that fades outwards.
    for (const halfWidth of [0.11, 0.07, 0.04]) ribbon(lanes, halfWidth, near, far, `${colour}18`);
    ribbon(lanes, 0.012, near, far, colour);
  }
  // Counts down from depth 13.3 to 1.6, so that nearer lamps cover farther ones.
  for (let pair = LAMPS.count; pair > 0; pair--) {
    for (const side of [-LAMPS.side, LAMPS.side]) lamp(side, 0.7 + pair * LAMPS.spacing);
  }
}
