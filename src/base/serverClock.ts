/** The server's clock, by which everything that begins or ends does so: a wrong clock of the device changes nothing. */
import { isFiniteNumber } from './fields';

let offsetMs = 0;

/** With the time that an answer of the server has brought. */
export function setServerClock(serverTime: unknown): void {
  if (isFiniteNumber(serverTime)) offsetMs = serverTime - Date.now();
}

/** The device's own time until the server has told its. */
export function serverNow(): number {
  return Date.now() + offsetMs;
}
