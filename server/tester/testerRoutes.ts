// The store's closed test. The switch `testerList` takes sign-ups, and `testerOpen` says that the test has begun;
// with both off there is no test, and the game shows nothing of it.
import * as v from 'valibot';
import { TESTER_BONUS, TESTER_EMAIL } from '@/account/tester/testerRules';
import type { BackEnd } from '../BackEnd';
import { sendLetter } from '../economy/letters';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { switchOn } from '../status/switches';
import { DAY_MS } from '../time/calendar';
import type { Closing } from '../time/closings';

/** Only testers can install the store's build, and it names itself so. */
const STORE_BUILD_MARK = 'CorvenaPlay';

const reason = defineReasons({
  'tester.closed': 'As vagas de tester encerraram.',
  'tester.email': 'Digite um e-mail válido (o da sua conta Google).',
  'tester.opened': 'O teste da Play Store abriu!',
  'tester.openedText': 'Seu e-mail já está liberado. Toque em "Seja tester" no menu para baixar o app.',
  'tester.bonus': 'Bônus de tester',
  'tester.bonusText': 'Valeu por testar o Corvena antes de todo mundo! A tag TESTER é sua para sempre.',
});

const isOpen = (backEnd: BackEnd) => switchOn(backEnd, 'testerOpen');
/**
 * Over only while both switches are off: once the test is open, sign-ups are still taken even if
 * the list is switched off.
 */
const isOver = (backEnd: BackEnd) => !isOpen(backEnd) && !switchOn(backEnd, 'testerList');
const testerCount = ({ store }: BackEnd) => store.count`SELECT COUNT(*) FROM testers`;

/** Tells those on the list that the test has opened. Its periods are accounts. */
export const testerInvitations: Closing = {
  what: 'tester-open',
  // A row signed up without an account has NULL there, which fails the condition, so nobody is
  // told for it. Periods are text, hence the ids are turned into strings here and back into
  // numbers in `close`.
  due: (backEnd) =>
    isOpen(backEnd)
      ? backEnd.store.column<number>`SELECT account_id FROM testers WHERE account_id AND NOT told_open`.map(String)
      : [],
  close(backEnd, period) {
    const accountId = Number(period);
    // Marks every row of the account, so that `due` does not list it again.
    backEnd.store.run`UPDATE testers SET told_open = 1 WHERE account_id = ${accountId}`;
    const letter = { title: reason('tester.opened'), text: reason('tester.openedText') };
    sendLetter(backEnd, accountId, { source: 'tester:open', ...letter });
  },
};

export const testerRoutes = {
  'GET /api/tester': route({
    access: 'anyone',
    // Whoever asks gets the same answer, since nothing in it depends on an account.
    handle: ({ backEnd }) => ({
      count: testerCount(backEnd),
      open: isOpen(backEnd),
      closed: isOver(backEnd),
      ...backEnd.settings.closedTest,
    }),
  }),

  'POST /api/tester': route({
    access: 'anyone',
    body: v.object({ email: text(TESTER_EMAIL.maxLength), plt: v.picklist(['app', 'ios', 'android', 'pc']) }),
    limit: { max: 5, perMs: DAY_MS },
    handle({ backEnd, account, body, now }) {
      const email = body.email.trim().toLowerCase();
      if (isOver(backEnd)) throw refuse(reason('tester.closed'));
      if (!TESTER_EMAIL.shape.test(email)) throw refuse(reason('tester.email'));
      // A repeated address is ignored without an error, and its first row keeps its `plt` and
      // account. A visitor has no account, and the undefined id is stored as NULL.
      backEnd.store.run`
        INSERT OR IGNORE INTO testers (email, plt, account_id, at) VALUES (${email}, ${body.plt}, ${account?.id}, ${now})`;
      // Counted after the insert, so a new tester is already included, while a repeated sign-up
      // gets the unchanged number.
      return { count: testerCount(backEnd) };
    },
  }),

  'POST /api/tester/claim': route({
    body: v.object({ play: v.literal(true) }),
    answersUser: true,
    handle({ backEnd, account, userAgent }) {
      // Both cases are a plain answer and no refusal, and nothing is written, so the player can
      // claim later from the right build.
      if (!isOpen(backEnd) || !userAgent.includes(STORE_BUILD_MARK)) return { paid: false };
      const letter = { title: reason('tester.bonus'), text: reason('tester.bonusText') };
      const reward = { ...TESTER_BONUS, tag: 'tester' };
      // `paid` is what `sendLetter` answers: the letter carries the reward, and a second claim
      // with the same source gives false.
      return { paid: sendLetter(backEnd, account.id, { source: 'tester:bonus', ...letter, reward }) };
    },
  }),
};
