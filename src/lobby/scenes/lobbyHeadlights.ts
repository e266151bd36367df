/** Whether the cars of the lobby stand with their headlights on: the player's choice, kept across visits. */
import { html } from '@/base/dom/html';
import { Listeners } from '@/base/Listeners';
import { once } from '@/base/once';
import { readText, writeText } from '@/base/storage';

const STORAGE_KEY = 'corvena.lobbyFarol';

/** The style sheet shows the beams while the lights are on, and the stroke while they are off. */
export const FAROL_OFF_ICON = html`<svg viewBox="0 0 24 24" width="24" height="24" aria-hidden="true" fill="none"
  stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">
  <path d="M12 5.5h2a7 6.5 0 0 1 0 13h-2z"/>
  <path class="fa-beam" d="M2.5 8H8M2.5 12H8M2.5 16H8"/>
  <path class="fa-cut" d="M3 3l18 18"/>
</svg>`;

const choice = once(() => ({ on: readText(STORAGE_KEY) !== '0' }));
const listeners = new Listeners();

export function lobbyFarolOn(): boolean {
  return choice().on;
}

export function setLobbyFarol(on: boolean): void {
  if (on === choice().on) return;
  choice().on = on;
  writeText(STORAGE_KEY, on ? '1' : '0');
  listeners.tell();
}

/** Answers the function that removes the listener. */
export function onLobbyFarol(listener: (on: boolean) => void): () => void {
  return listeners.add(() => listener(choice().on));
}
