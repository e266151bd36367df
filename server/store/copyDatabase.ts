// Copies the database while others write: for a backup, and before its tables change.
import { existsSync, mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Database } from 'better-sqlite3';
import { explained } from './fileFaults';

/** A copy holds addresses and signing keys too. */
const OWNER_ONLY = { file: 0o600, folder: 0o700 } as const;
/** Then it is the database that cannot be read. All else is about the copy. */
const DAMAGED = /^SQLITE_(CORRUPT|NOTADB)/;

/** Until the copy is whole it has another name, so nobody takes half a file for a backup. */
export function copyDatabase(db: Database, file: string): void {
  const unfinished = `${file}.unfinished`;
  try {
    mkdirSync(dirname(file), { recursive: true, mode: OWNER_ONLY.folder });
    rmSync(unfinished, { force: true });
    writeFileSync(unfinished, '', { mode: OWNER_ONLY.file });
    db.prepare('VACUUM INTO ?').run(unfinished);
    renameSync(unfinished, file);
  } catch (error) {
    if (existsSync(unfinished)) rmSync(unfinished);
    const isDamaged = DAMAGED.test((error as { code?: string }).code ?? '');
    throw explained(error, isDamaged ? db.name : file);
  }
}
