/** Measures how loud a sound is right now. It listens on the side, and changes nothing on the sound's way. */
export class LevelMeter {
  /** Of the last measurement. */
  readonly samples: Float32Array<ArrayBuffer>;
  private readonly analyser: AnalyserNode;

  constructor(
    private readonly source: AudioNode,
    size: number,
  ) {
    this.analyser = source.context.createAnalyser();
    this.analyser.fftSize = size;
    this.samples = new Float32Array(size);
    source.connect(this.analyser);
  }

  /** The root mean square, 0 to 1. */
  read(): number {
    const { samples } = this;
    this.analyser.getFloatTimeDomainData(samples);
    let energy = 0;
    for (const sample of samples) energy += sample * sample;
    return Math.sqrt(energy / samples.length);
  }

  /** A stopped context shows its last samples for ever. */
  get isStopped(): boolean {
    return this.source.context.state !== 'running';
  }

  release(): void {
    this.source.disconnect(this.analyser);
  }
}
