/** What the career's screen asks of the road that it shows: the map in 3D, or the drawn one. */
import type { CarreiraEstado } from '../../careerRecords';

export interface CareerRoad {
  /** Shows the road at this fase, counted from 0. */
  show(view: CarreiraEstado, index: number): void;
  /** Takes what has changed on it. */
  update(view: CarreiraEstado): void;
  goTo(index: number): void;
  /** A sheet has come to lie over it, or has gone: what moves may rest. */
  cover?(isCovered: boolean): void;
  close(): void;
}
