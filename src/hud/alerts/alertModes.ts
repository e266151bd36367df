/** The player's choices about alerts, as classes on the page's root. `alertModes.css` says what each one removes. */
import type { Settings } from '@/shell/settings/settings';
import { scheduleAlertLayout } from './alertLayout';

const SIZE_CLASSES = { normal: 'av-n', discretos: 'av-d', minimos: 'av-m' } as const;
const FILTER_CLASSES = { key: 'ra-key', min: 'ra-min' } as const;

function chooseClass(classes: Readonly<Record<string, string>>, chosen: string): void {
  const { classList } = document.documentElement;
  for (const [value, name] of Object.entries(classes)) classList.toggle(name, value === chosen);
  scheduleAlertLayout(true);
}

/** How large the alerts are. */
export function setAvisosLevel(level: Settings['avisos']): void {
  chooseClass(SIZE_CLASSES, level);
}

/** Which alerts appear at all. */
export function setRadioAlertMode(mode: Settings['raceAlerts']): void {
  chooseClass(FILTER_CLASSES, mode);
}

/** The boards of a room. */
export function setRaceBoard(on: boolean): void {
  chooseClass({ off: 'av-noplacar' }, on ? 'on' : 'off');
}
