/** Takes the player from one tab of the settings to a row in another, and points the row out. */
import { elById } from '@/base/dom/elements';
import type { RowButton } from './rows/rowKinds';

const FLASH_MS = 1600;

let flashTimer = 0;

/** `selector` finds the row, or anything in it. */
export function openSettingsTab(tab: string, selector: string): void {
  elById(`set-tab-${tab}`).click();
  const found = elById(`set-pane-${tab}`).querySelector(selector);
  const row = found?.closest('.setting, .set-block, .set-group');
  if (!row) return;
  row.closest('details')?.setAttribute('open', '');
  row.scrollIntoView({ block: 'center' });
  // The button that was pressed has just been hidden, and the focus with it.
  row.querySelector<HTMLElement>('.active, input')?.focus({ preventScroll: true });
  flash(row);
}

function flash(row: Element): void {
  document.querySelector('.set-flash')?.classList.remove('set-flash');
  row.classList.add('set-flash');
  clearTimeout(flashTimer);
  flashTimer = window.setTimeout(() => row.classList.remove('set-flash'), FLASH_MS);
}

export function settingsJumpButton(label: string, tab: string, selector: string): RowButton {
  return { label, press: () => openSettingsTab(tab, selector) };
}
