/*
 * Opens three browser pages on the studio's server, gives each its own `VoiceChat`, and logs what
 * each step measures. The chats signal to one another through `carry`, which runs in this process
 * and passes the data to `hear` in the other pages. The steps run strictly in turn and build on
 * each other: places, mute and permission stay as the step before left them. A step that throws is
 * logged as FAILED and the next one still runs.
 */
import { withStudio } from './scripts/browser/studio';
const t0 = Date.now();
const log = (...what: unknown[]) => console.log(((Date.now() - t0) / 1000).toFixed(0) + 's', ...what);
await withStudio(async (studio) => {
  const step = async (name: string, work: () => Promise<unknown>) => {
    try { log('ok', name, JSON.stringify((await work()) ?? '')); } catch (error) { log('FAILED', name, String(error).slice(0, 500)); }
  };
  const pages: any[] = [];
  const open = async (id: number, mic: boolean) => {
    // Permissions belong to a context, so one for each page lets caio go without a microphone
    // while ana and beto have theirs.
    const context = await studio.browser.newContext({ locale: 'pt-BR' });
    if (mic) await context.grantPermissions(['microphone'], { origin: studio.url });
    const page = await context.newPage();
    page.setDefaultTimeout(90000);
    page.on('pageerror', (e) => log(id, 'error', e.message));
    // Functions given to `evaluate` travel as source text, and a `__name` call in that text needs
    // a global to find in the page. This one hands the function back unchanged.
    await page.addInitScript('globalThis.__name = (fn) => fn');
    // Answered here but under the studio's origin, so the imports from `location.origin` and the
    // microphone grant both apply to the page.
    await page.route('**/blank', (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html><body>voz</body>' }));
    await page.exposeFunction('carry', (to: number | 'all', data: unknown) => {
      // `pages` is read at each call, so pages that open later are reached too. The sender is
      // skipped even for 'all', and a failed delivery is dropped without stopping the others.
      for (const other of pages) if (other && other.id !== id && (to === 'all' || to === other.id)) void other.page.evaluate(([from, data]: any) => (window as any).hear?.(from, data), [id, data]).catch(() => {});
    });
    await page.goto(studio.url + '/blank');
    // Browsers may hold back audio until the user has acted on the page, so the click comes before
    // `resume`.
    await page.mouse.click(50, 50);
    await page.evaluate(async (id) => {
      const { VoiceChat } = await import(`${location.origin}/src/group/voice/VoiceChat.ts`);
      const { readVoiceSignal } = await import(`${location.origin}/src/group/voice/voiceSignals.ts`);
      const w = window as any;
      const ctx = new AudioContext(); await ctx.resume();
      w.at = { x: 0, z: 3 }; w.statuses = [];
      w.chat = new VoiceChat({
        settings: { voiceVolume: 0.8, voiceDenoise: 'normal' }, send: (to: any, data: any) => void w.carry(to, data),
        context: () => ctx, echo: () => null, fetchIce: async () => [], placeOf: () => w.at, volumeOf: () => 1,
        isBlocked: () => false, isElsewhere: () => false, onMicIssue() {}, onStatus: (s: string) => w.statuses.push(s),
      });
      w.hear = (from: number, data: unknown) => { const s = readVoiceSignal(data); if (s) w.chat.receive(from, s); };
      setInterval(() => w.chat.update(), 16);
    }, id);
    // Listed once its chat exists, so `carry` does not call a page that cannot hear yet. The order
    // of entries may vary, since lookups go by id.
    const entry = { id, page }; pages.push(entry); log('page', id);
    return entry;
  };
  const [ana, beto, caio] = await Promise.all([open(1, true), open(2, true), open(3, false)]);
  // Gives the loudest RMS among windows of 2048 samples, read about every 15 ms: a steady sine of
  // amplitude 0.5 gives about 0.354. A peer without a player gives 'parked'.
  const heard = ({ page }: any, id: number, ms = 2600) => page.evaluate(async ({ id, ms }: any) => {
    const player = (window as any).chat.peers.find((peer: any) => peer.id === id)?.sound.player;
    if (!player) return 'parked';
    const an = player.gain.context.createAnalyser(); an.fftSize = 2048; player.gain.connect(an);
    const buf = new Float32Array(2048); let rms = 0;
    for (const end = performance.now() + ms; performance.now() < end; await new Promise((r) => setTimeout(r, 15))) {
      an.getFloatTimeDomainData(buf); rms = Math.max(rms, Math.sqrt(buf.reduce((sum: number, s: number) => sum + s * s, 0) / 2048));
    }
    // Names the analyser, because a bare `disconnect()` would also cut the player off from its
    // other outputs.
    player.gain.disconnect(an);
    return { rms: +rms.toFixed(4), gain: +player.gain.gain.value.toFixed(3) };
  }, { id, ms });
  const join = ({ id, page }: any, talk: boolean) => page.evaluate(([id, talk]: any) => (window as any).chat.join(id, { hear: true, talk, waitMic: talk }), [id, talk]);
  await step('all join at once, caio without permission', () => Promise.all([join(ana, true), join(beto, true), join(caio, true)]));
  await step('one connection a pair', async () => {
    // Three people make three pairs, so each page must hold exactly two peers.
    await Promise.all([ana, beto, caio].map(({ page }: any) => page.waitForFunction(() => { const p = (window as any).chat.peers; return p.length === 2 && p.every((x: any) => x.wasConnected); })));
    return Promise.all([ana, beto, caio].map(({ page }: any) => page.evaluate(() => [(window as any).statuses, (window as any).chat.talking, (window as any).chat.hearing, (window as any).chat.peers.map((p: any) => [p.id, p.line?.currentDirection])])));
  });
  const place = (z: number) => Promise.all([ana, beto, caio].map(({ page }: any) => page.evaluate((z: number) => { (window as any).at = { x: 0, z }; }, z)));
  await step('caio, refused, hears beto', () => heard(caio, 2));
  await step('fall-off', async () => {
    const rows = [];
    // The 900 ms let the gain follow the new place before sampling. With 2600 ms of listening,
    // nine rows take at least 31.5 seconds.
    for (const z of [5, 12, 50, 86, 120, 150, 165, 175, 190]) { await place(z); await ana.page.waitForTimeout(900); rows.push([z, await heard(ana, 2)]); }
    return rows;
  });
  // Comes back from z 190, so that the steps below measure voices near by.
  await place(4);
  await step('muted, and back', async () => {
    const mute = (on: boolean) => beto.page.evaluate((on: boolean) => (window as any).chat.setMuted(on), on);
    await ana.page.waitForTimeout(900);
    const before = await heard(ana, 2); await mute(true); await ana.page.waitForTimeout(700);
    const muted = await heard(ana, 2); await mute(false); await ana.page.waitForTimeout(1500);
    return [before, muted, await heard(ana, 2)];
  });
  await step('caio may speak after all', async () => {
    await caio.page.context().grantPermissions(['microphone'], { origin: studio.url });
    const talks = await caio.page.evaluate(() => (window as any).chat.setTalk(true));
    await ana.page.waitForTimeout(2500);
    return [talks, await heard(ana, 3)];
  });
  await step('beto rejoins', async () => {
    await join(beto, true);
    await ana.page.waitForFunction(() => { const p = (window as any).chat.peers; return p.length === 2 && p.every((x: any) => x.wasConnected); });
    await ana.page.waitForTimeout(2000);
    return [await heard(ana, 2), await Promise.all([ana, beto, caio].map(({ page }: any) => page.evaluate(() => (window as any).chat.peers.map((p: any) => [p.id, p.pc.connectionState]))))];
  });
});
// Failures show in the log and not in the exit code.
process.exit(0);
