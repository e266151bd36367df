// E-mail to players: through the mail service of the settings, or into the outbox while stand-ins are on.
import type { BackEnd } from '../BackEnd';
import { putInOutbox } from '../standIns/outbox';
import { logFault } from '../status/logFault';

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

async function deliver(backEnd: BackEnd, to: string, mail: Mail): Promise<void> {
  const { smtpUrl, mailFrom } = backEnd.settings;
  const { createTransport } = await import('nodemailer');
  try {
    await createTransport(smtpUrl).sendMail({ from: mailFrom, to, ...mail });
  } catch (error) {
    // The error itself holds the player's address.
    const { responseCode, code } = error as { responseCode?: number; code?: string };
    const how = responseCode ? `answered ${responseCode}` : `cannot be reached (${code})`;
    logFault(backEnd, `A mail was not delivered: the mail service of SMTP_URL ${how}.`);
  }
}
