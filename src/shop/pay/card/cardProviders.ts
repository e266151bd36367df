/**
 * Reading the card, so that its number never reaches the game's server. One provider's script reads the panel's form
 * and answers a token. The other's encrypts the card in a page of its own, whose sandbox keeps even this page out.
 */
import { elById } from '@/base/dom/elements';
import { asRecord, numberIn, textOr } from '@/base/fields';
import { httpBase } from '@/shell/buildSettings';
import { type TextKey, tr } from '@/shell/text/texts';
import { buyerError, cardError } from '../payerFields';
import type { CardPaySheet } from './CardPaySheet';
import { paintPayButtons, readBuyer, readCard, say } from './cardPanel';
import { failSoft, payWithCard, resetPay } from './cardPayment';

/** Hosts whose scripts may run beside the card's fields, separated by commas. */
const SCRIPT_HOSTS: string = import.meta.env?.VITE_CARD_SCRIPT_HOSTS ?? '';
const CARD_PAGE = './pagbank-card.html';
const FRAME_HEIGHT = { min: 150, max: 320 } as const;
const LONGEST = { message: 140, holder: 60 } as const;
/** How long each provider may take to read a card. */
const READING_MS = { script: 25_000, frame: 15_000 } as const;
const UNREADABLE = ['TOKENIZATION_FAILED', 'MISSING_EXTERNAL_ID'];
const CARD_REJECTED = 422;

interface Tokenizer {
  init(options: {
    externalId: string;
    onIp(answer: { ip?: unknown }): void;
    onTokenize(answer: { token?: unknown }): void;
    onError(error: { stage?: string; code?: string; status?: number }): void;
  }): void;
}

const tokenizer = () => (globalThis as { AppmaxScripts?: Tokenizer }).AppmaxScripts;

/** The page's own server, or a host that the build names. */
export function scriptAddress(address: string): string | null {
  const { href, origin, protocol, hostname } = new URL(address, `${httpBase()}/`);
  const isOwn = origin === new URL(httpBase()).origin;
  const named = SCRIPT_HOSTS.split(',').map((host) => host.trim());
  return isOwn || (protocol === 'https:' && named.includes(hostname)) ? href : null;
}

/** Answers whether a card can be read now. The script is loaded once; after a failure the next opening tries again. */
export async function ensureScript(sheet: CardPaySheet): Promise<boolean> {
  const { info, isPagbank } = sheet;
  if (!info || isPagbank) return isPagbank;
  sheet.script ??= loadScript(info.script).then((isLoaded) => isLoaded && initialise(sheet));
  const isReady = await sheet.script;
  if (!isReady) sheet.script = undefined;
  return isReady;
}

async function loadScript(address: string): Promise<boolean> {
  const src = tokenizer() ? '' : scriptAddress(address);
  if (src === null) return false;
  if (src) {
    await new Promise((settled) => {
      const script = Object.assign(document.createElement('script'), { src, onload: settled, onerror: settled });
      document.head.append(script);
    });
  }
  return tokenizer() !== undefined;
}

function initialise(sheet: CardPaySheet): boolean {
  try {
    tokenizer()?.init({
      externalId: sheet.info?.externalId ?? '',
      onIp({ ip }) {
        sheet.ip = textOr(ip, LONGEST.holder, '');
      },
      onTokenize: ({ token }) => void payWithCard(sheet, String(token ?? '')),
      onError({ stage, code = '', status }) {
        if (stage !== 'tokenize' && !UNREADABLE.includes(code)) return;
        resetPay(sheet, tr(status === CARD_REJECTED ? 'pay.appmaxRefused' : 'pay.cantReadNow'));
      },
    });
    return true;
  } catch {
    return false;
  }
}

/** Runs before the script's own handler: a form with a fault never reaches it. */
export function onCardForm(sheet: CardPaySheet, event: Event): void {
  event.preventDefault();
  const fault = buyerError(readBuyer(), true) ?? cardError(readCard());
  if (fault || sheet.inFlight || !sheet.entry) {
    event.stopImmediatePropagation();
    if (fault) say(tr(fault), 'error');
    return;
  }
  startReading(sheet, 'pay.checkingAppmax', READING_MS.script, () => resetPay(sheet, tr('pay.cantRead')));
}

function startReading(sheet: CardPaySheet, saying: TextKey, limitMs: number, giveUp: () => void): void {
  paintPayButtons(null);
  say(tr(saying), 'wait');
  clearTimeout(sheet.reading);
  sheet.reading = setTimeout(giveUp, limitMs);
}

// The page that holds the card

export function mountFrame(sheet: CardPaySheet): void {
  sheet.frame?.remove();
  const frame = document.createElement('iframe');
  frame.className = 'cc-frame';
  frame.title = tr('pay.frameTitle');
  // Nothing but scripts: without an origin of its own, it can reach nothing of the game.
  frame.setAttribute('sandbox', 'allow-scripts');
  frame.referrerPolicy = 'no-referrer';
  frame.src = CARD_PAGE;
  frame.addEventListener('load', () => sheet.tellFrame({ t: 'pk', key: sheet.info?.publicKey ?? '' }));
  elById('card-pay-frame').before(frame);
  sheet.frame = frame;
}

/** Asks the frame for the encrypted card. */
export function pbSubmit(sheet: CardPaySheet): void {
  if (!sheet.isPagbank || !sheet.frame || sheet.inFlight) return;
  if (elById<HTMLButtonElement>('card-pay-frame').disabled) return;
  const fault = buyerError(readBuyer(), false);
  if (fault) {
    say(tr(fault), 'error');
    return;
  }
  startReading(sheet, 'pay.checking', READING_MS.frame, () => failSoft(sheet, tr('pay.cantReadNow')));
  sheet.tellFrame({ t: 'go' });
}

/** Only the frame itself is listened to, and an origin of "null" proves that its sandbox holds. */
export function onFrameMessage(sheet: CardPaySheet, { source, origin, data }: MessageEvent): void {
  const { frame } = sheet;
  if (!frame || source !== frame.contentWindow || origin !== 'null') return;
  const { t, h, msg, enc, holder } = asRecord(data);
  if (t === 'size') {
    frame.style.height = `${numberIn(h, FRAME_HEIGHT.min, FRAME_HEIGHT.max, FRAME_HEIGHT.min)}px`;
  } else if (t === 'submit') {
    pbSubmit(sheet);
  } else if (t === 'err') {
    failSoft(sheet, textOr(msg, LONGEST.message, '') || tr('pay.checkCard'));
  } else if (t === 'enc' && typeof enc === 'string') {
    void payWithCard(sheet, enc, textOr(holder, LONGEST.holder, ''));
  }
}
