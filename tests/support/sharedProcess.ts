// Runs before every test file that shares its process with others, and puts it back as it was. Packages stay loaded for
// the next file; the page, running timers, the game's own modules and all that stood in for something do not.
import { afterAll, vi } from 'vitest';
import { builtinEnvironments } from 'vitest/runtime';

const globals = Object.getOwnPropertyDescriptors(globalThis);
const { performance } = globalThis;
const timers: NodeJS.Timeout[] = [];

function remembering<Start extends typeof setTimeout | typeof setInterval>(start: Start): Start {
  return new Proxy(start, {
    apply(_, __, args) {
      const timer = Reflect.apply(start, globalThis, args);
      timers.push(timer);
      return timer;
    },
  });
}

Object.assign(globalThis, { setTimeout: remembering(setTimeout), setInterval: remembering(setInterval) });
const page = 'document' in globalThis ? await builtinEnvironments['happy-dom'].setup(globalThis, {}) : null;
// The one thing that a new page would take over.
if (page) for (const storage of [localStorage, sessionStorage]) storage.clear();

afterAll(async () => {
  await vi.dynamicImportSettled();
  vi.restoreAllMocks().useRealTimers().unstubAllGlobals().unstubAllEnvs().resetModules();
  // Those that stand in for others are no modules to `resetModules`.
  const { idToModuleMap } = Reflect.get(globalThis, '__vitest_worker__').evaluatedModules;
  for (const id of idToModuleMap.keys()) if (id.startsWith('mock:')) idToModuleMap.delete(id);
  for (const timer of timers) clearTimeout(timer);
  await page?.teardown(globalThis);
  for (const name of Reflect.ownKeys(globalThis)) if (!(name in globals)) Reflect.deleteProperty(globalThis, name);
  Object.defineProperties(globalThis, globals);
  // Node has it behind an accessor, which may have been left with the fake timers' clock.
  Object.assign(globalThis, { performance });
});
