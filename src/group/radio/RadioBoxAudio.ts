/** The push-to-talk radio without its buttons: who is heard, and the player's own turn from the press to the release. */
import { registerTexts, tr } from '@/shell/text/texts';
import { RadioTalkers } from './RadioTalkers';
import type { RadioFault, RadioMsg, RadioPacket } from './radioRecords';
import { BeepLimits, OWN_BEEPS } from './sound/BeepLimits';
import { toBase64 } from './sound/muLaw';
import { RadioBus } from './sound/RadioBus';
import { RadioEncoder } from './sound/RadioEncoder';
import { RadioMic } from './sound/RadioMic';
import { type BeepMode, playCrackle, playOpening, playRelease } from './sound/radioSounds';

registerTexts({
  'voz.radioNone': 'Sem rádio agora.',
  'voz.radioDown': 'Você bateu: rádio fora do ar até voltar para a pista.',
  'voz.radioMic': 'Sem permissão para o microfone. Libere nas permissões do navegador/app.',
});

type SendPacket = (packet: RadioPacket) => void;

type TalkState = 'idle' | 'opening' | 'live';
type Refusal = RadioFault | 'mic' | 'down';

export interface RadioHost {
  /** Null until the page may make a sound. */
  context(): AudioContext | null;
  /** Where voices echo in a tunnel. */
  echo(): AudioNode | null;
  /** The player's settings, as they are now. */
  settings(): { volume: number; hears: boolean; beep: BeepMode };
  isMuted(id: number): boolean;
  onTalkers(ids: readonly number[]): void;
  onTalk(state: TalkState): void;
  onDenied(why: Refusal | undefined, text: string): void;
}

const TICK_MS = 400;
const OPENS_AFTER_S = 0.005;

interface Output {
  bus: RadioBus;
  talkers: RadioTalkers;
}

export class RadioBoxAudio {
  /** The player has silenced everybody for this match. */
  roomDeaf = false;
  talk: TalkState = 'idle';
  private link: SendPacket | null = null;
  private output: Output | null = null;
  /** The car has crashed or was stopped: no talking until it drives again. */
  private down = false;
  /** Counts the presses: what a press was waiting for may come after the next one. */
  private press = 0;
  private isWanted = false;
  private isQuiet = false;
  private shown = '';
  private timer: ReturnType<typeof setInterval> | undefined;
  private readonly beeps = new BeepLimits();
  private readonly mic = new RadioMic();
  private readonly encoder = new RadioEncoder();

  constructor(private readonly host: RadioHost) {}

  /** Another match, or none. Nothing of the one before goes on. */
  setLink(link: SendPacket | null): void {
    this.release();
    this.link = link;
    this.down = this.roomDeaf = false;
    this.beeps.clear();
    this.output?.talkers.dropIf(() => true);
    if (!link) this.mic.close();
    this.settle();
  }

  receive(msg: RadioMsg): void {
    if (msg.a === 'ok') return;
    if (msg.a === 'deny') {
      if (this.isWanted || this.talk !== 'idle') this.endTurn('denied');
      this.host.onDenied(msg.why, msg.text || tr('voz.radioNone'));
      return;
    }
    if (msg.a === 'off') this.output?.talkers.end(msg.id, msg.cut ? 'cut' : 'stopped');
    else if (this.isUnheard(msg.id)) this.output?.talkers.end(msg.id, 'silent');
    else this.hear(msg);
    this.settle();
  }

  applyVolume(): void {
    this.settle();
  }

  /** Whoever is not to be heard any more falls silent in the middle of a word. */
  refreshMutes(): void {
    this.output?.talkers.dropIf((id) => this.isUnheard(id));
    this.settle();
  }

  async startTalking(): Promise<void> {
    if (!this.link || this.isWanted) return;
    if (this.down) {
      this.host.onDenied('down', tr('voz.radioDown'));
      return;
    }
    const ctx = this.host.context();
    const output = this.openOutput();
    if (!ctx || !output) return;
    const press = ++this.press;
    this.isWanted = true;
    if (ctx.state !== 'running') void ctx.resume().catch(() => undefined);
    this.setTalk('opening');
    const hasMic = await this.mic.open(ctx);
    // Released, crashed or out of the match meanwhile; a later press has its own wait.
    if (!this.isWanted) this.mic.closeSoon();
    if (press !== this.press || !this.isWanted) return;
    if (!hasMic) {
      this.endTurn('denied');
      this.host.onDenied('mic', tr('voz.radioMic'));
      return;
    }
    this.goLive(ctx, output.bus);
  }

  release(): void {
    if (this.isWanted || this.talk !== 'idle') this.endTurn('released');
  }

  /** Called every frame. A crash ends the turn, and the radio is off until the car drives again. */
  setDriving(isDown: boolean, isDriving: boolean): void {
    if (isDriving) this.down = false;
    if (!isDown || this.down) return;
    this.down = true;
    if (this.isWanted || this.talk !== 'idle') this.endTurn('crashed');
  }

  private isUnheard(id: number): boolean {
    return !this.host.settings().hears || this.roomDeaf || this.host.isMuted(id);
  }

  private hear(msg: Extract<RadioMsg, { a: 'on' | 'au' }>): void {
    // On a clock that stands still, in a pause or during a phone call, every turn would wait for it to go on.
    if (this.host.context()?.state !== 'running') return;
    const talkers = this.openOutput()?.talkers;
    const { beep } = this.host.settings();
    if (msg.a === 'on') talkers?.begin(msg.id, beep, msg.q === 1);
    else talkers?.play(msg.id, msg.d, beep);
  }

  private openOutput(): Output | null {
    const ctx = this.host.context();
    if (!this.output && ctx) {
      const bus = new RadioBus(ctx, this.host.echo());
      this.output = { bus, talkers: new RadioTalkers(bus, this.beeps) };
    }
    return this.output;
  }

  private goLive(ctx: AudioContext, bus: RadioBus): void {
    this.link?.({ a: 'on' });
    this.encoder.clear();
    this.mic.listen(ctx, (block) => {
      if (this.talk === 'live') this.encoder.take(block, ctx.sampleRate, this.sendSound);
    });
    this.isQuiet = !this.beeps.take(OWN_BEEPS, performance.now());
    if (!this.isQuiet) playOpening(bus, ctx.currentTime + OPENS_AFTER_S, this.host.settings().beep);
    this.setTalk('live');
  }

  private readonly sendSound = (chunk: Uint8Array): void => this.link?.({ a: 'au', d: toBase64(chunk) });

  private endTurn(why: 'released' | 'crashed' | 'denied'): void {
    const wasLive = this.talk === 'live';
    this.isWanted = false;
    if (wasLive) this.signOff(why);
    this.mic.closeSoon();
    this.setTalk('idle');
  }

  private signOff(why: 'released' | 'crashed' | 'denied'): void {
    this.mic.rest();
    if (why === 'released') this.encoder.finish(this.sendSound);
    if (why !== 'denied') this.link?.({ a: 'off', cut: why === 'crashed' ? 1 : undefined });
    const bus = this.output?.bus;
    if (!bus) return;
    if (why === 'crashed') playCrackle(bus, bus.ctx.currentTime);
    else if (!this.isQuiet) playRelease(bus, bus.ctx.currentTime);
  }

  private setTalk(state: TalkState): void {
    this.talk = state;
    this.settle();
    this.host.onTalk(state);
  }

  /** Levels, list and timer follow whoever is on the air. */
  private settle(): void {
    const { output } = this;
    const count = output?.talkers.liveCount ?? 0;
    output?.bus.setLevel(this.host.settings().volume, count, count > 0 || this.talk === 'live');
    const ids = output?.talkers.ids ?? [];
    if (ids.join() !== this.shown) {
      this.shown = ids.join();
      this.host.onTalkers(ids);
    }
    const isBusy = ids.length > 0 || this.talk !== 'idle';
    if (isBusy) this.timer ??= setInterval(() => this.tick(), TICK_MS);
    else {
      clearInterval(this.timer);
      this.timer = undefined;
    }
  }

  private tick(): void {
    this.output?.talkers.tick();
    this.settle();
  }
}
