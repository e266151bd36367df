/*
 * Runs sendMail against a tiny SMTP server in the same process, which answers RCPT with 550, and
 * checks the one line logged.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { expect, onTestFinished, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { sendMail } from './sendMail';

test('the log tells of a refused mail, and not whose it was', async () => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {});
  const service = createServer((socket) => {
    socket.write('220 ready\r\n');
    socket.on('data', (line) => {
      // The refusal repeats the address, so a log that passed on the server's own words would fail
      // the last check.
      socket.write(String(line).startsWith('RCPT') ? '550 ana@example.org is unknown\r\n' : '250 ok\r\n');
    });
  }).listen(0, '127.0.0.1');
  onTestFinished(() => void service.close());
  await once(service, 'listening');
  // Port 0 let the system choose, so the number is known only after listening.
  const { port } = service.address() as AddressInfo;

  const env = { STAND_INS: '', SMTP_URL: `smtp://127.0.0.1:${port}`, MAIL_FROM: 'game@example.org' };
  sendMail(new TestServer({ env }).backEnd, 'ana@example.org', { subject: 'Oi', text: 'Olá' });
  // sendMail returns nothing to await, so the log is polled.
  await vi.waitFor(() => expect(said).toHaveBeenCalled(), { timeout: 20_000 });
  expect(said.mock.calls).toEqual([['A mail was not delivered: the mail service of SMTP_URL answered 550.']]);
});
