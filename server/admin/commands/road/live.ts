// Turns live modifiers on and off for all rooms, and plans shows.
import { isOneOf, keysOf } from '@/base/fields';
import { LIVE_MOD_IDS, LIVE_THEMES } from '@/live/liveMods';
import type { BackEnd } from '../../../BackEnd';
import { endShow, planShow, showsBetween } from '../../../live/mods/liveShows';
import { spansBetween, startMod, stopMods } from '../../../live/mods/liveSpans';
import { brasiliaTime, DAY_MS, MINUTE_MS, timeOf } from '../../../time/calendar';
import { type AdminCommand, AdminError, countArgument, oneOfArgument } from '../../adminCommand';

const USUAL_MINUTES = 10;
const ANNOUNCED_DAYS = 8;
const LONGEST_TITLE = 40;
const MOST_MODS = 8;

export const live: AdminCommand = {
  usage:
    '[start <modifier> [minutes] | stop <modifier or id> | show <title> <day> <hh:mm> <minutes> <theme> <modifier>…]',
  about: `Live modifiers of all rooms, and shows. Alone, it lists both. Modifiers: ${LIVE_MOD_IDS.join(', ')}; themes: ${keysOf(LIVE_THEMES).join(', ')}.`,
  run(backEnd, [act, ...args]) {
    if (act === undefined) return listed(backEnd);
    if (act === 'start') return [start(backEnd, args)];
    if (act === 'stop') return [stop(backEnd, args)];
    if (act === 'show') return [show(backEnd, args)];
    throw new AdminError(`"${act}" is neither start, stop nor show.`);
  },
};

function listed(backEnd: BackEnd): string[] {
  const now = backEnd.clock.now();
  const mods = spansBetween(backEnd, now, now + 1).map(({ id, mod, until }) => {
    return `${mod} until ${brasiliaTime(until)} (${id})`;
  });
  const shows = showsBetween(backEnd, now, now + ANNOUNCED_DAYS * DAY_MS).map(({ id, title, start, until, mods }) => {
    return `"${title}" ${brasiliaTime(start)} to ${brasiliaTime(until)}: ${mods.join(', ')} (${id})`;
  });
  return [...(mods.length > 0 ? mods : ['No modifier is on.']), ...shows];
}

function start(backEnd: BackEnd, [name, minutes = String(USUAL_MINUTES)]: readonly string[]): string {
  const { mod, until } = startMod(backEnd, oneOfArgument(name, LIVE_MOD_IDS), countArgument(minutes) * MINUTE_MS);
  return `${mod} is on until ${brasiliaTime(until)}. Games learn of it within half a minute.`;
}

function stop(backEnd: BackEnd, [name = '']: readonly string[]): string {
  if (stopMods(backEnd, name) > 0 || endShow(backEnd, name)) return `${name} is off.`;
  throw new AdminError(`Nothing called "${name}" is on or planned.`);
}

function show(backEnd: BackEnd, [title = '', day, time, minutes, theme, ...mods]: readonly string[]): string {
  const startsAt = timeOf(`${day} ${time}`);
  if (title.length === 0 || title.length > LONGEST_TITLE) {
    throw new AdminError(`A title has 1 to ${LONGEST_TITLE} characters.`);
  }
  if (Number.isNaN(startsAt)) throw new AdminError('Name the Brasília time as 2026-10-16 20:00.');
  const known = mods.filter((mod) => isOneOf(mod, LIVE_MOD_IDS));
  if (known.length === 0 || known.length < mods.length || known.length > MOST_MODS) {
    throw new AdminError(`Name 1 to ${MOST_MODS} modifiers.`);
  }
  const until = startsAt + countArgument(minutes) * MINUTE_MS;
  if (until <= backEnd.clock.now()) throw new AdminError('That show would be over already.');
  const planned = planShow(backEnd, {
    title,
    theme: oneOfArgument(theme, keysOf(LIVE_THEMES)),
    mods: known,
    start: startsAt,
    until,
  });
  return `"${title}" is planned for ${brasiliaTime(startsAt)} (${planned.id}).`;
}
