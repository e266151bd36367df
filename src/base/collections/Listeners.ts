/** The callbacks that want to hear of one kind of change. One that throws is logged and does not silence the rest. */
export class Listeners {
  private readonly callbacks = new Set<() => void>();

  /** Answers the function that removes the callback. */
  add(callback: () => void): () => void {
    this.callbacks.add(callback);
    return () => this.callbacks.delete(callback);
  }

  tell(): void {
    for (const callback of [...this.callbacks]) {
      try {
        callback();
      } catch (error) {
        console.error(error);
      }
    }
  }
}
