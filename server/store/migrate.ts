// Brings a database up to date. A migration is one numbered SQL file, remembered by its whole name, so two people can
// add one each at the same time. A file that has been released is never changed: a new one follows it.
import { readdirSync, readFileSync, rmSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { Database } from 'better-sqlite3';

const MIGRATIONS = join(import.meta.dirname, 'migrations');

export function migrate(db: Database, folder = MIGRATIONS): void {
  db.exec('CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY)');
  const applied = new Set(db.prepare('SELECT name FROM migrations').pluck().all());
  const worthACopy = applied.size > 0 && !db.memory;
  const files = readdirSync(folder).filter((file) => file.endsWith('.sql'));

  for (const name of files.sort().map((file) => basename(file, '.sql'))) {
    if (applied.has(name)) continue;
    if (worthACopy) copyDatabase(db, `${db.name}.before-${name}`);
    db.transaction(() => {
      // The admin tool may have come first.
      if (db.prepare('INSERT OR IGNORE INTO migrations VALUES (?)').run(name).changes === 0) return;
      db.exec(readFileSync(join(folder, `${name}.sql`), 'utf8'));
    }).immediate();
  }
}

/** A whole and consistent copy, also while others write. */
function copyDatabase(db: Database, file: string): void {
  rmSync(file, { force: true });
  db.prepare('VACUUM INTO ?').run(file);
}
