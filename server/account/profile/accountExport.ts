// A player's copy of all that is kept about the account. It walks the schema, so a new feature's table is part of it
// from its first day, and a secret stays out of it by the name of its column.
import type { BackEnd } from '../../BackEnd';
import { friendIds } from '../../social/friends/friendships';
import { accountById } from '../accounts';

/** Nothing but secrets, or answers that may quote them. */
const PRIVATE_TABLES = ['answers', 'app_sign_ins', 'short_codes'];
/** `by_id` tells who of the staff has acted. */
const SECRET_COLUMN = /(^|_)(hash|secret|token|ticket|keys|endpoint|auth|p256dh|by_id)$/;

export interface AccountCopy {
  exportedAt: string;
  account: Record<string, unknown>;
  friends: string[];
  tables: Record<string, Record<string, unknown>[]>;
}

/**
 * Its JSON, a few rows at a time: after some years there are tens of thousands.
 * @param takeTurn is awaited before each part
 */
export async function* exportAccount(
  backEnd: BackEnd,
  accountId: number,
  takeTurn: () => Promise<void>,
): AsyncGenerator<string> {
  const { store, clock } = backEnd;
  await takeTurn();
  const [[account]] = store.rowsWhere('accounts', 'id', accountId, isPublic);
  // The tables know players by numbers, which say nothing to their owner.
  const friends = friendIds(backEnd, accountId).map((id) => accountById(backEnd, id).name);
  const head = { exportedAt: new Date(clock.now()).toISOString(), account, friends };
  const tables = store.column<string>`
    SELECT tables.name FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND columns.name = 'account_id' ORDER BY tables.name`;

  let text = `${JSON.stringify(head).slice(0, -1)},"tables":{`;
  for (const [nth, table] of tables.filter((name) => !PRIVATE_TABLES.includes(name)).entries()) {
    text += `${nth > 0 ? ',' : ''}"${table}":[`;
    let before = '';
    for (const rows of store.rowsWhere(table, 'account_id', accountId, isPublic)) {
      if (rows.length === 0) continue;
      yield text + before + JSON.stringify(rows).slice(1, -1);
      await takeTurn();
      text = '';
      before = ',';
    }
    text += ']';
  }
  yield `${text}}}`;
}

function isPublic(column: string): boolean {
  return column !== 'account_id' && !SECRET_COLUMN.test(column);
}
