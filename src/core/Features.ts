/** The fields of `Game` that belong to the floors above. `flow` makes them, and `core` knows them only by type. */

import type { AccountClient } from '@/account/AccountClient';
import type { Standings } from '@/account/runs/Standings';
import type { LazyScreens } from '@/flow/LazyScreens';
import type { RunRecording } from '@/flow/run/runRecording';
import type { EngineKitState } from '@/garage/look/engineKits';
import type { EnginePreview } from '@/garage/look/enginePreview';
import type { VitrineFloor } from '@/garage/showroom/VitrineFloor';
import type { MenuIdle } from '@/lobby/home/MenuIdle';
import type { InstallPrompt } from '@/lobby/install/InstallPrompt';
import type { CineState } from '@/lobby/scenes/CineState';
import type { TouchControlsHider } from '@/player/input/TouchControlsHider';
import type { SettingsUi } from '@/settings/settingsEntry';
import type { Commands } from './Commands';

export abstract class Features {
  declare readonly commands: Commands;
  declare readonly screens: LazyScreens;
  declare readonly account: AccountClient;
  declare readonly standings: Standings;
  /** The recorders of the player's driving. */
  declare readonly recording: RunRecording;

  /** The run behind the menu, and its camera. */
  declare readonly cine: CineState;
  declare readonly menuIdle: MenuIdle;
  declare readonly ctlHide: TouchControlsHider;
  declare readonly install: InstallPrompt;
  declare readonly kit: EngineKitState;
  /** A rev of the engine in the menu. */
  declare readonly rev: EnginePreview;
  declare readonly settingsUi: SettingsUi;
  declare readonly vitrine: VitrineFloor;
}
