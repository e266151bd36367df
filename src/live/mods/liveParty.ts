/** What is thrown into the air over a race: confetti, fireworks, hearts, and the party of a champion. */
import { html } from '@/base/dom/html';
import { randRange } from '@/base/maths';
import { particleLevel } from '@/render/effects/particles';
import { gfxNow } from '@/render/quality/gfxOptions';
import { a11yState } from '@/shell/a11y/a11yState';
import { registerTexts, tr } from '@/shell/text/texts';
import { livePiece, showPiece } from './liveOverlay';

registerTexts({
  'online.fx.champSub': 'Festa do campeão',
  'online.fx.first': '1º LUGAR!',
});

const CONFETTI_COLORS = ['#ff3d9a', '#3dd6ff', '#ffd23a', '#7dff8a', '#b47bff', '#ff8a3d'] as const;
const HEARTS = ['❤️', '💜', '💙', '💛'] as const;

/**
 * A small burst at the lowest settings would come to 12 × 0.3 × 0.4 = 1.44 pieces, so `fxCount`
 * lifts it to this many.
 */
const FEWEST_PIECES = 4;
/**
 * The two shares multiply: a big burst of 40 becomes 50 at `full` and `high`, but 10 at `low` and
 * `low` (40 × 0.6 × 0.4 = 9.6, rounded).
 */
const COUNT_BY = {
  event: { off: 0.3, low: 0.6, full: 1 },
  particles: { low: 0.4, medium: 0.8, high: 1.25 },
} as const;

/** Times in seconds, places in shares of the screen. */
const CONFETTI = {
  big: { count: 40, left: [0, 100], duration: 2.2, latest: 0.9, staysMs: 4800 },
  small: { count: 12, left: [35, 65], duration: 1.1, latest: 0.15, staysMs: 2600 },
  longer: 1.4,
  driftPx: 60,
} as const;
/**
 * `apart` is in seconds between one burst and the next, and `eachMs` is the extra stay that makes
 * up for that wait. It must not fall below the longest gap, which is the soft 0.9 s.
 */
const FIREWORKS = {
  bursts: 4,
  fewer: 2,
  sparks: { usual: 18, soft: 10 },
  apart: { usual: 0.45, soft: 0.9 },
  reachPx: [60, 100],
  stays: { ms: 4200, eachMs: 900 },
} as const;
const HEART = { count: 14, staysMs: 5200 } as const;
const CHAMPION = { staysMs: 5200, fireworksAfterMs: 500 } as const;

type StyleVars = Readonly<Record<`--${string}`, string>>;

/** How many pieces a party of `count` has on this device. */
function fxCount(count: number): number {
  // Both settings are read at the call, so a change of quality counts from the next party on.
  const share = COUNT_BY.event[gfxNow.event] * COUNT_BY.particles[particleLevel()];
  return Math.max(FEWEST_PIECES, Math.round(count * share));
}

/**
 * The values go in as custom properties, which only `setProperty` can write, and the style sheet
 * animates with them. The text is set as plain text, not as markup.
 */
function bit(vars: StyleVars, text = ''): HTMLElement {
  const element = document.createElement('i');
  element.textContent = text;
  for (const [name, value] of Object.entries(vars)) element.style.setProperty(name, value);
  return element;
}

/** A big one rains over the whole picture, a small one bursts in its middle. */
export function confettiBurst(size: 'big' | 'small' = 'big'): void {
  const { count, left, duration, latest, staysMs } = CONFETTI[size];
  const burst = livePiece(`lv-confetti ${size}`);
  for (let i = 0; i < fxCount(count); i++) {
    burst.append(
      bit({
        '--c': CONFETTI_COLORS[i % CONFETTI_COLORS.length],
        '--x': `${randRange(left[0], left[1]).toFixed(1)}%`,
        '--d': `${(duration + randRange(0, CONFETTI.longer)).toFixed(2)}s`,
        '--dl': `${randRange(0, latest).toFixed(2)}s`,
        '--r': `${Math.round(randRange(-360, 360))}deg`,
        '--dx': `${Math.round(randRange(-CONFETTI.driftPx, CONFETTI.driftPx))}px`,
      }),
    );
  }
  // The slowest piece of a big burst waits 0.9 s and falls for 2.2 + 1.4 = 3.6 s, so it is done at
  // 4.5 s, before the whole burst goes at 4.8 s.
  showPiece(burst, staysMs);
}

/**
 * Soft light takes two bursts instead of four, further apart and with fewer sparks. A low particle
 * level alone also halves the bursts but keeps the usual gap, and `fxCount` thins their sparks.
 */
export function fireworkBurst(): void {
  const bursts = a11yState.photo || particleLevel() === 'low' ? FIREWORKS.fewer : FIREWORKS.bursts;
  const look = a11yState.photo ? 'soft' : 'usual';
  for (let k = 0; k < bursts; k++) {
    const firework = livePiece('lv-firework');
    const { style } = firework;
    style.left = `${randRange(15, 85).toFixed(1)}%`;
    style.top = `${randRange(8, 28).toFixed(1)}%`;
    style.setProperty('--dl', `${k * FIREWORKS.apart[look]}s`);
    // Every second colour is taken, so neighbours differ clearly: indices 0, 2, 4 and then 0 again
    // for the fourth burst.
    style.setProperty('--c', CONFETTI_COLORS[(2 * k) % CONFETTI_COLORS.length]);
    firework.append(...sparksOf(fxCount(FIREWORKS.sparks[look])));
    // All bursts join the page at once and only `--dl` holds the later ones back. The fourth waits
    // 1.35 s and so stays 6900 ms instead of 4200.
    showPiece(firework, FIREWORKS.stays.ms + k * FIREWORKS.stays.eachMs);
  }
}

/**
 * The angles are even and only the reach is random, which keeps the ring closed. With 18 sparks
 * they stand 20 degrees apart, the first one flying straight to the right.
 */
function sparksOf(count: number): HTMLElement[] {
  return Array.from({ length: count }, (_, j) => {
    const angle = (j / count) * 2 * Math.PI;
    const reach = randRange(FIREWORKS.reachPx[0], FIREWORKS.reachPx[1]);
    return bit({
      '--tx': `${Math.round(Math.cos(angle) * reach)}px`,
      '--ty': `${Math.round(Math.sin(angle) * reach)}px`,
    });
  });
}

export function heartsRise(): void {
  for (let i = 0; i < fxCount(HEART.count); i++) {
    const heart = livePiece('lv-float');
    heart.append(
      bit(
        {
          '--x': `${randRange(8, 92).toFixed(1)}%`,
          '--d': `${randRange(2.4, 4).toFixed(2)}s`,
          '--dl': `${randRange(0, 0.8).toFixed(2)}s`,
          '--s': `${Math.round(randRange(22, 40))}px`,
        },
        HEARTS[i % HEARTS.length],
      ),
    );
    // Each heart is a piece of its own with its own timer. The latest and slowest needs 0.8 + 4 =
    // 4.8 s, which fits into the 5.2 s.
    showPiece(heart, HEART.staysMs);
  }
}

/** The player has won the match. */
export function championParty(): void {
  const title = html`<p><small>${tr('online.fx.champSub')}</small><strong>${tr('online.fx.first')}</strong></p>`;
  showPiece(livePiece('lv-champ', title), CHAMPION.staysMs);
  confettiBurst();
  // The title and the big confetti come first, and the fireworks join them half a second later.
  setTimeout(fireworkBurst, CHAMPION.fireworksAfterMs);
}
