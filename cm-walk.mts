/*
 * Walks through the chat, the online queue and the squad at three viewports, with a picture after
 * each step that succeeds. Each size gets its own player and page, while the back end is shared.
 * The steps lean on one another: several begin by closing the sheet or panel that the one before
 * left open, so their order matters and one failure can spoil what follows.
 */
import { openPlayer, type Player } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
import walks from './workbench/walks/chat';
import { TestMember } from './server/testing/TestMember';
import { updateAccount } from './server/account/accounts';

const SIZES = [[1280, 720, false], [844, 390, true], [390, 844, true]] as const;
await withStudio(async (studio) => {
  let n = 0;
  for (const [width, height, touch] of SIZES) {
    const t0 = Date.now();
    // The counter is 0 on the first pass, so the accounts are Ana, Ana1 and Ana2.
    const player: Player = await openPlayer(studio, { account: `Ana${n++ || ''}`, width, height, touch } as never);
    const { page } = player;
    const shot = async (name: string) => { await page.waitForTimeout(250); await player.shot(`shots/chat2/${name}_${width}x${height}.png`); console.log(name, Date.now() - t0); };
    // A failure is logged and swallowed so that the walk goes on; it leaves a FAIL line and no
    // picture.
    const step = async (name: string, run: () => Promise<unknown>) => { try { await run(); await shot(name); } catch (e) { console.log('FAIL', name, String(e).slice(0, 300)); } };
    // Clicks the last match in document order, visible or not. No match is no error: it returns 0
    // and the step goes on.
    const click = (s: string) => page.evaluate((sel) => { const all = document.querySelectorAll<HTMLElement>(sel); all[all.length - 1]?.click(); return all.length; }, s);
    await step('calls', () => (walks.calls as never as (p: Player, s: unknown) => Promise<void>)(player, studio));
    await step('lines', async () => { await click('#cm-close'); await (walks.lines as never as (p: Player, s: unknown) => Promise<void>)(player, studio); });
    await step('report', async () => { await click('.cm-msg:not(.me) .cm-author'); await click('[data-cm="w-report"]'); });
    await step('settings', async () => { await click('#cm-sheet [data-cm="sheet-close"]'); await click('#cm-panel > header [data-cm="settings"]'); await page.waitForSelector('#cm-set'); });
    await step('picture', async () => { await click('#cm-sheet [data-cm="sheet-close"]'); await click('.cm-img'); });
    await step('staff', async () => {
      await click('.cm-view .ico-btn');
      const name = await page.evaluate(() => window.game.account.user?.name ?? '');
      const [id] = studio.backEnd.backEnd.store.column<number>`SELECT id FROM accounts WHERE name = ${name}`;
      // The role is written on the server while the page is open. The page then sends reauth, and
      // the wait for drop-new holds the step until a staff control has appeared.
      updateAccount(studio.backEnd.backEnd, id, { role: 'admin' });
      await page.evaluate(() => window.game.screens.community.inst?.channel?.conn.send({ t: 'reauth' }));
      await page.waitForSelector('[data-cm="drop-new"]', { state: 'attached' });
      await click('.cm-msg:not(.me) .cm-author'); await click('[data-cm="w-mwarn"]');
    });
    await step('drop', async () => { await click('#cm-sheet [data-cm="sheet-close"]'); await click('[data-cm="drop-new"]'); });
    await step('composer', async () => { await click('#cm-sheet [data-cm="sheet-close"]'); await click('.cm-msg:not(.me) [data-cm="reply"]'); await page.fill('#cm-input', 'Bora, @Bi'); });
    await step('influ', async () => { await click('[data-tab="influ"]'); await page.waitForTimeout(500); });
    await step('search', async () => {
      await click('#cm-close');
      await page.evaluate(() => { const g = window.game; g.hud.slots.onOpenMultiplayer(); });
      await page.waitForSelector('#mp-queue');
      await page.evaluate(() => { const g = window.game; g.screens.online.inst?.choose('finish', 4); g.queue.slots.onQueue(); });
      await page.waitForSelector('#mp-call-global:not(.hidden)');
    });
    await step('squad', async () => {
      await page.evaluate(() => { window.game.queue.slots.onCancel(); window.game.queue.slots.onBack(); });
      await click('#btn-squad');
      await page.waitForSelector('#sq-main');
      await page.evaluate(() => { window.game.screens.squad.inst?.openInvite(); });
      // The next step reads the party's code, so this one ends only when the page is in a party.
      await page.waitForFunction(() => window.game.party.inParty);
      await page.waitForTimeout(500);
    });
    await step('member', async () => {
      await click('#sq-sheet-close');
      const code = await page.evaluate(() => window.game.party.code);
      // n was raised when the player opened, so the guests are Visita 1, 2 and 3, and no name is
      // signed up twice on the shared back end.
      const friend = await studio.backEnd.signUp(`Visita ${n}`);
      new TestMember(studio.backEnd, friend).send({ t: 'join', code });
      await page.waitForSelector('[data-sq="member"]', { state: 'attached' });
      await page.waitForTimeout(1500);
      await click('[data-sq="member"]');
    });
    console.log(player.problems);
    await page.close();
  }
});
