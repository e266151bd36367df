/*
 * Checks the store against real SQLite files and databases in memory. Tests that need a second
 * connection, a copy or a broken file work in a temporary folder, which is removed when the test
 * ends; the others open a database in memory, which the real migrations fill. The steps within a
 * test build on each other: what one leaves in the tables, the folder or the store's memory is
 * what the next expects.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { migrate } from './migrate';
import { IN_MEMORY, Store } from './Store';
import { storedValue, storeValue } from './storedValues';

test('migrations run once, also one that arrives with a lower number; a copy comes first, and a broken one leaves no trace', () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-store-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const folder = join(home, 'migrations');
  mkdirSync(folder);
  const db = new Database(join(home, 'game.sqlite'));
  // Each call writes one more file and migrates at once, so every call stands for a start of the
  // server with a newer set of migrations.
  const add = (name: string, sql: string) => {
    writeFileSync(join(folder, `${name}.sql`), sql);
    migrate(db, { folder });
  };
  const numbers = (from: Database.Database) => from.prepare('SELECT n FROM numbers').pluck().all();

  // Nothing has been applied yet, so this one makes no copy.
  add('002-first', 'CREATE TABLE numbers (n); INSERT INTO numbers VALUES (1)');
  add('001-late', 'INSERT INTO numbers VALUES (2)');
  // The INSERT before the faulty word runs, then is rolled back together with the migration's
  // name. So the same name is due again below, and 3 never shows up among the numbers.
  expect(() => add('003-mended', 'INSERT INTO numbers VALUES (3); NONSENSE')).toThrow();
  expect(numbers(db)).toEqual([1, 2]);
  add('003-mended', 'INSERT INTO numbers VALUES (4)');

  expect(numbers(db)).toEqual([1, 2, 4]);
  expect(numbers(new Database(join(home, 'game.sqlite.before-001-late')))).toEqual([1]);
  // One for 001-late and one for 003-mended, whose second attempt replaced the copy of the first.
  expect(readdirSync(home).filter((file) => file.includes('before'))).toHaveLength(2);

  // Written without migrating, so that two files are due at once: they share one copy, named after
  // the first.
  writeFileSync(join(folder, '004-first-of-two.sql'), 'INSERT INTO numbers VALUES (5)');
  add('005-second', 'INSERT INTO numbers VALUES (6)');
  const copies = readdirSync(home).filter((file) => /before-00[45]/.test(file));
  expect(copies).toEqual(['game.sqlite.before-004-first-of-two']);
  // Neither the group nor others have any right to the copy.
  expect(statSync(join(home, copies[0])).mode & 0o077).toBe(0);

  // Somebody has gone back to the last version.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  migrate(db, { folder });
  rmSync(join(folder, '005-second.sql'));
  // The first migrate knew every applied name and kept silent; only the missing file of 005-second
  // makes the next one complain.
  expect(log).not.toHaveBeenCalled();
  migrate(db, { folder });
  expect(log).toHaveBeenCalledWith(expect.stringContaining('newer version'));
});

test('a file that cannot be used is named in one sentence', () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-store-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const file = join(home, 'game.sqlite');
  writeFileSync(file, 'no database at all, and long enough to have a header of a hundred bytes'.repeat(2));
  expect(() => new Store(file)).toThrow(`The database ${file} is no database, or is damaged`);
  // A folder instead of a file makes SQLite fail on opening, not on reading.
  expect(() => new Store(home)).toThrow('cannot be opened');
});

test('what waits for a commit happens only for the work that held', () => {
  const store = new Store(IN_MEMORY);
  const sent: string[] = [];
  const failing = (what: string) => () =>
    store.transaction(() => {
      store.afterCommit(() => sent.push(what));
      throw new Error('refused');
    });

  expect(failing('outer')).toThrow();
  store.transaction(() => {
    store.transaction(() => store.afterCommit(() => sent.push('held')));
    // The inner failure cuts the waiting list from two back to one, so the effect of its sibling
    // stays.
    expect(failing('inner')).toThrow();
    expect(sent).toEqual([]);
  });
  // Effects start within the call that commits, so there is nothing to wait for here.
  expect(sent).toEqual(['held']);
});

test('a stored value is remembered until it changes, be it in another process, and never as undone work had it', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-store-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  // Two connections to one file stand for two processes.
  const [server, admin] = [1, 2].map(() => new Store(join(home, 'game.sqlite')));
  const value = () => storedValue<string>(server, 'heli');

  expect(value()).toBeUndefined();
  storeValue(admin, 'heli', 'off');
  // A transaction asks for the file's version anew, so it sees the change although the value was
  // read in this same turn.
  expect(server.transaction(value)).toBe('off');
  storeValue(admin, 'heli', 'on');
  // Outside a transaction the version is asked once per turn of the event loop; without this pause
  // the old value would still be answered.
  await new Promise(setImmediate);
  expect(value()).toBe('on');
  const undone = () => {
    storeValue(server, 'heli', 'undone');
    // Reads its own unfinished write, which puts 'undone' into the memory that the rollback must
    // then empty.
    throw new Error(value());
  };
  expect(() => server.transaction(undone)).toThrow('undone');
  expect(value()).toBe('on');
});

test('a column for an id points to its table, and every table that points to an account lets it go', () => {
  const { db } = new Store(IN_MEMORY);
  // GLOB takes the underscore literally, where LIKE would let it match any character.
  const faults = db.prepare(`
    SELECT t.name || '.' || c.name FROM sqlite_schema t, pragma_table_info(t.name) c
    LEFT JOIN pragma_foreign_key_list(t.name) k ON k."from" = c.name
    WHERE (c.type = 'INTEGER' AND c.name GLOB '*_id' AND k."table" IS NULL)
      OR (k."table" = 'accounts' AND k.on_delete NOT IN ('CASCADE', 'SET NULL'))`);
  expect(faults.pluck().all()).toEqual([]);
});

test('of what a player adds for nothing the newest rows stay, also when there were many before', () => {
  const store = new Store(IN_MEMORY);
  const add = (id: number) => store.insert('outbox', { id, at: 0, kind: '', recipient: 'Ana', subject: '', text: '' });
  const ids = () => store.column<number>`SELECT id FROM outbox ORDER BY id`;
  for (let id = 1; id <= 25; id++) add(id);
  // Each call deletes at most ten rows beyond the newest five: 26 become 16, 17 become 7, 8 become
  // 5, and from then on each new row pushes out one.
  const counts = [26, 27, 28, 29].map((id) => {
    add(id);
    store.keepNewest(5)`DELETE FROM outbox WHERE recipient = ${'Ana'}`;
    return ids().length;
  });
  expect([counts, ids()]).toEqual([
    [16, 7, 5, 5],
    [25, 26, 27, 28, 29],
  ]);
});
