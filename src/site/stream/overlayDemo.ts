/** A made-up live, so that a streamer can place the overlay before anybody watches. */
import { type OverlayAlert, type OverlayState, streakTier } from './streamProtocol';

/**
 * Plays a session without a server: runDemo hands its caller an empty picture, then a full one at
 * once and another every 3.2 seconds for as long as the page lives, since nothing keeps the
 * interval's handle. Nothing in it is random, so each run shows the same sequence.
 */
const TICK_MS = 3200;
const KEPT_ALERTS = 5;
const GOAL = { need: 2000, start: 1500, next: 900, step: 160, dur: 16 } as const;

const VIEWERS = ['@nanda.drift', '@juninho_turbo', '@bia.na.pista', '@ze_da_br', '@carol.velmir'] as const;
const FIRST_COUNTS = [40, 33, 26, 19, 12] as const;

type Template = Pick<OverlayAlert, 'key' | 'a' | 'b' | 'what'>;

/**
 * Taken in turn by k % 6: tick 1 shows "policia", tick 6 "galaxia".
 */
const TEMPLATES: readonly Template[] = [
  { key: 'galaxia', a: '#8b3dff', b: '#3dc8ff', what: 'desligou o céu e ligou o universo' },
  { key: 'policia', a: '#ff3b5c', b: '#3d6bff', what: 'dedurou você pra polícia' },
  { key: 'viewer', a: '#f3c552', b: '#8b3dff', what: 'pegou o carro do pai e veio' },
  { key: 'heli', a: '#3dc8ff', b: '#e8f6ff', what: 'pagou o voo da Águia 1' },
  { key: 'rastro-neon', a: '#ff4fd8', b: '#3dc8ff', what: 'tunou seu carro: rastro neon' },
  { key: 'fogos', a: '#f3c552', b: '#ff4fd8', what: 'estourou a festa' },
];

const GOAL_ALERT = {
  key: 'meta',
  a: '#f3c552',
  b: '#ff9a3d',
  who: 'Meta completa',
  what: `Festival de fogos: a pista virou festa. Fechou: ${VIEWERS[1]}`,
  badge: '',
  tier: 0,
  big: true,
} as const;

export function runDemo(draw: (picture: OverlayState) => void): void {
  const counts: number[] = [...FIRST_COUNTS];
  let alerts: OverlayAlert[] = [];
  let k = 0;
  let have: number = GOAL.start;
  let streak = 0;

  // Call it only after the tick has moved k and streak on, as it reads both.
  const alertOf = (who: string): OverlayAlert => {
    if (k % 7 === 0) return { k, ...GOAL_ALERT };
    // The same limit as for the streak in the picture: a single gift is none.
    const badge = streak >= 2 ? `x${streak}` : '';
    return { k, ...TEMPLATES[k % TEMPLATES.length], who, badge, tier: streakTier(streak), big: false };
  };

  const tick = () => {
    k++;
    const viewer = k % VIEWERS.length;
    const who = VIEWERS[viewer];
    // Adds 3 to 6. Tick 1 raises the second viewer from 33 to 37, and the sort below may then
    // change the order.
    counts[viewer] += 3 + (k % 4);
    // The step may overshoot: 1980 becomes 2140, so the picture caps it at 2000. The next tick
    // falls back to 900.
    have = have >= GOAL.need ? GOAL.next : have + GOAL.step;
    streak = k % 6 === 0 ? 0 : streak + 1 + 2 * (k % 3);
    // Makes a new array, so a picture already handed out keeps its own list.
    alerts = [...alerts, alertOf(who)].slice(-KEPT_ALERTS);
    draw({
      goal: {
        id: 'festival',
        name: 'Festival de fogos',
        have: Math.min(have, GOAL.need),
        need: GOAL.need,
        phase: have >= GOAL.need ? 'live' : 'build',
        dur: GOAL.dur,
      },
      top: VIEWERS.map((label, i) => ({ label, n: counts[i] })).sort((a, b) => b.n - a.n),
      streak: streak >= 2 ? { who, n: streak, tier: streakTier(streak) } : null,
      alerts,
      paused: false,
    });
  };

  draw({ alerts: [] });
  tick();
  setInterval(tick, TICK_MS);
}
