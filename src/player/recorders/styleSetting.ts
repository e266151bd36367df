/** The player's say in having their driving style recorded. It is on until they switch it off. */
import { readText, writeText } from '@/base/storage';

const KEY = 'corvena.gravarEstilo';

export function styleRecordingOn(): boolean {
  return readText(KEY) !== '0';
}

export function setStyleRecording(on: boolean): void {
  writeText(KEY, on ? '1' : '0');
}
