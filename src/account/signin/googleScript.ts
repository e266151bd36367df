/**
 * Google's sign-in script, which draws its own button and hands back a signed token. The server says whether it
 * offers Google at all, and nothing is fetched from Google before a button is wanted.
 */
import { asRecord } from '@/base/fields';
import { httpBase } from '@/shell/buildSettings';

const GOOGLE_SCRIPT: string = import.meta.env?.VITE_GOOGLE_SCRIPT_URL || 'https://accounts.google.com/gsi/client';
const BUTTON_LOOK = { theme: 'filled_black', size: 'large', shape: 'rectangular' } as const;

interface ButtonOptions {
  text: 'continue_with' | 'signin_with';
  locale: string;
  width: number;
}

/** What the game uses of the script's `google.accounts.id`. */
export interface GoogleIdentity {
  initialize(options: { client_id: string; callback(answer: { credential?: string }): void }): void;
  renderButton(host: HTMLElement, options: ButtonOptions & Partial<typeof BUTTON_LOOK>): void;
}

interface GoogleOffer {
  clientId: string;
  script: string;
  standIn: boolean;
}

type CredentialReceiver = (credential: string) => void;

let offer: Promise<GoogleOffer | null> | undefined;
let loading: Promise<GoogleIdentity | null> | undefined;
/** The script knows one callback for the whole page. A popup's receiver comes before that of the screen below it. */
const receivers: CredentialReceiver[] = [];

/** Null when the server has no Google sign-in. A server that cannot be reached is asked again the next time. */
export function googleOffer(server = httpBase()): Promise<GoogleOffer | null> {
  offer ??= requestOffer(server).catch(() => {
    offer = undefined;
    return null;
  });
  return offer;
}

async function requestOffer(server: string): Promise<GoogleOffer | null> {
  const { clientId, standIn } = asRecord(await (await fetch(`${server}/api/google/config`)).json());
  if (typeof clientId !== 'string' || clientId === '') return null;
  return {
    clientId,
    standIn: standIn === true,
    script: standIn ? `${server}/api/stand-ins/googleSignIn` : GOOGLE_SCRIPT,
  };
}

/** Null when Google is not offered, or its script does not load. */
export async function loadGoogle(): Promise<GoogleIdentity | null> {
  const offered = await googleOffer();
  if (!offered) return null;
  loading ??= addScript(offered);
  const identity = await loading;
  if (!identity) loading = undefined;
  return identity;
}

async function addScript({ clientId, script, standIn }: GoogleOffer): Promise<GoogleIdentity | null> {
  await new Promise((settled) => {
    const element = { src: script, async: true, type: standIn ? 'module' : '', onload: settled, onerror: settled };
    document.head.append(Object.assign(document.createElement('script'), element));
  });
  const identity = (globalThis as { google?: { accounts?: { id?: GoogleIdentity } } }).google?.accounts?.id;
  identity?.initialize({ client_id: clientId, callback: ({ credential }) => credential && receivers[0]?.(credential) });
  return identity ?? null;
}

/** With a signal, the receiver takes every token until that aborts; without one, those that nobody else wants. */
export function receiveGoogleCredentials(receiver: CredentialReceiver, signal?: AbortSignal): void {
  if (signal?.aborted) return;
  if (signal) receivers.unshift(receiver);
  else receivers.push(receiver);
  signal?.addEventListener('abort', () => receivers.splice(receivers.indexOf(receiver), 1));
}

export function drawGoogleButton(identity: GoogleIdentity, host: HTMLElement, options: ButtonOptions): void {
  host.replaceChildren();
  identity.renderButton(host, { ...BUTTON_LOOK, ...options });
}
