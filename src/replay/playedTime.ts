/** The clock that both kinds of replay play by. It comes with the page; what plays a saved one does not. */
interface Playback {
  readonly paused: boolean;
  readonly t: number;
  readonly end: number;
  readonly speed: number;
}

/** The time that the world moves on by while a replay plays for `dt`. */
export function playedTime({ paused, t, end, speed }: Playback, dt: number): number {
  return paused || t >= end ? 0 : dt * speed;
}
