// The career: how far a player has come, and how hard the police looks for them.
import { CARREIRA_PROCURADO } from '@/career/rules/careerTables';
import { faseById, faseIndex } from '@/career/rules/phaseRules';
import { careerOf, saveCareer, standAtFase } from '../../../career/careerProgress';
import { type AdminCommand, AdminError, countArgument, namedAccount } from '../../adminCommand';

export const career: AdminCommand = {
  usage: '<player> <phase>',
  about: 'Puts a player at a phase of the career ("c3-07"). All before it are won.',
  isOneStep: true,
  run(backEnd, [name, id = '']) {
    const account = namedAccount(backEnd, name);
    const fase = faseById(id);
    if (!fase || faseIndex(fase) === 0) throw new AdminError(`There is no phase "${id}".`);
    standAtFase(backEnd, account.id, faseIndex(fase) - 1);
    return [`${account.name} is at ${id}, "${fase.nome}".`];
  },
};

export const wanted: AdminCommand = {
  usage: '<player> <level>',
  about: "Sets a player's wanted level in the career, from 0 to 5.",
  isOneStep: true,
  run(backEnd, [name, level]) {
    const account = namedAccount(backEnd, name);
    const wantedLevel = Math.min(countArgument(level), CARREIRA_PROCURADO.max);
    saveCareer(backEnd, account.id, { ...careerOf(backEnd, account.id), wanted: wantedLevel, runs: 0 });
    return [`${account.name}: wanted level ${wantedLevel}.`];
  },
};
