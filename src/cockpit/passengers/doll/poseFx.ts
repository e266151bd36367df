/** Lets the bubbles and sounds of a pose out at their moments. */
import { type Object3D, Vector3 } from 'three';
import type { PoseFx } from './dollRecords';
import type { Passenger } from './Passenger';

/**
 * Sends out each queued effect once the pose's clock reaches its moment, and none during the
 * counter-move; this one vector carries the position for each call.
 */
const place = new Vector3();

function anchorOf({ rig }: Passenger, at: PoseFx['at']): Object3D {
  if (at === 'top') return rig.topAnchor;
  if (at === 'mouth') return rig.mouthAnchor;
  return at === 'hand' ? rig.armR.hand : rig.head;
}

export function releaseFx(doll: Passenger): void {
  const { anticLeft, fxQ, pt } = doll.act;
  if (anticLeft > 0) return;
  for (let nth = fxQ.length - 1; nth >= 0; nth--) {
    const entry = fxQ[nth];
    if (entry.next > pt) continue;
    const { kind, at, n = 1, snd, every, until = Number.POSITIVE_INFINITY } = entry.fx;
    if (kind) doll.host.fx(kind, anchorOf(doll, at).getWorldPosition(place), n);
    if (snd) doll.host.play(snd);
    // From 0.4, every 0.5 until 2.2 gives 0.4, 0.9, 1.4 and 1.9, then the entry goes.
    if (every && entry.next + every <= until) entry.next += every;
    else fxQ.splice(nth, 1);
  }
}
