// Starts WebKit, the engine of iPhones and Macs, as Debian packages it: a window on a screen that nobody sees, and a
// driver beside it that takes orders over HTTP.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

const SCREEN = '2560x1440x24';
const START = { tries: 200, everyMs: 50 } as const;
/** Only there to end a run that hangs; software drawing on a busy machine is slow. */
const PATIENCE_MS = 200_000;

/** Sends one order of the WebDriver protocol and answers its value. */
export type Order = <Value = unknown>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: object) => Promise<Value>;

export interface WebkitWindow {
  order: Order;
  close(): Promise<void>;
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = server.address();
  server.close();
  return typeof address === 'object' && address ? address.port : 0;
}

/** Xvfb picks a free screen, and tells its number. */
async function openScreen(): Promise<{ screen: ChildProcess; name: string }> {
  const options = ['-displayfd', '3', '-screen', '0', SCREEN, '-nolisten', 'tcp'];
  const screen = spawn('Xvfb', options, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
  const [number] = await once(screen.stdio[3] as NodeJS.ReadableStream, 'data');
  return { screen, name: `:${String(number).trim()}` };
}

export async function openWebkitWindow(): Promise<WebkitWindow> {
  const { screen, name } = await openScreen();
  const port = await freePort();
  const env = { ...process.env, DISPLAY: name, XENVIRONMENT: join(import.meta.dirname, 'Xresources') };
  const driver = spawn('WebKitWebDriver', [`--port=${port}`], { env, stdio: 'ignore' });
  const end = (): void => {
    driver.kill();
    screen.kill();
  };
  process.once('exit', end);

  const send: Order = async (method, path, body) => {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, { method, body: body && JSON.stringify(body) });
    const { value } = await answer.json();
    if (!answer.ok) throw new Error(`WebKit: ${value.error}: ${value.message}`);
    return value;
  };
  const isUp = (): Promise<boolean> => send('GET', '/status').then(Boolean, () => false);
  for (let left = START.tries; left > 0 && !(await isUp()); left--) await sleep(START.everyMs);

  // Its full screen is just a window without a tool bar, as large as it is told to be.
  const options = { args: ['--automation', '--full-screen'] };
  const capabilities = { alwaysMatch: { browserName: 'MiniBrowser', 'webkitgtk:browserOptions': options } };
  const { sessionId } = await send<{ sessionId: string }>('POST', '/session', { capabilities });
  const order: Order = (method, path, body) => send(method, `/session/${sessionId}${path}`, body);
  await order('POST', '/timeouts', { script: PATIENCE_MS, pageLoad: PATIENCE_MS });
  return {
    order,
    async close() {
      process.off('exit', end);
      await order('DELETE', '').catch(() => {});
      end();
    },
  };
}
