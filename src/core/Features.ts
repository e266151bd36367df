/** The fields of `Game` that belong to the floors above. `flow` makes them, and `core` knows them only by type. */

import type { LazyScreens } from '@/flow/LazyScreens';
import type { EngineKitState } from '@/garage/look/engineKits';
import type { VitrineFloor } from '@/garage/showroom/VitrineFloor';
import type { CineState } from '@/lobby/scenes/CineState';
import type { Commands } from './Commands';

export abstract class Features {
  declare readonly commands: Commands;
  declare readonly screens: LazyScreens;

  /** The run behind the menu, and its camera. */
  declare readonly cine: CineState;
  declare readonly kit: EngineKitState;
  declare readonly vitrine: VitrineFloor;
}
