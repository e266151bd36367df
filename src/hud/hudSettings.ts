/** Brings the player's choices about alerts and the counter to the HUD, at the start and whenever one of them changes. */
import type { Settings } from '@/shell/settings/settings';
import { setAvisosLevel, setRaceBoard, setRadioAlertMode } from './alerts/alertModes';
import { setHudStyle } from './alerts/alertStrip';
import { setDistCounter } from './distance/counterSlot';
import type { Hud } from './Hud';

export function applyHudSettings({ hud, settings }: { hud: Hud; settings: Settings }): void {
  setRadioAlertMode(settings.raceAlerts);
  setHudStyle(settings.hudStyle);
  setAvisosLevel(settings.avisos);
  setRaceBoard(settings.raceBoard);
  void setDistCounter(hud, settings.distCounter, settings.distUnit);
}
