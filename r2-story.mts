/*
 * Plays one long chat story with three players on one back end: global chat with translation,
 * replies and mentions, then a clan, a friendship and a block, and a queue card that leads to a
 * race. The pages are driven much as a user would, while the back end is called directly to set
 * the scene and read results. Steps build on the tabs, messages and relations that earlier ones
 * left, so they can't be freely reordered.
 */
import { openPlayer, type Player } from './scripts/browser/player';
import { TOKEN_KEY } from './src/account/AccountClient';
import { withStudio } from './scripts/browser/studio';

const t0 = Date.now();
const log = (...a: unknown[]) => console.log(((Date.now() - t0) / 1000).toFixed(0) + 's', ...a);
const SIZES = [[1280, 720], [844, 390], [390, 844]] as const;
/**
 * An error ends only its own step, and the story goes on. What the work returns is printed as
 * JSON, as evidence to read rather than something that is checked.
 */
async function step(name: string, work: () => Promise<unknown>) {
  try { const out = await work(); log('OK  ', name, out === undefined ? '' : JSON.stringify(out)); } catch (error) { log('FAIL', name, String(error).slice(0, 500)); }
}
const clear = ({ page }: Player) => page.evaluate(() => { for (const s of ['#daily', '#chegou', '.support:not(#cm-pop):not(.hidden)']) document.querySelectorAll(s).forEach((e) => e.remove()); });
/**
 * Clicks through the DOM, so an element that is covered or hidden is clicked too. The locator
 * still waits for one to exist, and takes the first of several.
 */
const tap = ({ page }: Player, selector: string) => page.locator(selector).first().evaluate((e) => (e as HTMLElement).click());
/**
 * The last size stays set, so the page is left at 390x844 for the steps after.
 */
const pics = async (player: Player, name: string) => {
  for (const [width, height] of SIZES) {
    await player.page.setViewportSize({ width, height });
    await player.page.waitForTimeout(200);
    await player.shot(`shots/r2-${name}-${width}.png`);
  }
};
const openTab = async (player: Player, tab: string) => {
  await player.page.evaluate((t) => window.game.screens.community.ui.open(t as never), tab);
  // For dm and clan an open panel is enough; other tabs also need a live connection. Whoever
  // writes in a dm or clan has to wait for conn.on first.
  await player.page.waitForFunction((t) => { const ui = window.game.screens.community.inst; return ui?.openNow && (t === 'dm' || t === 'clan' || ui.channel?.conn.on); }, tab, { timeout: 60000 });
};
const write = async (player: Player, text: string) => {
  await player.page.locator('#cm-input').fill(text);
  await tap(player, '#cm-send');
};
/**
 * Looks anywhere in the list, so it passes at once if an earlier message holds the text. Pass
 * words that have not been sent yet.
 */
const sees = (player: Player, text: string) => player.page.waitForFunction((t) => document.getElementById('cm-list')?.textContent?.includes(t), text, { timeout: 45000 });

await withStudio(async (studio) => {
  const { backEnd } = studio;
  backEnd.setSwitch('chatTradutor', true);
  const enter = async (name: string, device = {}): Promise<Player> => {
    const { token } = await backEnd.signUp(name);
    // tries runs from 0 to 4: four failures are retried with the same account, and the fifth is
    // thrown and ends the story, since the steps need all three players.
    for (let tries = 0; ; tries++) {
      try { const player = await openPlayer(studio, { ...device, stored: { [TOKEN_KEY]: token } }); log(name, 'stands'); return player; }
      catch (error) { log(name, String(error).slice(0, 300)); if (tries > 3) throw error; }
    }
  };
  const ana = await enter('Ana');
  const [bia, caio] = await Promise.all([
    enter('Bia Torres', { width: 844, height: 390, touch: true, locale: 'en-US' }),
    enter('Caio', { width: 390, height: 844, touch: true }),
  ]);
  const all = [ana, bia, caio];
  log('three players stand');
  const tokens = await Promise.all(all.map(({ page }) => page.evaluate(() => window.game.account.token ?? '')));
  // These call the server as each player without going through a page, so friendships and blocks
  // can be changed whatever the page shows.
  const [a, b, c] = tokens.map((token) => backEnd.withToken(token));
  for (const player of all) await clear(player);
  await step('open global', () => Promise.all(all.map((player) => openTab(player, 'global'))));
  await step('ana writes, others read', async () => { await write(ana, 'Alguém na pista livre agora?'); await sees(bia, 'Alguém'); await sees(caio, 'Alguém'); });
  await step('translated for bia', async () => { await bia.page.waitForFunction(() => document.querySelector('.cm-tr'), null, { timeout: 24000 }); return bia.page.evaluate(() => document.getElementById('cm-list')?.innerText); });
  await step('original', async () => { await tap(bia, '[data-cm="tr-orig"]'); return bia.page.evaluate(() => document.getElementById('cm-list')?.innerText); });
  await bia.shot('shots/r2-translated-844.png');
  await step('bia replies by swipe', async () => {
    const box = await bia.page.locator('.cm-msg').first().boundingBox();
    if (!box) throw new Error('no message');
    // The swipe is sent as raw touch events over the DevTools protocol. The finger lands 40 px
    // inside the message, and nine moves of 10 px take it 90 px to the right; touchEnd carries no
    // points because the finger has left.
    const cdp = await bia.page.context().newCDPSession(bia.page);
    const y = box.y + box.height / 2;
    const at = (x: number) => [{ x, y }];
    await cdp.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(box.x + 40) });
    for (let i = 1; i <= 9; i++) await cdp.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(box.x + 40 + i * 10) });
    await cdp.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await bia.page.waitForSelector('.cm-reply', { timeout: 15000 });
    await write(bia, 'Tô indo!');
    await sees(ana, 'Tô indo!');
  });
  await step('caio replies by button and mentions', async () => {
    await tap(caio, '.cm-msg [data-cm="reply"]');
    await caio.page.locator('#cm-input').pressSequentially('@An');
    await caio.page.waitForSelector('.mn-ac:not(.hidden) button', { timeout: 12000 });
    await caio.shot('shots/r2-mention-typing-390.png');
    // Enter is pressed while the list of names is open. The rest is typed with pressSequentially,
    // since fill would replace the mention already in the field.
    await caio.page.keyboard.press('Enter');
    await caio.page.locator('#cm-input').pressSequentially('bora?');
    await tap(caio, '#cm-send');
    await sees(ana, 'bora?');
    return ana.page.evaluate(() => document.querySelector('.cm-msg.tome')?.textContent?.replace(/\s+/g, ' '));
  });
  await pics(ana, 'global');
  await step('closed panel: bia writes, dot and peek', async () => {
    await ana.page.evaluate(() => window.game.screens.community.ui.close());
    await bia.page.waitForTimeout(3100);
    await write(bia, 'Faltou você');
    await ana.page.waitForFunction(() => document.getElementById('cm-peek')?.textContent?.includes('Faltou'), null, { timeout: 24000 });
    return ana.page.evaluate(() => ({ dot: !document.getElementById('cm-dot')?.classList.contains('hidden'), badge: document.getElementById('cm-badge')?.className, unread: window.game.screens.community.inst?.player.channels.get('global')?.unread }));
  });
  await pics(ana, 'lobby');
  await step('clan founded, joined, kicked', async () => {
    backEnd.give('Ana', { gold: 5000 });
    await openTab(ana, 'clan');
    await ana.page.waitForSelector('[data-cm="clan-create"]', { timeout: 24000 });
    await pics(ana, 'clan-hub');
    await tap(ana, '[data-cm="clan-create"]');
    await ana.page.locator('#cm-create [name="name"]').fill('Farol Alto');
    await ana.page.locator('#cm-create [name="tag"]').fill('fa');
    await pics(ana, 'clan-create');
    await tap(ana, '#cl-buy');
    await ana.page.waitForSelector('#cm-clanbar', { timeout: 24000 });
    await caio.page.evaluate(() => window.game.screens.community.ui.close());
    await openTab(caio, 'clan');
    await caio.page.waitForSelector('[data-cm="clan-join"]', { timeout: 24000 });
    await tap(caio, '[data-cm="clan-join"]');
    await caio.page.waitForSelector('#cm-clanbar', { timeout: 24000 });
    // openTab does not wait for the connection on the clan tab, so it is awaited here before Caio
    // writes.
    await caio.page.waitForFunction(() => window.game.screens.community.inst?.channel?.conn.on, null, { timeout: 24000 });
    await write(caio, 'Cheguei na equipe');
    await sees(ana, 'Cheguei');
    await pics(ana, 'clan-chat');
    await ana.page.waitForTimeout(3000);
    await tap(ana, '[data-cm="clan-profile"]');
    await ana.page.waitForSelector('[data-tool="kick"]', { timeout: 45000 });
    await pics(ana, 'clan-profile');
    await tap(ana, '[data-tool="kick"]');
    await tap(ana, '[data-tool="kick"]');
    // Nothing is done on Caio's page: the create button has to come back because the page learns
    // of the kick by itself.
    await caio.page.waitForSelector('[data-cm="clan-create"]', { timeout: 24000 });
    await caio.shot('shots/r2-kicked-390.png');
    return caio.page.evaluate(() => [...(window.game.screens.community.inst?.player.channels.keys() ?? [])]);
  });
  await step('friends talk, a block closes it', async () => {
    // Ana asks and Bia accepts, in that order and before either opens the dm tab, where a
    // conversation is then expected.
    await a.ok('POST /api/friends', { act: 'add', name: 'Bia Torres' });
    await b.ok('POST /api/friends', { act: 'accept', name: 'Ana' });
    for (const player of [ana, bia]) {
      await openTab(player, 'dm');
      await tap(player, '[data-tab="dm"]');
      await player.page.waitForSelector('[data-cm="dm-open"]', { timeout: 24000 });
    }
    await pics(ana, 'dms');
    for (const player of [ana, bia]) {
      await tap(player, '[data-cm="dm-open"]');
      await player.page.waitForFunction(() => window.game.screens.community.inst?.channel?.conn.on, null, { timeout: 24000 });
    }
    await write(ana, 'Corre comigo hoje?');
    await sees(bia, 'Corre comigo');
    await write(bia, 'Já tô na garagem');
    await sees(ana, 'garagem');
    await pics(ana, 'dm');
    // :not(.me) picks a message from the other side, so the block below is aimed at Bia.
    await tap(ana, '.cm-msg:not(.me) [data-cm="who"]');
    await pics(ana, 'who');
    await tap(ana, '[data-cm="w-block"]');
    // Bia's page must drop the peer without any action of hers; one still set after 15 seconds
    // fails the step.
    await bia.page.waitForFunction(() => window.game.screens.community.inst?.player.dms.peer === null, null, { timeout: 15000 });
    await ana.page.waitForTimeout(800);
    const out = await Promise.all([ana, bia].map(({ page }) => page.evaluate(() => ({ note: document.getElementById('cm-note')?.textContent, body: document.getElementById('cm-body')?.innerText.slice(0, 150), peer: window.game.screens.community.inst?.player.dms.peer?.name ?? null }))));
    await bia.shot('shots/r2-blocked-844.png');
    await openTab(ana, 'global'); await tap(ana, '[data-tab="global"]');
    return [out, await ana.page.evaluate(() => document.getElementById('cm-list')?.textContent?.includes('Tô indo'))];
  });
  await step('queue card', async () => {
    // Only Ana placed a block, so a refusal on Bia's side is ignored. Ana's own call must succeed,
    // or the step fails.
    await b.ok('POST /api/chat', { act: 'unblock', name: 'Ana' }).catch(() => null);
    await a.ok('POST /api/chat', { act: 'unblock', name: 'Bia Torres' });
    await caio.page.evaluate(() => window.game.screens.community.ui.open('global'));
    await ana.page.evaluate(() => window.game.screens.community.ui.close());
    await ana.page.evaluate(async () => {
      // Imported inside the page by its address, so the queue code runs in the browser with the
      // page's own game and not in Node. The page's origin has to serve this path.
      const { joinQueue } = await import(`${location.origin}/src/online/queue/globalCall.ts`);
      joinQueue(window.game, 'finish', 4);
    });
    await ana.page.waitForSelector('#mp-call-global:not(.hidden)', { timeout: 60000 });
    await tap(ana, '#mp-call-global');
    await caio.page.waitForFunction(() => document.querySelector('.cm-card [data-cm="join"]'), null, { timeout: 45000 });
    await pics(caio, 'queue-card');
    await tap(caio, '.cm-card [data-cm="join"]');
    await caio.page.waitForFunction(() => window.game.mp.searching, null, { timeout: 30000 });
    await caio.page.waitForTimeout(2500);
    await caio.shot('shots/r2-joined-queue-390.png');
    const prefs = await caio.page.evaluate(() => [window.game.hud.current, window.game.queue.prefs, window.game.queue.mpQueueCount]);
    await bia.page.evaluate(() => window.game.screens.community.ui.open('global'));
    const before = await bia.page.evaluate(() => document.querySelector('.cm-card')?.textContent?.replace(/\s+/g, ' '));
    return [prefs, before];
  });
  await step('race starts, card is over, no chat socket in the race', async () => {
    // Ana and Caio were left queueing by the step before, and nothing here starts the race. Bia
    // stays outside and waits up to three minutes for the card to turn off.
    await bia.page.waitForFunction(() => document.querySelector('.cm-card.is-off'), null, { timeout: 180000 });
    const card = await bia.page.evaluate(() => document.querySelector('.cm-card.is-off')?.textContent?.replace(/\s+/g, ' '));
    // Gives the game state of each racer and, for each channel, its name and whether it is
    // connected. An open socket shows as true in the log but does not fail the step.
    const states = await Promise.all([ana, caio].map(({ page }) => page.evaluate(() => [window.game.state, [...(window.game.screens.community.inst?.player.channels.values() ?? [])].map(({ conn }) => [conn.ch, conn.on])])));
    return [card, states];
  });
  await step('mention one who is away', async () => {
    // A blank page ends Ana's running game and its connections, so she is away when the mention is
    // sent. Her Player stays and can visit again.
    await ana.page.goto('about:blank');
    await bia.page.waitForTimeout(3100);
    await bia.page.evaluate(() => window.game.screens.community.ui.open('global'));
    const bt = await bia.page.evaluate(() => { const ui = window.game.screens.community.inst; return ui?.channel?.conn.send({ t: 'say', text: '@Ana cadê você?', cid: 'zz', mn: ['Ana'] }); });
    await bia.page.waitForTimeout(600);
    const seen: unknown[] = [bt, await a.ok('GET /api/mentions').then(({ list }) => list.map(({ x, seen }) => [x, seen]))];
    // A visit may bring up #daily or #chegou and no mention. What came up is noted and the page
    // visited again, three times at most; the loop ends early once the mention's element exists.
    for (let visits = 0; visits < 3; visits++) {
      await ana.visit();
      const found = await ana.page.waitForSelector('.mnp:not(.hidden), #daily:not(.hidden), #chegou:not(.hidden)', { timeout: 36000 }).catch(() => null);
      seen.push(found && await found.evaluate((e) => e.id || e.className), await ana.page.evaluate(() => document.querySelector('#toasts, .toasts')?.textContent));
      if (await ana.page.$('.mnp')) { await pics(ana, 'mentions'); await tap(ana, '[data-mn="open"]'); await ana.page.waitForTimeout(1800); await ana.shot('shots/r2-mention-opened.png'); break; }
    }
    return seen;
  });
  log('problems', all.map(({ problems }) => problems.slice(0, 4)));
});
