// The back end as it runs for players: on the settings of the environment, with a clock that sets things off even
// while nobody asks.
import { notePort } from './admin/runningServer';
import { createApp } from './app';
import { BackEnd } from './BackEnd';
import { readSettings } from './settings';
import { serveSockets } from './sockets/serveSockets';
import { testWriting } from './status/writeTest';
import { closeWhatIsDue } from './time/closings';
import { CLOSINGS } from './timetable';

const EVERY_MS = { closings: 5000, writeTest: 30_000 } as const;

export function openBackEnd(siteFolder?: string) {
  const settings = readSettings(process.env);
  const backEnd = new BackEnd(settings);
  notePort(backEnd);
  setInterval(() => closeWhatIsDue(backEnd, CLOSINGS), EVERY_MS.closings).unref();
  setInterval(() => testWriting(backEnd), EVERY_MS.writeTest).unref();
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => end(backEnd));
  return { settings, app: createApp(backEnd, siteFolder), sockets: serveSockets(backEnd) };
}

/** Closed, the database is one file again, without a log of what is still to be written into it. */
function end({ store }: BackEnd): void {
  store.close();
  process.exit();
}
