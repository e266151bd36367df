/** Where the button of an unfinished mission leads, by how the mission's id begins. */

const DESTINATIONS = [
  { ids: /^(escape|chase)/, to: 'chase', label: 'Perseguição' },
  { ids: /^online/, to: 'online', label: 'Multiplayer' },
  { ids: /^daily/, to: 'daily', label: 'Desafio do dia' },
] as const;
const ANY_RUN = { to: 'record', label: 'Recorde' } as const;

export type GoalTarget = (typeof DESTINATIONS)[number]['to'] | (typeof ANY_RUN)['to'];

export function goalDestination(missionId: string) {
  const { to, label } = DESTINATIONS.find(({ ids }) => ids.test(missionId)) ?? ANY_RUN;
  return { to, label };
}
