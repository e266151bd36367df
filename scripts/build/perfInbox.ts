// Takes the performance reports that phones send to the development server, and keeps each as a file.
import { randomUUID } from 'node:crypto';
import { mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { asRecord } from '../../src/base/fields';

const MOST = { bytes: 1024 * 1024, files: 100 } as const;

/** Nothing that the sender says has a part in a file's name. Names sort by age. */
function freshName(): string {
  return `${new Date().toISOString().replaceAll(':', '-')}-${randomUUID().slice(0, 8)}.json`;
}

async function keepReport(folder: string, report: unknown): Promise<string> {
  const file = freshName();
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, file), JSON.stringify(report));
  const oldest = (await readdir(folder)).sort().slice(0, -MOST.files);
  await Promise.all(oldest.map((name) => rm(join(folder, name), { force: true })));
  return file;
}

export function perfInbox(folder: string): Hono {
  const limit = bodyLimit({ maxSize: MOST.bytes, onError: (c) => c.json({ ok: false }, 413) });
  return new Hono().post('/__perf', limit, async (c) => {
    // Another site cannot send this type without the browser asking first.
    const isJson = c.req.header('Content-Type') === 'application/json';
    const report: unknown = isJson ? await c.req.json().catch(() => null) : null;
    if (asRecord(report).schema !== 'corvena-perf/1') return c.json({ ok: false }, 400);
    return c.json({ ok: true, file: await keepReport(folder, report) });
  });
}
