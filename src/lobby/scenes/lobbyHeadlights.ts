/** Whether the cars of the lobby stand with their headlights on: the player's choice, kept across visits. */
import { Listeners } from '@/base/collections/Listeners';
import { once } from '@/base/loading/once';
import { readText, writeText } from '@/base/storage';

const STORAGE_KEY = 'corvena.lobbyFarol';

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
