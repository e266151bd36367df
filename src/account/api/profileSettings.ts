/** What players decide about their own account. Unless said otherwise, each answers null or the text to show. */
import { registerTexts, tr } from '@/shell/text/texts';
import type { AvatarRecord } from '@/social/avatar/avatarRecord';
import type { AccountClient } from '../AccountClient';
import type { BodyOf, ReplyOf } from '../accountUser';
import { errorOf } from '../client/errorOf';
import { call } from '../client/serverCall';
import { clear, request } from '../client/session';
import { TERMS_VERSION } from '../terms/terms';

registerTexts({
  'conta.saveFail': 'Não foi possível salvar agora. Tente de novo.',
  'conta.exportFail': 'Não foi possível gerar a cópia agora.',
  'conta.deleteFail': 'Não foi possível excluir agora.',
  'conta.openFail': 'Não foi possível abrir agora.',
  'conta.changeFail': 'Não foi possível trocar agora.',
  'conta.error': 'Erro',
});

const PLATFORM_EVERY_MS = 30_000;

/** The price of the next change of nickname, the player's gems, and the server's time. */
export type RenameInfo = ReplyOf<'GET /api/rename'>['rename'] & { gems: number; now: number };

export async function acceptTerms(account: AccountClient): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/terms', { terms: TERMS_VERSION }), 'conta.saveFail');
}

export async function setPrivacy(account: AccountClient, fields: BodyOf<'POST /api/privacy'>): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/privacy', fields), 'conta.saveFail');
}

/** Whether friends may watch this player's races. */
export async function setWatchMode(
  account: AccountClient,
  mode: BodyOf<'POST /api/watchmode'>['mode'],
): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/watchmode', { mode }), 'conta.saveFail');
}

/** Who may ride along in this player's car. */
export async function setRideMode(
  account: AccountClient,
  mode: BodyOf<'POST /api/ride'>['mode'],
): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/ride', { mode }), 'conta.saveFail');
}

export async function setTitle(account: AccountClient, title: string): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/title', { title }), 'conta.saveFail');
}

/**
 * The server keeps what the account may wear.
 * @param was as the device knew it before the player's changes; without it, the doll is taken whole
 */
export async function setAvatar(
  account: AccountClient,
  avatar: AvatarRecord,
  was: AvatarRecord | null = null,
): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/avatar', { avatar, ...(was && { was }) }), 'conta.error');
}

/** With what the player drives, for their profile. Only a change is sent, and not every one while it keeps changing. */
export function tellPlatform(account: AccountClient, code: BodyOf<'POST /api/pf'>['c']): void {
  const { token, toldPlatform: told } = account;
  const now = performance.now();
  if (!token || (told.token === token && (told.code === code || now - told.at < PLATFORM_EVERY_MS))) return;
  account.toldPlatform = { token, code, at: now };
  void call(account, 'POST /api/pf', { c: code });
}

/** Answers the copy, or the text to show. */
export async function exportData(account: AccountClient, password: string): Promise<object | string> {
  const reply = await call(account, 'POST /api/account/export', password ? { password } : {});
  return reply.ok ? reply.export : reply.error || tr('conta.exportFail');
}

/** @param confirm the nickname, as the player typed it */
export async function deleteAccount(account: AccountClient, confirm: string): Promise<string | null> {
  const { token } = account;
  const reply = await call(account, 'POST /api/account/delete', { confirm });
  if (reply.ok && account.token === token) clear(account);
  return errorOf(reply, 'conta.deleteFail');
}

/** Answers the offer, the text to show, or null while the server allows no change. */
export async function renameInfo(account: AccountClient): Promise<RenameInfo | string | null> {
  const reply = await call(account, 'GET /api/rename');
  if (!reply.ok) return reply.error || tr('conta.openFail');
  return reply.enabled ? { ...reply.rename, gems: reply.gems, now: reply.now } : null;
}

/** @param price the one that was shown; the server refuses any other than its own */
export async function rename(account: AccountClient, name: string, price: number): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/rename', { name, price }), 'conta.changeFail');
}
