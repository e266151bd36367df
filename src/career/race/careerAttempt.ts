/**
 * One attempt at a fase of the career: the screen prepares it, `crBegin` starts it, and the race reads it for as long
 * as it is under way. The rivals' code is only loaded with the screen, so the race knows it by type alone.
 */
import type { WornPart } from '../careerRecords';
import type { CareerPolice, CarreiraFase, CarreiraResultado, PartEffects } from '../rules/phaseRecord';
import type { CarreiraRivais } from './CarreiraRivais';

/** What the race tells the screen that made the attempt. */
export interface AttemptScreen {
  /** The countdown is over. */
  go(): void;
  /** The run has ended by itself; the result panel is the screen's. */
  finish(end: CarreiraResultado['fim']): void;
  /** The run is left for the menu, or another one takes its place. */
  onMenu(): void;
  /** The retry control of the race. */
  retry(): void;
}

export interface CarreiraTentativa {
  /** With the level of the player's car and this player's difficulty. */
  fase: CarreiraFase;
  /** Its id on the server. */
  tentativa: string;
  /** What the worn parts do to the car. */
  fx: PartEffects;
  policia: { modo: CareerPolice; spawnMul: number; heli: boolean };
  /** The wanted level of an escape race; 0 in any other fase. */
  procurado: number;
  pecas: WornPart[];
  /** Prepared with `fase`. */
  run: CarreiraRivais;
  /** The line above the fase's name as the race begins. */
  kicker: string;
  screen: AttemptScreen;
}
