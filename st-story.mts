/*
 * Plays one moderation case from end to end, on two phone-sized pages and over two bare chat
 * connections. An insult is reported, a newly invited helper silences its writer, and the writer
 * asks for a review, then goes through the party walk. The steps run in order and build on what
 * earlier ones left in the shared back end and pages. A failed step is logged and the next still
 * starts, so the first failure may explain the later ones.
 */
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
import { TestClient } from './server/testing/TestRelay';
import { TestTalker } from './server/testing/TestTalker';

await withStudio(async (studio) => {
  const { backEnd } = studio;
  const step = async (name: string, work: () => Promise<unknown>) => {
    try { await work(); console.log('ok', name); } catch (error) { console.log('FAILED', name, String(error).slice(0, 300)); }
  };
  const beto = await openPlayer(studio, { account: 'Beto', width: 390, height: 844, touch: true });
  const bia = await backEnd.signUp('Bia');
  beto.page.setDefaultTimeout(12000);
  // The talker borrows the token of the open page, so that the silence and its letter reach the
  // account shown there.
  const beto2 = { token: await beto.page.evaluate(() => window.game.account.token ?? '') };
  const [talker, reader] = [new TestTalker(backEnd, beto2), new TestTalker(backEnd, bia)];
  reader.say('alguém corre comigo?');
  talker.say('sai da frente, seu lerdo');
  await reader.send({ t: 'report', id: reader.last('msg')?.m.id, why: 'ofensa' });
  const duda = await openPlayer(studio, { account: 'Duda', width: 844, height: 390, touch: true });
  duda.page.setDefaultTimeout(12000);
  await backEnd.admin('support', 'Duda', 'invite');
  await step('invitation by letter, terms, report, silence', async () => {
    // The invitation was made after this page had opened, so the mail is refreshed before it is
    // shown.
    await duda.page.evaluate(() => window.game.screens.mail.ui.refresh());
    // With `void` the page hands back no promise, and the script does not wait for show() to
    // finish.
    await duda.page.evaluate(() => void window.game.screens.mail.ui.show());
    await duda.page.locator('.ml-letter', { hasText: 'Convite para o Suporte' }).locator('.row').tap();
    await duda.press('[data-ml="terms"]');
    await duda.page.waitForSelector('#sup-agree');
    await duda.press('#sup-agree', '#sup-accept');
    await duda.page.waitForSelector('#suporte .st-log summary');
    await duda.press('#suporte .st-log summary');
    await duda.shot('shots/st-story-report.png');
    await duda.press('[data-st="rmute"]');
    await duda.page.fill('#sup-reason', 'Ofendeu no chat Global.');
    // The first press only arms the button and the second one silences, hence a picture between
    // the two.
    await duda.press('#st-mute-');
    await duda.shot('shots/st-story-armed.png');
    await duda.press('#st-mute-');
    await duda.page.waitForSelector('#suporte .st-msg');
    await duda.shot('shots/st-story-silenced.png');
  });
  await step('letter and review', async () => {
    await beto.page.evaluate(() => window.game.screens.mail.ui.refresh());
    await beto.page.evaluate(() => void window.game.screens.mail.ui.show());
    await beto.page.locator('.ml-letter', { hasText: 'silenciado no chat' }).locator('.row').tap();
    await beto.shot('shots/st-story-letter.png');
    await beto.press('[data-ml="review"]');
    await beto.page.fill('#sup-rv-note', 'Era brincadeira com um amigo.');
    await beto.press('.st-review .primary');
    await beto.page.waitForSelector('#sup-rv-msg:not(.hidden)');
    await beto.shot('shots/st-story-review.png');
    console.log(await backEnd.admin('reviews'));
  });
  await step('party', async () => {
    // Loaded inside the step, so that a walk that cannot be imported counts as a failure of this
    // step alone.
    const { default: party } = await import('./workbench/walks/party');
    await beto.page.evaluate(() => document.querySelector<HTMLElement>('.st-review .st-close')?.click());
    await party.full(beto, studio);
    await beto.shot('shots/st-story-party.png');
  });
  console.log(beto.problems.slice(0, 4), duda.problems.slice(0, 4));
});
