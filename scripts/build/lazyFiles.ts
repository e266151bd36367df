// Has every `import()` of a build made by `base/loading/patientImport.ts`, which outlives a line that breaks for a moment.
import type { Plugin, Rolldown } from 'vite';

/** The bundler has a function of its own make each import, and names to it the files that the module needs. */
const IMPORT_FUNCTION = 'export const __vitePreload =';
const PATIENT_ONE = `import { patientImport } from '/src/base/loading/patientImport.ts';
export const __vitePreload = (load, files, importer) =>
  patientImport(() => importOnce(load, files, importer), files, importer);
const importOnce =`;

export function lazyFiles(): Plugin {
  let built: Rolldown.OutputBundle = {};
  return {
    name: 'corvena:lazy-files',
    apply: 'build',
    // Files that held nothing but a style sheet have been taken out of the bundle by then.
    enforce: 'post',
    config: () => ({
      build: {
        modulePreload: {
          // A module that needs no file but its own comes without a list.
          resolveDependencies: (file, needed) => (needed.length === 0 && file in built ? [file] : needed),
        },
      },
    }),
    transform: {
      filter: { id: /^\0vite\/preload-helper/ },
      handler: (code) => ({ code: code.replace(IMPORT_FUNCTION, PATIENT_ONE), map: null }),
    },
    generateBundle(_options, bundle) {
      built = bundle;
    },
  };
}
