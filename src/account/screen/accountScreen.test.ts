// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { rankedPlayerOf, saveRankedPlayer } from '../../../server/group/ranked/rankedPlayers';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { press, pressAt } from '../../../tests/support/game/pageWords';
import { AccountClient } from '../AccountClient';
import { google } from '../api/otherWaysIn';
import { login, logout } from '../api/signIn';
import { clear, setUser } from '../client/session';
import { fieldById } from '../formControls';
import { PasswordPopup } from '../password/PasswordPopup';
import { answerTermsDemand, askTerms, termsOk } from '../terms/termsGate';
import { showTermsSheet } from '../terms/termsSheet';
import { AccountUi } from './AccountUi';

/**
 * `vi.mock` is lifted above the imports, so what its factory uses has to come from `vi.hoisted`.
 * The form hands its receiver to `receiveGoogleCredentials`, which puts it in `answer`; a test
 * that calls `answer` with a token does what a finished Google sign-in would do.
 */
const googleButton = vi.hoisted(() => ({ answer: (_credential: string): unknown => undefined }));
vi.mock('../signin/googleScript', () => ({
  loadGoogle: async () => ({}),
  drawGoogleButton: (_: object, host: HTMLElement) => host.append('Google'),
  receiveGoogleCredentials: (receiver: (credential: string) => void) => {
    googleButton.answer = receiver;
  },
}));

const trackOnce = vi.hoisted(() => vi.fn());
// Everything else in the module stays real; only `trackOnce` is replaced, so that its calls can be
// counted.
vi.mock('@/site/ads/installAttribution', async (original) => ({ ...(await original<object>()), trackOnce }));

let server: TestServer;
let account: AccountClient;
let ui: AccountUi;
let serverAway = false;

// The order matters: the page and the empty storage must be there before the client and the screen
// are built, because the constructors already look at both. `fetch` reads `serverAway` at each
// call, so a test can cut the connection halfway and restore it.
beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>';
  localStorage.clear();
  server = new TestServer();
  serverAway = false;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => (serverAway ? Promise.reject() : server.fetch(url, init)));
  applyLaunch({ rename: true });
  account = new AccountClient();
  ui = new AccountUi({ account, hud: { screens: {}, current: 'account' } } as Game);
  account.onChange = (user) => ui.render(user);
});
// A signed-in player sets off the download of the panels. Waiting for them here keeps them from
// arriving in the page of the next test.
afterEach(async () => {
  if (account.user) await panelsCome();
  // An answer that is still on its way finds nobody signed in, and leaves the next test's page alone.
  clear(account);
  vi.unstubAllGlobals();
});

const textOf = (id: string) => elById(id).textContent;
const until = (check: () => unknown) => vi.waitUntil(check, { timeout: 10_000, interval: 5 });
/** They are downloaded for the first player who signs in. */
const panelsCome = () => until(() => document.getElementById('acc-rename'));

function type(values: Record<string, string>): void {
  for (const [id, value] of Object.entries(values)) {
    fieldById(id).value = value;
    fieldById(id).dispatchEvent(new Event('input'));
  }
}

/**
 * The text of `rc-st` is written by the recovery panel, so its arrival means that the panels have
 * been downloaded and painted, not merely that the login was answered.
 */
async function signIn(name: string): Promise<void> {
  await server.signUp(name);
  await login(account, name, TEST_PASSWORD);
  await until(() => document.getElementById('rc-st')?.textContent);
}

async function googleToken(email: string, givenName?: string): Promise<string> {
  return (await server.guest.ok('POST /api/stand-ins/token', { provider: 'google', email, givenName })).token;
}

describe('the form', () => {
  // The rows follow the order of the form's checks, each passing the ones before it: a name that
  // is blank once trimmed, an e-mail as name, five letters where six are needed, a repeat that
  // differs, a repeat left empty, and at last the terms.
  test.each([
    ['  ', 'segredo', 'segredo', 'acc-error', 'Preencha apelido e senha.'],
    ['ana@example.com', 'segredo', 'segredo', 'acc-error', 'não o e-mail'],
    ['Ana', 'curta', 'curta', 'acc-error', 'pelo menos 6'],
    ['Ana', 'segredo', 'segred', 'acc-pass-match', 'não são iguais'],
    ['Ana', 'segredo', '', 'acc-pass-match', 'Digite a senha de novo'],
    ['Ana', 'segredo', 'segredo', 'acc-error', 'Termos de uso'],
  ])('makes no account of "%s", "%s", "%s"', (name, password, again, line, says) => {
    type({ 'acc-name': name, 'acc-pass': password, 'acc-pass2': again });
    press('acc-submit');
    expect(textOf(line)).toContain(says);
    // A refusal must leave the button usable, or the player could not correct the entry and try
    // again.
    expect(elById<HTMLButtonElement>('acc-submit').disabled).toBe(false);
  });

  test('asks a newcomer from Google only for a nickname, and suggests one', async () => {
    await googleButton.answer(await googleToken('jv@example.com', 'João Vítor'));
    // The accents and the space of "João Vítor" are gone from the suggestion, which already counts
    // as typed: the test presses on without touching the field.
    expect([fieldById('acc-name').value, textOf('acc-gstep-mail')]).toEqual(['JoaoVitor', '· jv@example.com']);
    press('acc-terms-ok');
    press('acc-submit');
    await until(() => account.user);
    expect([textOf('acc-user'), isUnhidden(elById('acc-pwset'))]).toEqual(['JoaoVitor', true]);
    expect(trackOnce).toHaveBeenCalledExactlyOnceWith('registration');
  });

  test('keeps nothing of what a player typed to sign in', async () => {
    await server.signUp('Ana');
    pressAt('[data-mode="login"]');
    type({ 'acc-name': 'Ana', 'acc-pass': TEST_PASSWORD });
    press('acc-submit');
    // The user is set before the form has emptied its fields, so waiting for the user alone could
    // read the name too early.
    await until(() => account.user && !fieldById('acc-pass').value);
    expect(fieldById('acc-name').value).toBe('');
  });

  // Letters become capitals, old separators are dropped and what goes past twelve characters is
  // cut: the fourteen of the first row lose their final "99". Six characters stay in one piece,
  // while the seventh brings the hyphen after the fourth.
  test.each([
    ['k7pq2mxa 9rte99', 'K7PQ-2MXA-9RTE'],
    ['123-456', '123456'],
    ['1234567', '1234-567'],
  ])('writes the code "%s" as "%s"', (typed, shown) => {
    type({ 'rc-code': typed });
    expect(fieldById('rc-code').value).toBe(shown);
  });
});

describe('the profile', () => {
  test('takes a privacy box back when the change was not saved', async () => {
    await signIn('Ana');
    serverAway = true;
    press('acc-hide-rank');
    await until(() => textOf('acc-privacy-msg'));
    // The press had ticked the box at once. After the failed save it is set from the account
    // again, where the field is still off.
    expect(fieldById('acc-hide-rank').checked).toBe(false);
  });

  test("shows the player's own rank, and not that of whoever was signed in before", async () => {
    await signIn('Ana');
    const { backEnd } = server;
    const anaId = backEnd.store.column<number>`SELECT id FROM accounts`[0];
    // The standing is written straight into the store, with one game played, and `loadPub` then
    // fetches it. Without that step Ana would have no rank to show, and the check on Bia would
    // prove nothing.
    saveRankedPlayer(backEnd, { ...rankedPlayerOf(backEnd, anaId), games: 1 });
    const rank = () => elById('acc-id').querySelector('.pf-rank');
    await ui.loadPub();
    expect(rank()).not.toBeNull();
    await logout(account);
    await signIn('Bia');
    expect(rank()).toBeNull();
  });

  test("does not show one player's recovery codes to the next", async () => {
    await signIn('Ana');
    type({ 'rc-mk-pass': TEST_PASSWORD, 'acc-export-pass': TEST_PASSWORD });
    press('rc-mk-go');
    // Eight codes make a full set. They have to be on the page before the logout, so that there is
    // something for Bia not to see.
    await until(() => elById('rc-list').children.length === 8);
    await logout(account);
    await signIn('Bia');
    expect([textOf('rc-list'), fieldById('acc-export-pass').value]).toEqual(['', '']);
    expect(textOf('rc-st')).toBe('Você ainda não tem códigos de recuperação.');
  });

  test('changes the nickname at the second press on the same text', async () => {
    await signIn('Ana');
    await panelsCome();
    press('acc-rename');
    await until(() => textOf('rename-price')?.includes('Grátis'));
    // The second name is typed while the button waits to confirm the first. It must ask again, for
    // "Ana Lu", and not take the press as a yes to "Aninha"; the rename goes through only with the
    // press after the loop.
    for (const name of ['Aninha', 'Ana Lu']) {
      type({ 'rename-name': name });
      press('rename-go');
      expect(textOf('rename-go')).toBe(`Confirmar: virar ${name}`);
    }
    press('rename-go');
    await until(() => account.user?.name === 'Ana Lu');
  });
});

test.each([
  ['the same Google saves the password', 'ana@example.com', 1],
  ['another Google account is not given it', 'bia@example.com', 0],
])('confirming the password popup with %s', async (_, email, passwords) => {
  // Both accounts are made through Google and have no password. Ana comes last, so she is the one
  // signed in when the popup opens.
  await google(account, await googleToken('bia@example.com'), 'Bia', true);
  await google(account, await googleToken('ana@example.com'), 'Ana', true);
  // With the server's clock twenty minutes on, saving does not go through directly: the popup asks
  // for Google once more, which is what the text of `so-reauth` shows.
  server.advance(20 * 60_000);
  const popup = new PasswordPopup(account, () => undefined);
  type({ 'so-pw': 'segredo', 'so-pw2': 'segredo' });
  press('so-save');
  await until(() => textOf('so-reauth'));

  await googleButton.answer(await googleToken(email));
  // The popup closes in both cases, so its closing says nothing of success. `COUNT(pass_hash)`
  // skips NULL and therefore counts the accounts that have a password: 1 after Ana's own Google, 0
  // after Bia's.
  await until(() => popup.signal.aborted);
  expect(server.backEnd.store.count`SELECT COUNT(pass_hash) FROM accounts`).toBe(passwords);
});

test('nobody has to wait for a silent server to leave the terms', async () => {
  // This promise never settles, like a request without an answer. Refusing must still close the
  // sheet and resolve to false.
  const answer = showTermsSheet(() => new Promise(() => {}));
  press('tg-ok');
  press('tg-yes');
  press('tg-no');
  expect([await answer, document.getElementById('tg-sheet')]).toEqual([false, null]);
});

test('terms that could not be saved hold for their own account, and are sent again when the server asks', async () => {
  await signIn('Ana');
  const ana = { ...(account.user as NonNullable<AccountClient['user']>), terms: 'older' };
  setUser(account, ana);
  serverAway = true;
  // Two callers ask at the same moment and there is one sheet: a single acceptance has to answer
  // both.
  const answers = Promise.all([askTerms(account), askTerms(account)]);
  await until(() => document.getElementById('tg-ok'));
  press('tg-yes');
  expect(textOf('tg-msg')).toContain('Marque');
  press('tg-ok');
  press('tg-yes');
  // The acceptance counts although the server could not be reached, so that a lost connection does
  // not keep the player out.
  expect(await answers).toEqual([true, true]);

  // The same browser with another account id: what Ana accepted must not hold for Bia.
  setUser(account, { ...ana, id: 99, name: 'Bia' });
  expect(termsOk(account)).toBe(false);
  setUser(account, ana);
  // Back as Ana the local acceptance still holds, but a demand of the server is answered with true
  // only once the terms are really saved, which happens after `serverAway` is lifted.
  expect([termsOk(account), await answerTermsDemand(account)]).toEqual([true, false]);
  serverAway = false;
  expect(await answerTermsDemand(account)).toBe(true);
  expect(account.user?.terms).not.toBe('older');
});
