// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { wordsOf } from '../../../tests/support/game/pageWords';
import { CLOSE_CODES, type OverlayAlert, type OverlayState } from './streamProtocol';

/**
 * Runs the bridge, the overlay and the TikTok return page as whole pages: a test loads the real
 * HTML body, imports the page's module anew and plays the far ends through a fake WebSocket and a
 * stubbed fetch. Sockets that a page opens gather in FakeSocket.all, where server and tool find
 * the latest of their kind. The clock is faked as well, so retries, batches and timed displays
 * happen only when a test advances it.
 */
const SID = '0123456789abcdef';

/** The far end of a page's socket. */
class FakeSocket {
  /**
   * The stub hides the constants of the real WebSocket, so this one has to be given again.
   */
  static readonly OPEN = 1;
  static all: FakeSocket[] = [];
  readonly sent: { t: string; list?: unknown[] }[] = [];
  closed = false;
  onopen = () => {};
  onmessage = (_: { data: string }) => {};
  onclose = (_: { code: number }) => {};

  constructor(readonly url: string) {
    FakeSocket.all.push(this);
  }

  send(text: string) {
    // Pings are left out, so that a comparison of all sent frames does not depend on how much time
    // has passed.
    if (!text.includes('"ping"')) this.sent.push(JSON.parse(text));
  }

  /**
   * Only notes the call. A test that wants the page to learn of a loss calls onclose itself.
   */
  close() {
    this.closed = true;
  }

  hear(frame: object | string) {
    this.onmessage({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) });
  }

  /**
   * Opens the line and at once answers with "ok", which is what a page takes as being accepted.
   */
  accept(now: unknown = Date.now()) {
    this.onopen();
    this.hear({ t: 'ok', now });
  }
}

const socketsTo = (part: string) => FakeSocket.all.filter(({ url }) => url.includes(part));
/**
 * After a reconnect the earlier sockets are still in the list, so the last one is the live one.
 */
const server = () => socketsTo('/streamer').at(-1) as FakeSocket;
const tool = () => socketsTo(':21213').at(-1) as FakeSocket;

async function openPage(name: 'index' | 'overlay' | 'tiktok', address: string) {
  // The split gives what stands before, inside and after the body, hence [1]. It works only while
  // the body tag has no attributes, and the path needs the project's root as working directory.
  document.body.innerHTML = readFileSync(`ponte/${name}.html`, 'utf8').split(/<\/?body>/)[1];
  // Has to come before the import, because the overlay reads its link while its module loads.
  window.history.replaceState(null, '', address);
  // A page does its work when it is imported. Without the reset a second openPage would get the
  // cached module, and nothing would run.
  vi.resetModules();
  if (name === 'index') await import('./bridge/bridgePage');
  else if (name === 'overlay') await import('./overlay/overlayPage');
  else await import('./tiktokReturnPage');
}

beforeEach(() => {
  vi.useFakeTimers();
  FakeSocket.all = [];
  vi.stubGlobal('WebSocket', FakeSocket);
  vi.stubGlobal('fetch', vi.fn());
  sessionStorage.clear();
  localStorage.clear();
  // Puts the address back to this origin, which the tests compare location.href with.
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL('http://localhost/');
});

const answer = (body: object) => vi.mocked(fetch).mockResolvedValue({ json: async () => body } as Response);
const lastBody = () => JSON.parse(String(vi.mocked(fetch).mock.lastCall?.[1]?.body));

/**
 * The answer must be set before the page opens, as the code in the link starts the pairing by
 * itself. Advancing by 0 ms lets the pending promises settle, so that the socket exists when
 * server() looks for it.
 */
async function pairedBridge() {
  answer({ ok: true, sid: SID, token: 'secret' });
  await openPage('index', '/ponte/#c=ab-cd-23-45');
  await vi.advanceTimersByTimeAsync(0);
  return server();
}

const gift = (id: number) => ({ event: 'gift', data: { userId: 'u', giftId: 5, msgId: id } });

test('a link pairs the bridge, and leaves its code nowhere', async () => {
  const socket = await pairedBridge();
  expect(location.href).toBe('http://localhost/ponte/');
  // The hyphens of the link's code are gone by the time it is sent.
  expect(lastBody()).toEqual({ code: 'abcd2345' });
  expect(document.querySelector<HTMLButtonElement>('[data-t]')?.disabled).toBe(true);
  socket.accept();
  // The order counts: "hello" comes first, and only then whether the tool is connected.
  expect(socket.sent).toEqual([
    { t: 'hello', role: 'bridge', token: 'secret' },
    { t: 'tf', on: false },
  ]);
  expect(wordsOf('hero-title')).toBe('Pareado. Falta o TikFinity');
  expect(document.querySelector<HTMLButtonElement>('[data-t]')?.disabled).toBe(false);
});

test('events wait for the server and leave by twenties, the newest two hundred of them', async () => {
  const socket = await pairedBridge();
  tool().onopen();
  // Nothing can leave before the server accepts, so the 45 wait and then go as 20, 20 and 5. The
  // "roomUser" below is the one ignored event.
  for (let id = 0; id < 45; id++) tool().hear(gift(id));
  tool().hear({ event: 'roomUser', data: { userId: 'u' } });
  vi.advanceTimersByTime(1000);
  socket.accept();
  expect(socket.sent.filter(({ t }) => t === 'ev').map(({ list }) => list?.length)).toEqual([20, 20, 5]);
  expect(wordsOf('counts')).toBe('Eventos enviados: 45 · ignorados: 1');

  socket.onclose({ code: 1006 });
  // Of these 250 the newest 200 are kept. The 50 that fall out join the one ignored before, which
  // makes 51.
  for (let id = 100; id < 350; id++) tool().hear(gift(id));
  vi.advanceTimersByTime(2000);
  server().accept();
  // The first 45 may have gone out on a line that was dead already.
  expect(server().sent.flatMap(({ list = [] }) => list)).toHaveLength(245);
  // The 45 were sent twice but count once: 45 + 200 = 245.
  expect(wordsOf('counts')).toBe('Eventos enviados: 245 · ignorados: 51');
  vi.advanceTimersByTime(65_000);
  expect(wordsOf('hero-title')).toBe('Tudo pronto');
});

test('a lost bridge comes back after 2, 4, 8, 15 and 15 seconds, and begins anew once it was accepted', async () => {
  await pairedBridge();
  // Loses the current socket and counts whole seconds until a new one is opened.
  const waitS = () => {
    const before = socketsTo('/streamer').length;
    server().onclose({ code: 1006 });
    let seconds = 0;
    while (socketsTo('/streamer').length === before) {
      vi.advanceTimersByTime(1000);
      seconds++;
    }
    return seconds;
  };
  expect([waitS(), waitS(), waitS(), waitS(), waitS()]).toEqual([2, 4, 8, 15, 15]);
  server().accept();
  expect(waitS()).toBe(2);
});

test('a bridge that is sent away stays away, and a reload keeps one that is not', async () => {
  const socket = await pairedBridge();
  socket.accept();
  // No code in the address this time, so the page can only go on from what the first visit stored.
  await openPage('index', '/ponte/');
  expect(server()).not.toBe(socket);
  server().accept();
  const old = tool();
  server().onclose({ code: CLOSE_CODES.replaced });
  expect(wordsOf('pair-msg')).toBe('Outra ponte conectou nesta sessão. Gere um código novo no jogo.');
  expect(old.closed).toBe(true);
  // From here on no further socket may appear: not with time, not after a reload, and not from the
  // stored session below.
  const sockets = FakeSocket.all.length;
  vi.advanceTimersByTime(60_000);
  await openPage('index', '/ponte/');
  // In capitals the id no longer fits SESSION_ID.
  sessionStorage.setItem('corvena.ponte', JSON.stringify({ sid: SID.toUpperCase(), token: 'secret' }));
  await openPage('index', '/ponte/');
  expect(FakeSocket.all).toHaveLength(sockets);
});

test('a second pairing closes the sockets of the first', async () => {
  const first = [await pairedBridge(), tool()];
  elById<HTMLInputElement>('code').value = 'WXYZ-2345';
  elById<HTMLFormElement>('pair').requestSubmit();
  await vi.advanceTimersByTimeAsync(0);
  // A typed code is sent with its hyphen and capitals as they are.
  expect(lastBody()).toEqual({ code: 'WXYZ-2345' });
  expect(first.map(({ closed }) => closed)).toEqual([true, true]);
  expect([server(), tool()].map(({ closed }) => closed)).toEqual([false, false]);

  const calls = vi.mocked(fetch).mock.calls.length;
  // Six letters and digits instead of eight: the page refuses it by itself, without a request.
  elById<HTMLInputElement>('code').value = 'abc 123';
  elById<HTMLFormElement>('pair').requestSubmit();
  expect(wordsOf('pair-msg')).toBe('O código tem 8 letras e números.');
  expect(fetch).toHaveBeenCalledTimes(calls);
});

test('the test of a streak is one row, and names are plain text', async () => {
  const socket = await pairedBridge();
  socket.accept();
  document.querySelector<HTMLButtonElement>('[data-t="combo"]')?.click();
  expect(elById('log').children).toHaveLength(1);
  expect(wordsOf('log')).toMatch(/Presente\s?@teste.ponte · Presente de teste B x5 \(simulado\)$/);
  tool().hear({ event: 'follow', data: { userId: 'u', nickname: '<img src=x>' } });
  expect(elById('log').querySelector('img')).toBeNull();
  expect(wordsOf('log')).toContain('<img src=x>');
});

const alert = (k: number, fields: Partial<OverlayAlert> = {}): OverlayAlert => ({
  k,
  key: 'fogos',
  a: '#f3c552',
  b: 'red',
  who: `v${k}`,
  what: '',
  badge: '',
  tier: 0,
  big: false,
  ...fields,
});

/**
 * The function it returns looks up server() at each call, so it always speaks to the latest
 * socket.
 */
async function openOverlay(more = '') {
  await openPage('overlay', `/ponte/overlay.html#s=${SID}&k=key${more}`);
  server().accept();
  return (d: OverlayState) => server().hear({ t: 'ov', d });
}

const shownAlert = () => elById('alerts').querySelector('b')?.textContent;

test('an overlay shows each new alert once, and none from before it came', async () => {
  const draw = await openOverlay();
  // The first picture only sets the mark: 1 to 3 count as seen, so of the next four just 4 and 5
  // are new.
  draw({ alerts: [1, 2, 3].map((k) => alert(k)) });
  expect(shownAlert()).toBeUndefined();
  draw({ alerts: [2, 3, 4, 5].map((k) => alert(k, { who: `<i>${k}` })) });
  expect(shownAlert()).toBe('<i>4');
  // Enough for one alert at full length, which by the figures further down takes 4200 + 380 + 150
  // = 4730 ms.
  vi.advanceTimersByTime(4800);
  expect(shownAlert()).toBe('<i>5');
  vi.advanceTimersByTime(4800);
  draw({ alerts: [4, 5].map((k) => alert(k)) });
  expect(shownAlert()).toBeUndefined();

  // It has no rival, so it comes back, and what it missed is old.
  server().onclose({ code: CLOSE_CODES.replaced });
  vi.advanceTimersByTime(2000);
  server().accept();
  // The first picture after a return sets the mark again, so even 9, which was never shown, stays
  // away.
  server().hear({ t: 'ov', d: { alerts: [alert(1), alert(9)] } });
  expect(shownAlert()).toBeUndefined();

  // Of ten at once the last six remain, and hurry.
  server().hear({ t: 'ov', d: { alerts: Array.from({ length: 10 }, (_, i) => alert(10 + i)) } });
  // The ten are numbered 10 to 19, so the last six begin at 14.
  expect(shownAlert()).toBe('v14');
  // In a hurry an alert stands for 4200 * 0.45 = 1890 ms; with 380 and 150 the next one is up
  // after 2420.
  vi.advanceTimersByTime(4200 * 0.45 + 380 + 150);
  expect(shownAlert()).toBe('v15');

  server().onclose({ code: CLOSE_CODES.ended });
  vi.advanceTimersByTime(60_000);
  expect(wordsOf('status')).toBe('Overlay desligado (sessão encerrada ou link trocado).');
  // The first socket and the one after "replaced". "ended" brings no third.
  expect(socketsTo('/streamer')).toHaveLength(2);
});

test('goal, top list and streak follow the picture, and odd values have defaults', async () => {
  const draw = await openOverlay();
  const goal = { id: 'f', name: 'Festival', have: 1500, need: 2000, phase: 'build', dur: 20 };
  draw({ goal, top: [{ label: 'Ana', n: 1234 }], streak: { who: 'Bia', n: 5, tier: 2 }, alerts: [] });
  expect([wordsOf('goal-mark'), wordsOf('goal-caption')]).toEqual(['75%', '1.500 de 2.000 · faltam 500']);
  expect([wordsOf('top-list'), wordsOf('streak')]).toEqual(['Ana1.234', 'Biax5ACELEROU']);
  vi.advanceTimersByTime(5000);
  // 1600 of 2000 is exactly 0.8, the share from which the goal is near. The streak is the same as
  // before, so its time must not start again.
  draw({ goal: { ...goal, have: 1600 }, streak: { who: 'Bia', n: 5, tier: 2 } });
  expect(elById('goal').className).toContain('near');
  // 5000 + 1100 ms is just past the 6000 that a streak stands, counted from its first picture.
  vi.advanceTimersByTime(1100);
  expect(elById('streak').className).toContain('hidden');
  draw({ goal: { ...goal, phase: 'live' }, paused: true });
  expect([wordsOf('goal-mark'), elById('paused').className]).toEqual(['AGORA!', '']);

  // Every field is odd here: a key that plain objects inherit, a colour with more text behind it,
  // no second colour, a tier above 6 and no name.
  server().hear({ t: 'ov', d: { alerts: [{ k: 1, key: 'constructor', a: 'red;x', tier: 99, who: null }] } });
  const card = elById('alerts').firstElementChild;
  expect(card?.getAttribute('style')).toBe('--a: #8b3dff; --b: #3dc8ff');
  expect(card?.className).toContain('tier-6');
  expect(card?.querySelector('svg path')).not.toBeNull();
});

test('a streamer may show single parts, and place them without a session', async () => {
  const draw = await openOverlay('&p=a');
  // Its empty alert list sets the mark, so that alert 1 in the next picture is new.
  draw({ top: [{ label: 'Ana', n: 1 }], streak: { who: 'Ana', n: 3, tier: 1 }, alerts: [] });
  draw({ top: [{ label: 'Ana', n: 1 }], alerts: [alert(1)] });
  expect(shownAlert()).toBe('v1');
  expect(['top', 'streak', 'goal'].map((id) => elById(id).className)).toEqual(Array(3).fill('hidden'));

  FakeSocket.all = [];
  await openPage('overlay', '/ponte/overlay.html#demo=1');
  // The first tick comes at once, so seven intervals make eight ticks and take in the goal's alert
  // at the seventh.
  vi.advanceTimersByTime(7 * 3200);
  expect(elById('top-list').children).toHaveLength(5);
  await openPage('overlay', '/ponte/overlay.html');
  expect(wordsOf('status')).toMatch(/^Link do overlay incompleto/);
  // Neither the demo nor the link without a session has opened a socket.
  expect(FakeSocket.all).toEqual([]);
});

test('the return page tells what came of the check, and its address keeps nothing', async () => {
  const visit = async (query: string) => {
    await openPage('tiktok', `/ponte/tiktok.html${query}`);
    // Checked on each visit, so the query has to go whatever the outcome is.
    expect(location.href).toBe('http://localhost/ponte/tiktok.html');
    return wordsOf('status');
  };
  // Nobody is signed in yet, as beforeEach has emptied localStorage.
  expect(await visit('?code=a&state=b')).toMatch(/^Entre na sua conta/);
  localStorage.setItem('tavexo.token', 'session');
  expect(await visit('?code=a&state=b&error=denied')).toMatch(/^A autorização não foi concluída/);
  // Neither a missing session nor a refusal may cost a request.
  expect(fetch).not.toHaveBeenCalled();

  answer({ ok: true, granted: true, followers: 12345, min: 1000 });
  expect(await visit(`?code=${'c'.repeat(600)}&state=${'s'.repeat(80)}`)).toMatch(
    /^Verificado: 12\.345 seguidores\. O/,
  );
  // Overlong values are cut before they are sent: 600 to 500, and 80 to 64.
  expect([lastBody().code.length, lastBody().state.length]).toEqual([500, 64]);
  answer({ ok: true, granted: false, followers: null, min: 1000 });
  expect(await visit('?code=a&state=b')).toBe(
    'Verificado: o TikTok não informou os seguidores. A liberação automática pede pelo menos 1.000; a equipe ainda pode liberar à mão.',
  );
  vi.mocked(fetch).mockRejectedValue(new TypeError());
  expect(await visit('?code=a&state=b')).toMatch(/^Sem conexão/);
});
