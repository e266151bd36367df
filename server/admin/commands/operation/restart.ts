// Announces a restart to everybody who plays.
import { planRestart } from '../../../online/plannedRestart';
import { brasiliaTime, SECOND_MS } from '../../../time/calendar';
import { type AdminCommand, countArgument } from '../../adminCommand';

export const restart: AdminCommand = {
  usage: '<seconds> | off',
  about: 'Announces a restart to everybody who plays. Restarting the process is up to you.',
  anyVersion: true,
  run(backEnd, [seconds]) {
    const at = seconds === 'off' ? 0 : backEnd.clock.now() + countArgument(seconds) * SECOND_MS;
    planRestart(backEnd, at);
    return [at ? `A restart is announced for ${brasiliaTime(at)}.` : 'No restart is announced.'];
  },
};
