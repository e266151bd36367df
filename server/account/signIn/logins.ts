// Which Google or Apple identity belongs to which account.
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { type Identity, PROVIDERS, type Provider } from './providers';

const reason = defineReasons({
  'link.elsewhere': 'Essa conta {provider} já está ligada a outra conta do Corvena.',
  'link.another': 'Esta conta já tem outra conta {provider} ligada.',
});

export function accountOfIdentity({ store }: BackEnd, { provider, subject }: Identity): number | undefined {
  return store.column<number>`SELECT account_id FROM logins WHERE provider = ${provider} AND subject = ${subject}`[0];
}

/** Linking the same identity again only brings its address up to date. */
export function linkIdentity(backEnd: BackEnd, accountId: number, identity: Identity, trustedFrom = 0): void {
  const { provider, subject, email } = identity;
  const named = { provider: PROVIDERS[provider].name };
  const owner = accountOfIdentity(backEnd, identity);
  if (owner !== undefined && owner !== accountId) throw refuse(reason('link.elsewhere', named), { status: 409 });
  if (owner === undefined && loginFields(backEnd, accountId)[provider]) {
    throw refuse(reason('link.another', named), { status: 409 });
  }
  backEnd.store.run`
    INSERT INTO logins VALUES (${provider}, ${subject}, ${accountId}, ${email}, ${trustedFrom})
    ON CONFLICT DO UPDATE SET email = excluded.email`;
}

/** The address of the account's Google login, once a code for a new password may go there. */
export function trustedGoogleEmail({ store, clock }: BackEnd, accountId: number): string {
  const [email = ''] = store.column<string>`
    SELECT email FROM logins WHERE account_id = ${accountId} AND provider = 'google' AND trusted_from <= ${clock.now()}`;
  return email;
}

export function dropUntrustedLogins({ store, clock }: BackEnd, accountId: number): void {
  store.run`DELETE FROM logins WHERE account_id = ${accountId} AND trusted_from > ${clock.now()}`;
}

export function loginFields({ store }: BackEnd, accountId: number) {
  const logins = store.all<Identity>`SELECT provider, subject, email FROM logins WHERE account_id = ${accountId}`;
  const login = (provider: Provider) => logins.find((each) => each.provider === provider);
  return { google: !!login('google'), googleEmail: login('google')?.email ?? '', apple: !!login('apple') };
}
