// What players have reported of one another.
import { latestReports } from '../../../online/reports';
import { brasiliaTime } from '../../../time/calendar';
import { type AdminCommand, countArgument } from '../../adminCommand';

export const reports: AdminCommand = {
  usage: '[<how many>]',
  about: 'The last reports of players and of their chat lines, the newest first.',
  run(backEnd, [count = '20']) {
    const latest = latestReports(backEnd, countArgument(count));
    if (latest.length === 0) return ['Nobody has been reported.'];
    return latest.map(({ at, place, target, reason, line }) =>
      `${brasiliaTime(at)}  ${place}  ${target}  ${reason}  ${line}`.trim(),
    );
  },
};
