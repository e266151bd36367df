/** The talking half's microphone. It stays open for a while after each turn, since opening one can take a second. */
import { monoProcessor, processorLoader } from '@/base/audioProcessors';
import { sleep } from '@/base/frames';
import { chain, filterNode, gainNode } from '@/sound/graph/nodes';
import { isLive, openMic, stopMicStream } from '../../voice/mic/micAccess';
import { RADIO_MIC_BLOCK, RADIO_MIC_PROCESSOR } from './radioMicBlock';

const KEPT_OPEN_MS = 15_000;
const PROCESSOR_WAIT_MS = 1500;
/** Nothing above half the radio's rate may reach it. */
const SPEECH = { hz: 3400, q: 0.7 } as const;

const loadProcessor = processorLoader(() => import('./radioMicProcessor?worker&url'));

type OnBlock = (samples: Float32Array) => void;

interface Capture {
  node: AudioNode;
  stop(): void;
}

export class RadioMic {
  private stream: MediaStream | null = null;
  private opening: Promise<MediaStream | null> | null = null;
  private closeTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Undoes the last listen; does nothing while nobody is listening.
   */
  private disconnectAll = (): void => {};
  private hasProcessor = false;

  /** Answers whether there is one to hear. */
  async open(ctx: BaseAudioContext): Promise<boolean> {
    // A close still due from the turn before would otherwise stop the stream in the middle of this
    // one.
    clearTimeout(this.closeTimer);
    // Both are awaited side by side. A processor that takes longer than 1.5 s counts as missing
    // for this turn, and the script node takes over.
    const [stream, hasProcessor] = await Promise.all([
      this.openStream(),
      Promise.race([loadProcessor(ctx), sleep(PROCESSOR_WAIT_MS).then(() => false)]),
    ]);
    this.hasProcessor = hasProcessor;
    return stream !== null;
  }

  /**
   * Needs an open that has answered true, and does nothing without a stream. Call rest before
   * listening again, or the earlier nodes stay connected with nothing left to undo them.
   */
  listen(ctx: AudioContext, onBlock: OnBlock): void {
    const { stream } = this;
    if (!stream) return;
    this.mute(false);
    const source = ctx.createMediaStreamSource(stream);
    const speech = filterNode(ctx, 'lowpass', SPEECH.hz, SPEECH.q);
    const capture = this.capture(ctx, onBlock);
    // Only what leads to the output is run.
    const sink = gainNode(ctx, 0);
    chain(source, speech, capture.node, sink, ctx.destination);
    this.disconnectAll = () => {
      capture.stop();
      for (const node of [source, speech, capture.node, sink]) node.disconnect();
    };
  }

  /**
   * Ends the listening but keeps the stream, with its tracks disabled, for the next turn. Calling
   * it twice does no harm.
   */
  rest(): void {
    this.disconnectAll();
    this.disconnectAll = () => {};
    this.mute(true);
  }

  closeSoon(): void {
    clearTimeout(this.closeTimer);
    this.closeTimer = setTimeout(() => this.close(), KEPT_OPEN_MS);
  }

  close(): void {
    clearTimeout(this.closeTimer);
    // Before the stream is let go, since muting reaches the tracks through it.
    this.rest();
    stopMicStream(this.stream);
    this.stream = null;
  }

  private async openStream(): Promise<MediaStream | null> {
    if (this.stream && isLive(this.stream)) return this.stream;
    stopMicStream(this.stream);
    // Calls that overlap share one request, so pressing twice quickly does not ask for the
    // microphone twice.
    this.opening ??= openMic();
    this.stream = await this.opening;
    this.opening = null;
    return this.stream;
  }

  private capture(ctx: AudioContext, onBlock: OnBlock): Capture {
    // The script node also steps in when the processor was loaded but its node cannot be made.
    return (this.hasProcessor && processorCapture(ctx, onBlock)) || scriptCapture(ctx, onBlock);
  }

  private mute(muted: boolean): void {
    for (const track of this.stream?.getAudioTracks() ?? []) track.enabled = !muted;
  }
}

function processorCapture(ctx: AudioContext, onBlock: OnBlock): Capture | null {
  try {
    const node = monoProcessor(ctx, RADIO_MIC_PROCESSOR, { channelInterpretation: 'speakers' });
    node.port.onmessage = ({ data }) => onBlock(data);
    const stop = () => {
      // The handler goes first, so a block already on its way is not passed on after the turn. The
      // message then makes the processor's process answer false.
      node.port.onmessage = null;
      node.port.postMessage('stop');
    };
    return { node, stop };
  } catch {
    return null;
  }
}

/** For browsers without processors of one's own. */
function scriptCapture(ctx: AudioContext, onBlock: OnBlock): Capture {
  // One channel in and one out, in blocks as long as the processor's, so onBlock gets 2,048
  // samples either way.
  const node = ctx.createScriptProcessor(RADIO_MIC_BLOCK, 1, 1);
  node.onaudioprocess = ({ inputBuffer }) => onBlock(inputBuffer.getChannelData(0));
  const stop = () => {
    node.onaudioprocess = null;
  };
  return { node, stop };
}
