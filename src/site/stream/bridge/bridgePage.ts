/**
 * The page that a streamer leaves open during a live. It pairs this computer with the game by a code, and shows at a
 * glance what is still missing. What viewers do is shown here while the page is open, and stored nowhere.
 */
import { elById, onClick, onSubmit, within } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { asRecord } from '@/base/fields';
import { serverNow } from '@/base/serverClock';
import { backEndAddress, linkParameters, localAddress } from '@/site/stream/pageSettings';
import type { StreamEvent, StreamKind } from '@/site/stream/streamProtocol';
import { viewerLabel } from '@/site/stream/streamProtocol';
import { BridgeLink, type LampState } from './BridgeLink';
import { testEvents } from './testEvents';
import { TIKFINITY_URL } from './tikfinityEvents';

/**
 * `shortest` is held against the code without spaces and hyphens; `longest` cuts what a link
 * brings.
 */
const CODE = { shortest: 8, longest: 10 } as const;
/**
 * The live state ends by the clock alone, a minute after the last event, and nothing calls the
 * view then. This timer redraws the banner, so it can lag by up to five seconds.
 */
const REFRESH_MS = 5000;
const MOST_ROWS = 10;

const KIND: Readonly<Record<StreamKind, string>> = {
  gift: 'Presente',
  like: 'Curtidas',
  follow: 'Seguiu',
  share: 'Compart.',
  sub: 'Assinou',
  chat: 'Comentou',
};

/**
 * The first text of each entry replaces the whole class attribute, so it has to repeat `hero`.
 */
const HERO = {
  unpaired: ['hero', 'Falta parear', 'Digite o código que aparece no jogo (Corvena Live, Conectar a live).'],
  joining: ['hero wait', 'Conectando ao Corvena...', 'Se demorar, confira a internet deste computador.'],
  noTool: [
    'hero wait',
    'Pareado. Falta o TikFinity',
    'Abra o TikFinity Desktop neste computador e conecte a sua live nele.',
  ],
  ready: ['hero ok', 'Tudo pronto', 'Pode entrar ao vivo. Use os testes abaixo para conferir.'],
  live: ['hero ok', 'Ao vivo: eventos chegando', 'Deixe esta aba aberta. Os efeitos aparecem na corrida Live.'],
} as const;

interface Row {
  time: string;
  kind: StreamKind;
  text: string;
  isTest: boolean;
  /** Rows of the same key tell the same story, ever further. */
  key: string;
}

const server = backEndAddress();
/**
 * Newest first; `logEv` relies on that when it compares with `rows[0]`.
 */
const rows: Row[] = [];
const testButtons = document.querySelectorAll<HTMLButtonElement>('[data-t]');
/**
 * The functions handed over read `link` themselves, so the view may not be called before this
 * constructor has returned.
 */
const link = new BridgeLink(
  { server, tikfinity: localAddress('tf') ?? TIKFINITY_URL },
  {
    setSt,
    refresh,
    logEv,
    ended: (reason) => say(reason, true),
  },
);

/**
 * The order is the order of the steps: the first one missing decides. With the tool connected but
 * the server away, the answer is `joining`.
 */
function heroOf({ stopped, wsOn, tfOn, isLive }: BridgeLink): keyof typeof HERO {
  if (stopped) return 'unpaired';
  if (!wsOn) return 'joining';
  if (!tfOn) return 'noTool';
  return isLive ? 'live' : 'ready';
}

function hero(): void {
  const [look, title, subtitle] = HERO[heroOf(link)];
  const isOn = link.wsOn;
  elById('hero').className = look;
  setText(elById('hero-title'), title);
  setText(elById('hero-sub'), subtitle);
  elById('step-on').classList.toggle('done', isOn);
  elById('step-tf').classList.toggle('done', link.tfOn);
  elById('step-live').classList.toggle('done', link.isLive);
  // Tests need only the server, so they can be tried while the tool is still closed.
  for (const button of testButtons) button.disabled = !isOn;
  elById<HTMLButtonElement>('disconnect').disabled = link.stopped;
}

function counts(): void {
  setText(elById('counts'), `Eventos enviados: ${link.sent} · ignorados: ${link.ignored}`);
}

function refresh(): void {
  hero();
  counts();
}

/**
 * Redraws the banner as well, because the link changes `wsOn` or `tfOn` just before some of these
 * calls and does not call `refresh` there.
 */
function setSt(row: 'corvena' | 'tikfinity', lamp: LampState, text: string): void {
  const element = elById(`st-${row}`);
  element.className = `st ${lamp}`;
  setText(within(element, 'dd'), text);
  hero();
}

function say(text: string, isError = false): void {
  const message = elById('pair-msg');
  message.classList.toggle('bad', isError);
  setText(message, text);
}

/**
 * A gift without a name shows its number, as in "presente #12", and a count of 1 shows no
 * multiplier.
 */
function extraOf(event: StreamEvent): string {
  if (event.kind === 'like') return ` · +${event.likes.delta}`;
  if (event.kind !== 'gift') return '';
  const { name, id, count } = event.gift;
  return ` · ${name || `presente #${id}`}${count > 1 ? ` x${count}` : ''}`;
}

function logEv(event: StreamEvent): void {
  const { kind, user } = event;
  const key = [kind, user.id, kind === 'gift' ? event.gift.id : ''].join('|');
  // A combo's first gift, with count 1, opens a row, and counts 2 to 5 each replace it, which
  // leaves a single row ending in x5. Only the top row is compared, so another event in between
  // makes the combo open a second row. A row of likes shows the latest delta, not a sum.
  const goesOn = kind === 'like' || (kind === 'gift' && event.gift.count > 1);
  if (goesOn && rows[0]?.key === key) rows.shift();
  rows.unshift({
    time: new Date().toLocaleTimeString('pt-BR', { hour12: false }),
    kind,
    text: viewerLabel(user) + extraOf(event),
    isTest: event.src === 'simulado',
    key,
  });
  // Without the minimum, a short list would be stretched to ten with empty slots.
  rows.length = Math.min(rows.length, MOST_ROWS);
  const line = ({ time, kind, text, isTest }: Row) => html`
    <li class="${isTest ? 'test ' : ''}${kind === 'gift' ? 'gift' : ''}">
      <time>${time}</time><b>${KIND[kind]}</b><span>${text}${isTest && ' (simulado)'}</span>
    </li>`;
  setHtml(elById('log'), html`${rows.map(line)}`);
}

async function pair(): Promise<void> {
  const field = elById<HTMLInputElement>('code');
  const button = elById<HTMLButtonElement>('connect');
  const code = field.value.trim();
  // "ABCD-1234" counts as 8 here, but the code goes to the server as typed, hyphen included.
  if (code.replace(/[\s-]/g, '').length < CODE.shortest) {
    say('O código tem 8 letras e números.', true);
    return;
  }
  button.disabled = true;
  say('Conferindo o código...');
  try {
    const response = await fetch(`${server}/api/streamer/pair`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ code }),
    });
    // The body's `ok` decides, not the HTTP status. A reply that is not JSON throws, and so ends
    // in the catch below.
    const { ok, sid, token, error } = asRecord(await response.json());
    if (ok === true) {
      field.value = '';
      say('Pareado. Deixe esta aba aberta durante a live.');
      // Drops an earlier pairing first, and stores the new one for a reload of the tab.
      link.start(String(sid), String(token));
    } else say(String(error || 'Não deu para conectar.'), true);
  } catch {
    say('Sem conexão com o servidor do Corvena.', true);
  }
  button.disabled = false;
}

/** The game's link brings the code along. It leaves the address bar and the history before anything else happens. */
function takeCodeOfLink(): void {
  const code = linkParameters().get('c');
  if (code === null) return;
  // Replacing the entry fires no `hashchange`, so this does not call itself again.
  history.replaceState(null, '', location.pathname + location.search);
  elById<HTMLInputElement>('code').value = code.replace(/[^a-z0-9]/gi, '').slice(0, CODE.longest);
  // Unlike `submit()`, this runs the submit handler, which therefore has to be registered before
  // the first call below.
  elById<HTMLFormElement>('pair').requestSubmit();
}

/**
 * `push` also marks the moment of the last event, so with both connections on, a test turns the
 * banner to live for a minute.
 */
function sendTest(button: HTMLButtonElement): void {
  for (const event of testEvents(button.dataset.t ?? '', serverNow())) link.push(event);
  const label = button.querySelector('b')?.textContent;
  setText(elById('test-msg'), `Teste enviado: ${label} (aparece no jogo como simulado).`);
}

onSubmit(elById('pair'), () => pair());
onClick('disconnect', () => link.stop('Desconectado. Gere um código novo no jogo para conectar de novo.'));
takeCodeOfLink();
// A link opened in a tab that already shows this page changes only the fragment and loads nothing
// anew.
addEventListener('hashchange', takeCodeOfLink);
for (const button of testButtons) button.addEventListener('click', () => sendTest(button));
setInterval(hero, REFRESH_MS);
hero();
// Comes after the link's code on purpose: the old pairing runs while that code is being checked,
// and is replaced only if the server accepts it.
link.restore();
