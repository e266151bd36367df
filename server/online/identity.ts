// Who a player is to the others. The relay takes a look and a guest's nickname from the client, and checks both; the
// name of an account, its badges and what it owns come from the store.
import { nameFault, nameKey } from '@/account/nameCheck';
import { NICK_LENGTH, tidyNickname } from '@/account/nickname';
import type { NameLine } from '@/account/tags/nameLine';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { clampLook } from '@/cars/owned/clampLook';
import { type LookRights, rightsOnCar } from '@/cars/owned/lookRights';
import { basicItemsOf } from '@/cars/parts/basicPartItems';
import { filteredLook } from '@/garage/look/lettering';
import { type Account, accountById, accountByName, NAMELESS } from '../account/accounts';
import { sessionOf } from '../account/sessions';
import type { BackEnd } from '../BackEnd';
import { lookRightsOf, lookSwitchesOf } from '../garage/lookRights';
import { podiumPlaces } from '../ranking/scores';
import { avatarFields } from '../social/avatars';
import { nameChoicesOf } from '../social/nameChoices';
import { nameFields, nameLines } from '../social/nameLines';
import { launchSwitches } from '../status/switches';
import type { Heard } from './frames/clientFrames';
import type { RoadFeatures, RosterEntry } from './frames/serverFrames';

/** The highest number that is tried after the one before it. */
const MOST_IN_ROW = 10;
const HIGHEST_BIOME_LEVEL = 3;
const GLITCH_TAG = 'ghostg';

export type Hello = Pick<Heard<'queue'>, 'name' | 'look' | 'token' | 'fx' | 'tk' | 'bm' | 'cl' | 'rr' | 'ia' | 'sh'> &
  Partial<Pick<Heard<'queue'>, 'fm' | 'ear' | 'cs'>>;

/** What a room shows of a driver, human or not. */
export type Card = Pick<RosterEntry, 'name' | 'look' | 'owned' | 'guest' | 'bot' | 'hb' | 'cav' | 'gn'> & {
  line: NameLine;
};

export interface Identity {
  hello: Hello;
  accountId: number | null;
  /** By this a room knows somebody who comes back. */
  key: string;
  card: Card;
  /** VIPs and supporters may take a full room's extra places. */
  privileged: boolean;
}

const ACCOUNT_MARK = '#';

/** The key of a player with an account. */
export const accountKey = (accountId: number): string => ACCOUNT_MARK + accountId;
export const isAccountKey = (key: string): boolean => key.startsWith(ACCOUNT_MARK);

export function accountOfToken(backEnd: BackEnd, token: Hello['token']): Account | null {
  const session = token ? sessionOf(backEnd, token) : null;
  return session && accountById(backEnd, session.accountId);
}

/** A guest owns nothing, and tries the basic parts without end. */
function guestRights(backEnd: BackEnd): LookRights {
  return { switches: lookSwitchesOf(backEnd), vip: false, owned: [], basicTrialMs: Infinity };
}

export function identify(backEnd: BackEnd, hello: Hello, address: string): Identity {
  const account = accountOfToken(backEnd, hello.token);
  const rights = account ? lookRightsOf(backEnd, account) : guestRights(backEnd);
  const look = clampLook(filteredLook(hello.look, rights.switches), rights);
  // The others hold the look against this list, so it has the pieces that count on this car, and the parts on trial.
  const car = { look, owned: [...rightsOnCar(rights, look.model).owned, ...basicItemsOf(look)] };
  if (!account) {
    const name = nameFault(hello.name) || accountByName(backEnd, hello.name) ? NAMELESS : tidyNickname(hello.name);
    const card = { ...car, name, line: {}, guest: true };
    return { hello, accountId: null, key: `${address} ${name}`, card, privileged: false };
  }
  const doll = isCarriola(look.model) ? avatarFields(backEnd, account.id).avatar : undefined;
  const named = nameLines(backEnd, [account.id], podiumPlaces(backEnd)).get(account.id);
  const { name: _, ...line } = named ?? {};
  // Nobody's name becomes hard to read who did not put the glitch zones' tag first.
  const isGlitched = (named?.tags?.[0] === GLITCH_TAG && nameChoicesOf(backEnd, account.id).show !== null) || undefined;
  return {
    hello,
    accountId: account.id,
    key: accountKey(account.id),
    card: { ...car, name: account.name, line, cav: doll, gn: isGlitched },
    privileged: rights.vip || nameFields(backEnd, account).supporter,
  };
}

/** The card's name, with a number when somebody present has it or it belongs to an account that is not this driver's. */
export function distinctName(backEnd: BackEnd, card: Card, present: readonly { name: string }[]): string {
  const taken = new Set(present.map(({ name }) => nameKey(name)));
  const isOwn = (name: string) => name === card.name && name !== NAMELESS && !card.guest && !card.bot;
  let name = card.name;
  const isTaken = () => taken.has(nameKey(name)) || (!isOwn(name) && accountByName(backEnd, name));
  // Thousands may have signed up as "Piloto 2" and so on: from some number on it is doubled.
  for (let count = 2; isTaken(); count += count < MOST_IN_ROW ? 1 : count) {
    name = `${card.name.slice(0, NICK_LENGTH.max - ` ${count}`.length)} ${count}`;
  }
  return name;
}

/** A road has what is switched on and all of its players' games can show. */
export function roadFor(backEnd: BackEnd, hellos: readonly Pick<Hello, 'fx' | 'tk' | 'bm'>[]): RoadFeatures {
  const { biomes, perf, tk } = launchSwitches(backEnd);
  const offered = (flag: 'fx' | 'tk' | 'bm') => Math.min(...hellos.map((hello) => hello[flag] ?? 0));
  return {
    fx: { biomes: biomes === true && offered('fx') > 0, perf: perf === true && offered('fx') > 0 },
    tk: tk === true && offered('tk') > 0 ? 1 : undefined,
    bm: (biomes === true && Math.min(offered('bm'), HIGHEST_BIOME_LEVEL)) || undefined,
  };
}
