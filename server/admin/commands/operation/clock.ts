// Moves the server's clock, to try a day's end, a season or a wait.
import { brasiliaTime, DAY_MS, HOUR_MS, MINUTE_MS, timeOf } from '../../../time/calendar';
import { type AdminCommand, AdminError } from '../../adminCommand';

const UNIT_MS: Readonly<Record<string, number>> = { m: MINUTE_MS, h: HOUR_MS, d: DAY_MS };

export const clock: AdminCommand = {
  usage: '[2026-12-31 [23:59] | +90m | +6h | -7d | real]',
  about: 'Shows the time in Brasília, or sets it; it runs on from there.',
  run({ clock }, args) {
    const wish = args.join(' ');
    const [, steps, unit] = /^([+-]\d{1,4})([mhd])$/.exec(wish) ?? [];
    if (wish === 'real') clock.offsetMs = 0;
    else if (unit) clock.offsetMs += Number(steps) * UNIT_MS[unit];
    else if (Number.isFinite(timeOf(wish))) clock.set(timeOf(wish));
    else if (wish) throw new AdminError(`"${wish}" is no time.`);
    return [`It is ${brasiliaTime(clock.now())} in Brasília${clock.offsetMs === 0 ? '' : ' (moved)'}.`];
  },
};
