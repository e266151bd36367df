// Single values that outlive the process, such as the launch switches. The admin tool changes them while the server
// runs, and the server follows at once.
import type { Store } from './Store';

export function storedValue<Value>(store: Store, name: string): Value | undefined {
  const { kept } = store;
  if (!kept.has(name)) kept.set(name, store.column`SELECT value FROM stored_values WHERE name = ${name}`[0]);
  return kept.get(name) as Value | undefined;
}

export function storeValue(store: Store, name: string, value: unknown): void {
  store.run`INSERT OR REPLACE INTO stored_values VALUES (${name}, ${JSON.stringify(value)})`;
  // Also what follows from it.
  store.kept.clear();
}
