// `npm run live -- [events a second]`: plays a live for the bridge page, in the place of the streamer's desktop tool.
import { ScriptedLive, TOOL_PORT } from '../live/ScriptedLive';

const USUAL_PER_SECOND = 0.5;

const perSecond = Number(process.argv[2] ?? USUAL_PER_SECOND);
if (!(perSecond > 0)) {
  console.error('How many events a second? For example: npm run live -- 2');
  process.exit(1);
}

const live = new ScriptedLive();
live.onFault((error) => {
  console.error(`Port ${TOOL_PORT} cannot be used: ${error.message}`);
  process.exit(1);
});
live.onReader(() => console.log('The bridge is listening.'));
console.log(`A live is on: open the bridge page on this computer. Ctrl+C ends it.`);

setInterval(() => {
  if (live.readers === 0) return;
  const messages = live.next();
  live.send(...messages);
  console.log(messages[0].event + (messages.length > 1 ? ` (${messages.length} messages)` : ''));
}, 1000 / perSecond);
