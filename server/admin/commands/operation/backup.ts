// A whole copy of the database, made while the server runs.
import { existsSync, mkdirSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { copyDatabase } from '../../../store/copyDatabase';
import { type AdminCommand, AdminError } from '../../adminCommand';

const OWNER_ONLY = 0o700;

export const backup: AdminCommand = {
  usage: '<new file>',
  about: 'Copies the database.',
  anyVersion: true,
  run({ store }, [file]) {
    if (!file || existsSync(file)) throw new AdminError('Name a file that does not exist yet.');
    mkdirSync(dirname(file), { recursive: true, mode: OWNER_ONLY });
    copyDatabase(store.db, file);
    return [`Copied to ${resolve(file)}.`];
  },
};
