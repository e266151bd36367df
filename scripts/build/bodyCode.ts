// Stamps a build with the version of the car-body generators, so that it uses no stored body that others have made.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { gameModules, ROOT } from '../projectFiles';

export const PREBAKED_FOLDER = join(ROOT, 'public/carros');
export const PREBAKED_INDEX = join(PREBAKED_FOLDER, 'index.json');

/** Whatever can change the shape of a panel. The lock file stands for the mesh simplifier. */
const SHAPING_SOURCES = /^src\/(cars\/(body|build|catalogue|geometry)\/|base\/(maths|hashes))/;
const CODE_DIGITS = 16;

export function bodyCode(): string {
  const hash = createHash('sha1');
  const files = [...gameModules().filter((file) => SHAPING_SOURCES.test(file)), 'package-lock.json'];
  for (const file of files) hash.update(readFileSync(join(ROOT, file)));
  return hash.digest('hex').slice(0, CODE_DIGITS);
}

export function bodyCodeStamp(): Plugin {
  return {
    name: 'corvena:body-code',
    apply: 'build',
    config() {
      const code = bodyCode();
      const prebaked = existsSync(PREBAKED_INDEX) && JSON.parse(readFileSync(PREBAKED_INDEX, 'utf8')).code === code;
      return {
        define: {
          'import.meta.env.VITE_BODY_CODE': JSON.stringify(code),
          'import.meta.env.VITE_PREBAKED_BODIES': JSON.stringify(prebaked ? '1' : ''),
        },
      };
    },
  };
}
