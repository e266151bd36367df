/** Balaclavas: the plain one, those of a season's podium, and the one of the highest ranked tier. */
import { ConeGeometry, Vector3 } from 'three';
import { SIDES } from '../body/figureOutline';
import type { DollMask } from '../dollLook';
import { ellipsoid, limb, softBox } from '../figureShapes';
import { degreesFromFront, HALF_TURN, wearShell } from './hairShell';
import type { HeadDraft } from './headDraft';
import { SKULL_TOP } from './skull';

/**
 * Lays a balaclava over the head and a tube round the neck, then decorates them by kind. addMask
 * leads: the plain kind stops after the cloth, the others gain trim, and then either a crown or,
 * if a fire colour is given, embers. Each decoration stands further off the skull than the cloth's
 * 0.0075, so that it stays visible.
 */
const OPENING = { degrees: 60, from: 0.086, to: 0.17 } as const;
const TRIM = {
  degrees: 70,
  bands: [
    [0.077, 0.0822],
    [0.1745, 0.179],
  ],
} as const;
const CREST = {
  off: 0.0085,
  front: [0.183, 0.195, 0.205, 0.214, 0.222],
  crownY: 0.2345,
  back: [0.222, 0.212, 0.2, 0.18, 0.15, 0.12],
} as const;
const SPIKES = [
  [-0.021, 0.016],
  [0, 0.022],
  [0.021, 0.016],
] as const;
const EMBERS = [
  [0.045, 0.078],
  [0.049, 0.065],
] as const;
const GEM = 0xffe9a8;

export function addMask(on: HeadDraft, mask: DollMask): void {
  const { draft, neck } = on;
  draft.part = 'mask';
  wearShell(on, mask.color, {
    edge: () => -0.006,
    off: () => 0.0075,
    lip: 0.003,
    rows: 20,
    // Whole cells are left out, judged by their middle. With 20 rows the hole really runs from
    // about 0.0845 to 0.175, and with 16 sides it ends at 67.5°, so changing either count moves
    // its rim.
    skip: (angle, y) => degreesFromFront(angle) < OPENING.degrees && y > OPENING.from && y < OPENING.to,
  });
  draft.wear(limb(0.115, 0.052, 0.058, { sides: 10 }), mask.color, neck, [0, 0.085, 0]);
  if (mask.kind === 'balaclava') return;
  addTrim(on, mask.trim);
  if (mask.kind === 'challenger') addCrown(on, mask);
  else if (mask.fire !== undefined) addEmbers(on, mask.fire);
}

function addTrim(on: HeadDraft, colour: number): void {
  const { draft, skull, head } = on;
  for (const [from, to] of TRIM.bands) {
    wearShell(on, colour, {
      edge: () => from,
      top: () => to,
      off: () => 0.0096,
      lip: 0.0085,
      rows: 1,
      skip: (angle) => degreesFromFront(angle) > TRIM.degrees,
    });
  }
  // The points run from the brow over the crown and down the back; each neighbouring pair becomes
  // one strip.
  const crest = [
    ...CREST.front.map((y) => skull.point(0, y, CREST.off)),
    new Vector3(0, CREST.crownY, skull.ringAt(SKULL_TOP).cz),
    ...CREST.back.map((y) => skull.point(HALF_TURN, y, CREST.off)),
  ];
  for (let nth = 1; nth < crest.length; nth++) {
    const [from, to] = [crest[nth - 1], crest[nth]];
    const turn = -Math.atan2(to.y - from.y, to.z - from.z);
    const at = [0, (from.y + to.y) / 2, (from.z + to.z) / 2] as const;
    // The extra 0.003 makes neighbouring strips overlap where the crest bends.
    draft.wear(softBox(0.016, 0.003, from.distanceTo(to) + 0.003), colour, head, at, [turn, 0, 0]);
  }
}

function addCrown({ draft, skull, head }: HeadDraft, { trim, fire = GEM }: DollMask): void {
  for (const [x, height] of SPIKES) {
    // The arcsine turns a sideways distance into an angle around the skull, so x must stay within
    // the ring's half width.
    const foot = skull.point(Math.asin(x / skull.ringAt(0.19).rx), 0.188, 0.0095);
    const spike = new ConeGeometry(0.0085, height, 4);
    // A cone is centred on its middle, so half its height puts the foot at 0.188. The negative
    // tilt leans the tip forward.
    draft.wear(spike, trim, head, [foot.x, 0.188 + height / 2, foot.z], [-0.18, Math.PI / 4, 0]);
  }
  const gem = skull.point(0, 0.186, 0.0118);
  draft.wear(ellipsoid(0.0055, 0.0055, 0.003), fire, head, [gem.x, gem.y, gem.z]);
}

function addEmbers({ draft, skull, head }: HeadDraft, colour: number): void {
  for (const side of SIDES) {
    for (const [x, y] of EMBERS) {
      const { yaw, z } = skull.face(x, y);
      const turn = [0, -side * yaw, 0.25 * side] as const;
      draft.wear(softBox(0.03, 0.005, 0.003), colour, head, [side * x, y, z - 0.0095], turn);
    }
  }
}
