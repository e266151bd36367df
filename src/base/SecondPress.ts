/** For what costs something, or cannot be taken back: the first press only asks, and one soon after is the answer. */
export class SecondPress {
  /** What waits for its second press; empty for nothing. */
  armed = '';
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly withinMs: number) {}

  /** Answers whether it is the second press on the same thing. `whenOver` is called when none has come in time. */
  press(what: string, whenOver: () => void): boolean {
    const isSecond = this.armed === what;
    clearTimeout(this.timer);
    this.armed = isSecond ? '' : what;
    if (isSecond) return true;
    this.timer = setTimeout(() => {
      this.armed = '';
      whenOver();
    }, this.withinMs);
    return false;
  }
}
