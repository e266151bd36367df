/** What staff can do from the account screen. The key is typed at each use and never kept. */
import { fmtDate } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { call } from '../client/serverCall';
import { takeUser } from '../client/session';

registerTexts({
  'staff.vipUntil': '{nome} agora é VIP até {data}',
  'staff.vipEnded': '{nome} não é mais VIP',
  'staff.failed': 'Erro',
});

/** Answers the text to show. */
export async function grantVip(account: AccountClient, key: string, name: string, days: number): Promise<string> {
  const reply = await call(account, 'POST /api/admin/vip', { key, name, days });
  if (!reply.ok || !reply.user) return (!reply.ok && reply.error) || tr('staff.failed');
  const { name: nome, vip, vipUntil } = reply.user;
  if (nome === account.user?.name) takeUser(account, reply);
  return vip ? tr('staff.vipUntil', { nome, data: fmtDate(vipUntil) }) : tr('staff.vipEnded', { nome });
}
