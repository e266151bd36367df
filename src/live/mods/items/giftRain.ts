/** The gift boxes that fall on the player's own road while it rains gifts, and how many they have caught. */
import { AdditiveBlending, BoxGeometry, Group, Mesh, MeshBasicMaterial, Sprite, SpriteMaterial } from 'three';
import { html } from '@/base/dom/html';
import { once } from '@/base/loading/once';
import { randPick } from '@/base/maths';
import { radialTexture } from '@/render/textures/GradTex';
import { a11yState } from '@/shell/a11y/a11yState';
import { LANE_COUNT, laneX } from '@/track/tuning';
import type { LiveMod } from '../../liveRecords';
import type { LiveGame } from '../LiveGame';
import { livePop } from '../liveOverlay';

const RAIN = { fromSpeed: 5, aheadM: 170, everyS: 12, leastS: 4, unit: 25 } as const;
/** Metres; z is negative ahead of the player. */
const CATCH = { ahead: -1.6, behind: 2.2, across: 1.7, lostM: 20 } as const;
const FLOAT = { y: 1, bob: 0.15, bobRate: 3, turn: 1.6 } as const;
const BOX = { size: 1.25, ribbon: [1.32, 0.24, 1.32], glow: 3.2 } as const;

interface Gift {
  /** Where it is on the road, in metres along it and across. */
  d: number;
  x: number;
  mesh: Group;
  /** The `id` of the rain that it came from. */
  mod: string;
}

export class GiftRain {
  readonly gifts: Gift[] = [];
  /** Boxes that were caught or missed, to fall again. */
  readonly spare: Gift[] = [];
  /** In this run, by the `id` of the rain: what the run report tells. */
  readonly caughtBy = new Map<string, number>();
  /** Seconds of driving since the last gift. */
  rainT = 0;
  /** In force now. */
  rain: LiveMod | undefined;
}

const boxPaints = once(() => ['#ff3d6e', '#3dd6ff', '#7dff8a'].map((color) => new MeshBasicMaterial({ color })));
const ribbonPaint = once(() => new MeshBasicMaterial({ color: '#ffe08a' }));
const boxGeometry = once(() => new BoxGeometry(BOX.size, BOX.size, BOX.size));
const ribbonGeometry = once(() => new BoxGeometry(...BOX.ribbon));

const giftGlowMaterial = once(() => {
  const glow = radialTexture(
    64,
    [
      [0, 'rgba(255,224,138,0.75)'],
      [1, 'rgba(255,120,190,0)'],
    ],
    { srgb: false, inner: 2, outer: 31 },
  );
  return new SpriteMaterial({ map: glow, transparent: true, depthWrite: false, blending: AdditiveBlending });
});

export function makeGift(): Group {
  const gift = new Group();
  const across = new Mesh(ribbonGeometry(), ribbonPaint());
  across.rotation.z = Math.PI / 2;
  const glow = new Sprite(giftGlowMaterial());
  glow.scale.setScalar(BOX.glow);
  return gift.add(new Mesh(boxGeometry(), boxPaints()[0]), new Mesh(ribbonGeometry(), ribbonPaint()), across, glow);
}

function spawnGift({ group, gifts }: LiveGame, { id }: LiveMod, d: number): void {
  const gift = gifts.spare.pop() ?? { d, x: 0, mesh: makeGift(), mod: id };
  gift.d = d;
  gift.x = laneX(Math.floor(Math.random() * LANE_COUNT));
  gift.mod = id;
  const [box] = gift.mesh.children as Mesh[];
  box.material = randPick(boxPaints());
  giftGlowMaterial().opacity = a11yState.photo ? 0.5 : 0.9;
  gifts.gifts.push(gift);
  group.add(gift.mesh);
}

export function updateGifts(live: LiveGame, dt: number, distance: number, running: boolean): void {
  const { gifts, game } = live;
  const { rain } = gifts;
  // A fase of the career has its own pay.
  if (rain && running && !game.careerRun.crStart && game.player.speed > RAIN.fromSpeed && !rain.out) {
    const everyS = Math.max(RAIN.leastS, rain.every || RAIN.everyS);
    gifts.rainT += dt;
    if (gifts.rainT >= everyS) {
      gifts.rainT -= everyS;
      spawnGift(live, rain, distance + RAIN.aheadM);
    }
  }
  for (let i = gifts.gifts.length - 1; i >= 0; i--) {
    const gift = gifts.gifts[i];
    float(gift, live.clock, dt, distance);
    const isCaught = running && isInReach(gift, distance, game.player.x);
    if (isCaught) take(gifts, gift);
    if (isCaught || distance - gift.d > CATCH.lostM) putAway(gifts, i);
  }
}

function float({ mesh, d, x }: Gift, clock: number, dt: number, distance: number): void {
  const isCalm = a11yState.reduceMotion;
  const bob = isCalm ? 0 : FLOAT.bob * Math.sin(FLOAT.bobRate * clock + d);
  mesh.position.set(x, FLOAT.y + bob, distance - d);
  if (!isCalm) mesh.rotation.y += FLOAT.turn * dt;
}

function isInReach({ d, x }: Gift, distance: number, playerX: number): boolean {
  const z = distance - d;
  return z > CATCH.ahead && z < CATCH.behind && Math.abs(x - playerX) < CATCH.across;
}

function take({ caughtBy, rain }: GiftRain, { mod }: Gift): void {
  caughtBy.set(mod, (caughtBy.get(mod) ?? 0) + 1);
  livePop(html`+🟡${rain?.unit || RAIN.unit}`);
}

function putAway({ gifts, spare }: GiftRain, i: number): void {
  const [gift] = gifts.splice(i, 1);
  gift.mesh.removeFromParent();
  spare.push(gift);
}

export function clearGifts({ gifts }: LiveGame): void {
  while (gifts.gifts.length > 0) putAway(gifts, 0);
}
