// Everything that a doll in a car can be made to do, by the name under which a sheet shows it.
import { dance, emote, gadget, slap, slapGive, talk, voiceVisual } from '@/cockpit/passengers/doll/dollActions';
import type { DollPose } from '@/cockpit/passengers/doll/dollRecords';
import { eject } from '@/cockpit/passengers/doll/ejectSeat';
import type { Passenger } from '@/cockpit/passengers/doll/Passenger';
import { startPose } from '@/cockpit/passengers/doll/poseModes';
import { IDLE_GAGS } from '@/cockpit/passengers/doll/poses/idleGags';
import * as reactions from '@/cockpit/passengers/doll/poses/reactionPoses';
import { EMOTES, READY_DANCES, VOICE_PROPS } from '@/cockpit/passengers/emotes';

/**
 * The result is `unknown` so that the game's own functions fit as they are, whatever they return.
 */
export type DollAct = (doll: Passenger) => unknown;

/**
 * Short poses are held for at least 1.5, so a hold of 0.4 becomes 1.5 while one of 3 stays. The
 * pose is copied, which leaves the game's shared record as it was.
 */
const react =
  (pose: DollPose): DollAct =>
  (doll) =>
    startPose(doll, 'reaction', { ...pose, hold: Math.max(1.5, pose.hold) });

/**
 * The lists are the game's own, so an entry added there appears here by itself. Every export of
 * `reactionPoses` becomes an act, so that module may export nothing but poses.
 */
export const DOLL_ACTS: Readonly<Record<string, Readonly<Record<string, DollAct>>>> = {
  emotes: Object.fromEntries(EMOTES.map(({ id }) => [id, (doll: Passenger) => emote(doll, id)])),
  dances: Object.fromEntries(READY_DANCES.map(({ id }) => [id, (doll: Passenger) => dance(doll, id)])),
  reactions: Object.fromEntries(Object.entries(reactions).map(([name, pose]) => [name, react(pose)])),
  gags: Object.fromEntries(IDLE_GAGS.map(({ id, pose }) => [id, (doll: Passenger) => startPose(doll, 'gag', pose)])),
  props: Object.fromEntries(VOICE_PROPS.map(({ id }) => [id, (doll: Passenger) => voiceVisual(doll, id)])),
  others: {
    // Leaves the doll as it is.
    nothing: () => undefined,
    horn: (doll) => gadget(doll, 'buzina', { quiet: true }),
    cold: (doll) => gadget(doll, 'ar'),
    talk,
    slapGive,
    slap,
    eject,
  },
};
