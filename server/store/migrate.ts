// Brings a database up to date. A migration is one numbered SQL file, remembered by its whole name, so two people can
// add one each at the same time. A file that has been released is never changed: a new one follows it.
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { Database } from 'better-sqlite3';
import { copyDatabase } from './copyDatabase';

const MIGRATIONS = join(import.meta.dirname, 'migrations');

/**
 * Answers whether the file is up to date. With `onlyNew` an older one is left as it is, since a server may be running on
 * it. Otherwise one copy is left beside it before it changes.
 */
export function migrate(db: Database, { onlyNew = false, folder = MIGRATIONS } = {}): boolean {
  db.exec('CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY)');
  const applied = new Set(db.prepare('SELECT name FROM migrations').pluck().all() as string[]);
  const files = readdirSync(folder).filter((file) => file.endsWith('.sql'));
  const known = files.map((file) => basename(file, '.sql'));
  const due = known.filter((name) => !applied.has(name)).sort();
  const isNewer = [...applied].some((name) => !known.includes(name));
  if (isNewer && !onlyNew) console.error('The database is of a newer version: some requests will fail.');
  if (due.length > 0 && applied.size > 0) {
    if (onlyNew) return false;
    if (!db.memory) copyDatabase(db, `${db.name}.before-${due[0]}`);
  }

  for (const name of due) {
    db.transaction(() => {
      // Another process may have come first.
      if (db.prepare('INSERT OR IGNORE INTO migrations VALUES (?)').run(name).changes === 0) return;
      db.exec(readFileSync(join(folder, `${name}.sql`), 'utf8'));
    }).immediate();
  }
  return true;
}
