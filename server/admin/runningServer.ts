// Where the running server listens. It says so in the file that the admin tool opens too, so nobody has to type it.
import type { BackEnd } from '../BackEnd';
import { storedValue, storeValue } from '../store/storedValues';

const PORT = 'port';

export function notePort({ store, settings }: BackEnd): void {
  storeValue(store, PORT, settings.port);
}

export function relayAddress({ store, settings }: BackEnd): string {
  return `ws://localhost:${storedValue<number>(store, PORT) ?? settings.port}`;
}
