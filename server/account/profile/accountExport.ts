// A player's copy of all that is kept about the account. It walks the schema, so a new feature's table is part of it
// from its first day, and a secret stays out of it by the name of its column.
import type { BackEnd } from '../../BackEnd';
import { friendIds } from '../../social/friends/friendships';
import { accountById } from '../accounts';

/** Nothing but secrets, or answers that may quote them. */
const PRIVATE_TABLES = ['answers', 'app_sign_ins', 'short_codes'];
/** `by_id` tells who of the staff has acted. */
const SECRET_COLUMN = /(^|_)(hash|secret|token|ticket|keys|endpoint|auth|p256dh|by_id)$/;

type Row = Record<string, unknown>;

export function exportAccount(backEnd: BackEnd, accountId: number) {
  const { store, clock } = backEnd;
  const rowsOf = (table: string, idColumn: string) => store.rowsWhere(table, idColumn, accountId, isPublic);
  const tables = store.column<string>`
    SELECT tables.name FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND columns.name = 'account_id' ORDER BY tables.name`;
  const kept = tables.filter((table) => !PRIVATE_TABLES.includes(table));
  return {
    exportedAt: new Date(clock.now()).toISOString(),
    account: rowsOf('accounts', 'id')[0],
    // The tables know players by numbers, which say nothing to their owner.
    friends: friendIds(backEnd, accountId).map((id) => accountById(backEnd, id).name),
    tables: Object.fromEntries(kept.map((table): [string, Row[]] => [table, rowsOf(table, 'account_id')])),
  };
}

function isPublic(column: string): boolean {
  return column !== 'account_id' && !SECRET_COLUMN.test(column);
}
