// Plays the provider at which streamers allow their followers to be counted. Its page asks for a channel and a number, and
// hands back a code as the real one does; here the code is read again.
import { isFiniteNumber } from '@/base/fields';
import type { Channel } from '../site/stream/streamers';

export const STAND_IN_SIGN_IN = '/api/stand-ins/followers';

const CODE = /^channel\.([a-z0-9_]{1,24})\.(\d{1,9})?$/;

export function standInChannel(code: string): Channel | null {
  const [, id, followers] = CODE.exec(code) ?? [];
  if (!id) return null;
  const count = followers ? Number(followers) : null;
  return { id, followers: isFiniteNumber(count) ? count : null };
}
