// The admin tool. It opens the same file as the running server, which sees its changes at once.
import type { BackEnd } from '../BackEnd';
import { explained } from '../store/fileFaults';
import { type AdminCommand, AdminError } from './adminCommand';
import { container } from './commands/accounts/container';
import { give } from './commands/accounts/give';
import { loan } from './commands/accounts/loan';
import { mail } from './commands/accounts/mail';
import { orders, pay, refuse, reverse } from './commands/accounts/orders';
import { resetCode } from './commands/accounts/resetCode';
import { show } from './commands/accounts/show';
import { feedback } from './commands/community/feedback';
import { reports } from './commands/community/reports';
import { reviews } from './commands/community/reviews';
import { role } from './commands/community/role';
import { streamer } from './commands/community/streamer';
import { support } from './commands/community/support';
import { backup } from './commands/operation/backup';
import { check } from './commands/operation/check';
import { clock } from './commands/operation/clock';
import { funnel } from './commands/operation/funnel';
import { outbox } from './commands/operation/outbox';
import { push } from './commands/operation/push';
import { restart } from './commands/operation/restart';
import { set } from './commands/operation/set';
import { career, wanted } from './commands/progress/career';
import { passXp } from './commands/progress/passXp';
import { pr, ranked } from './commands/progress/ranked';
import { tune } from './commands/progress/tune';
import { xp } from './commands/progress/xp';
import { ghost, terror, zone } from './commands/road/calls';
import { drivers } from './commands/road/drivers';
import { eventPreview } from './commands/road/eventPreview';
import { live } from './commands/road/live';

const COMMANDS: Readonly<Record<string, AdminCommand>> = {
  show,
  give,
  container,
  'pass-xp': passXp,
  xp,
  career,
  wanted,
  tune,
  loan,
  mail,
  role,
  'reset-code': resetCode,
  clock,
  set,
  orders,
  pay,
  refuse,
  reverse,
  push,
  outbox,
  reports,
  reviews,
  support,
  streamer,
  funnel,
  feedback,
  'event-preview': eventPreview,
  ghost,
  live,
  zone,
  terror,
  restart,
  ranked,
  pr,
  drivers,
  check,
  backup,
};

const OLDER = 'The database is of an older version than this tool. Restart the server: it brings it up to date.';

export async function runAdmin(backEnd: BackEnd, [name, ...args]: readonly string[], say = (_: string) => {}) {
  if (!Object.hasOwn(COMMANDS, name)) return { ok: name === undefined, text: help() };
  const { run, usage, anyVersion, isOneStep } = COMMANDS[name];
  if (!backEnd.store.isCurrent && !anyVersion) return { ok: false, text: OLDER };
  const work = () => run(backEnd, args, say);
  try {
    const lines = await (isOneStep ? backEnd.store.transaction(work) : work());
    return { ok: true, text: lines.join('\n') || 'There is none.' };
  } catch (error) {
    if (!(error instanceof AdminError)) throw explained(error, backEnd.settings.database);
    return { ok: false, text: `${error.message}\nUsage: npm run admin -- ${name} ${usage}` };
  }
}

function help(): string {
  const entries = Object.entries(COMMANDS).map(([name, { usage, about }]) => `  ${name} ${usage}\n      ${about}`);
  return ['npm run admin -- <command>', ...entries].join('\n');
}
