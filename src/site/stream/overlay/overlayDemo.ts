/** A made-up live, so that a streamer can place the overlay before anybody watches. */
import { type OverlayAlert, type OverlayState, streakTier } from '@/site/stream/streamProtocol';
import { EFFECT_LOOKS, FESTIVAL, festivalAlert } from './effectLooks';

/**
 * Feeds the caller's draw with an invented session, one picture per tick. The state lives in
 * runDemo's closure and follows the counter k, and order matters within a tick: alertOf reads the
 * k and the streak that the tick has just set.
 */
const TICK_MS = 3200;
const KEPT_ALERTS = 5;
const GOAL = { need: 2000, start: 1500, next: 900, step: 160, dur: 16 } as const;

const VIEWERS = ['@nanda.drift', '@juninho_turbo', '@bia.na.pista', '@ze_da_br', '@carol.velmir'] as const;
const FIRST_COUNTS = [40, 33, 26, 19, 12] as const;

const EFFECTS = Object.entries(EFFECT_LOOKS);

export function runDemo(draw: (picture: OverlayState) => void): void {
  const counts: number[] = [...FIRST_COUNTS];
  let alerts: OverlayAlert[] = [];
  let k = 0;
  let have: number = GOAL.start;
  let streak = 0;

  const alertOf = (who: string): OverlayAlert => {
    if (k % 7 === 0) return { k, ...festivalAlert(VIEWERS[1]) };
    const badge = streak >= 2 ? `x${streak}` : '';
    const [key, look] = EFFECTS[k % EFFECTS.length];
    return { k, key, ...look, who, badge, tier: streakTier(streak), big: false };
  };

  const tick = () => {
    k++;
    const viewer = k % VIEWERS.length;
    const who = VIEWERS[viewer];
    counts[viewer] += 3 + (k % 4);
    // From 1500 it goes 1660, 1820, 1980, 2140. That fourth tick is "live", capped to 2000 in the
    // picture, and the fifth starts over from 900.
    have = have >= GOAL.need ? GOAL.next : have + GOAL.step;
    // The first six ticks give 3, 8, 9, 12, 17 and 0.
    streak = k % 6 === 0 ? 0 : streak + 1 + 2 * (k % 3);
    alerts = [...alerts, alertOf(who)].slice(-KEPT_ALERTS);
    draw({
      goal: {
        ...FESTIVAL,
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

  // A page treats the alerts of its first picture as old, so an empty one goes ahead and the first
  // tick's alert is shown.
  draw({ alerts: [] });
  tick();
  setInterval(tick, TICK_MS);
}
