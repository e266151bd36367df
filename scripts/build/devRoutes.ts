// What the development server answers beside the sources: the local back end, the workbench, and an inbox for
// performance reports.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { getRequestListener } from '@hono/node-server';
import type { Hono } from 'hono';
import type { Plugin } from 'vite';
import type { ServeSockets } from '../../server/sockets/serveSockets';
import { ROOT } from '../projectFiles';
import { perfInbox } from './perfInbox';

const PERF_FOLDER = join(ROOT, '.cache/perf');
const BACK_END_PATH = /^\/(api\/|ping\b|c\/)/;
const WORKBENCH_PATH = /^\/workbench\/?(\?|$)/;

/** The game's own page with another entry, and with addresses that still start from the site's root. */
export function workbenchPage(): string {
  return readFileSync(join(ROOT, 'index.html'), 'utf8')
    .replace('/src/main.ts', '/workbench/main.ts')
    .replace('<head>', '<head><base href="/">');
}

/** Handed to the bundler by whoever starts it, since each has a back end of its own. */
export function devRoutes(app: Hono, sockets: ServeSockets): Plugin {
  return {
    name: 'corvena:dev-routes',
    configureServer(server) {
      if (server.httpServer) sockets(server.httpServer);
      const backEnd = getRequestListener(app.fetch, { overrideGlobalObjects: false });
      const inbox = getRequestListener(perfInbox(PERF_FOLDER).fetch, { overrideGlobalObjects: false });
      server.middlewares.use(async (request, response, next) => {
        const url = request.url ?? '/';
        if (BACK_END_PATH.test(url)) return backEnd(request, response);
        if (url === '/__perf') return inbox(request, response);
        if (!WORKBENCH_PATH.test(url)) return next();
        const page = await server.transformIndexHtml('/index.html', workbenchPage());
        response.setHeader('Content-Type', 'text/html').end(page);
      });
    },
  };
}
