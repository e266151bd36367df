// The back end as it runs for players: on the settings of the environment, with a clock that sets things off even
// while nobody asks.
import { createApp } from './app';
import { BackEnd } from './BackEnd';
import { readSettings } from './settings';
import { serveSockets } from './sockets/serveSockets';
import { closeWhatIsDue } from './time/closings';
import { CLOSINGS } from './timetable';

const LOOK_EVERY_MS = 5000;

export function openBackEnd(siteFolder?: string) {
  const settings = readSettings(process.env);
  const backEnd = new BackEnd(settings);
  setInterval(() => closeWhatIsDue(backEnd, CLOSINGS), LOOK_EVERY_MS).unref();
  return { settings, app: createApp(backEnd, siteFolder), sockets: serveSockets(backEnd) };
}
