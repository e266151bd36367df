/** Whether the player rides along with the party's leader when the party goes to free roam. Kept on the device. */
import { readText, writeText } from '@/base/storage';

const KEY = 'corvena.resenha.carona';

export const caronaPref = (): boolean => readText(KEY) === '1';

export function setCaronaPref(on: boolean): void {
  writeText(KEY, on ? '1' : '0');
}
