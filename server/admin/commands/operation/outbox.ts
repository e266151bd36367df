// The mail and push that the stand-ins caught.
import { readOutbox } from '../../../standIns/outbox';
import { brasiliaTime } from '../../../time/calendar';
import { type AdminCommand, countArgument } from '../../adminCommand';

export const outbox: AdminCommand = {
  usage: '[<how many>]',
  about: 'The last mails and pushes that STAND_INS=1 kept from being sent.',
  run(backEnd, [count = '10']) {
    const messages = readOutbox(backEnd).slice(-countArgument(count));
    if (messages.length === 0) return ['The outbox is empty.'];
    return messages.map(
      ({ at, kind, recipient, subject, text }) => `${brasiliaTime(at)}  ${kind} to ${recipient}: ${subject}\n${text}\n`,
    );
  },
};
