/**
 * One action at a time: a purchase, a form on its way, an answer to a gift. What is asked for meanwhile does nothing, and
 * an action that throws holds up no later one. Where another player or another visit begins anew, so does the holder,
 * with a new one of these: what is still under way then ends for nobody.
 */
export class OneAtATime {
  private running = false;

  get busy(): boolean {
    return this.running;
  }

  /** Answers what the work answers, or undefined when another was under way. */
  async run<Answer>(work: () => Promise<Answer>): Promise<Answer | undefined> {
    if (this.running) return undefined;
    this.running = true;
    try {
      return await work();
    } finally {
      this.running = false;
    }
  }
}
