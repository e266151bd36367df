// A store as large as that of a game with many players: everybody has a place on the boards.
import { seededRandom } from '@/base/seededGenerators';
import { insertAccount } from '../../server/account/accounts';
import type { BackEnd } from '../../server/BackEnd';
import { enterScore } from '../../server/ranking/scores';
import { hashPassword } from '../../server/secrets';

/**
 * Fills the store with 100,000 accounts and enters one score per account on each of three boards,
 * 300,000 in all. The seeded generator gives the same scores on every run.
 */
const ACCOUNTS = 100_000;
const BOARDS = ['solo', 'km', 'daily'] as const;
const LONGEST_RUN_M = 20_000;

/** Of every account. */
export const PASSWORD = 'senha-de-teste';
export const nameOf = (account: number): string => `Conta ${account}`;

export async function fillBoards(backEnd: BackEnd): Promise<void> {
  // One hash serves all accounts, as they share the password. It is awaited up front because the
  // transaction's callback runs synchronously.
  const passHash = await hashPassword({ backEnd, address: '' }, PASSWORD);
  const random = seededRandom(1);
  const startedAt = backEnd.clock.now();
  backEnd.store.transaction(() => {
    for (let account = 0; account < ACCOUNTS; account++) {
      const form = { name: nameOf(account), passHash, terms: '', dev: '', seg: '', invitedBy: null };
      const accountId = insertAccount(backEnd, form);
      // A draw of 0.25 gives 5,000, the same on all three boards.
      const value = Math.ceil(random() * LONGEST_RUN_M);
      for (const board of BOARDS)
        enterScore(backEnd, board, { accountId, value, seconds: 300, car: 'aero', startedAt });
    }
  });
  // Moves the write-ahead log into the database file and empties it.
  backEnd.store.db.pragma('wal_checkpoint(TRUNCATE)');
}
