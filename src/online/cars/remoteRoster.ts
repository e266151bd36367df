/** Who of a room has a car on this page: cars come with the match and with who joins it, and go with who leaves. */
import { setCarriolaOwner } from '@/cars/build/carriola/KartDriver';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { buildStandInModel } from '@/cars/build/standInModel';
import { clampLook } from '@/cars/owned/clampLook';
import { rightsOf } from '@/cars/owned/pageLooks';
import type { RosterEntry } from '../relay/relayRecords';
import { gridSlotBack, gridSlotX } from '../startGrid';
import { NameTag } from '../tags/NameTag';
import { OPAQUE, releaseFadedMaterials } from './fades/fadedMaterials';
import { wearStep } from './fades/seeThrough';
import { dressGhost } from './GhostField';
import { dropBuild, queueBuild } from './look/remoteBuilds';
import { wearLamps } from './look/remoteLights';
import { lightKitSmoke, makeExhaust } from './look/remoteWake';
import { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';

/** With more players than this, their cars are built in the cheap form. */
const CROWD = 5;

/** A car for every player but this one. Without `startD` they stand on the grid. */
export function setupRemotes(
  remotes: RemoteCars,
  roster: readonly RosterEntry[],
  myId: number,
  startD: number | null = null,
): void {
  clearRemotes(remotes);
  const { ghosts } = remotes;
  if (ghosts.on) for (const entry of roster) if (entry.id !== myId) ghosts.roster.set(entry.id, entry);
  if (!ghosts.on) addAll(remotes, roster, myId, startD);
}

/** After the link was lost: whoever is still there, and looks the same, keeps the car. */
export function rejoinRemotes(
  remotes: RemoteCars,
  roster: readonly RosterEntry[],
  myId: number,
  startD: number | null,
): void {
  const keys = new Map(roster.map((entry) => [entry.id, rosterKey(entry)]));
  for (const car of [...remotes.cars]) {
    if (keys.get(car.id) !== rosterKey(car.entry)) removeRemote(remotes, car.id);
    car.snap?.reset();
    car.snapLive = false;
  }
  addAll(remotes, roster, myId, startD);
}

function addAll(remotes: RemoteCars, roster: readonly RosterEntry[], myId: number, startD: number | null): void {
  const crowded = roster.length > CROWD;
  for (const entry of roster) if (entry.id !== myId) addRemote(remotes, entry, startD, crowded);
}

/** Equal keys give the same car: neither the place on the grid nor the way into the room changes it. */
export function rosterKey({ slot, xs, ...player }: RosterEntry): string {
  return JSON.stringify(player);
}

/** For a player who joins. Nothing happens when the car exists. */
export function addRemote(
  remotes: RemoteCars,
  entry: RosterEntry,
  startD: number | null = null,
  crowded: boolean = remotes.cars.length >= CROWD,
): void {
  if (remotes.cars.some(({ id }) => id === entry.id)) return;
  const car = makeCar(remotes, entry, startD);
  remotes.cars.push(car);
  void showWhenCompiled(remotes, car);
  if (car.pending) void queueBuild(remotes, car, crowded);
}

function makeCar({ ghosts }: RemoteCars, entry: RosterEntry, startD: number | null): RemoteCar {
  const look = clampLook(entry.look, rightsOf(Boolean(entry.vip), entry.owned));
  const model = buildStandInModel(look);
  setCarriolaOwner(model, entry.cav ? { av: entry.cav } : null);
  const plate = ghosts.takePlate(entry.id) ?? new NameTag(entry.name, entry, !entry.bot || Boolean(entry.hb));
  const d = startD ?? gridSlotBack(entry.slot);
  const car = new RemoteCar(entry, look, model, makeExhaust(look, model), plate, d, gridSlotX(entry.slot));
  if (ghosts.on) {
    dressGhost(model);
    car.pending = false;
    car.group.add(model.group, plate.sprite);
    return car;
  }
  const { glow, flare, cloud } = car.lights;
  wearLamps(car.lights, model);
  car.group.add(model.group, car.exhaust.group, glow, flare, plate.sprite);
  if (cloud) car.group.add(cloud);
  lightKitSmoke(car);
  return car;
}

async function showWhenCompiled({ cars, group, prepare }: RemoteCars, car: RemoteCar): Promise<void> {
  await prepare(car.group, car.lite);
  if (cars.includes(car)) group.add(car.group);
}

export function removeRemote(remotes: RemoteCars, id: number): void {
  const car = remotes.cars.find((each) => each.id === id);
  if (!car) return;
  takeOut(remotes, car);
  car.plate.dispose();
}

/** All but its name, which a ghost keeps for when it comes back. */
export function takeOut(remotes: RemoteCars, car: RemoteCar): void {
  remotes.cars.splice(remotes.cars.indexOf(car), 1);
  dropBuild(remotes, car);
  disposeCar(car);
}

/** In its own materials, so that those which are the car's alone are freed with it. */
function disposeCar(car: RemoteCar): void {
  wearStep(car, OPAQUE, 0);
  car.group.removeFromParent();
  car.trail?.group.removeFromParent();
  disposeCarModel(car.model);
  if (car.standIn) disposeCarModel(car.standIn);
  car.exhaust.dispose();
  car.trail?.dispose();
  car.lights.dispose();
}

export function clearRemotes(remotes: RemoteCars): void {
  while (remotes.cars.length > 0) removeRemote(remotes, remotes.cars[0].id);
  remotes.obstacles.length = 0;
  remotes.ghosts.clear();
  releaseFadedMaterials();
}
