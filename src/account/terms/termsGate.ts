/** Nobody talks to other players before accepting the terms. This is where chat and voice ask. */
import { readText, writeText } from '@/base/storage';
import type { AccountClient } from '../AccountClient';
import { acceptTerms } from '../api/profileSettings';
import { TERMS_VERSION } from './terms';

/** A guest's acceptance. An account's is kept by the server. */
const GUEST_KEY = 'corvena.terms';

/** The players who accepted on this page while the server could not record it. */
const unsaved = new Set<string>();
let asking: Promise<boolean> | null = null;

export function termsOk({ user, playerKey }: AccountClient): boolean {
  if (!user) return readText(GUEST_KEY) === TERMS_VERSION;
  return user.terms === TERMS_VERSION || unsaved.has(playerKey);
}

/** Answers whether the terms are accepted, asking the player if need be. All who ask meanwhile share one sheet. */
export async function askTerms(account: AccountClient): Promise<boolean> {
  if (termsOk(account)) return true;
  asking ??= import('./termsSheet')
    .then(({ showTermsSheet }) => showTermsSheet(() => recordAcceptance(account)))
    .catch(() => false)
    .finally(() => {
      asking = null;
    });
  return asking;
}

/**
 * For when the server itself asks for the terms: an acceptance that it never got is sent again. Answers whether the
 * server has it now, so that a caller does not try again without end.
 */
export async function answerTermsDemand(account: AccountClient): Promise<boolean> {
  const isUnsaved = () => unsaved.has(account.playerKey);
  if (isUnsaved()) await recordAcceptance(account);
  else if (!(await askTerms(account))) return false;
  return !isUnsaved();
}

async function recordAcceptance(account: AccountClient): Promise<void> {
  const { playerKey } = account;
  if (!playerKey) writeText(GUEST_KEY, TERMS_VERSION);
  else if (await acceptTerms(account)) unsaved.add(playerKey);
  else unsaved.delete(playerKey);
}
