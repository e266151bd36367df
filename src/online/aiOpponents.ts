/** Whether computer racers may fill an online queue: the server's switches and the player's own preference. */
import { asRecord } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { readText, writeText } from '@/base/storage';
import { devOverride } from '@/shell/launch/devParams';

interface IaFlags {
  /** The player's skill is recorded during runs. */
  perfil: boolean;
  /** There are computer racers at all. */
  corrida: boolean;
  /** Computer racers fill matchmaking queues. */
  fila: boolean;
}

const PREFERENCE_KEY = 'corvena.iaAdv';
const FILLED_MODES = ['racha', 'finish', 'survival'];

let flags: IaFlags = { perfil: false, corrida: false, fila: false };

export function applyIaFlags(launch: LaunchAnswer): void {
  const { perfil, corrida, fila } = asRecord(launch.ia);
  flags = { perfil: perfil === true, corrida: corrida === true, fila: corrida === true && fila === true };
}

export function iaFlags(): Readonly<IaFlags> {
  const forced = devOverride('ia');
  return forced === undefined ? flags : { perfil: forced, corrida: forced, fila: forced };
}

export function iaPreferHumans(): boolean {
  return readText(PREFERENCE_KEY) === 'humanos';
}

export function setIaPreferHumans(humansOnly: boolean): void {
  writeText(PREFERENCE_KEY, humansOnly ? 'humanos' : 'ia');
}

/** What a public queue's message adds: that this client can race the computer, and whether its player would not. */
export function iaQueueParams(mode: string): { ia?: 1; sh?: 1 } {
  if (!iaFlags().fila || !FILLED_MODES.includes(mode)) return {};
  return iaPreferHumans() ? { ia: 1, sh: 1 } : { ia: 1 };
}
