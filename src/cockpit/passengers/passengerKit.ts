/** All that seats people in a car, for one download on first need. */
export {
  dance,
  emote,
  gadget,
  slap,
  slapGive,
  talk,
  voiceVisual,
} from './doll/dollActions';
export { eject } from './doll/ejectSeat';
export { Passenger, passengerSteps } from './doll/Passenger';
export { updateDoll } from './doll/updateDoll';
export { GhostRider } from './GhostRider';
export { PassengerFx } from './PassengerFx';
