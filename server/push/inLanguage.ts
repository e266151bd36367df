// The page translates what the server says. A notification is shown without a page, so the server does it itself.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { once } from '@/base/loading/once';
import type { Reason } from '../http/reasons';

const FOLDER = join(import.meta.dirname, '../../translations');

type Wordings = Partial<Record<string, unknown>>;
type Entries = Record<string, Wordings>;

/** The server's texts by their key, and the game's own words by their wording. */
const translations = once(() => {
  const files = readdirSync(FOLDER, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.json'));
  const entriesOf = (file: string): [string, Wordings][] => {
    const { keys = {}, phrases = {} }: Partial<Record<string, Entries>> = JSON.parse(
      readFileSync(join(FOLDER, file), 'utf8'),
    );
    return [...Object.entries(keys).filter(([key]) => key.startsWith('srv.')), ...Object.entries(phrases)];
  };
  return new Map(files.flatMap(entriesOf));
});

function translated(key: string, lang: string): string | undefined {
  const wording = lang === 'pt-BR' ? undefined : translations().get(key)?.[lang];
  return typeof wording === 'string' ? wording : undefined;
}

/** A plain text is somebody's own words, and stays as it is. */
export function inLanguage(said: Reason | string, lang: string): string {
  if (typeof said === 'string') return said;
  const [key, values = {}] = said.key;
  const wording = translated(`srv.${key}`, lang);
  if (!wording) return said.text;
  return wording.replace(/\{(\w+)[^{}]*\}/g, (whole, name) => {
    const value = values[name] ?? whole;
    return typeof value === 'string' ? value : (translated(value[0], lang) ?? value[0]);
  });
}
