// The tuning of a player's car, for trying what asks for a good one.
import { PERF_MAX, PERF_PARTS } from '@/cars/upgrades/carPerf';
import { carPerfOf, setCarPerf } from '../../../garage/carPerf';
import { ownsCar } from '../../../garage/lookRights';
import { type AdminCommand, AdminError, countArgument, namedAccount } from '../../adminCommand';

export const tune: AdminCommand = {
  usage: '<player> <car> <levels>',
  about: 'Spreads 0 to 25 levels evenly over the parts of a car that the player owns.',
  isOneStep: true,
  run(backEnd, [name, model = '', levels]) {
    const account = namedAccount(backEnd, name);
    if (!ownsCar(backEnd, account, model)) throw new AdminError(`${account.name} owns no "${model}".`);
    const sum = Math.min(countArgument(levels), PERF_MAX);
    const parts = PERF_PARTS.map((part, i) => [
      part,
      Math.floor((sum + PERF_PARTS.length - 1 - i) / PERF_PARTS.length),
    ]);
    setCarPerf(backEnd, account.id, model, { ...carPerfOf(backEnd, account.id, model), ...Object.fromEntries(parts) });
    return [`${account.name}'s ${model}: ${parts.map(([part, level]) => `${part} ${level}`).join(', ')}.`];
  },
};
