/** Rubbing paint: what a rival and the player do to each other when they touch. */
import { clamp } from '@/base/maths';
import type { RaceContext, Racer } from './racerRecord';

const SIDE = { rivalShare: 0.7, rivalKeep: 0.995, playerLoss: 0.004 } as const;
const WALL = { withinM: 0.05, pinnedS: 1.5, over: 5 } as const;
const BUMP = { mostM: 1.5, halfDifference: 0.5, rivalLoss: 0.6, playerGain: 0.3 } as const;

/** `d` is where the rival has just come to. Answers where it ends up. */
export function touchPlayer(racer: Racer, ctx: RaceContext, d: number, edgeX: number): number {
  const { playerObs, contato, pd, t } = ctx;
  const { build } = racer.obs;
  const widths = (build.width + playerObs.build.width) / 2;
  const lengths = (build.length + playerObs.build.length) / 2;
  // Positive while the player is ahead, negative while the rival is.
  const gap = pd - d;
  const sideways = widths - Math.abs(racer.x - playerObs.x);
  const lengthways = lengths - Math.abs(gap);
  if (sideways <= 0 || lengthways <= 0) return d;
  contato.hit = true;
  // The smaller share of overlap tells how they met. Two cars 1.9 m wide, level and 1.2 m apart,
  // overlap by 0.7 / 1.9 = 0.37 sideways and fully lengthways, so they rub sides.
  if (sideways / widths <= lengthways / lengths) {
    rubSides(racer, ctx, sideways, edgeX);
    // `rubSides` has already moved the rival, so this sees whether the push ended at the wall.
    if (Math.abs(racer.x) >= edgeX - WALL.withinM) {
      racer.prensadoAte = t + WALL.pinnedS;
      racer.prensadoV = gap <= 0 ? WALL.over : -WALL.over;
    }
    return d;
  }
  // A deep overlap is undone over several steps, at most 1.5 m in each.
  const moved = Math.min(BUMP.mostM, lengthways);
  return gap < 0 ? shoved(racer, ctx, d + moved) : runsUp(racer, ctx, d - moved);
}

function rubSides(racer: Racer, { playerObs, contato }: RaceContext, overlap: number, edgeX: number): void {
  const away = racer.x < playerObs.x ? -1 : 1;
  const x = clamp(racer.x + away * SIDE.rivalShare * overlap, -edgeX, edgeX);
  // The player takes what the rival did not. Of 0.7 m the rival moves 0.49 and the player 0.21;
  // with the rival already at the wall, the player gets all 0.7.
  contato.dx -= away * Math.max(0, overlap - Math.abs(x - racer.x));
  contato.dv -= SIDE.playerLoss * playerObs.speed;
  racer.x = x;
  racer.vx = 0;
  racer.v *= SIDE.rivalKeep;
}

/** The player has hit it from behind. */
function shoved(racer: Racer, { playerObs, contato }: RaceContext, d: number): number {
  // With the player at 60 and the rival at 50, both come to 55.
  const difference = Math.max(0, playerObs.speed - racer.v) * BUMP.halfDifference;
  racer.v += difference;
  contato.dv -= difference;
  return d;
}

function runsUp(racer: Racer, { playerObs, contato }: RaceContext, d: number): number {
  // At 60 against the player's 50, the rival drops to 54 and the player gains 3.
  const difference = Math.max(0, racer.v - playerObs.speed);
  racer.v -= difference * BUMP.rivalLoss;
  contato.dv += difference * BUMP.playerGain;
  return d;
}
