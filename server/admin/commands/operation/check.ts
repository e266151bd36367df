// Proves that no money was made or lost past the ledger, and that the file is sound.
import { accountById } from '../../../account/accounts';
import { unbalancedWallets } from '../../../wallet/ledger';
import { type AdminCommand, AdminError } from '../../adminCommand';

export const check: AdminCommand = {
  usage: '',
  about: 'Compares every wallet with its ledger, and checks the file.',
  anyVersion: true,
  run(backEnd) {
    const faults = unbalancedWallets(backEnd).map(
      ({ accountId, currency, surplus }) =>
        `${accountById(backEnd, accountId).name}: the wallet differs from the ledger by ${surplus} ${currency}.`,
    );
    const file = backEnd.store.db.pragma('quick_check', { simple: true });
    if (file !== 'ok') faults.push(`The file is damaged: ${file}`);
    if (faults.length > 0) throw new AdminError(faults.join('\n'));
    return ['Every wallet is the sum of its ledger, and the file is sound.'];
  },
};
