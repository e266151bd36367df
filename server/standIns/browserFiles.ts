// Serves the stand-ins that run in the browser, from `browser/`. They are no part of the built game, and without
// STAND_INS=1 these addresses do not exist.
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Hono } from 'hono';

const FOLDER = join(import.meta.dirname, 'browser');
const pageOf = (module: string) =>
  `<!doctype html><link rel="icon" href="data:,"><script type="module" src="./${module}"></script>`;

/**
 * `/app` is the game inside the pretend app shell, `/followers` the page where streamers let their followers be counted;
 * any other path is the module of that path.
 */
export function standInFiles(): Hono {
  return new Hono()
    .get('/app', (c) => c.html(pageOf('appShell')))
    .get('/followers', (c) => c.html(pageOf('followerSignIn')))
    .get('/:module{.+}', async (c) => {
      const file = `${c.req.param('module')}.ts`;
      if (!(await readdir(FOLDER, { recursive: true })).includes(file)) return c.notFound();
      const { transformWithOxc } = await import('vite');
      const { code } = await transformWithOxc(await readFile(join(FOLDER, file), 'utf8'), file);
      return c.body(code, 200, { 'Content-Type': 'text/javascript', 'Cache-Control': 'no-store' });
    });
}
