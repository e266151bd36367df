/** Plays audio files from the player's device one after another. Nothing leaves the page, and the list ends with it. */
import type { ExternalPlayer } from './MusicMixer';

const MAX_MY_TRACKS = 200;
/** File choosers on phones often give no type. */
const AUDIO_ENDING = /\.(mp3|m4a|aac|ogg|oga|opus|wav|flac|webm|mp4)$/i;

export class MyTracksPlayer implements ExternalPlayer {
  readonly el = new Audio();
  private list: { url: string; name: string }[] = [];
  private i = 0;
  /** The mixer wants to hear it. */
  private playing = false;
  /** Files in a row that could not be played. */
  private fails = 0;

  constructor(private readonly onChange: () => void) {
    this.el.preload = 'auto';
    this.el.addEventListener('playing', () => {
      this.fails = 0;
    });
    this.el.addEventListener('ended', () => {
      this.fails = 0;
      this.skip();
    });
    this.el.addEventListener('error', () => this.passOver());
  }

  get active(): boolean {
    return this.count > 0;
  }

  get count(): number {
    return this.list.length;
  }

  get current(): string {
    return this.list[this.i]?.name.replace(/\.[^.]+$/, '') ?? '';
  }

  /** Answers how many files were taken. Without any, the old list stays. */
  set(files: Iterable<File>): number {
    const songs = [...files].filter(({ type, name }) => type.startsWith('audio/') || AUDIO_ENDING.test(name));
    if (songs.length === 0) return 0;
    this.release();
    this.list = songs.slice(0, MAX_MY_TRACKS).map((file) => ({ url: URL.createObjectURL(file), name: file.name }));
    this.load();
    return this.count;
  }

  skip(): void {
    if (!this.active) return;
    this.i = (this.i + 1) % this.count;
    this.load();
  }

  clear(): void {
    this.release();
    this.onChange();
  }

  setPlaying(on: boolean): void {
    this.playing = on && this.active;
    if (this.playing && this.el.paused) this.play();
    else if (!this.playing && !this.el.paused) this.el.pause();
  }

  private load(): void {
    this.el.src = this.list[this.i].url;
    if (this.playing) this.play();
    this.onChange();
  }

  /** A platform that waits for a gesture refuses; the next change of track or mode asks again. */
  private play(): void {
    this.el.play().catch(() => undefined);
  }

  private passOver(): void {
    if (!this.active) return;
    if (++this.fails < this.count) {
      this.skip();
      return;
    }
    this.playing = false;
    this.onChange();
  }

  private release(): void {
    this.el.pause();
    this.el.removeAttribute('src');
    this.el.load();
    for (const { url } of this.list) URL.revokeObjectURL(url);
    this.list = [];
    this.i = this.fails = 0;
  }
}
