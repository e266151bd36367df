/**
 * What the director does in every step: ahead of the camera it decides whether there is a cabin to sit in, and after it
 * the cabin is put where the camera now is. In a pause both get a `dt` of 0.
 */
import type { GameState } from '@/core/gameStates';
import { a11yState } from '@/shell/a11y/a11yState';
import { cancelBuild } from '../cabin/CabinSlot';
import { updateCabin } from '../cabin/cabinUpdate';
import { queueWarmUp, warmStep } from '../cabin/cabinWarmUp';
import { dropCabin, markInside, showCabin } from '../cabin/dropCabin';
import { ensureCabin, mayPrebuild } from '../cabin/interiorCache';
import { COCKPIT_STATES, markUsed } from '../cockpitUse';
import type { InteriorParts } from '../interior/interiorRecords';
import { syncPanel } from '../people/crewActions';
import { ensurePassenger } from '../people/crewDolls';
import { hidePassengers, updatePassenger } from '../people/dollUpdate';
import { disposeGhost, disposeSpecDolls, syncGhost, syncSpecCrew } from '../people/watchedCrew';
import { endPreview, isFromDriversEye, previewShot, previewWanted } from '../view/cabinShots';
import { carMatrix, carNow, placeCabin } from '../view/carSpace';
import { updateLook } from '../view/freeLook';
import { updateBack } from '../view/lookBack';
import { ensureSideMirrors } from '../view/mirrorPass';
import type { CockpitDirector } from './CockpitDirector';
import { dropTrial, syncStore } from './interiorStore';
import { canRideAlong, isReady } from './watchFromInside';

/** By then the menu has settled, and the player is not just passing through. */
const PREBUILD_AFTER_S = 2.5;

export function beforeCamera(director: CockpitDirector, state: GameState, dt: number): void {
  const { watched, preview } = director;
  const previewing = previewWanted(director, state);
  noteState(director, state);
  keepOrDrop(director, state, previewing);
  followAccount(director);
  if (watched.spec) {
    watchFromInside(director, state, dt);
  } else if (previewing) {
    showPreview(director, state, dt);
  } else {
    if (preview.active || preview.t >= 0) leavePreview(director);
    driveFromInside(director, state, dt);
  }
}

function noteState(director: CockpitDirector, state: GameState): void {
  const { replay, own } = director;
  if (state !== 'replay') replay.active = false;
  own.finished = state === 'finished' && director.lastState !== 'finished';
  director.lastState = state;
}

/** A race without the view lets a cabin stand that is there, but spends no time on one. */
function keepOrDrop(director: CockpitDirector, state: GameState, previewing: boolean): void {
  const { cabin, on, watched, preview } = director;
  const racingOutside = COCKPIT_STATES.has(state) && !on && !watched.spec;
  if (racingOutside) {
    if (!cabin.parts && cabin.build?.job) cancelBuild(cabin);
    return;
  }
  if (cabin.warmQ) warmStep(director);
  const isUsed = on || watched.spec || preview.active || previewing || mayPrebuild(director, state);
  if (cabin.parts && !isUsed) dropCabin(director);
}

/** Each player has furnished their cars in their own way. By name, as frames have no time to look up the key. */
function followAccount(director: CockpitDirector): void {
  const { choices, game } = director;
  const name = game.account.user?.name ?? '';
  if (name === choices.lastUser) return;
  choices.lastUser = name;
  void syncStore(director);
}

function watchFromInside(director: CockpitDirector, state: GameState, dt: number): void {
  const { watched, game } = director;
  watched.specDt = dt;
  ensureCabin(director, state);
  watched.specOk = state === 'spectating' && canRideAlong(director);
  game.rig.cockpit = watched.specOk ? director : null;
  updateLook(director, dt);
}

function showPreview(director: CockpitDirector, state: GameState, dt: number): void {
  const { cabin, preview, game } = director;
  ensureCabin(director, state);
  game.rig.cockpit = null;
  // A new choice has its cabin changed in full view.
  if (!cabin.parts || (cabin.warmQ && !preview.active) || !carMatrix(director)) return;
  previewShot(director, cabin.parts.layout, dt);
  preview.active = true;
}

function leavePreview(director: CockpitDirector): void {
  endPreview(director);
  dropTrial(director);
  if (!director.on) dropCabin(director);
}

function driveFromInside(director: CockpitDirector, state: GameState, dt: number): void {
  const { cabin, on, seat, game } = director;
  const inside = on && COCKPIT_STATES.has(state);
  updateBack(director, inside, dt);
  updateLook(director, dt);
  seat.neck.update(dt, game.player, a11yState.reduceMotion);

  cabin.preT = state === 'menu' ? cabin.preT + dt : 0;
  cabin.pre = !on && cabin.preT > PREBUILD_AFTER_S && mayPrebuild(director, state);
  if (on || cabin.pre) ensureCabin(director, state);
  if (cabin.parts) followPeople(director, cabin.parts, inside);

  const sits = inside && isReady(director) && carMatrix(director);
  game.rig.cockpit = sits ? director : null;
  if (!sits || cabin.usedMarked || state === 'paused' || state === 'finished') return;
  cabin.usedMarked = true;
  markUsed();
}

/** Whoever gets into a cabin that stands is drawn out of sight first, as the cabin itself was. */
function followPeople(director: CockpitDirector, parts: InteriorParts, inside: boolean): void {
  const { own, cabin, shown } = director;
  ensurePassenger(director, parts);
  const isSeen = shown && inside;
  if (own.dolls !== cabin.warmDolls && own.dolls.length > 0 && !isSeen) queueWarmUp(director, parts);
}

export function afterCamera(director: CockpitDirector, dt: number): void {
  const { cabin, game, preview, replay } = director;
  const { parts } = cabin;
  const shown = parts !== null && (game.rig.inCockpit || preview.active || replay.active);
  if (shown !== director.shown) showCabin(director, parts, shown);
  markInside(director);
  syncPanel(director);
  director.crew.fxLayer?.setVisible(shown && hasDolls(director));
  if (parts && shown) updateShown(director, parts, dt);
  // A look back from outside is short, and the people are still there after it.
  else if (director.watched.spec && !game.rig.lookBack) {
    disposeGhost(director);
    disposeSpecDolls(director);
  }
}

function hasDolls({ watched, own, watchedDolls }: CockpitDirector): boolean {
  return (watched.spec ? watchedDolls.specDolls : own.dolls).length > 0;
}

function updateShown(director: CockpitDirector, parts: InteriorParts, dt: number): void {
  const { watched, body, preview } = director;
  director.time += dt;
  placeCabin(director, parts.root);
  updateCabin(director, parts, dt);
  if (watched.spec) {
    syncGhost(director, dt);
    syncSpecCrew(director, dt);
  } else if (preview.active && !isFromDriversEye(preview)) {
    hidePassengers(director);
  } else {
    updatePassenger(director, dt, parts);
  }
  // Whoever asks where a doll or the wheel is brings the cabin's own matrix up to date, and what hangs on it would stay behind.
  parts.root.matrixWorldNeedsUpdate = true;
  const car = carNow(director);
  if (!car) return;
  ensureSideMirrors(director, parts, car);
  body.apply(car, parts.layout);
  if (watched.spec) watched.whole.apply(parts.root, car);
}
