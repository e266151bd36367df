// The back end as one request handler: the API first, then the built game, and a refusal for all else.
import { ServerResponse } from 'node:http';
import type { HttpBindings } from '@hono/node-server';
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { WALLET_HEADER } from '@/account/walletHeader';
import type { BackEnd } from './BackEnd';
import { creatorLinks } from './creator/creatorLinks';
import { answer } from './http/answers';
import { addressOf } from './http/callerAddress';
import { commonReason, Refusal, refuse } from './http/reasons';
import type { Route } from './http/route';
import { serveRoute } from './http/serveRoute';
import { siteFiles } from './http/site';
import { countUnread } from './http/unreadAnswer';
import { ROUTES } from './routes';
import { standInFiles } from './standIns/browserFiles';
import { logFault } from './status/logFault';
import { ping } from './status/writeTest';
import { closeWhatIsDue } from './time/closings';
import { CLOSINGS } from './timetable';

const STAND_INS = '/api/stand-ins';

/** @param siteFolder the built game; in development the bundler serves the page instead */
export function createApp(backEnd: BackEnd, siteFolder?: string): Hono {
  const app = new Hono();
  const { settings, turns, answers } = backEnd;
  const { pageOrigins: origin, standIns } = settings;
  // Before everything, so that nothing is done for anybody whose turn it is not.
  app.use(async (c, next) => {
    const address = addressOf(settings, c);
    await turns.take('requests', address, 'newcomers');
    const { outgoing } = (c.env ?? {}) as Partial<HttpBindings>;
    if (outgoing instanceof ServerResponse) countUnread(answers, address, outgoing);
    return next();
  });
  if (origin.length > 0) {
    app.use(cors({ origin, allowHeaders: ['Content-Type', 'Authorization'], exposeHeaders: [WALLET_HEADER] }));
  }

  app.get('/ping', ping(backEnd));
  for (const [name, route] of Object.entries<Route>(ROUTES)) {
    if (standIns || !name.includes(STAND_INS)) addRoute(app, backEnd, name, route);
  }
  if (standIns) app.route(STAND_INS, standInFiles());
  app.route('/', creatorLinks(backEnd));
  if (siteFolder) app.get('*', siteFiles(backEnd, siteFolder));

  app.notFound((c) => answer(c, refuse(commonReason('http.noRoute'), { status: 404 })));
  app.onError((error, c) => {
    if (error instanceof Refusal) return answer(c, error);
    logFault(backEnd, 'A request failed.', error);
    return answer(c, refuse(commonReason('http.fault'), { status: 500 }));
  });
  return app;
}

function addRoute(app: Hono, backEnd: BackEnd, name: string, route: Route): void {
  const [method, path] = name.split(' ');
  app.on(method, path, async (c) => {
    // Nobody is answered from a day that is over but not yet closed.
    closeWhatIsDue(backEnd, CLOSINGS);
    return answer(c, await serveRoute(backEnd, name, route, c));
  });
}
