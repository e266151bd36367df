// events=50: so many things a second that a live's viewers do, read as they come from the server, in a run of its mode.
import type { LiveRuntime } from '@/live/stream/LiveRuntime';
import { readActs } from '@/live/stream/viewerActs';
import { STREAM_KINDS } from '@/site/stream/streamProtocol';
import type { Setup } from '../race';

const FRAMES_PER_SECOND = 60;

function eventText(index: number): string {
  const kind = STREAM_KINDS[index % STREAM_KINDS.length];
  const user = { id: `v${index}`, handle: `viewer.${index % 900}`, name: 'Viewer' };
  const gift = kind === 'gift' && { id: 1, name: 'Rosa', type: 1, count: 1, end: false, diamonds: 1 };
  return JSON.stringify({ id: `e${index}`, src: 'tikfinity', at: 0, kind, user, gift, n: 1, streak: 0 });
}

export default (async ({ game }, params) => {
  const perFrame = params.number('events', 0) / FRAMES_PER_SECOND;
  if (perFrame === 0) return;
  await game.screens.streamer.warm();
  const runtime = game.streamer.rt as LiveRuntime;
  game.streamer.active = true;
  runtime.raceStart();
  const { frame } = runtime;
  let due = 0;
  let sent = 0;
  runtime.frame = (state, dt) => {
    for (due += perFrame; due >= 1; due--) runtime.hear(readActs(JSON.parse(`[${eventText(sent++)}]`)));
    frame.call(runtime, state, dt);
  };
}) satisfies Setup;
