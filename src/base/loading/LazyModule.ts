/** Code that is downloaded on demand, for callers that cannot wait: they use it if it is there. */
export class LazyModule<Module> {
  module: Module | null = null;
  private loading: Promise<void> | null = null;
  private readonly waiting: (() => void)[] = [];

  constructor(private readonly download: () => Promise<Module>) {}

  /** Never rejects: after a failure `module` is still null, and the next call tries again. */
  load(): Promise<void> {
    this.loading ??= this.download().then(
      (module) => {
        this.module = module;
        for (const callback of this.waiting.splice(0)) queueMicrotask(callback);
      },
      () => {
        this.loading = null;
      },
    );
    return this.loading;
  }

  /** Starts no load itself. */
  whenLoaded(callback: () => void): void {
    if (this.module) callback();
    else this.waiting.push(callback);
  }
}
