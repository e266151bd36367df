// stream=like.follow.gift: the viewers of a live do these, in a run of its mode. `heli` is a dear gift, `goal` a full goal.
import type { LiveRuntime } from '@/live/stream/LiveRuntime';
import type { ViewerAct } from '@/live/stream/viewerActs';
import type { Setup } from '../race';

const VIEWERS = ['@nanda.drift', '@juninho_turbo', '@bia.na.pista', '@ze_da_br', '@carol.velmir'] as const;
const GIFT: ViewerAct = { kind: 'gift', who: '', n: 1, streak: 0, diamonds: 1, isTest: false };
const ACTS: Readonly<Record<string, Partial<ViewerAct>>> = {
  gift: { n: 5, streak: 5 },
  heli: { diamonds: 99 },
  like: { kind: 'like', n: 50, diamonds: 0 },
  share: { kind: 'share', diamonds: 0 },
  follow: { kind: 'follow', diamonds: 0 },
  sub: { kind: 'sub', diamonds: 0 },
  goal: { diamonds: 300 },
};

export default (async ({ game }, params) => {
  const acts = params.text('stream', '').split('.').filter(Boolean);
  if (acts.length === 0) return;
  await game.screens.streamer.warm();
  const runtime = game.streamer.rt as LiveRuntime;
  game.streamer.active = true;
  runtime.raceStart();
  runtime.hear(acts.map((act, i) => ({ ...GIFT, who: VIEWERS[i % VIEWERS.length], ...ACTS[act] })));
}) satisfies Setup;
