// Stands in for both card providers. A test card's last digit says what becomes of it: 2 is refused, 3 goes through a
// review that `npm run admin -- pay` or `refuse` ends, and any other is paid. Card numbers stay in the browser.
import { constants, createPrivateKey, generateKeyPairSync, privateDecrypt } from 'node:crypto';
import { oneOf } from '@/base/fields';
import { once } from '@/base/loading/once';

export type CardVerdict = 'paid' | 'refused' | 'review';

const VERDICTS: readonly CardVerdict[] = ['paid', 'refused', 'review'];
const KEY_BITS = 1024;
const APPMAX_TOKEN = /^tok-(\w+)-[0-9a-f]{16}$/;

/** Made at first use; a page asks for the public half right before it pays. */
const keys = once(() => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: KEY_BITS });
  const modulus = Buffer.from(String(publicKey.export({ format: 'jwk' }).n), 'base64url').toString('hex');
  return { modulus, privateKey: createPrivateKey(privateKey.export({ format: 'pem', type: 'pkcs8' })) };
});

export const pagbankKey = () => keys().modulus;

function decrypted(card: string): string {
  try {
    const padded = privateDecrypt(
      { key: keys().privateKey, padding: constants.RSA_NO_PADDING },
      Buffer.from(card, 'hex'),
    );
    return padded.toString('latin1').split(' ').at(-1) ?? '';
  } catch {
    return '';
  }
}

/** Null for what neither provider has made. */
export function readCard(provider: 'appmax' | 'pagbank', card: string): CardVerdict | null {
  const verdict = provider === 'pagbank' ? decrypted(card) : APPMAX_TOKEN.exec(card)?.[1];
  return oneOf(verdict, VERDICTS, null);
}
