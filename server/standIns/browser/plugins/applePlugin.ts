// The iPhone app's plugin for Sign in with Apple.
import { askForPerson } from '../pretendPerson';

export const CorvenaAppleSignIn = {
  async authorize({ nonce }: { nonce: string }) {
    const person = await askForPerson('apple', nonce);
    // Giving up reaches the caller as a rejection with this code, not as an empty result, so the
    // lines below can rely on a person.
    if (!person) throw Object.assign(new Error('The player cancelled.'), { code: 'CANCELLED' });
    return {
      identityToken: person.token,
      authorizationCode: 'stand-in',
      givenName: person.givenName,
      email: person.email,
    };
  },
};
