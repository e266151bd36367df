import { openPlayer, type Player } from './scripts/browser/vr-player';
import { withStudio } from './scripts/browser/studio';
import { makeFriends } from './server/social/friends/friendships';

const t0 = Date.now();
const log = (...what: unknown[]) => console.log(((Date.now() - t0) / 1000).toFixed(0) + 's', ...what);
await withStudio(async (studio) => {
  const { backEnd } = studio;
  const step = async (name: string, work: () => Promise<unknown>) => {
    try { log('ok', name, JSON.stringify((await work()) ?? '')); } catch (error) { log('FAILED', name, String(error).slice(0, 400)); }
  };
  const open = async (account: string, mic: boolean, size = {}) => {
    const player = await openPlayer(studio, { account, ...size });
    if (mic) await player.page.context().grantPermissions(['microphone'], { origin: studio.url });
    player.page.setDefaultTimeout(45000);
    return player;
  };
  const [ana, beto, caio] = await Promise.all([open('Ana', true), open('Beto', true), open('Caio', true, { width: 844, height: 390, touch: true })]);
  log('open');
  const all = [ana, beto, caio];
  const idOf = (name: string) => backEnd.backEnd.store.column<number>`SELECT id FROM accounts WHERE name = ${name}`[0];
  for (const [a, b] of [['Ana', 'Beto'], ['Ana', 'Caio'], ['Beto', 'Caio']]) makeFriends(backEnd.backEnd, idOf(a), idOf(b));
  const free = ({ page }: Player) => page.evaluate(async () => {
    const { enterFree } = await import(`${location.origin}/src/online/queue/queueEntry.ts`);
    enterFree(window.game);
  });
  const matchId = ({ page }: Player) => page.evaluate(() => window.game.online.match?.id ?? -1);
  /** The loudest 1/47 s of so many ms that leaves the voice for the speakers, and the gain. */
  const heard = ({ page }: Player, id: number, chat: 'room' | 'party', ms = 2600) => page.evaluate(async ({ id, chat, ms }) => {
    const inst: any = window.game.voice[chat].inst;
    const player = inst?.peers.find((peer: any) => peer.id === id)?.sound.player;
    if (!player) return { rms: 0, gain: null };
    const an = player.gain.context.createAnalyser(); an.fftSize = 1024; player.gain.connect(an);
    const buf = new Float32Array(1024); let rms = 0;
    for (const end = performance.now() + ms; performance.now() < end; ) {
      an.getFloatTimeDomainData(buf);
      rms = Math.max(rms, Math.sqrt(buf.reduce((sum, s) => sum + s * s, 0) / 1024));
      await new Promise((r) => setTimeout(r, 15));
    }
    player.gain.disconnect(an);
    return { rms: +rms.toFixed(4), gain: +player.gain.gain.value.toFixed(3) };
  }, { id, chat, ms });

  if (!process.argv.includes('party')) {
  await step('all three in one free room', async () => {
    await Promise.all(all.map(free));
    await Promise.all(all.map(({ page }) => page.waitForFunction(() => window.game.state === 'running')));
    return Promise.all(all.map(({ page }) => page.evaluate(() => [window.game.online.match?.room, window.game.online.match?.id, window.game.voice.room.inst?.live])));
  });
  const ids = await Promise.all(all.map(matchId));
  await step('beto and ana open their microphones', async () => {
    await beto.press('#btn-mic'); await ana.press('#btn-mic');
    await Promise.all([ana, beto].map(({ page }) => page.waitForFunction(() => window.game.voice.room.inst?.talking)));
  });
  await step('caio is refused', async () => {
    await caio.press('#btn-mic');
    await caio.page.waitForTimeout(2500);
    await caio.shot('shots/vr-refused.png');
    return caio.page.evaluate(() => ({ talking: window.game.voice.room.inst?.talking, hearing: window.game.voice.room.inst?.hearing, toast: document.querySelector('#toast, .toast')?.textContent }));
  });
  await step('one connection a pair', async () => {
    await Promise.all([ana, beto, caio].map(({ page }) => page.waitForFunction(() => { const p = (window.game.voice.room.inst as any)?.peers; return p.length === 2 && p.every((x: any) => x.wasConnected); })));
    return Promise.all(all.map(({ page }) => page.evaluate(() => (window.game.voice.room.inst as any).peers.map((p: any) => [p.id, p.pc.connectionState, p.line?.currentDirection]))));
  });
  await step('real places as the voice sees them', () => Promise.all([ana, caio].map(({ page }) => page.evaluate((id) => { const h = (window.game.voice.room.inst as any).host; const at = h.placeOf(id); return at && { ...at }; }, ids[1]))));
  await step('fall-off of beto at ana', async () => {
    const rows: unknown[] = [];
    for (const z of [5, 12, 60, 110, 150, 165, 200]) {
      await ana.page.evaluate((z) => { const host = (window.game.voice.room.inst as any).host; host.placeOf = () => ({ x: 0, z }); }, z);
      await beto.page.evaluate((z) => { const host = (window.game.voice.room.inst as any).host; host.placeOf = () => ({ x: 0, z }); }, z);
      await ana.page.waitForTimeout(700);
      rows.push([z, await heard(ana, ids[1], 'room')]);
    }
    return rows;
  });
  const near = (player: Player) => player.page.evaluate(() => { (window.game.voice.room.inst as any).host.placeOf = () => ({ x: 4, z: 3 }); });
  await Promise.all(all.map(near));
  await step('muted beto', async () => {
    await beto.press('#btn-mic'); await ana.page.waitForTimeout(1200);
    const muted = await heard(ana, ids[1], 'room');
    await beto.press('#btn-mic'); await ana.page.waitForTimeout(1200);
    return [muted, await heard(ana, ids[1], 'room'), 'caio hears', await heard(caio, ids[1], 'room')];
  });
  await step('caio lets the microphone through', async () => {
    await caio.page.context().grantPermissions(['microphone'], { origin: studio.url });
    await caio.page.waitForFunction(() => window.game.voice.room.inst?.talking, null, { timeout: 15000 });
    await ana.page.waitForTimeout(3000);
    return heard(ana, ids[2], 'room');
  });
  await step('pause list', async () => {
    await ana.page.keyboard.press('Escape');
    await ana.page.waitForSelector('#pause-voice:not(.hidden)');
    await ana.shot('shots/vr-pause.png');
    await ana.press(`#pv-room-${ids[1]}`);
    await ana.page.waitForTimeout(700);
    return [await heard(ana, ids[1], 'room', 300), await ana.page.evaluate(() => document.querySelector('#pv-list')?.textContent?.replace(/\s+/g, ' '))];
  });
  await step('back to the menu', async () => {
    await Promise.all(all.map(({ page }) => page.evaluate(() => window.game.commands.toMenu())));
    await ana.page.waitForTimeout(1500);
    return Promise.all(all.map(({ page }) => page.evaluate(() => [window.game.state, window.game.voice.room.inst?.live])));
  });
  } else await caio.page.context().grantPermissions(['microphone'], { origin: studio.url });

  await step('ana invites beto, who accepts', async () => {
    await ana.press('#btn-squad');
    await ana.page.waitForSelector('#sq-main', { state: 'visible' });
    await ana.page.evaluate(() => void window.game.screens.partyInvites.ui.invite('Beto'));
    await beto.page.waitForSelector('.pt-invite:not(.hidden)');
    await beto.shot('shots/vr-invited.png');
    await beto.press('.pt-invite button[value=yes]');
    await beto.page.waitForFunction(() => window.game.party.online.length === 2);
  });
  await step('caio asks to be let in', async () => {
    await caio.page.evaluate(() => void window.game.screens.partyInvites.ui.ask('Ana'));
    await ana.page.waitForSelector('.pt-invite:not(.hidden)');
    await ana.press('.pt-invite button[value=yes]');
    await Promise.all(all.map(({ page }) => page.waitForFunction(() => window.game.party.online.length === 3)));
  });
  const me = ({ page }: Player) => page.evaluate(() => window.game.party.state?.me ?? -1);
  await step('the squad talks', async () => {
    await Promise.all(all.map(({ page }) => page.waitForFunction(() => window.game.voice.party.inst?.live)));
    await Promise.all(all.map(({ page }) => page.waitForSelector('[data-sq="mic"]', { state: 'visible' })));
    await ana.press('[data-sq="mic"]');
    await ana.page.waitForFunction(() => window.game.voice.party.inst?.talking);
    const id = await me(ana);
    await beto.page.waitForFunction((id) => window.game.voice.party.inst?.hasVoice(id), id);
    await beto.page.waitForTimeout(2500);
    const [b, c] = [await heard(beto, id, 'party'), await heard(caio, id, 'party')];
    await beto.shot('shots/vr-squad.png'); await caio.shot('shots/vr-squad-844.png');
    await beto.press(`[data-sq="mute"][data-id="${id}"]`);
    await beto.page.waitForTimeout(600);
    const cut = await heard(beto, id, 'party', 1300);
    await beto.shot('shots/vr-squad-cut.png');
    await beto.press(`[data-sq="mute"][data-id="${id}"]`);
    await ana.press('[data-sq="mic"]');
    await beto.page.waitForTimeout(600);
    const muted = await heard(beto, id, 'party', 1300);
    await ana.press('[data-sq="mic"]');
    return { b, c, cut, muted };
  });
  await step('ready, and to free roam together', async () => {
    await ana.page.evaluate(async () => {
      const { send } = await import(`${location.origin}/src/group/party/partyLink.ts`);
      (window as any).partySend = (frame: unknown) => send(window.game.party, frame);
    });
    await beto.press('#sq-main'); await caio.press('#sq-main');
    await ana.page.waitForFunction(() => window.game.party.state?.members.every((m) => m.lead || m.ready));
    await ana.page.evaluate(() => (window as any).partySend({ t: 'start', mode: 'free' }));
    await Promise.all(all.map(({ page }) => page.waitForFunction(() => window.game.state === 'running')));
    await ana.page.waitForTimeout(2500);
    return Promise.all(all.map(({ page }) => page.evaluate(() => [window.game.online.match?.room, window.game.voice.party.inst?.live, (window.game.voice.room.inst as any)?.peers.length])));
  });
  await step('heard through the party on the road', async () => heard(beto, await me(ana), 'party'));
  await step('home again', async () => {
    await Promise.all(all.map(({ page }) => page.evaluate(() => window.game.commands.toMenu())));
    await Promise.all(all.map(({ page }) => page.waitForFunction(() => window.game.state === 'menu')));
    await ana.page.waitForTimeout(2000);
  });
  await step('a reload keeps the seat', async () => {
    await beto.visit();
    await beto.page.waitForFunction(() => window.game.party.online.length === 3);
  });
  await step('the leader removes caio', async () => {
    await ana.page.evaluate((id) => (window as any).partySend({ t: 'kick', id }), await me(caio));
    await caio.page.waitForFunction(() => !window.game.party.inParty);
    await caio.page.waitForTimeout(1500);
    await caio.shot('shots/vr-kicked.png');
    return caio.page.evaluate(() => [window.game.voice.party.inst?.live, window.game.party.wantOpen, sessionStorage.getItem('corvena.party')]);
  });
  await step('the back end restarts', async () => {
    const { parties } = backEnd.backEnd as any;
    parties.parties.clear();
    await Promise.all([ana, beto].map(({ page }) => page.evaluate(() => window.game.party.ws?.close())));
    await Promise.all([ana, beto].map(({ page }) => page.waitForFunction(() => !window.game.party.inParty && !window.game.party.wantOpen)));
    await ana.page.waitForTimeout(1200);
    await ana.shot('shots/vr-restart.png');
    return Promise.all([ana, beto].map(({ page }) => page.evaluate(() => [window.game.voice.party.inst?.live, sessionStorage.getItem('corvena.party'), window.game.party.partyGo])));
  });
  await step('a lost leader', async () => {
    await ana.page.evaluate(() => void window.game.screens.partyInvites.ui.invite('Beto'));
    await beto.page.waitForSelector('.pt-invite:not(.hidden)');
    await beto.press('.pt-invite button[value=yes]');
    await beto.page.waitForFunction(() => window.game.party.online.length === 2);
    await ana.page.close();
    await beto.page.waitForFunction(() => window.game.party.online.length === 1);
    backEnd.advance(61_000);
    await beto.page.waitForFunction(() => window.game.party.isLeader);
    backEnd.advance(180_000);
    await beto.page.waitForFunction(() => window.game.party.state?.members.length === 1);
  });
  for (const player of all) console.log(player.problems.slice(0, 6));
});
process.exit(0);
