// What two games tell each other to set up a voice connection. The relay and the parties carry it; the voices
// themselves go from player to player. The game imports only the types.
import * as v from 'valibot';
import { text, wholeNumber } from '../../http/fields';

/** In letters of its frame. The description of a connection takes 2,000 to 6,000. */
export const LARGEST_SIGNAL = 12_000;
const MOST = { candidate: 1000, tag: 16, field: 256 } as const;

const yesOrNo = v.picklist([0, 1]);

/** What the sender has to say and wants to hear. Games that send no version do both. */
const state = {
  v: v.optional(wholeNumber(0, 99)),
  tx: v.optional(yesOrNo),
  rx: v.optional(yesOrNo),
  /** New each time that the sender joins. */
  n: v.optional(text(MOST.tag)),
};

const voiceSignal = v.union([
  v.object({ hi: v.literal(true), ...state }),
  v.object({ sdp: v.object({ type: v.picklist(['offer', 'answer']), sdp: v.string() }), ...state }),
  v.object({
    ice: v.object({
      candidate: text(MOST.candidate),
      sdpMid: v.nullish(text(MOST.field)),
      sdpMLineIndex: v.nullish(wholeNumber(0, 99)),
      usernameFragment: v.nullish(text(MOST.field)),
    }),
  }),
  v.object({ bye: v.literal(true) }),
]);

export type VoiceSignal = v.InferOutput<typeof voiceSignal>;

/** Of a frame that carries one: to whom of the room or the party. Only a hello is for all. */
export const voiceFields = {
  to: v.union([wholeNumber(0, Number.MAX_SAFE_INTEGER), v.literal('all')]),
  data: voiceSignal,
};
