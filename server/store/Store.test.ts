import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { expect, onTestFinished, test } from 'vitest';
import { migrate } from './migrate';
import { IN_MEMORY, Store } from './Store';

test('migrations run once, also one that arrives with a lower number; a copy comes first, and a broken one leaves no trace', () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-store-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const folder = join(home, 'migrations');
  mkdirSync(folder);
  const db = new Database(join(home, 'game.sqlite'));
  const add = (name: string, sql: string) => {
    writeFileSync(join(folder, `${name}.sql`), sql);
    migrate(db, folder);
  };
  const numbers = (from: Database.Database) => from.prepare('SELECT n FROM numbers').pluck().all();

  add('002-first', 'CREATE TABLE numbers (n); INSERT INTO numbers VALUES (1)');
  add('001-late', 'INSERT INTO numbers VALUES (2)');
  expect(() => add('003-mended', 'INSERT INTO numbers VALUES (3); NONSENSE')).toThrow();
  expect(numbers(db)).toEqual([1, 2]);
  add('003-mended', 'INSERT INTO numbers VALUES (4)');

  expect(numbers(db)).toEqual([1, 2, 4]);
  expect(numbers(new Database(join(home, 'game.sqlite.before-001-late')))).toEqual([1]);
  expect(readdirSync(home).filter((file) => file.includes('before'))).toHaveLength(2);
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
    expect(failing('inner')).toThrow();
    expect(sent).toEqual([]);
  });
  expect(sent).toEqual(['held']);
});

test('every table that points to an account lets it go', () => {
  const { db } = new Store(IN_MEMORY);
  const links = db.prepare(`
    SELECT t.name || '.' || k."from" FROM sqlite_schema t, pragma_foreign_key_list(t.name) k
    WHERE k."table" = 'accounts' AND k.on_delete NOT IN ('CASCADE', 'SET NULL')`);
  expect(links.pluck().all()).toEqual([]);
});
