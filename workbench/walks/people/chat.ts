// What a channel of the chat can hold, and the cards that open over it. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { updateAccount } from '../../../server/account/accounts';
import { TestMember } from '../../../server/testing/TestMember';
import { TestTalker } from '../../../server/testing/TestTalker';
import { DAY_MS } from '../../../server/time/calendar';
import { meet, nameOf } from '../../people/company';

/**
 * Prepares what the pictures of the chat need and leaves the player's page on it. Test accounts
 * first write lines or calls straight to the back end, then the page opens the global channel, and
 * the presses of a walk open cards over it. `place` binds these steps into one walk, with `talk`,
 * `call` or `lead` as its preparation. The back end's clock is shared by them, and `say` moves it
 * on by these 3000 ms after a line, so the senders need no real waiting.
 */
const SLOW_MS = 3000;
const DROP = { act: 'create', ch: 'global', kind: 'gems', amount: 50, n: 10, minutes: 30, minRuns: 3 } as const;

async function talker(studio: Studio, name: string): Promise<TestTalker> {
  return new TestTalker(studio.backEnd, await meet(studio, name));
}

/**
 * The account has to exist by now, since its id is looked up by name. Both callers that use
 * 'Chefia' meet that account first.
 */
async function makeStaff({ backEnd }: Studio, name: string): Promise<void> {
  updateAccount(backEnd.backEnd, backEnd.idOf(name), { role: 'admin' });
}

/** A picture as staff sends one. */
const drawnPicture = ({ page }: Player) =>
  page.evaluate(() => {
    const canvas = document.createElement('canvas');
    canvas.width = 320;
    canvas.height = 180;
    const surface = canvas.getContext('2d');
    if (surface) {
      surface.fillStyle = '#14323f';
      surface.fillRect(0, 0, 320, 180);
      surface.fillStyle = '#ffb640';
      surface.fillRect(20, 120, 280, 8);
    }
    // A data URL reads `data:image/jpeg;base64,...`; what goes up to and including the first comma
    // is cut, so the message carries the bare base64 text.
    return canvas.toDataURL('image/jpeg').replace(/^[^,]*,/, '');
  });

async function open({ page }: Player): Promise<void> {
  await page.evaluate(() => window.game.screens.community.ui.open('global'));
  // While the community or its channel is not there yet, the optional chain gives undefined, so
  // the wait simply goes on until the connection is up.
  await page.waitForFunction(() => window.game.screens.community.inst?.player.channels.get('global')?.conn.on);
  await page.waitForTimeout(700);
}

/** Lines with all that can stand in one. */
async function talk(player: Player, studio: Studio): Promise<void> {
  const { backEnd } = studio;
  const me = await nameOf(player);
  const bia = await talker(studio, 'Bia Torres');
  const boss = await talker(studio, 'Chefia');
  await makeStaff(studio, 'Chefia');
  const say = (who: TestTalker, text: string, fields = {}) => {
    who.say(text, fields);
    backEnd.advance(SLOW_MS);
    // The id in the server's last 'ok' is what a later line names in `replyTo`; without such an
    // answer it is undefined.
    return who.last('ok')?.id;
  };
  const first = say(bia, 'Alguém na pista livre agora? Tô na serra, neblina e quase nenhum caminhão na descida');
  say(boss, 'Nova placa no posto!', { img: await drawnPicture(player) });
  const caio = await talker(studio, 'WWWWWWWWWWWWWWWW');
  say(caio, `@${me} bora?`, { mn: [me], replyTo: first });
  say(bia, '<b>sem tags</b> aqui & ali');
  // The game's own token lets a test connection speak as the player, so one line among the others
  // is the player's own.
  const token = await player.page.evaluate(() => window.game.account.token ?? '');
  say(new TestTalker(backEnd, { token }), 'Tô indo!', { replyTo: first });
}

/** Calls to a party and to a convoy, one that is over, and a giveaway. */
async function call(_: Player, studio: Studio): Promise<void> {
  const { backEnd } = studio;
  const bia = await talker(studio, 'Bia Torres');
  // The code is taken from the party that Bia has just created, and both of her calls, to a party
  // and to a convoy, carry it.
  const code = new TestMember(backEnd, await meet(studio, 'Bia Torres')).send({ t: 'create' }).party?.code ?? '';
  await bia.send({ t: 'party', code, mode: 'ranked', size: 4, cid: 'p' });
  await bia.send({ t: 'comboio', code, mode: 'free', cid: 'c' });
  const caio = await talker(studio, 'Caio');
  const gone = new TestMember(backEnd, await meet(studio, 'Caio')).send({ t: 'create' });
  await caio.send({ t: 'party', code: gone.party?.code ?? '', mode: '', size: 4, cid: 'p' });
  // Caio calls while his party exists and leaves it afterwards. The tick has to follow the leave,
  // so that the chat goes over its calls when the party is already empty.
  gone.send({ t: 'leave' });
  backEnd.backEnd.chat.tick();
  await meet(studio, 'Chefia');
  await makeStaff(studio, 'Chefia');
  await (await meet(studio, 'Chefia')).ok('POST /api/drop', DROP);
}

/**
 * Preparation ends before the panel opens. The presses then run in the order given, because a
 * later one may need what an earlier one opened: `report` first presses an author and then the
 * button on the card.
 */
const place =
  (prepare: (player: Player, studio: Studio) => Promise<void>, ...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    await prepare(player, studio);
    await open(player);
    for (const selector of presses) {
      await player.press(selector);
      await player.page.waitForTimeout(400);
    }
  };

async function lead(player: Player, studio: Studio): Promise<void> {
  await makeStaff(studio, await nameOf(player));
  // The day passes before the talk, so the lines are not a day old when the picture is taken.
  studio.backEnd.advance(DAY_MS);
  await talk(player, studio);
}

const AUTHOR = '.cm-msg:not(.me) [data-cm="who"]';

export default {
  lines: place(talk),
  calls: place(call),
  reply: place(talk, '.cm-msg:not(.me) [data-cm="reply"]'),
  who: place(talk, AUTHOR),
  report: place(talk, AUTHOR, '[data-cm="w-report"]'),
  settings: place(talk, '#cm-panel > header [data-cm="settings"]'),
  picture: place(talk, '.cm-img'),
  staff: place(lead, AUTHOR, '[data-cm="w-mwarn"]'),
  drop: place(lead, '[data-cm="drop-new"]'),
} satisfies Walks;
