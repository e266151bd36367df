/** What the car's adventures make a doll do. The people of one car react one after the other. */
import { dance } from '../dollActions';
import type { PassengerSignals } from '../dollRecords';
import { popAirbag } from '../ejectSeat';
import type { Passenger } from '../Passenger';
import { impulse, startPose } from '../poseModes';
import { BOOST_POSE, CRASH_POSE, FINISH_POSE, POLICE_POSE, SCRAPE_POSE, TRUCK_POSE } from '../poses/reactionPoses';

/** A reaction to the nitro lasts until it is spent, and a moment longer. */
const BOOST_TAIL_S = 0.3;

/**
 * Jolt, airbag and thud come even if startPose turns the pose down for something that matters
 * more.
 */
function crash(doll: Passenger): void {
  startPose(doll, 'reaction', CRASH_POSE);
  impulse(doll, -1, 0.8 * (Math.random() - 0.5));
  popAirbag(doll, 'big');
  doll.host.play('thud');
}

function scrape(doll: Passenger): void {
  startPose(doll, 'reaction', SCRAPE_POSE);
  // Up to 0.6 to either side against 0.3 backwards, so a scrape shakes mostly sideways.
  impulse(doll, -0.3, 1.2 * (Math.random() - 0.5));
  popAirbag(doll, 'small');
  doll.host.play('whistleUp');
}

function boost(doll: Passenger): void {
  startPose(doll, 'reaction', BOOST_POSE);
  impulse(doll, 0.8, 0);
}

/**
 * Reactions are of equal priority, so a later one replaces an earlier one, but none of them breaks
 * into a slap or an eject that is still running.
 */
const fearPolice = (doll: Passenger) => startPose(doll, 'reaction', POLICE_POSE);
const fearTruck = (doll: Passenger) => startPose(doll, 'reaction', TRUCK_POSE);
const cheer = (doll: Passenger) => startPose(doll, 'reaction', FINISH_POSE);
const celebrate = (doll: Passenger) => dance(doll);

function react(doll: Passenger, reaction: (doll: Passenger) => void): void {
  // Whether the doll takes up a delayed reaction is settled when it runs, not when it is queued.
  if (doll.delay === 0) reaction(doll);
  else doll.sigDelay.push({ left: doll.delay, react: reaction });
}

export function feelRoad(doll: Passenger, signals: PassengerSignals): void {
  const { act, felt } = doll;
  const { scraping = false, crashed = false, boosting = false } = signals;
  const { policeNear = false, blitzNear = false, truckAhead = false } = signals;
  // Only the change from false to true counts, so a lasting signal sets off one reaction. A crash
  // hides a scrape that begins in the same frame.
  if (crashed && !felt.crashed) react(doll, crash);
  else if (scraping && !felt.scraping) react(doll, scrape);
  if (boosting && !felt.boosting) react(doll, boost);
  // Holds whichever reaction is running, not just the one to the nitro.
  if (boosting && act.mode === 'reaction') act.timer = Math.max(act.timer, BOOST_TAIL_S);
  if ((policeNear && !felt.policeNear) || (blitzNear && !felt.blitzNear)) react(doll, fearPolice);
  else if (truckAhead && !felt.truckAhead) react(doll, fearTruck);
  // Not compared with felt, so it acts on each call that carries it.
  if (signals.finished) {
    react(doll, cheer);
    react(doll, celebrate);
  }
  // Stored after the comparisons, which need the values of the call before.
  felt.scraping = scraping;
  felt.crashed = crashed;
  felt.boosting = boosting;
  felt.policeNear = policeNear;
  felt.blitzNear = blitzNear;
  felt.truckAhead = truckAhead;
}

/** The newest first, so that whoever reacts late ends with the first of two reactions. */
export function runDelayed(doll: Passenger, dt: number): void {
  const { sigDelay } = doll;
  for (let nth = sigDelay.length - 1; nth >= 0; nth--) {
    const entry = sigDelay[nth];
    entry.left -= dt;
    if (entry.left > 0) continue;
    // Going backwards, the removal shifts only entries that have been dealt with.
    sigDelay.splice(nth, 1);
    entry.react(doll);
  }
}
