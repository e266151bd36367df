// Says in one sentence why the database cannot be used.
import { SetupFault } from '../SetupFault';

/** By the code of the error, or its beginning. */
const FAULTS: Readonly<Record<string, string>> = {
  SQLITE_NOTADB: 'is no database, or is damaged. docs/hosting.md tells how to restore a copy',
  SQLITE_CORRUPT: 'is damaged. docs/hosting.md tells how to restore a copy',
  SQLITE_READONLY: 'cannot be written: the file and its folder must belong to whoever runs the server',
  SQLITE_CANTOPEN: 'cannot be opened: the file and its folder must belong to whoever runs the server',
  SQLITE_FULL: 'cannot grow: the disk is full',
  SQLITE_IOERR: 'cannot be read or written: the disk reports a fault',
  SQLITE_BUSY: 'is held by another program',
  EACCES: 'cannot be made: its folder may not be written',
  EROFS: 'cannot be made: the disk may only be read',
};

/** An error that has nothing to do with the file is answered as it is. */
export function explained(error: unknown, file: string): Error {
  const fault = error instanceof Error ? error : new Error(String(error));
  const code = 'code' in fault ? String(fault.code) : '';
  const known = Object.keys(FAULTS).find((each) => code.startsWith(each));
  return known ? new SetupFault(`The database ${file} ${FAULTS[known]}.`, { cause: fault }) : fault;
}
