/**
 * The card fields that the shop shows in a sandboxed frame. The provider's library encrypts what is typed, and only the
 * encrypted text and the printed name leave the page. All of it is put into the page, so it imports next to nothing.
 */
import { maskField } from '@/base/dom/maskedField';

interface Card {
  publicKey: string;
  holder: string;
  number: string;
  expMonth: string;
  expYear: string;
  securityCode: string;
}

/** The provider's library. */
interface Encrypter {
  encryptCard(card: Card): { encryptedCard?: string | null; hasErrors?: boolean; errors?: { code: string }[] };
}

type FieldName = 'n' | 'h' | 'e' | 'c';
type Fault = readonly [field: FieldName | null, text: string];

const LOCAL_ORIGIN = /^https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/;
/** The game's site, which is where this page lies unless the build names another. */
const SITE_HOST = new URL(import.meta.env.VITE_SITE_URL || location.href).host.replace(/^www\./, '');

const FAULTS = {
  number: ['n', 'Confira o número do cartão.'],
  holder: ['h', 'Escreva o nome como está no cartão.'],
  expiry: ['e', 'Confira a validade (MM/AA).'],
  code: ['c', 'Confira o CVV (3 ou 4 números no verso).'],
  notLoaded: [null, 'Não deu para carregar o pagamento seguro. Tente de novo ou pague com Pix.'],
  unreadable: [null, 'Não deu para ler o cartão. Confira os dados e tente de novo.'],
} as const satisfies Record<string, Fault>;

const EXPIRED: Fault = ['e', 'Confira a validade do cartão.'];
/** What the library may find wrong. */
const LIBRARY_FAULTS = new Map<string | undefined, Fault>([
  ['INVALID_NUMBER', FAULTS.number],
  ['INVALID_SECURITY_CODE', FAULTS.code],
  ['INVALID_EXPIRATION_MONTH', EXPIRED],
  ['INVALID_EXPIRATION_YEAR', EXPIRED],
  ['INVALID_HOLDER', FAULTS.holder],
]);

const FIELDS: readonly FieldName[] = ['n', 'h', 'e', 'c'];
const field = (name: FieldName) => document.getElementById(name) as HTMLInputElement;
const message = document.getElementById('m') as HTMLElement;

let publicKey = '';
/** Where answers go: the page that has sent the key. */
let replyOrigin = '';

const digits = (typed: string, longest: number) => typed.replace(/\D/g, '').slice(0, longest);
const digitsOf = (name: FieldName, longest: number) => digits(field(name).value, longest);

/** An empty list marks none. */
function markInvalid(...names: (FieldName | null)[]): void {
  for (const name of FIELDS) field(name).setAttribute('aria-invalid', String(names.includes(name)));
}

function empty(...names: FieldName[]): void {
  for (const name of names) field(name).value = '';
}

function tell(
  answer:
    | { t: 'size'; h: number }
    | { t: 'enc'; enc: string; holder: string }
    | { t: 'err'; msg: string }
    | { t: 'submit' },
) {
  if (replyOrigin) parent.postMessage(answer, replyOrigin);
}

function typedCard(): Card {
  const expiry = digitsOf('e', 6);
  const year = expiry.slice(2);
  return {
    publicKey,
    holder: field('h').value.trim().replace(/\s+/g, ' '),
    number: digitsOf('n', 19),
    expMonth: expiry.slice(0, 2),
    expYear: year.length === 2 ? `20${year}` : year,
    securityCode: digitsOf('c', 4),
  };
}

function faultOf({ number, holder, expMonth, expYear, securityCode }: Card): Fault | null {
  if (number.length < 13) return FAULTS.number;
  if (holder.length < 3) return FAULTS.holder;
  if (!(Number(expMonth) >= 1 && Number(expMonth) <= 12) || expYear.length !== 4) return FAULTS.expiry;
  return securityCode.length < 3 ? FAULTS.code : null;
}

/** Answers the encrypted card, or what is wrong. */
function encrypt(card: Card): string | Fault {
  const fault = faultOf(card);
  const library = (globalThis as { PagSeguro?: Encrypter }).PagSeguro;
  if (fault) return fault;
  if (!library || !publicKey) return FAULTS.notLoaded;
  try {
    const { encryptedCard, hasErrors, errors } = library.encryptCard(card);
    if (encryptedCard && !hasErrors) return encryptedCard;
    return LIBRARY_FAULTS.get(errors?.[0]?.code) ?? FAULTS.unreadable;
  } catch {
    return FAULTS.unreadable;
  }
}

function go(): void {
  const card = typedCard();
  const outcome = encrypt(card);
  if (typeof outcome === 'string') {
    empty('n', 'e', 'c');
    markInvalid();
    message.textContent = '';
    tell({ t: 'enc', enc: outcome, holder: card.holder });
  } else {
    const [name, text] = outcome;
    markInvalid(name);
    message.textContent = text;
    tell({ t: 'err', msg: text });
  }
}

function isGame(origin: string): boolean {
  return LOCAL_ORIGIN.test(origin) || origin === `https://${SITE_HOST}` || origin === `https://www.${SITE_HOST}`;
}

addEventListener('message', ({ source, origin, data }: MessageEvent) => {
  if (source !== parent || !isGame(origin)) return;
  if (data?.t === 'pk' && typeof data.key === 'string') {
    publicKey = data.key;
    replyOrigin = origin;
    tell({ t: 'size', h: Math.ceil(document.documentElement.scrollHeight) });
  } else if (data?.t === 'go' && origin === replyOrigin) {
    go();
  } else if (data?.t === 'clear') {
    empty(...FIELDS);
    markInvalid();
    message.textContent = '';
  }
});

maskField(field('n'), (typed) => digits(typed, 19).replace(/\d{4}(?=\d)/g, '$& '));
maskField(field('e'), (typed) => digits(typed, 6).replace(/^(\d\d)(?=\d)/, '$1/'));
maskField(field('c'), (typed) => digits(typed, 4));

// The sandbox lets no form be sent, so Enter reaches nobody else.
document.getElementById('f')?.addEventListener('keydown', (event) => {
  if (event.key !== 'Enter' || event.repeat) return;
  event.preventDefault();
  tell({ t: 'submit' });
});
addEventListener('pagehide', () => empty(...FIELDS));
