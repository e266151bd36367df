// What players have written to the team: to be read, answered with a state, and rewarded.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { findAccountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import {
  FEEDBACK_STATES,
  feedbackById,
  latestFeedback,
  picturesOf,
  type Report,
  rewardFeedback,
  setFeedbackState,
} from '../../../feedback/feedback';
import { isJpeg } from '../../../feedback/pictureBytes';
import { brasiliaTime } from '../../../time/calendar';
import { type AdminCommand, AdminError, countArgument, oneOfArgument } from '../../adminCommand';

const LISTED = 20;

function writerOf(backEnd: BackEnd, { accountId, guestName }: Report): string {
  const account = accountId === null ? undefined : findAccountById(backEnd, accountId);
  return account?.name ?? `guest ${guestName}`.trim();
}

const headline = (backEnd: BackEnd, report: Report) =>
  `${report.id}  ${brasiliaTime(report.at)}  ${report.status}  ${report.type}  ${writerOf(backEnd, report)}`;

function whole(backEnd: BackEnd, report: Report): string[] {
  const { text, repro, freq, device, gems } = report;
  return [
    headline(backEnd, report),
    text,
    ...(repro ? [`How: ${repro}`] : []),
    ...(freq ? [`How often: ${freq}`] : []),
    ...(device ? [`Device: ${JSON.stringify(device)}`] : []),
    ...(gems > 0 ? [`Rewarded with ${gems} gems`] : []),
    `Pictures: ${picturesOf(backEnd, report.id).length}`,
  ];
}

function savePictures(backEnd: BackEnd, { id }: Report, folder = ''): string[] {
  if (!folder) throw new AdminError('Name a folder for the pictures.');
  mkdirSync(folder, { recursive: true });
  return picturesOf(backEnd, id).map((bytes, n) => {
    const file = join(folder, `feedback-${id}-${n + 1}.${isJpeg(bytes) ? 'jpg' : 'webp'}`);
    writeFileSync(file, bytes);
    return file;
  });
}

export const feedback: AdminCommand = {
  usage: `[<id> [pictures <folder> | reward <gems> | state ${FEEDBACK_STATES.join('|')}]]`,
  about: 'The latest reports, or one of them. A reward brings its gems and the Tester tag by letter.',
  run(backEnd, [id, act, value]) {
    if (!id) return latestFeedback(backEnd, LISTED).map((each) => `${headline(backEnd, each)}\n    ${each.text}`);
    const report = feedbackById(backEnd, countArgument(id));
    if (!report) throw new AdminError(`There is no report ${id}.`);
    if (!act) return whole(backEnd, report);
    const chosen = oneOfArgument(act, ['pictures', 'reward', 'state']);
    if (chosen === 'pictures') return savePictures(backEnd, report, value);
    if (chosen === 'state') {
      setFeedbackState(backEnd, report.id, oneOfArgument(value, FEEDBACK_STATES));
    } else if (!rewardFeedback(backEnd, report, countArgument(value))) {
      throw new AdminError('This report has been rewarded before, or is a guest’s.');
    }
    return whole(backEnd, feedbackById(backEnd, report.id) ?? report);
  },
};
