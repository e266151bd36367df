// E-mail to players: through the mail service of the settings, or into the outbox while stand-ins are on.
import type { BackEnd } from '../BackEnd';
import { putInOutbox } from '../standIns/outbox';

export interface Mail {
  subject: string;
  text: string;
}

export function mailOn({ settings }: BackEnd): boolean {
  return settings.standIns || (settings.smtpUrl !== '' && settings.mailFrom !== '');
}

/** The mail leaves once the request's transaction has held, and nobody waits for it. */
export function sendMail(backEnd: BackEnd, to: string, mail: Mail): void {
  const { settings, store } = backEnd;
  if (settings.standIns) putInOutbox(backEnd, { kind: 'mail', recipient: to, ...mail });
  else if (mailOn(backEnd)) store.afterCommit(() => deliver(backEnd, to, mail));
}

async function deliver({ settings }: BackEnd, to: string, mail: Mail): Promise<void> {
  const { createTransport } = await import('nodemailer');
  await createTransport(settings.smtpUrl).sendMail({ from: settings.mailFrom, to, ...mail });
}
