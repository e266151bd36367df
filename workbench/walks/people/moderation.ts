// The staff's panel, Support's, and the request for a review. They need `account=Ana`, who gets the role.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { TestTalker } from '../../../server/testing/TestTalker';
import { SECOND_MS } from '../../../server/time/calendar';
import { nameOf, sessionOf } from '../../people/company';

/**
 * Makes a case for the staff and opens the panel that shows it. `trouble` signs up three new
 * players, lets them write, report, warn and mute, and returns the culprit's name; `equipe` opens
 * the staff's panel on that name, and `suporte` opens Support's after inviting the player. In
 * both, the role or invitation is given on the back end before the panel opens. This sentence
 * serves as the reason on the server and in the panel's form.
 */
const WHY = 'Ofendeu um piloto no chat Global.';

/** Somebody who writes what he should not, is reported for it, warned, and silenced on the radio. */
async function trouble({ backEnd }: Studio): Promise<string> {
  // A number of three digits, from 100 to 999, goes into names and texts, so that cases made on
  // one back end can be told apart.
  const mark = String(backEnd.backEnd.random.below(900) + 100);
  const [beto, bia, mod] = await Promise.all(
    [`Beto ${mark}`, `Bia ${mark}`, `Marta ${mark}`].map((n) => backEnd.signUp(n)),
  );
  // The role comes before the warning and the mutes, which this account asks for as staff.
  await backEnd.admin('role', mod.name, 'mod');
  const [talker, reader] = [new TestTalker(backEnd, beto), new TestTalker(backEnd, bia)];
  reader.say(`alguém corre a ${mark} comigo?`);
  talker.say(`sai da frente, seu lerdo ${mark}`);
  // The talker spoke last, so the reader's latest message is the line to be reported, and the
  // warning points to the same id.
  const id = reader.last('msg')?.m.id ?? '';
  await reader.send({ t: 'report', id, why: 'ofensa' });
  await mod.ok('POST /api/equipe', { act: 'warn', name: beto.name, ch: 'global', id, reason: WHY });
  await mod.ok('POST /api/equipe', { act: 'mute', name: beto.name, kind: 'radio', dur: '24h', reason: WHY });
  await mod.call('POST /api/equipe', { act: 'mute', name: beto.name, kind: 'voz', dur: 'perm', reason: WHY });
  backEnd.advance(4 * SECOND_MS);
  // The same line is reported a second time with another reason, after the clock has moved on by
  // four seconds.
  await reader.send({ t: 'report', id, why: 'outro' });
  for (const [who, why] of [
    [talker, 'golpe'],
    [reader, 'sexual'],
  ] as const) {
    who.say(`mais uma do ${mark}`);
    // Whoever did not write the line reports it. In the first round the reader reports the talker,
    // in the second the talker reports the reader; the id is read from the talker's connection
    // both times.
    await (who === talker ? reader : talker).send({ t: 'report', id: talker.last('msg')?.m.id ?? '', why });
  }
  const text = 'O som do motor some quando bato no caminhão na pista livre.';
  await bia.ok('POST /api/feedback', { type: 'bug', text: `${text} (${mark})`, repro: 'Bater de frente.' });
  return beto.name;
}

const equipe =
  (role: string, ...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    const culprit = await trouble(studio);
    await studio.backEnd.admin('role', await nameOf(player), role);
    await player.page.evaluate((name) => window.game.screens.equipe.ui.open(name), culprit);
    await player.page.waitForSelector('#equipe .st-who');
    // The reason is filled in before the presses, so a button such as the mute finds it there.
    // Without presses the field stays empty.
    if (presses.length > 0) await player.page.fill('#eq-reason', WHY);
    await player.press(...presses);
    await player.page.waitForTimeout(300);
  };

const suporte =
  (isMember: boolean, ...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    await trouble(studio);
    await studio.backEnd.admin('support', await nameOf(player), 'invite');
    // An invited player who has not accepted meets the terms; one who has gets the tabs. The wait
    // further down looks for the one or the other accordingly.
    if (isMember) {
      const me = await sessionOf(player, studio);
      await me.call('POST /api/suporte', { act: 'accept', agree: true, v: 1 });
    }
    // `void` drops the promise, so the step does not wait for the opening to end; the selector
    // after it does the waiting.
    await player.page.evaluate(() => void window.game.screens.suporte.ui.open());
    await player.page.waitForSelector(isMember ? '#suporte .tabs' : '#sup-agree');
    // A member's panel is put on the reports and their log is awaited before the presses, since
    // `silence` presses inside that log.
    if (isMember) await player.press('#st-tab-rep');
    if (isMember) await player.page.waitForSelector('#suporte .st-log');
    await player.press(...presses);
    await player.page.waitForTimeout(300);
  };

export default {
  equipe: equipe('admin'),
  equipeArmed: equipe('ceo', '#st-mute-'),
  equipeLog: equipe('mod', '#st-tab-log'),
  equipeRules: equipe('mod', '#st-tab-rules'),
  terms: suporte(false),
  reports: suporte(true),
  silence: suporte(true, '.st-log [data-st="rmute"]', '[data-st="lookup"]'),
  feedback: suporte(true, '#st-tab-fb', '.st-report'),
  async review({ page }) {
    await page.evaluate(() => void window.game.screens.review.ui.open());
    await page.waitForSelector('#sup-rv-note');
  },
  async entries(player, studio) {
    await studio.backEnd.admin('role', await nameOf(player), 'mod');
    await studio.backEnd.admin('support', await nameOf(player), 'invite');
    // Role and invitation are given first, and the visit then loads the game anew with both of
    // them.
    await player.visit();
    await player.press('#btn-account');
    await player.page.waitForSelector('#acc-suporte:not(.hidden)');
    await player.page.evaluate(() => document.getElementById('acc-suporte')?.scrollIntoView());
  },
} satisfies Walks;
