// The board of coming improvements, and the way from a player's report to the team.
import * as v from 'valibot';
import { MOST_PICTURES, REPORT_TEXT } from '@/progress/roadmap/reportRules';
import { text, wholeNumber } from '../http/fields';
import { commonReason, defineReasons, refuse, worded } from '../http/reasons';
import { route } from '../http/route';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import {
  FEEDBACK_TYPES,
  FREQUENCIES,
  feedbackById,
  fileFeedback,
  hasPicture,
  keepPicture,
  type NewReport,
  ownFeedback,
  picturesWanted,
  sameReport,
} from './feedback';
import { roadmapNow } from './roadmap';

/**
 * `device` is measured in characters of its JSON, not in bytes.
 */
const LONGEST = { guestName: 20, device: 16_000 } as const;
const REPORTS = {
  ofPlayer: { max: 5, perMs: HOUR_MS },
  /** All who play without an account behind one address. That may be a school, whose reports come together. */
  ofGuests: { max: 120, perMs: DAY_MS, ofAddress: true },
} as const;
/**
 * The data comes as base64, four characters for three bytes, so an image of 2.25 MiB already fills
 * these 3 MiB.
 */
const PICTURE_BYTES = 3 * 1024 * 1024;
/** Or one person's many accounts would fill the disk. */
const PICTURES_OF_ADDRESS = { max: 100, perMs: DAY_MS, ofAddress: true } as const;

/** Whoever reads a report does so in a terminal, which obeys some of them. */
const CONTROL_CHARACTERS = /[^\P{Cc}\n]/gu;

/**
 * `feedback.enough` serves twice: as a note beside an accepted report, and as the refusal of a
 * single picture. Its wording has to suit both.
 */
const reason = defineReasons({
  'feedback.enough': 'A equipe ainda está vendo as suas últimas imagens. O seu relato chegou.',
  'feedback.short': 'Conta um pouco mais (mínimo {least} letras).',
  'feedback.noPicture': 'Esta imagem não pôde ser lida.',
  'feedback.notYours': 'Este relato não aceita imagens.',
});

/**
 * The line break is the one control character that stays. A tab becomes a space, so "a\tb\n" ends
 * as "a b".
 */
const tidy = (written: string) => written.replace(CONTROL_CHARACTERS, ' ').trim();

/**
 * Missing and null both become null. The keys and values are whatever the device sent; only their
 * total size is checked.
 */
const deviceReport = v.nullish(
  v.pipe(
    v.record(v.string(), v.unknown()),
    v.check((report) => JSON.stringify(report).length <= LONGEST.device),
  ),
  null,
);

/**
 * A report goes first and its pictures follow one by one. The answer to the report gives the `id`
 * and how many pictures are wanted, and the picture route then checks each `n` against the number
 * stored with that report.
 */
export const feedbackRoutes = {
  'GET /api/roadmap': route({ access: 'anyone', handle: () => ({ items: roadmapNow() }) }),

  'GET /api/feedback': route({
    handle: ({ backEnd, account }) => ({ list: ownFeedback(backEnd, account.id) }),
  }),

  'POST /api/feedback': route({
    access: 'anyone',
    refusesEnded: true,
    body: v.object({
      type: v.picklist(FEEDBACK_TYPES),
      text: text(REPORT_TEXT.most),
      repro: v.optional(text(REPORT_TEXT.most), ''),
      freq: v.optional(v.picklist(FREQUENCIES), ''),
      dev: deviceReport,
      imgs: v.optional(wholeNumber(0, MOST_PICTURES), 0),
      gnick: v.optional(text(LONGEST.guestName), ''),
    }),
    handle({ backEnd, account, address, body }) {
      // Texts are tidied before the length check, so padding with spaces does not help a short
      // one. An account with 19 pictures kept that offers 2 is promised 1. Guests are promised
      // none, as the picture route needs an account that matches the report's.
      const report: NewReport = {
        accountId: account?.id ?? null,
        guestName: account ? '' : tidy(body.gnick),
        type: body.type,
        text: tidy(body.text),
        repro: tidy(body.repro),
        freq: body.freq,
        device: body.dev,
        pictures: account ? picturesWanted(backEnd, account.id, body.imgs) : 0,
      };
      if (report.text.length < REPORT_TEXT.least) throw refuse(reason('feedback.short', { least: REPORT_TEXT.least }));
      // Looked up before the tally is touched, so repeating a report whose answer was lost costs
      // none of the hourly 5. A guest's null account matches no row in SQL, so this finds nothing
      // for guests and each of their reports is counted.
      const sent = sameReport(backEnd, report);
      const mayReport = () =>
        account
          ? backEnd.tally.take(`feedback ${account.id}`, REPORTS.ofPlayer)
          : backEnd.tally.takeFrom(address, REPORTS.ofGuests, 'feedback');
      if (!sent && !mayReport()) {
        throw refuse(commonReason('http.tooMany'), { status: 429 });
      }
      const id = sent ?? fileFeedback(backEnd, report);
      // A guest has no use for an id, having neither a list nor pictures to send.
      if (!account) return {};
      const note = report.pictures < body.imgs ? worded({ note: reason('feedback.enough') }) : {};
      return { id, img: { want: report.pictures, ...note }, list: ownFeedback(backEnd, account.id) };
    },
  }),

  'POST /api/feedback/img': route({
    body: v.object({
      id: wholeNumber(1, Number.MAX_SAFE_INTEGER),
      n: wholeNumber(0, MOST_PICTURES - 1),
      data: v.string(),
    }),
    maxBytes: PICTURE_BYTES,
    handle({ backEnd, account, address, body: { id, n, data } }) {
      const report = feedbackById(backEnd, id);
      // An unknown id, a guest's report and somebody else's all get the same refusal, so the
      // answer does not tell which ids exist. `n` counts from 0: with 2 pictures promised, 0 and 1
      // pass.
      if (report?.accountId !== account.id || n >= report.pictures) throw refuse(reason('feedback.notYours'));
      // Reports that were sent together were all promised the same room.
      const hasRoom = hasPicture(backEnd, id, n) || picturesWanted(backEnd, account.id, 1) > 0;
      // The order matters: an account without room is refused before anything is taken from the
      // tally that its address shares with others.
      if (!hasRoom || !backEnd.tally.takeFrom(address, PICTURES_OF_ADDRESS, 'pictures')) {
        throw refuse(reason('feedback.enough'), { status: 429 });
      }
      // The bytes are looked at last, so an unreadable picture has already counted towards the
      // address's 100 a day.
      if (!keepPicture(backEnd, id, n, data)) throw refuse(reason('feedback.noPicture'));
      return {};
    },
  }),
};
