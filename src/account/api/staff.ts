/** What staff and the volunteers of Support can do. The key for VIP days is typed at each use and never kept. */
import { fmtDate } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { BodyOf } from '../accountUser';
import { call } from '../client/serverCall';
import { request, takeUser } from '../client/session';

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

/** The staff's panel. */
export function equipeGet(account: AccountClient) {
  return request(account, 'GET /api/equipe');
}

export function equipeAct(account: AccountClient, body: BodyOf<'POST /api/equipe'>) {
  return request(account, 'POST /api/equipe', body);
}

/** Support's panel, and the request to look at a decision of the staff again. */
export function suporteGet(account: AccountClient) {
  return request(account, 'GET /api/suporte');
}

export function suporteAct(account: AccountClient, body: BodyOf<'POST /api/suporte'>) {
  return request(account, 'POST /api/suporte', body);
}
