// Stands in for the other provider's script, which encrypts a card with the provider's public key before anything
// leaves the page. Only what the test card stands for is encrypted. It is a plain script, so it imports nothing.
{
  const VERDICTS: Readonly<Record<string, string>> = { 2: 'refused', 3: 'review' };
  const EXPONENT = 65_537n;
  const RANDOM_BYTES = 40;

  interface Card {
    /** The modulus, in hexadecimal digits. */
    publicKey: string;
    holder: string;
    number: string;
    expMonth: string;
    expYear: string;
    securityCode: string;
  }

  const toHex = (bytes: Iterable<number>) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');

  function power(base: bigint, exponent: bigint, modulus: bigint): bigint {
    let result = 1n;
    for (let bits = exponent, factor = base % modulus; bits > 0n; bits >>= 1n, factor = (factor * factor) % modulus) {
      if (bits & 1n) result = (result * factor) % modulus;
    }
    return result;
  }

  function encrypted(text: string, publicKey: string): string {
    const random = crypto.getRandomValues(new Uint8Array(RANDOM_BYTES)).map((byte) => (byte % 94) + 33);
    const message = toHex([...random, ...new TextEncoder().encode(` ${text}`)]);
    const sealed = power(BigInt(`0x${message}`), EXPONENT, BigInt(`0x${publicKey}`));
    return sealed.toString(16).padStart(publicKey.length, '0');
  }

  function faultOf({ number, expMonth, expYear, securityCode }: Card): string | null {
    if (number.length < 13) return 'INVALID_NUMBER';
    if (!(Number(expMonth) >= 1 && Number(expMonth) <= 12)) return 'INVALID_EXPIRATION_MONTH';
    if (Number(expYear) < new Date().getFullYear()) return 'INVALID_EXPIRATION_YEAR';
    return securityCode.length < 3 ? 'INVALID_SECURITY_CODE' : null;
  }

  const PagSeguro = {
    encryptCard(card: Card) {
      const code = faultOf(card);
      if (code) return { hasErrors: true, errors: [{ code }], encryptedCard: null };
      const verdict = VERDICTS[card.number.slice(-1)] ?? 'paid';
      return { hasErrors: false, errors: [], encryptedCard: encrypted(verdict, card.publicKey) };
    },
  };
  Object.assign(globalThis, { PagSeguro });
}
