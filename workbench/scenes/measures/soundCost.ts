import type { Scene } from '../../scene';
import { renderTake } from '../../sound/offlineRender';
import { playPursuit } from '../../sound/raceTakes';

export interface SoundCost {
  meanFrameMs: number;
  /** The most nodes that were connected at once, in each minute. */
  nodesByMinute: number[];
}

/** The frames stay as long as the game's; only the audio thread has less to render. */
const SAMPLE_RATE = 16000;

/** The nodes that have an output connected, kept up to date by watching every connection of the page. */
function watchConnections(): Set<AudioNode> {
  const connected = new Set<AudioNode>();
  for (const method of ['connect', 'disconnect'] as const) {
    const watched = new Proxy(AudioNode.prototype[method], {
      apply(call, node: AudioNode, args) {
        connected[method === 'connect' ? 'add' : 'delete'](node);
        return Reflect.apply(call, node, args);
      },
    });
    Object.assign(AudioNode.prototype, { [method]: watched });
  }
  return connected;
}

export default {
  about: 'What the sound of a long pursuit costs a frame, and how many audio nodes it keeps alive: minutes',
  async show(params): Promise<SoundCost> {
    const minutes = params.number('minutes', 10);
    const connected = watchConnections();
    const nodesByMinute = new Array<number>(minutes).fill(0);
    const { frameMs } = await renderTake(
      {
        seconds: 60 * minutes,
        start(audio) {
          const play = playPursuit(audio);
          return (frame) => {
            play(frame);
            const minute = Math.floor(frame.time / 60);
            nodesByMinute[minute] = Math.max(nodesByMinute[minute], connected.size);
          };
        },
      },
      SAMPLE_RATE,
    );
    return { meanFrameMs: frameMs.reduce((sum, ms) => sum + ms) / frameMs.length, nodesByMinute };
  },
} satisfies Scene;
