// Single values that outlive the process. They are read from the file every time, since the admin tool changes them
// while the server runs.
import type { Store } from './Store';

export function storedValue<Value>(store: Store, name: string): Value | undefined {
  return store.column<Value>`SELECT value FROM stored_values WHERE name = ${name}`[0];
}

export function storeValue(store: Store, name: string, value: unknown): void {
  store.run`INSERT OR REPLACE INTO stored_values VALUES (${name}, ${JSON.stringify(value)})`;
}
