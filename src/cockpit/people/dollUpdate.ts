/** What the dolls of the player's own car feel of the drive, and the ghost that sits with them in a ranked race. */
import { Frustum, Matrix4, Sphere } from 'three';
import { clamp, damp } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorParts } from '../interior/interiorRecords';
import type { PassengerSignals } from '../passengers/doll/dollRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import { loadPassengerKit, type PassengerKit } from '../passengers/passengerKitLoader';
import { type RoadSignals, roadSignals } from '../roadSignals';
import { benchFor, setFrontSeatTaken } from './seatPeople';

/** In m/s and m/s²: what counts as the full pull. */
export const PULL = { rate: 7, fullAcceleration: 16, fullSpeed: 42, cornerSpeed: 36, braking: 0.35 } as const;
const CRAWL = { below: 6, seconds: 6 } as const;
/** Around the seated body, from its hip, at full size. */
const BODY = { y: 0.42, z: -0.1, radius: 0.78 } as const;
/** Who is out of sight moves only in one frame of so many. */
const HIDDEN_TURNS = 4;
const LONGEST_STEP_S = 0.05;

const signals: Required<PassengerSignals> = {
  scraping: false,
  crashed: false,
  boosting: false,
  policeNear: false,
  blitzNear: false,
  truckAhead: false,
  finished: false,
  idleRoad: false,
  speedK: 0,
  latG: 0,
  longG: 0,
  camPos: null,
  lookAt: null,
};
const frustum = new Frustum();
const clip = new Matrix4();
const bounds = new Sphere();

/** In every frame in which the cabin of the own car is seen. */
export function updatePassenger(director: CockpitDirector, dt: number, parts: InteriorParts): void {
  const { own, crew, game } = director;
  const { player, rig } = game;
  own.idleRoadT = player.speed < CRAWL.below ? own.idleRoadT + dt : 0;
  const kit = own.dolls.length > 0 ? loadPassengerKit() : null;
  if (!kit) return;
  const road = roadSignals(game);
  feel(director, road, dt);
  // The hands must meet the rim where it is drawn.
  parts.root.updateWorldMatrix(false, false);
  parts.wheel.mount.updateWorldMatrix(true, true);
  if (crew.fxLayer) crew.fxLayer.calm = a11yState.reduceMotion;
  const { camera } = rig;
  camera.updateMatrixWorld();
  frustum.setFromProjectionMatrix(clip.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));

  own.crewTick = (own.crewTick + 1) % HIDDEN_TURNS;
  for (let n = 0; n < own.dolls.length; n++) moveDoll(director, kit, parts, n, dt);
  updateGhost(director, kit, parts, road, dt);
}

/** While the garage furnishes the cabin, the camera looks over the shoulder of a driver who is built without a head. */
export function hidePassengers({ own: { dolls } }: CockpitDirector): void {
  for (let n = 0; n < dolls.length; n++) dolls[n].rig.root.visible = false;
}

function feel({ own, game }: CockpitDirector, road: RoadSignals, dt: number): void {
  const { player, rig } = game;
  const { speed } = player;
  const acceleration = own.prevPlSpeed < 0 ? 0 : (speed - own.prevPlSpeed) / Math.max(dt, 0.001);
  own.prevPlSpeed = speed;
  const pull = acceleration / PULL.fullAcceleration - (player.braking ? PULL.braking : 0);
  const side = player.steer * Math.min(1, speed / PULL.cornerSpeed);
  own.longSm = damp(own.longSm, clamp(pull, -1, 1), PULL.rate, dt);
  own.latSm = damp(own.latSm, clamp(side, -1, 1), PULL.rate, dt);

  signals.scraping = player.scraping;
  signals.crashed = player.crashed;
  signals.boosting = player.boosting;
  signals.policeNear = road.policeNear;
  signals.blitzNear = road.blitzNear;
  signals.truckAhead = road.truckAhead;
  signals.lookAt = road.lookAt;
  signals.finished = own.finished;
  signals.idleRoad = own.idleRoadT > CRAWL.seconds;
  signals.speedK = Math.min(1, speed / PULL.fullSpeed);
  signals.latG = own.latSm;
  signals.longG = own.longSm;
  signals.camPos = rig.camera.position;
}

function isSeen({ seat, fit }: Passenger, { root }: InteriorParts): boolean {
  bounds.center.copy(seat.hip);
  bounds.center.y += BODY.y * fit;
  bounds.center.z += BODY.z * fit;
  bounds.center.applyMatrix4(root.matrixWorld);
  bounds.radius = BODY.radius * fit;
  return frustum.intersectsSphere(bounds);
}

function moveDoll({ own }: CockpitDirector, kit: PassengerKit, parts: InteriorParts, n: number, dt: number): void {
  const doll = own.dolls[n];
  const seen = doll.ejecting || isSeen(doll, parts);
  // In flight it shows and hides by itself.
  if (!doll.ejecting) doll.rig.root.visible = seen;
  own.crewAcc[n] += dt;
  if (!seen && n % HIDDEN_TURNS !== own.crewTick) return;
  kit.updateDoll(doll, Math.min(own.crewAcc[n], LONGEST_STEP_S), signals);
  own.crewAcc[n] = 0;
}

/** Tried once for each crew: a seat that cannot be filled now will not be later. */
function updateGhost(
  { own }: CockpitDirector,
  kit: PassengerKit,
  parts: InteriorParts,
  { ghosts, ranked }: RoadSignals,
  dt: number,
): void {
  if ((ghosts > 0 || ranked) && !own.ghost && own.plan && !own.ghostTried) {
    own.ghostTried = true;
    seatGhost(own, kit, parts);
  }
  const { ghost } = own;
  if (!ghost) return;
  ghost.setCount(ghosts);
  ghost.update(dt, signals, isSeen(ghost.doll, parts));
  if (!ghost.gone || ranked) return;
  ghost.dispose();
  if (ghost.doll.id === 'front') setFrontSeatTaken(parts, false);
  own.ghost = null;
  own.ghostTried = false;
}

function seatGhost(own: CockpitDirector['own'], kit: PassengerKit, parts: InteriorParts): void {
  const isFree = (role: string) => role !== 'driver' && !own.dolls.some(({ id }) => id === role);
  const seat = own.plan?.seats.find(({ role }) => isFree(role));
  if (!seat) return;
  try {
    own.ghost = new kit.GhostRider(seat);
  } catch (error) {
    console.warn('passageiro fantasma: não montou', error);
    return;
  }
  parts.root.add(own.ghost.doll.rig.root);
  if (seat.role === 'front') setFrontSeatTaken(parts, true);
  else own.bench ??= benchFor(parts, seat);
}
