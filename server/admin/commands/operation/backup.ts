// A whole copy of the database, made while the server runs.
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { type AdminCommand, AdminError } from '../../adminCommand';

/** The copy holds addresses and signing keys too. */
const OWNER_ONLY = { folder: 0o700, file: 0o600 } as const;

export const backup: AdminCommand = {
  usage: '<new file>',
  about: 'Copies the database.',
  async run({ store }, [file]) {
    if (!file || existsSync(file)) throw new AdminError('Name a file that does not exist yet.');
    mkdirSync(dirname(file), { recursive: true, mode: OWNER_ONLY.folder });
    writeFileSync(file, '', { mode: OWNER_ONLY.file, flag: 'wx' });
    await store.db.backup(file);
    return [`Copied to ${resolve(file)}.`];
  },
};
