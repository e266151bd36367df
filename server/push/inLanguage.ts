// The page translates what the server says. A notification is shown without a page, so the server does it itself.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { once } from '@/base/loading/once';
import type { Reason } from '../http/reasons';

const FOLDER = join(import.meta.dirname, '../../translations');

type Wordings = Partial<Record<string, unknown>>;

const translations = once(() => {
  const files = readdirSync(FOLDER, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.json'));
  const keysOf = (file: string): Record<string, Wordings> =>
    JSON.parse(readFileSync(join(FOLDER, file), 'utf8')).keys ?? {};
  return new Map(files.flatMap((file) => Object.entries(keysOf(file)).filter(([key]) => key.startsWith('srv.'))));
});

/** A plain text is somebody's own words, and stays as it is. */
export function inLanguage(said: Reason | string, lang: string): string {
  if (typeof said === 'string') return said;
  const [key, values = {}] = said.key;
  const wording = lang === 'pt-BR' ? undefined : translations().get(`srv.${key}`)?.[lang];
  if (typeof wording !== 'string') return said.text;
  return wording.replace(/\{(\w+)[^{}]*\}/g, (whole, name) => values[name] ?? whole);
}
