// The local back end as one request handler: the API first, then the built game, and a refusal for all else.
import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { HTTPException } from 'hono/http-exception';
import { refuse } from './http/answers';
import { siteFiles } from './http/site';
import { statusRoutes } from './http/status';

const LARGEST_BODY_BYTES = 64 * 1024;

interface AppOptions {
  /** The built game. In development the bundler serves the page instead. */
  siteFolder?: string;
  /** The one clock of the back end. */
  now?: () => number;
}

export function createApp({ siteFolder, now = Date.now }: AppOptions = {}): Hono {
  const app = new Hono();
  app.post('*', bodyLimit({ maxSize: LARGEST_BODY_BYTES, onError: (c) => refuse(c, 413, 'Pedido grande demais.') }));
  app.route('/', statusRoutes(now));
  if (siteFolder) app.get('*', siteFiles(siteFolder));
  app.notFound((c) => refuse(c, 404, 'Rota inexistente.'));
  app.onError((error, c) => {
    if (error instanceof HTTPException) return refuse(c, error.status, error.message);
    console.error(error);
    return refuse(c, 500, 'Erro no servidor. Tente de novo.');
  });
  return app;
}
