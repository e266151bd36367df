// Files of the site that have a fixed address and are made, not stored: answered in development, written by the build.
import { getMimeType } from 'hono/utils/mime';
import type { Plugin } from 'vite';

/** By their path from the site's root. */
type Makers = Readonly<Record<string, () => string | Promise<string>>>;

export function madeFiles(name: string, makers: Makers): Plugin {
  return {
    name,
    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const path = (request.url ?? '/').slice(1).split('?')[0];
        if (!Object.hasOwn(makers, path)) return next();
        response.setHeader('Content-Type', getMimeType(path) ?? 'text/plain').end(await makers[path]());
      });
    },
    async generateBundle() {
      for (const [fileName, make] of Object.entries(makers)) {
        this.emitFile({ type: 'asset', fileName, source: await make() });
      }
    },
  };
}
