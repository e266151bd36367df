/**
 * Keeps the inside of each car: with the player's account, or on the device for a guest. A pick shows at once and is
 * sent until the server has answered, also by a later page; one that needs an item that the player lacks is only tried on.
 */
import { request } from '@/account/client/session';
import { asRecord, keysOf } from '@/base/fields';
import { fnv1a } from '@/base/hashes';
import { changedFields, withFields } from '@/base/layChanges';
import { readRecord as readStored, removeKey, writeJson } from '@/base/storage';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { switchOn } from '@/shell/launch/launchSwitches';
import { loadPrices } from '@/shop/prices';
import type { InteriorPick } from '../interior/interiorChoice';
import { type InteriorKey, interiorItemOf, readInterior } from '../interior/interiorItems';
import type { CockpitDirector } from './CockpitDirector';
import { syncCharm } from './hangingCharm';
import type { InteriorChoices } from './InteriorChoices';
import { canUse } from './interiorStyle';
import { type Change, type InteriorsByModel, UnsentPicks } from './UnsentPicks';

/** The record of a device without an account, and its copy once an account has taken it over. */
const DEVICE_KEY = 'corvena.interior';
const HANDED_OVER_KEY = 'corvena.interior.migrado';
/** What a session could not send yet: {session, cars}. */
const UNSENT_KEY = 'corvena.interior.unsent';
const TOO_MANY_REQUESTS = 429;
/** These two change nothing of the cabin itself. */
const HUNG_OR_HEARD: readonly InteriorKey[] = ['charm', 'horn'];

// What the player picks

export function setChoice(director: CockpitDirector, model: string, part: InteriorPick): void {
  const { choices } = director;
  const keys = keysOf(part);
  const locked = keys.find((key) => !canUse(director, model, key, part[key]));
  if (locked) {
    const before = choices.trial?.model === model ? choices.trial.part : null;
    choices.trial = { model, part: { ...before, ...part }, item: interiorItemOf(locked, part[locked]) ?? '' };
  } else {
    takeFromTrial(choices, model, keys);
    choices.saved.set(model, { ...choices.saved.get(model), ...part });
    keep(director, model, part);
  }
  if (keys.every((key) => HUNG_OR_HEARD.includes(key))) syncCharm(director);
  else choices.overrideVer++;
}

/** Back to the factory. */
export function resetChoice(director: CockpitDirector, model: string): void {
  const { choices } = director;
  choices.saved.delete(model);
  choices.trial = null;
  keep(director, model, null);
  refurnish(director);
}

/** What was only tried on comes off again. */
export function dropTrial(director: CockpitDirector): void {
  if (!director.choices.trial) return;
  director.choices.trial = null;
  refurnish(director);
}

function refurnish(director: CockpitDirector): void {
  director.choices.overrideVer++;
  syncCharm(director);
}

function takeFromTrial(choices: InteriorChoices, model: string, keys: readonly InteriorKey[]): void {
  const { trial } = choices;
  if (trial?.model !== model) return;
  for (const key of keys) delete trial.part[key];
  if (keysOf(trial.part).length === 0) choices.trial = null;
}

/** @param part what has changed; null for all of it */
function keep(director: CockpitDirector, model: string, part: InteriorPick | null): void {
  followSession(director);
  const { choices, game } = director;
  if (!switchOn('cockpit') || !game.account.hasSession) writeJson(DEVICE_KEY, Object.fromEntries(choices.saved));
  else if (part) unsentOf(director).add(model, part);
  else unsentOf(director).reset(model);
}

// What the server has not answered yet

function unsentOf(director: CockpitDirector): UnsentPicks {
  const { choices } = director;
  choices.unsent ??= new UnsentPicks(
    (model, change) => upload(director, model, change),
    (waiting) => keepUnsent(choices, waiting),
  );
  return choices.unsent;
}

/** Tells sessions apart without a second copy of the key to the account. */
const sessionMark = (token: string): number => fnv1a(token);

function keepUnsent({ token }: InteriorChoices, waiting: ReadonlyMap<string, Change>): void {
  if (token && waiting.size > 0) {
    writeJson(UNSENT_KEY, { session: sessionMark(token), cars: Object.fromEntries(waiting) });
  } else removeKey(UNSENT_KEY);
}

/** An earlier page of this session may have been closed with picks that had not arrived. */
function resumeUnsent(director: CockpitDirector): void {
  const { choices } = director;
  const { session, cars } = readStored(UNSENT_KEY);
  if (!choices.token || session !== sessionMark(choices.token)) return;
  unsentOf(director).resume(readByModel(cars, readChange));
  choices.saved = unsentOf(director).layOver(choices.saved);
}

function readChange(stored: unknown): Change {
  const { reset, part } = asRecord(stored);
  return { reset: reset === true, part: readInterior(part) };
}

// The record of the account

/** When somebody has signed in or out, and when the player comes to change something. Prices come with it. */
export async function syncStore(director: CockpitDirector): Promise<void> {
  if (!switchOn('cockpit')) return;
  followSession(director);
  const { account } = director.game;
  await Promise.all([loadPrices(account), account.loggedIn && readAccount(director)]);
}

/** Nothing of one account, sent or not, may pass to the next. */
function followSession(director: CockpitDirector): void {
  const { choices, game } = director;
  const { account } = game;
  if (choices.token === account.token) return;
  choices.token = account.token;
  choices.unsent?.clear();
  choices.handedOver.clear();
  choices.trial = null;
  choices.saved = readModels(readStored(DEVICE_KEY));
  resumeUnsent(director);
  choices.overrideVer++;
}

function readByModel<Value>(sent: unknown, read: (value: unknown) => Value): Map<string, Value> {
  const raw = asRecord(sent);
  const models = Object.keys(raw).filter((model) => Object.hasOwn(CAR_SPECS, model));
  return new Map(models.map((model) => [model, read(raw[model])]));
}

const readModels = (sent: unknown): Map<string, InteriorPick> => readByModel(sent, readInterior);

async function readAccount(director: CockpitDirector): Promise<void> {
  const { choices, game } = director;
  const { token, answers } = choices;
  const reply = await request(game.account, 'POST /api/interior', {});
  if (!reply.ok || !reply.enabled || token !== game.account.token || token !== choices.token) return;
  if (answers !== choices.answers) return readAccount(director);
  const record = readModels(reply.interior);
  takeOverDevice(director, record);
  install(director, record);
}

/** What the account has, with what it has not been told yet. */
function install(director: CockpitDirector, record: InteriorsByModel): void {
  const { choices } = director;
  const saved = unsentOf(director).layOver(record);
  // It comes whenever the tab opens and with every pick, and a cabin is much work.
  const isNews = [...choices.saved.keys(), ...saved.keys()].some(
    (model) => changedFields(choices.saved.get(model) ?? {}, saved.get(model) ?? {}).length > 0,
  );
  choices.saved = saved;
  if (isNews) refurnish(director);
}

/** The cars that a guest has furnished, as far as the account has not. */
function takeOverDevice(director: CockpitDirector, record: InteriorsByModel): void {
  const { handedOver } = director.choices;
  const device = readModels(readStored(DEVICE_KEY));
  for (const [model, pick] of device) {
    if (record.has(model) || handedOver.has(model)) continue;
    handedOver.add(model);
    unsentOf(director).addOlder(model, pick);
  }
  if (device.size > 0 && handedOver.size === 0) forgetDevice();
}

/** Until the account's record has come, nobody can tell which of them it takes over. */
function isDeviceOpen({ handedOver }: InteriorChoices): boolean {
  return handedOver.size === 0 && readModels(readStored(DEVICE_KEY)).size > 0;
}

function forgetDevice(): void {
  writeJson(HANDED_OVER_KEY, readStored(DEVICE_KEY));
  removeKey(DEVICE_KEY);
}

/**
 * Only the picks count, for a car that another device may have furnished meanwhile; after a reset they are all of it. The
 * rest goes along for a server that is older than this page, as one is until it restarts: it takes the record whole.
 */
async function upload(director: CockpitDirector, model: string, { reset, part }: Change): Promise<boolean> {
  const { choices, game } = director;
  // With this pick the account would have furnished the car, and what a guest has made of it would be lost.
  if (isDeviceOpen(choices)) {
    await readAccount(director);
    return false;
  }
  const { token, answers } = choices;
  const isPicked = Object.keys(part).length > 0;
  const rest = reset ? undefined : withFields(choices.saved.get(model) ?? {}, {}, keysOf(part));
  const picks = { interior: { ...rest, ...part }, was: rest };
  const reply = await request(game.account, 'POST /api/interior', { model, ...(isPicked ? picks : { reset }) });
  if (token !== choices.token || (!reply.ok && (reply.net || reply.status === TOO_MANY_REQUESTS))) return false;
  const isLatest = answers === choices.answers++;
  if (choices.handedOver.delete(model) && choices.handedOver.size === 0) forgetDevice();
  if (isLatest && reply.ok && reply.enabled) install(director, readModels(reply.interior));
  return true;
}
