// Stands in for one provider's script: it reads the marked form when that is sent, and hands out a token in place of the
// card. It is a plain script, so it imports nothing.
{
  const VERDICTS: Readonly<Record<string, string>> = { 2: 'refused', 3: 'review' };

  interface Callbacks {
    externalId: string;
    onIp(answer: { ip: string }): void;
    onTokenize(answer: { token: string }): void;
    onError(error: { stage: string; code: string; status?: number }): void;
  }

  const tokenOf = (number: string) => {
    const random = Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) => byte.toString(16).padStart(2, '0'));
    return `tok-${VERDICTS[number.slice(-1)] ?? 'paid'}-${random.join('')}`;
  };

  const AppmaxScripts = {
    init({ externalId, onIp, onTokenize, onError }: Callbacks): void {
      if (!externalId) {
        onError({ stage: 'init', code: 'MISSING_EXTERNAL_ID' });
        return;
      }
      onIp({ ip: '203.0.113.7' });
      document.querySelector('form[data-appmax-checkout]')?.addEventListener('submit', (event) => {
        event.preventDefault();
        const fields = new FormData(event.target as HTMLFormElement);
        const number = String(fields.get('card-number')).replace(/\D/g, '');
        if (number.length < 13) onError({ stage: 'tokenize', code: 'TOKENIZATION_FAILED', status: 422 });
        else setTimeout(() => onTokenize({ token: tokenOf(number) }), 300);
      });
    },
  };
  Object.assign(globalThis, { AppmaxScripts });
}
