// Runs before every Node test file. Vitest hands out a module's exports through an object that V8 looks names up in one
// by one, and the game reads several on every line. An object that has served as a prototype is read like any other,
// which takes a third off the time of a simulated race.
import { beforeEach } from 'vitest';

/** V8 believes in a prototype only after so many reads. */
const READS = 20;

const quickened = new WeakSet<object>();

function readThrough(heir: { then?: unknown }): unknown {
  return heir.then;
}

function quickenImports(): void {
  for (const { exports } of Reflect.get(globalThis, '__vitest_worker__').evaluatedModules.idToModuleMap.values()) {
    if (!exports || quickened.has(exports)) continue;
    quickened.add(exports);
    const heir = Object.create(exports);
    for (let read = 0; read < READS; read++) readThrough(heir);
  }
}

// Not once for the file: the whole game imports most of its modules while it starts.
beforeEach(quickenImports);
