/** What marks people in a room: a crown and a ring for the CEO and the admins, a pulsing ring for the hosts. */
import {
  AdditiveBlending,
  type BufferGeometry,
  CanvasTexture,
  type ColorRepresentation,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  RingGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
} from 'three';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import { sendLive } from '@/online/relay/clientMessages';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { a11yState } from '@/shell/a11y/a11yState';
import { crownHidden } from '../liveClient';
import { activeLiveMods, liveAdminIds, liveCeoIds, liveInfluencerIds } from '../liveState';
import type { LiveGame } from './LiveGame';
import { modsApply, myPid } from './liveRace';

const CROWN_STYLES = {
  ceo: { line: '#f3c552', core: '#fff6d8', ring: '#f3c552' },
  admin: { line: '#b9a4ff', core: '#eef0ff', ring: '#9b7bff' },
} as const;
export type CrownKind = keyof typeof CROWN_STYLES;

/** Metres. The ring is stretched along the road, so that it goes round a car. */
const RING = { inner: 1.55, outer: 1.7, sides: 40, stretch: 1.9, y: 0.04, hostY: 0.05 } as const;
const CROWN = { width: 0.62, height: 0.31, y: 1.82, opacity: 0.62 } as const;
const RING_OPACITY = { own: 0.045, crown: 0.14, crownSoft: 0.09, host: 0.3, hostSoft: 0.16, ownHost: 0.08 } as const;
const SPARKS_BACK_M = 2.4;

/** From a point behind the player, in metres: nearer than `none` and beyond `gone` a crown would be in the way. */
const SIGHT = { fromZ: 7, acrossCounts: 0.5, none: 14, full: 30, fades: 160, gone: 220 } as const;
const LEAST_SHOWN = 0.01;

/** The colour of a host's event, unless it names another. */
const USUAL_HUE = 300;
/**
 * The light swings around 1 − pulse by pulse, so between 0.6 and 1; at 2.2 radians a second one
 * beat lasts about 2.9 s.
 */
const HOST_LIGHT = { saturation: 0.95, lightness: 0.6, pulse: 0.2, rate: 2.2 } as const;

/** The outline of the crown, in pixels of its picture. */
const PICTURE = {
  width: 128,
  height: 64,
  base: [20, 108, 50],
  crown: [24, 44, 18, 16, 44, 34, 64, 10, 84, 34, 110, 16, 104, 44],
  lines: { line: 7, core: 2.5 },
} as const;

type Ring = Mesh<BufferGeometry, MeshBasicMaterial>;

interface CrownMark {
  kind: CrownKind;
  mark: Sprite;
  ring: Ring;
  /** The pass in which somebody was last seen under it. */
  pass: number;
}

interface HostRing {
  ring: Ring;
  pass: number;
}

/** By the players' ids in the room. */
export class CarMarks {
  readonly crowns = new Map<number, CrownMark>();
  /** Under the player's own car. */
  myCrown: { kind: CrownKind; ring: Ring } | null = null;
  /** Whether the player hid their crown when the room was last told; null before that. */
  crownSeen: boolean | null = null;
  readonly infRings = new Map<number, HostRing>();
  /**
   * Counted up by both the crowns' and the host rings' update. Each stamps what it still needs
   * with the new number and then drops whatever in its own map has an older one, so the shared
   * counter does no harm.
   */
  pass = 0;
}

/**
 * One geometry for all rings, which is why dropping a ring leaves it alone. The ring is made
 * upright and has to be laid flat before it is stretched: until then its z is 0 throughout and
 * scaling would do nothing. Its outer edge ends up 1.7 × 1.9 = 3.23 m from the centre along the
 * road.
 */
const crownRingGeometry = once(() =>
  new RingGeometry(RING.inner, RING.outer, RING.sides, 1).rotateX(-Math.PI / 2).scale(1, 1, RING.stretch),
);

function crownTexture(kind: CrownKind): CanvasTexture {
  const [canvas, context] = makeCanvas(PICTURE.width, PICTURE.height);
  const [left, right, bottom] = PICTURE.base;
  context.beginPath();
  context.moveTo(left, bottom);
  context.lineTo(right, bottom);
  context.moveTo(PICTURE.crown[0], PICTURE.crown[1]);
  for (let i = 2; i < PICTURE.crown.length; i += 2) context.lineTo(PICTURE.crown[i], PICTURE.crown[i + 1]);
  context.lineJoin = 'miter';
  context.lineCap = 'square';
  // The same path is stroked twice, the wide coloured line first and the thin light core over it;
  // the other way round the core would be covered.
  for (const part of ['line', 'core'] as const) {
    context.lineWidth = PICTURE.lines[part];
    context.strokeStyle = CROWN_STYLES[kind][part];
    context.stroke();
  }
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

const crownTextures = { ceo: once(() => crownTexture('ceo')), admin: once(() => crownTexture('admin')) } as const;

/**
 * Every ring gets a material of its own, since opacity and colour are set for each car separately.
 * With the default opacity of 0 it adds no light until an update sets one.
 */
function makeRing(color: ColorRepresentation, opacity = 0, toneMapped = true): Ring {
  const light = new MeshBasicMaterial({
    color,
    opacity,
    toneMapped,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    fog: false,
  });
  const ring = new Mesh(crownRingGeometry(), light);
  ring.position.y = RING.y;
  ring.renderOrder = -1;
  return ring;
}

const makeHostRing = (): Ring => makeRing('white', 0, false);

export function makeMark(kind: CrownKind): CrownMark {
  const look = new SpriteMaterial({
    map: crownTextures[kind](),
    transparent: true,
    depthWrite: false,
    fog: false,
    opacity: 0,
  });
  const mark = new Sprite(look);
  mark.scale.set(CROWN.width, CROWN.height, 1);
  return { kind, mark, ring: makeRing(CROWN_STYLES[kind].ring), pass: 0 };
}

function dropRing(ring: Ring): void {
  ring.removeFromParent();
  ring.material.dispose();
}

/**
 * Frees only what belongs to this mark; the picture is shared by all crowns of its kind. The
 * caller must take the entry out of the map or replace it.
 */
function dropMark({ mark, ring }: CrownMark): void {
  mark.removeFromParent();
  mark.material.dispose();
  dropRing(ring);
}

/** Never hidden, unlike all others: it keeps the shaders of those that come and go. */
export const markSamples = (): Object3D[] => {
  // One kind of crown is enough, as the two differ only in colours and picture. The host's ring is
  // added because its tone mapping is off, which can call for another shader.
  const { mark, ring } = makeMark('ceo');
  return [mark, ring, makeHostRing()];
};

/**
 * Whoever is on both lists counts as CEO.
 */
function kindOf(id: number): CrownKind | null {
  if (liveCeoIds().includes(id)) return 'ceo';
  return liveAdminIds().includes(id) ? 'admin' : null;
}

/**
 * From 0 to 1 and back to 0 with the distance: 22 m gives (22 − 14) / 16 = 0.5, 30 to 160 m gives
 * 1, and 190 m gives 0.5 again.
 */
function crownFade(metres: number): number {
  const comes = clamp((metres - SIGHT.none) / (SIGHT.full - SIGHT.none), 0, 1);
  return comes * clamp((SIGHT.gone - metres) / (SIGHT.gone - SIGHT.fades), 0, 1);
}

export function updateCrowns(live: LiveGame, dt: number, distance: number): void {
  const { marks, game } = live;
  markPlayer(live, dt, distance);
  // Must come before the cars are marked. Crowns that get no new stamp, because the car is gone or
  // its driver lost the role, are removed in the loop below; with both lists empty that is all of
  // them.
  marks.pass++;
  if (liveCeoIds().length + liveAdminIds().length > 0) {
    for (const car of game.remotes.cars) markCar(live, car, dt, distance);
  }
  for (const [id, mark] of marks.crowns) {
    if (mark.pass === marks.pass) continue;
    dropMark(mark);
    marks.crowns.delete(id);
  }
}

function markPlayer({ marks, group, game, trails }: LiveGame, dt: number, distance: number): void {
  // While another car is being watched the player's own ring is dropped, and it is made anew
  // afterwards.
  const wears = myPid(game) > 0 && game.remotes.watchId === null;
  const kind = wears && !crownHidden() ? kindOf(myPid(game)) : null;
  if (marks.myCrown && marks.myCrown.kind !== kind) {
    dropRing(marks.myCrown.ring);
    marks.myCrown = null;
  }
  if (!kind) return;
  if (!marks.myCrown) {
    marks.myCrown = { kind, ring: makeRing(CROWN_STYLES[kind].ring, RING_OPACITY.own) };
    group.add(marks.myCrown.ring);
  }
  marks.myCrown.ring.position.set(game.player.x, RING.y, game.player.root.position.z);
  if (kind === 'ceo' && modsApply(game) && game.player.boosting)
    trails.emitRainbow(distance - SPARKS_BACK_M, game.player.x, dt);
}

function markCar({ marks, group, game, trails }: LiveGame, car: RemoteCar, dt: number, distance: number): void {
  const kind = kindOf(car.id);
  // Leaves an older mark without its stamp, so the same update removes it.
  if (!kind) return;
  let mark = marks.crowns.get(car.id);
  // True both when there is no mark yet and when the role has changed, as a mark cannot change its
  // kind.
  if (mark?.kind !== kind) {
    if (mark) dropMark(mark);
    mark = makeMark(kind);
    marks.crowns.set(car.id, mark);
    group.add(mark.mark, mark.ring);
  }
  mark.pass = marks.pass;
  const { position, visible } = car.group;
  const isSeen = visible && car.id !== game.remotes.watchId;
  // Sideways distance counts half. A car at x = 4, z = −15 is hypot(2, −22) ≈ 22 m away and about
  // half shown; one beside the player, at z = 0, is some 7 m away and shows nothing.
  const fade = isSeen ? crownFade(Math.hypot(SIGHT.acrossCounts * position.x, position.z - SIGHT.fromZ)) : 0;
  mark.mark.visible = mark.ring.visible = fade > LEAST_SHOWN;
  mark.mark.position.set(position.x, CROWN.y, position.z);
  mark.mark.material.opacity = CROWN.opacity * fade;
  mark.ring.position.set(position.x, RING.y, position.z);
  mark.ring.material.opacity = fade * (a11yState.photo ? RING_OPACITY.crownSoft : RING_OPACITY.crown);
  // Goes by the car's visibility and not by the fade, so sparks also trail a CEO who is too near
  // for a crown or is being watched.
  if (kind === 'ceo' && car.boosting && car.st === 'run' && visible) {
    trails.emitRainbow(distance - position.z - SPARKS_BACK_M, position.x, dt);
  }
}

/** Tells the room when the player shows or hides their own crown. */
export function watchCrown({ marks, game }: LiveGame): void {
  if (myPid(game) === 0) {
    marks.crownSeen = null;
    return;
  }
  // The first look in a room only notes the state; a message goes out when a later look differs
  // from it.
  const before = marks.crownSeen;
  marks.crownSeen = crownHidden();
  if (before !== null && before !== marks.crownSeen) sendLive(game.mp, { act: 'crown' });
}

function hostHue(): number {
  // The first modifier in force that has a host decides, even if it names no hue. A hue of 0 is
  // kept, being red and not a gap.
  for (const { host, hue } of activeLiveMods()) if (host) return hue ?? USUAL_HUE;
  return USUAL_HUE;
}

export function updateInfRings(live: LiveGame): void {
  const { marks, game, clock } = live;
  const ids = liveInfluencerIds();
  // Rings left over from hosts who are gone still need one more pass to be dropped, so an empty
  // list alone is no reason to stop.
  if (ids.length === 0 && marks.infRings.size === 0) return;
  const isStill = a11yState.photo || a11yState.reduceMotion;
  const { pulse, rate } = HOST_LIGHT;
  const light = isStill ? 1 : 1 - pulse + pulse * Math.sin(rate * clock);
  const hue = hostHue() / 360;
  marks.pass++;
  for (const id of ids) {
    if (id === myPid(game) && game.remotes.watchId === null) ringPlayer(live, id, hue, light);
    else ringCar(live, id, hue, light);
  }
  for (const [id, { ring, pass }] of marks.infRings) {
    if (pass === marks.pass) continue;
    dropRing(ring);
    marks.infRings.delete(id);
  }
}

function ringPlayer(live: LiveGame, id: number, hue: number, light: number): void {
  const { ring } = hostRing(live, id, hue);
  ring.visible = true;
  ring.material.opacity = RING_OPACITY.ownHost * light;
  ring.position.set(live.game.player.x, RING.hostY, live.game.player.root.position.z);
}

function ringCar(live: LiveGame, id: number, hue: number, light: number): void {
  // If the host has no car here, no ring is made or stamped, and an older one is dropped at the
  // end of the pass. A watched car keeps its ring, only hidden.
  for (const { id: carId, group } of live.game.remotes.cars) {
    if (carId !== id) continue;
    const { ring } = hostRing(live, id, hue);
    ring.visible = group.visible && id !== live.game.remotes.watchId;
    ring.material.opacity = light * (a11yState.photo ? RING_OPACITY.hostSoft : RING_OPACITY.host);
    ring.position.set(group.position.x, RING.hostY, group.position.z);
    return;
  }
}

function hostRing({ marks, group }: LiveGame, id: number, hue: number): HostRing {
  let entry = marks.infRings.get(id);
  if (!entry) {
    entry = { ring: makeHostRing(), pass: 0 };
    marks.infRings.set(id, entry);
    group.add(entry.ring);
  }
  entry.pass = marks.pass;
  // Set on every pass, not just at creation, because the hue follows the event in force and may
  // change while the ring exists.
  entry.ring.material.color.setHSL(hue, HOST_LIGHT.saturation, HOST_LIGHT.lightness);
  return entry;
}

/** The player has left the room. */
export function clearMarks({ marks }: LiveGame): void {
  for (const mark of marks.crowns.values()) dropMark(mark);
  for (const { ring } of marks.infRings.values()) dropRing(ring);
  if (marks.myCrown) dropRing(marks.myCrown.ring);
  marks.crowns.clear();
  marks.infRings.clear();
  // Forgetting what was seen keeps the first look in the next room from being sent as a change.
  marks.myCrown = marks.crownSeen = null;
}
