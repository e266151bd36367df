/** Where the leader wants to take the party. The choice is kept on the device. */
import { oneOf } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { ROOM_SIZES } from '@/online/screens/roomPrefs';
import type { PartyClientFrame } from './link/PartyClient';

const KEY = 'corvena.partydest';
export const DESTINATIONS = ['free', 'queue', 'private'] as const;
export const PARTY_RACES = ['survival', 'finish'] as const;
type RoomSize = (typeof ROOM_SIZES)[number];

export interface PartyPlan {
  dest: (typeof DESTINATIONS)[number];
  race: (typeof PARTY_RACES)[number];
  size: RoomSize;
}

export function loadPartyPlan(): PartyPlan {
  const { d, r, s } = readRecord(KEY);
  return {
    dest: oneOf(d, DESTINATIONS, 'free'),
    race: oneOf(r, PARTY_RACES, 'survival'),
    size: oneOf(s, ROOM_SIZES, 8),
  };
}

export function savePartyPlan({ dest, race, size }: PartyPlan): void {
  writeJson(KEY, { d: dest, r: race, s: size });
}

/** The queues in which there is somebody else to race. */
export function sizesFor(online: number): RoomSize[] {
  return ROOM_SIZES.filter((size) => size > online);
}

export function fittedSize({ size }: PartyPlan, online: number): RoomSize {
  const fitting = sizesFor(online);
  return fitting.includes(size) ? size : (fitting[0] ?? 16);
}

export function startOrder(plan: PartyPlan, online: number): PartyClientFrame {
  const { dest, race } = plan;
  if (dest === 'free') return { t: 'start', mode: 'free' };
  if (dest === 'private') return { t: 'start', mode: 'private', race };
  return { t: 'start', mode: race, size: fittedSize(plan, online) };
}
