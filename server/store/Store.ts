// The SQLite file. Queries are tagged templates, so a value is always bound and never part of the SQL:
//   store.get<Wallet>`SELECT * FROM wallets WHERE account_id = ${id}`
// Columns are snake_case and come back camelCase; those declared BOOLEAN or JSON come back as such.
import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import Database from 'better-sqlite3';
import { explained } from './fileFaults';
import { migrate } from './migrate';

export const IN_MEMORY = ':memory:';
/** The admin tool writes beside the server; each waits this long for the other. */
const LOCK_WAIT_MS = 5000;
/** How long a part of a large deletion takes. A row may be a picture of some megabytes, so few are taken at once. */
const PART = { forMs: 2, rowsAtOnce: 10 } as const;
/** Of an account's copy. Some rows hold a whole drive, so few are read at once. */
const PAGE_ROWS = 20;
/** The file holds addresses and signing keys. */
const OWNER_ONLY = 0o700;

/** Booleans are stored as 0 and 1, lists and records as JSON. */
type Value = string | number | boolean | object | null | undefined;

interface Column {
  field: string;
  type: string | null;
}

interface Query {
  statement: Database.Statement<unknown[], unknown[]>;
  columns: Column[];
}

const fieldOf = (column: string) => column.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase());
const columnOf = (field: string) => `"${field.replace(/[A-Z]/g, '_$&').toLowerCase().replace(/\W/g, '')}"`;

function encode(value: Value): string | number | null {
  if (value === undefined || value === null) return null;
  if (typeof value === 'boolean') return Number(value);
  return typeof value === 'object' ? JSON.stringify(value) : value;
}

function decodeCell({ type }: Column, cell: unknown): unknown {
  if (type === null || cell === null) return cell;
  if (type === 'BOOLEAN') return cell === 1;
  return type === 'JSON' ? JSON.parse(String(cell)) : cell;
}

function decode<Row>({ columns }: Pick<Query, 'columns'>, cells: unknown[]): Row {
  const row: Record<string, unknown> = {};
  for (let i = 0; i < columns.length; i++) row[columns[i].field] = decodeCell(columns[i], cells[i]);
  return row as Row;
}

export class Store {
  /** For what a template cannot say: copies, checks, and walks over the schema. */
  readonly db: Database.Database;
  /** The tables are those that this version knows. */
  readonly isCurrent: boolean;
  private readonly queries = new Map<TemplateStringsArray | string, Query>();
  private readonly waitingForCommit: (() => void)[] = [];
  private readonly keptValues = new Map<unknown, unknown>();
  /** Changes when another process has written. */
  private outsideVersion = 0;
  private knowsVersion = false;

  /**
   * @param leavesOlder for the admin tool, which may not change the tables under a running server, nor turn a backup into
   * a database that counts as in use
   */
  constructor(file: string, leavesOlder = false) {
    try {
      if (file !== IN_MEMORY) mkdirSync(dirname(file), { recursive: true, mode: OWNER_ONLY });
      this.db = new Database(file, { timeout: LOCK_WAIT_MS });
      if (!leavesOlder) this.db.pragma('journal_mode = WAL');
      this.db.pragma('foreign_keys = ON');
      this.isCurrent = migrate(this.db, { onlyNew: leavesOlder });
    } catch (error) {
      throw explained(error, file);
    }
  }

  /** The first row. */
  get<Row>(sql: TemplateStringsArray, ...values: Value[]): Row | undefined {
    const query = this.prepare(sql);
    const cells = query.statement.get(values.map(encode));
    return cells && decode<Row>(query, cells);
  }

  all<Row>(sql: TemplateStringsArray, ...values: Value[]): Row[] {
    const query = this.prepare(sql);
    return query.statement.all(values.map(encode)).map((cells) => decode<Row>(query, cells));
  }

  /** The first column of every row. */
  column<Cell>(sql: TemplateStringsArray, ...values: Value[]): Cell[] {
    const { statement, columns } = this.prepare(sql);
    return statement.all(values.map(encode)).map(([cell]) => decodeCell(columns[0], cell) as Cell);
  }

  /** The number that a COUNT or SUM gives; 0 when there is none. */
  count(sql: TemplateStringsArray, ...values: Value[]): number {
    return Number(this.prepare(sql).statement.get(values.map(encode))?.[0] ?? 0);
  }

  /** Rises with every row that this process writes. */
  get changes(): number {
    return this.count`SELECT total_changes()`;
  }

  /** Answers how many rows changed. */
  run(sql: TemplateStringsArray, ...values: Value[]): number {
    return this.prepare(sql).statement.run(values.map(encode)).changes;
  }

  /**
   * For a DELETE, or an UPDATE after which a row is not found again, that may concern very many rows: it takes only some
   * of them. Answers whether there may be more.
   */
  deleteSome(sql: TemplateStringsArray, ...values: Value[]): boolean {
    const { statement } = this.prepare(`${sql.join('?')} LIMIT ${PART.rowsAtOnce}`);
    const until = performance.now() + PART.forMs;
    while (statement.run(values.map(encode)).changes === PART.rowsAtOnce) if (performance.now() > until) return true;
    return false;
  }

  /**
   * Takes a DELETE of what a player can add for nothing, and leaves the newest of those rows. Called with every new one,
   * it keeps up; a million from before goes little by little.
   */
  keepNewest(most: number): (sql: TemplateStringsArray, ...values: Value[]) => void {
    return (sql, ...values) => {
      const oldest = `ORDER BY rowid DESC LIMIT ${PART.rowsAtOnce} OFFSET ${most}`;
      this.prepare(`${sql.join('?')} ${oldest}`).statement.run(values.map(encode));
    };
  }

  /** Adds a row made of the record's fields, and answers its id. */
  insert(table: string, row: Readonly<Record<string, Value>>): number {
    const columns = Object.keys(row).map(columnOf);
    const sql = `INSERT INTO ${columnOf(table)} (${columns}) VALUES (${columns.map(() => '?')})`;
    return Number(this.prepare(sql).statement.run(Object.values(row).map(encode)).lastInsertRowid);
  }

  /** Sets the given fields of the row with that id; those that are undefined stay as they are. */
  update(table: string, id: number, fields: Readonly<Record<string, Value>>): void {
    const changes = Object.entries(fields).filter(([, value]) => value !== undefined);
    if (changes.length === 0) return;
    const sql = `UPDATE ${columnOf(table)} SET ${changes.map(([field]) => `${columnOf(field)} = ?`)} WHERE id = ?`;
    this.prepare(sql).statement.run([...changes.map(([, value]) => encode(value)), id]);
  }

  /**
   * For walks over the schema: a table's rows with that id in one column, and of them the columns that are wanted. There
   * may be very many, so they come in pages, each of which is read when it is asked for.
   */
  *rowsWhere(
    table: string,
    idColumn: string,
    id: number,
    wanted: (column: string) => boolean,
  ): Generator<Record<string, unknown>[]> {
    const names = this.column<string>`SELECT name FROM pragma_table_info(${table})`.filter(wanted);
    const keys = this.column<string>`
      SELECT info.name FROM pragma_table_list(${table}) AS list, pragma_table_info(${table}) AS info
      WHERE list.wr AND info.pk AND info.name <> ${idColumn} ORDER BY info.pk`;
    const place = keys.length > 0 ? keys.map(columnOf) : ['rowid'];
    const rows = `SELECT ${[...names.map(columnOf), ...place]} FROM ${columnOf(table)} WHERE ${columnOf(idColumn)} = ?`;
    const end = `ORDER BY ${place} LIMIT ${PAGE_ROWS}`;
    let last: unknown[] | undefined;
    do {
      const beyond = last ? `AND (${place}) > (${place.map(() => '?')})` : '';
      const { statement, columns } = this.prepare(`${rows} ${beyond} ${end}`);
      const page = statement.all([id, ...(last?.slice(names.length) ?? [])]);
      yield page.map((cells) => decode({ columns: columns.slice(0, names.length) }, cells));
      last = page[PAGE_ROWS - 1];
    } while (last);
  }

  /**
   * What was read or worked out from the file and is asked for all the time, by any key. It is empty again as soon as
   * another process has written; whoever writes in this one clears it (see `storedValues.ts`).
   */
  get kept(): Map<unknown, unknown> {
    if (!this.knowsVersion) {
      const version = this.count`PRAGMA data_version`;
      if (version !== this.outsideVersion) this.keptValues.clear();
      this.outsideVersion = version;
      // Asking takes longer than reading: once is enough for all that has come meanwhile.
      this.knowsVersion = true;
      setImmediate(() => {
        this.knowsVersion = false;
      });
    }
    return this.keptValues;
  }

  /** All of the work or, when it throws, none of it. It may be nested, but it cannot wait for anything. */
  transaction<Result>(work: () => Result): Result {
    const waitingBefore = this.waitingForCommit.length;
    const changesBefore = this.changes;
    // Another process may have written until the moment in which this one locks the file.
    this.knowsVersion &&= this.db.inTransaction;
    try {
      return this.db.transaction(work).immediate();
    } catch (error) {
      this.waitingForCommit.length = waitingBefore;
      // Some of it may follow from what is undone.
      if (this.changes !== changesBefore) this.keptValues.clear();
      throw error;
    } finally {
      if (!this.db.inTransaction) for (const effect of this.waitingForCommit.splice(0)) effect();
    }
  }

  /** For what cannot be taken back, such as a mail or a push: it happens only once the transaction has held. */
  afterCommit(effect: () => unknown): void {
    const guarded = () => void (async () => effect())().catch(console.error);
    if (this.db.inTransaction) this.waitingForCommit.push(guarded);
    else guarded();
  }

  close(): void {
    this.db.close();
  }

  private prepare(sql: TemplateStringsArray | string): Query {
    let query = this.queries.get(sql);
    if (!query) {
      const statement = this.db.prepare<unknown[], unknown[]>(typeof sql === 'string' ? sql : sql.join('?'));
      const columns = statement.reader ? statement.raw().columns() : [];
      query = { statement, columns: columns.map(({ name, type }) => ({ field: fieldOf(name), type })) };
      this.queries.set(sql, query);
    }
    return query;
  }
}
