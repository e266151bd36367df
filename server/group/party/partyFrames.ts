// What the game and the party service say to each other. The game imports only the types.
import * as v from 'valibot';
import type { NameLine } from '@/account/tags/nameLine';
import type { CarLook } from '@/cars/look/carLook';
import { PARTY_CODE } from '@/group/party/partyCode';
import { nameField, passwordField, text, wholeNumber } from '../../http/fields';
import { frame, MOST, RACE_MODES, type RaceMode, WITH_LOOK } from '../../online/frames/clientFrames';
import { frameKinds } from '../../sockets/service';
import { LARGEST_SIGNAL, type VoiceSignal, voiceFields } from '../voice/voiceSignals';

const memberId = wholeNumber(1, Number.MAX_SAFE_INTEGER);
/** Where a party can go. */
const destination = v.picklist(['free', 'private', 'ranked', ...RACE_MODES]);

export const codeField = v.pipe(v.string(), v.regex(PARTY_CODE));

const partyFrame = v.variant('t', [
  frame('hello', { token: v.nullish(text(128)), name: v.optional(nameField, ''), look: v.optional(v.unknown()) }),
  frame('ping', {}),
  frame('create', {}),
  /** With the key of a place that the player already had in that party; or by the id of a convoy's card in the chat. */
  frame('join', { code: v.optional(codeField), mk: v.optional(text(16)), cb: v.optional(text(24)) }),
  frame('leave', {}),
  /** With `sq`, from the results of a race, whose player is not back yet. */
  frame('ready', { on: v.boolean(), sq: v.optional(v.literal(1)) }),
  frame('look', { look: v.unknown() }),
  frame('st', { busy: v.boolean() }),
  /** The microphone is on. */
  frame('vc', { on: v.boolean() }),
  frame('rtc', voiceFields),
  /** These five are the leader's. */
  frame('sel', { mode: destination }),
  frame('kick', { id: memberId }),
  frame('lead', { id: memberId }),
  frame('start', {
    mode: destination,
    /** Of a queue, or of a ranked team; and the race of a private room. */
    size: v.optional(wholeNumber(1, 16)),
    race: v.optional(v.picklist(RACE_MODES)),
    /** Whoever is not ready stays behind. */
    only: v.optional(v.literal('ready')),
  }),
  frame('at', { key: text(32), room: wholeNumber(1, MOST.room), pw: v.optional(passwordField) }),
  frame('cancel', {}),
]);

export const PARTY_FRAMES = frameKinds(partyFrame, { hello: WITH_LOOK, look: WITH_LOOK, rtc: LARGEST_SIGNAL });

/** As the game writes it. */
export type PartyClientFrame = v.InferInput<typeof partyFrame>;

export type HeardInParty<Type extends PartyClientFrame['t'] = PartyClientFrame['t']> = Extract<
  v.InferOutput<typeof partyFrame>,
  { t: Type }
>;

export interface PartyMember extends NameLine {
  id: number;
  name: string;
  look: CarLook;
  lead: boolean;
  ready: boolean;
  /** In a race, or on the road. */
  busy: boolean;
  /** The connection is lost, and the place is kept for a while. */
  off: boolean;
  guest: boolean;
  /** Talks to the party. */
  voice: boolean;
}

/** The order to go somewhere together. Each member's own game enters the queue or the room. */
export interface PartyGo {
  /** All who go have the same key: by it a queue knows that they belong together. */
  key: string;
  /** How many go. */
  n: number;
  mode: HeardInParty<'start'>['mode'];
  size?: number;
  race?: RaceMode;
  /** The receiver leads, and opens the room if there is one. */
  role?: 'lead';
  /** The leader is still opening the room; the same order comes again with it. */
  wait?: boolean;
  room?: number;
  /** The room's password. */
  pw?: string;
}

interface Text {
  text: string;
  i18n?: unknown;
}

interface Frames {
  hi: { name: string };
  pong: unknown;
  /** Without a code: the receiver is in no party. */
  party: {
    code?: string;
    /** The key of the receiver's place, with which they come back to it. */
    mk?: string;
    leader?: number;
    me?: number;
    max?: number;
    members?: PartyMember[];
    /** What the leader has picked. */
    sel?: { mode: PartyGo['mode'] };
    /** What has changed, in words. */
    note?: string;
    i18n?: unknown;
  };
  perr: Text & { code?: string; full?: boolean; gone?: boolean };
  go: PartyGo;
  /** With the key of the order that led nowhere; without one, the leader's order was refused. */
  gofail: Text & { key?: string };
  cancel: { by: string };
  /** By the leader of the convoy with which the player came. */
  kicked: Text & { by?: string };
  denied: Text;
  rtc: { from: number; data: VoiceSignal };
  /** The receiver's voice is not passed on before they accept the terms. */
  terms: unknown;
}

export type PartyServerFrame<Type extends keyof Frames = keyof Frames> = { [T in Type]: { t: T } & Frames[T] }[Type];
