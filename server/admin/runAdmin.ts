// The admin tool. It opens the same file as the running server, which sees its changes at once.

import type { BackEnd } from '../BackEnd';
import { type AdminCommand, AdminError } from './adminCommand';
import { backup } from './commands/backup';
import { career, wanted } from './commands/career';
import { check } from './commands/check';
import { clock } from './commands/clock';
import { container } from './commands/container';
import { drivers } from './commands/drivers';
import { eventPreview } from './commands/eventPreview';
import { feedback } from './commands/feedback';
import { funnel } from './commands/funnel';
import { ghost } from './commands/ghost';
import { give } from './commands/give';
import { terror, zone } from './commands/legend';
import { live } from './commands/live';
import { loan } from './commands/loan';
import { mail } from './commands/mail';
import { orders, pay, refuse, reverse } from './commands/orders';
import { outbox } from './commands/outbox';
import { passXp } from './commands/passXp';
import { push } from './commands/push';
import { pr, ranked } from './commands/ranked';
import { reports } from './commands/reports';
import { resetCode } from './commands/resetCode';
import { restart } from './commands/restart';
import { reviews } from './commands/reviews';
import { role } from './commands/role';
import { set } from './commands/set';
import { show } from './commands/show';
import { streamer } from './commands/streamer';
import { support } from './commands/support';
import { tune } from './commands/tune';
import { xp } from './commands/xp';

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

export async function runAdmin(backEnd: BackEnd, [name, ...args]: readonly string[]) {
  if (!Object.hasOwn(COMMANDS, name)) return { ok: name === undefined, text: help() };
  try {
    return { ok: true, text: (await COMMANDS[name].run(backEnd, args)).join('\n') };
  } catch (error) {
    if (!(error instanceof AdminError)) throw error;
    return { ok: false, text: `${error.message}\nUsage: npm run admin -- ${name} ${COMMANDS[name].usage}` };
  }
}

function help(): string {
  const entries = Object.entries(COMMANDS).map(([name, { usage, about }]) => `  ${name} ${usage}\n      ${about}`);
  return ['npm run admin -- <command>', ...entries].join('\n');
}
