/**
 * The script of `entrar-app.html`, which the Android app opens in the phone's browser. It ties a Google sign-in to the
 * app's challenge once the player has seen that both show the same code. It never holds a session.
 */
import { inviterIn } from '@/account/client/deviceId';
import { NICK_LENGTH } from '@/account/nickname';
import { APP_CHALLENGE, appSignInCode } from '@/account/signin/appSignInCode';
import { drawGoogleButton, googleOffer, loadGoogle, receiveGoogleCredentials } from '@/account/signin/googleScript';
import { TERMS_VERSION } from '@/account/terms/terms';
import { elById, onClick, onSubmit, setShown } from '@/base/dom/elements';
import { asRecord, isRecord, type RawRecord } from '@/base/fields';
import { clamp } from '@/base/maths';
import { httpBase } from '@/shell/buildSettings';

const CHALLENGE_KEY = 'cv.appc';
const DEVICE_ID = /^[a-z0-9]{10,32}$/;
/**
 * Without the u and i flags, \w takes only ASCII letters, digits and the underscore, so a nickname
 * with an accent or a space is refused before anything is sent.
 */
const PLAIN_NICK = new RegExp(`^\\w{${NICK_LENGTH.min},${NICK_LENGTH.max}}$`);
const NICK_HINT = `${NICK_LENGTH.min} a ${NICK_LENGTH.max} letras ou números`;
const TOO_MANY_REQUESTS = 429;
const FIRST_SERVER_FAULT = 500;

const TEXTS = {
  badLink: 'Este link não é válido. Volte ao app e toque em Entrar com Google de novo.',
  notMine: 'Nada foi feito. Feche esta página; para entrar, abra o app e toque em Entrar com Google.',
  noGoogle: 'Não deu para carregar o Google. Confira a internet e recarregue a página.',
  signingIn: 'Entrando…',
  creating: 'Criando a conta…',
  badNick: `Apelido deve ter de ${NICK_HINT}.`,
  needTerms: 'Para criar a conta, marque que leu e aceita os Termos de uso e as Regras da comunidade.',
  tooMany: 'Muitas tentativas. Espere um pouco e tente de novo.',
  serverBusy: 'O servidor está ocupado agora. Tente de novo em instantes.',
  offline: 'Sem conexão. Confira a internet e tente de novo.',
  failed: 'Não deu para entrar com o Google. Tente de novo.',
} as const;

/**
 * The state of one page load, made by readLink and handed to every step. The credential is filled
 * in when Google answers and stays there, so that the request with the nickname can send it again.
 */
interface Visit {
  server: string;
  /** What every request carries: the challenge, the app's device, and who or what has brought its player. */
  link: { c: string; dev?: string; ref?: string; seg?: RawRecord };
  credential: string;
  busy: boolean;
}

const isLocalHost = () => /^(localhost$|127\.)/.test(location.hostname);

function say(text: string, bad = false): void {
  Object.assign(elById('m'), { textContent: text, className: bad ? 'msg bad' : 'msg' });
}

/** The tab remembers the challenge, so that the page can be reloaded once it has left the address bar. */
function rememberedChallenge(given: string | null): string {
  // Storage may be blocked and throw. The challenge from the address then still serves this load,
  // but a reload will not find it.
  try {
    if (given !== null) sessionStorage.setItem(CHALLENGE_KEY, given);
    return sessionStorage.getItem(CHALLENGE_KEY) ?? '';
  } catch {
    return given ?? '';
  }
}

/**
 * Undefined for broken JSON and for JSON that is no record; the sign-in goes on without it.
 */
function originIn(query: URLSearchParams): RawRecord | undefined {
  try {
    const origin: unknown = JSON.parse(query.get('seg') ?? '');
    return isRecord(origin) ? origin : undefined;
  } catch {
    return undefined;
  }
}

function readLink(): Visit {
  const query = new URLSearchParams(location.search);
  const dev = query.get('dev') ?? '';
  // A developer may name a back end on another port of the same machine.
  const port = isLocalHost() ? query.get('api')?.match(/^\d{4,5}$/)?.[0] : undefined;
  // Takes the challenge and the rest out of the address bar and this history entry; the values are
  // still read below from the query parsed above. Only a developer's port stays, so that a reload
  // reaches the same back end.
  history.replaceState(null, '', location.pathname + (port ? `?api=${port}` : ''));
  return {
    server: port ? `http://${location.hostname}:${port}` : httpBase(),
    link: {
      c: rememberedChallenge(query.get('c')),
      dev: DEVICE_ID.test(dev) ? dev : undefined,
      ref: inviterIn(query) || undefined,
      seg: originIn(query),
    },
    credential: '',
    busy: false,
  };
}

/**
 * Does not reject: faults of the server and of the network come back as a record with an error
 * text, so send needs no catch. JSON.stringify leaves out the link's undefined fields.
 */
async function post({ server, credential, link }: Visit, fields: object): Promise<RawRecord> {
  try {
    const response = await fetch(`${server}/api/google/app`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ credential, ...link, ...fields }),
    });
    // Answered before the body is read, since a failing server or a proxy may send something other
    // than JSON.
    if (response.status >= FIRST_SERVER_FAULT) return { error: TEXTS.serverBusy };
    // The reply is spread last, so an error text from the server replaces the general one for too
    // many requests.
    return { ...(response.status === TOO_MANY_REQUESTS && { error: TEXTS.tooMany }), ...(await response.json()) };
  } catch {
    return { error: TEXTS.offline };
  }
}

/**
 * Sends the credential and shows one of three outcomes. A new player is asked for a nickname, and
 * submitName then comes back here with the same credential; a finished sign-in shows the last
 * step; anything else shows an error and leaves the current step open for another try.
 */
async function send(visit: Visit, note: string, fields: object = {}): Promise<void> {
  const button = elById<HTMLButtonElement>('go');
  say(note);
  // Disabling the button does not stop Google's callback or a submit by other means, so both check
  // the busy flag as well.
  visit.busy = button.disabled = true;
  const reply = await post(visit, fields);
  visit.busy = button.disabled = false;

  if (reply.needName) {
    say('');
    setShown(elById('g'), false);
    setShown(elById('f-name'), true);
    elById('name').focus();
  } else if (reply.ok && reply.done) {
    elById('who').textContent = String(asRecord(reply.user).name ?? '');
    setShown(elById('step-google'), false);
    setShown(elById('step-done'), true);
  } else {
    say(String(reply.error || TEXTS.failed), true);
  }
}

function submitName(visit: Visit): void {
  const name = elById<HTMLInputElement>('name').value.trim();
  if (visit.busy) return;
  if (!PLAIN_NICK.test(name)) say(TEXTS.badNick, true);
  else if (!elById<HTMLInputElement>('terms').checked) say(TEXTS.needTerms, true);
  else void send(visit, TEXTS.creating, { name, terms: TERMS_VERSION });
}

/**
 * Runs only after the player has confirmed the code, so Google's script is not requested from here
 * before that.
 */
async function offerGoogle(visit: Visit): Promise<void> {
  const host = elById('g');
  const onCredential = (credential: string) => {
    // A credential that arrives while a request is running is ignored, so it cannot replace the
    // one being sent.
    if (!credential || visit.busy) return;
    visit.credential = credential;
    void send(visit, TEXTS.signingIn);
  };
  receiveGoogleCredentials(onCredential);
  // On the local machine the handler is also reachable as a global, so a credential can be handed
  // in without Google's button.
  if (isLocalHost()) {
    Object.assign(globalThis, { __entrarCred: onCredential });
  }

  setShown(host, true);
  // The script is loaded only if the server's offer came back truthy; a failure of either step
  // ends in the same message.
  const identity = (await googleOffer(visit.server)) && (await loadGoogle());
  if (!identity) return say(TEXTS.noGoogle, true);
  // The button gets the host's width within 220 to 320 pixels: 500 becomes 320 and 180 becomes
  // 220. A host that measures 0 counts as 300.
  drawGoogleButton(identity, host, {
    text: 'continue_with',
    locale: 'pt-BR',
    width: clamp(host.clientWidth || 300, 220, 320),
  });
}

function start(): void {
  const visit = readLink();
  const question = elById('confirm');
  // Without a well-formed challenge there is nothing to tie a sign-in to, so the page stops before
  // it shows a code or connects a button.
  if (!APP_CHALLENGE.test(visit.link.c)) {
    say(TEXTS.badLink, true);
    return;
  }
  elById('code').textContent = appSignInCode(visit.link.c);
  setShown(question, true);
  onClick('same', () => {
    setShown(question, false);
    void offerGoogle(visit);
  });
  // No request has been sent by this point, so the app's challenge stays unused.
  onClick('other', () => {
    setShown(question, false);
    say(TEXTS.notMine);
  });
  elById<HTMLInputElement>('name').placeholder = NICK_HINT;
  onSubmit(elById('f-name'), () => submitName(visit));
}

start();
