// Copies the database while others write: for a backup, and before its tables change.
import { renameSync, rmSync, writeFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';

/** A copy holds addresses and signing keys too. */
const OWNER_ONLY = 0o600;

/** Until the copy is whole it has another name, so nobody takes half a file for a backup. */
export function copyDatabase(db: Database, file: string): void {
  const unfinished = `${file}.unfinished`;
  rmSync(unfinished, { force: true });
  writeFileSync(unfinished, '', { mode: OWNER_ONLY });
  db.prepare('VACUUM INTO ?').run(unfinished);
  renameSync(unfinished, file);
}
