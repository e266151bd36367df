/**
 * The apps' opening, once for each launch: the weighted bar and the ambience while the game is made, then the title
 * until the player starts. A browser never downloads it.
 */
import { elById } from '@/base/dom/elements';
import { sleep } from '@/base/frames';
import { writeSessionText, writeText } from '@/base/storage';
import type { BootApi } from '@/flow/start/bootApi';
import { a11yState, onA11yChange } from '@/shell/a11y/a11yState';
import { externalMusic } from '@/sound/music/MusicMixer';
import { probeLive, useStillFrame } from './backdrop';
import { TitleAmbience } from './TitleAmbience';
import { TitleUi } from './TitleUi';
import { WeightedBar } from './WeightedBar';
import './title.lazy.css';

/** The page's first script reads this one, and skips the opening after a reload. */
const THIS_LAUNCH_KEY = 'corvena.appBoot';
const SEEN_KEY = 'corvena.appBootSeen';
const ROOT_CLASSES = ['app-boot', 'ab-calm', 'ab-photo', 'ab-hold', 'ab-tall'];

/** In their order. `bar` is the least time for which the bar is seen, however quick the start. */
const TIMING_MS = { openingLogo: 1350, bar: 2500, barFills: 380, titleArrives: 420, bootFades: 500, titleLeaves: 520 };

const rootClasses = () => document.documentElement.classList;
const until = (time: number) => sleep(Math.max(0, time - performance.now()));

export class AppBoot {
  private readonly load = elById('boot');
  private readonly bar = new WeightedBar(elById('boot-bar'), elById('boot-caption'));
  private readonly amb = new TitleAmbience();
  /** When the opening logo gives way to the bar. */
  private readonly loadAt =
    (performance.getEntriesByType?.('paint')[0]?.startTime ?? performance.now()) + TIMING_MS.openingLogo;
  private title: TitleUi | null = null;
  private readonly stopFollowingA11y = onA11yChange(() => {
    rootClasses().toggle('ab-photo', a11yState.photo);
    rootClasses().toggle('ab-calm', a11yState.reduceMotion);
  });

  constructor() {
    void this.playAmbience();
  }

  readonly updating = (share: number | null): void => this.bar.updating(share);

  /**
   * Completes when the player starts.
   * @param startScene starts the game's frames, for a live scene behind the title
   */
  async run(api: BootApi, startScene: () => void): Promise<{ guest: boolean }> {
    await this.finishBar();
    rootClasses().add('ab-hold');
    const title = this.showTitle(api, startScene);
    await sleep(TIMING_MS.titleArrives);
    this.load.classList.add('done');
    setTimeout(() => this.load.remove(), TIMING_MS.bootFades);

    const outcome = await title.result;
    writeText(SEEN_KEY, '1');
    writeSessionText(THIS_LAUNCH_KEY, '1');
    return outcome;
  }

  /** The title fades, and the menu shows through it. */
  close(): void {
    this.title?.root.classList.add('ab-leave');
    rootClasses().remove('ab-hold');
    setTimeout(() => this.leavePage(), TIMING_MS.titleLeaves);
  }

  /** Takes the whole opening away at once. */
  abort(): void {
    this.bar.stop();
    this.amb.stop(0);
    this.title?.finish();
    externalMusic.on = false;
    this.load.remove();
    this.leavePage();
  }

  private async playAmbience(): Promise<void> {
    await this.amb.load().catch(() => undefined);
    this.bar.mark('amb');
    await until(this.loadAt);
    this.amb.start();
  }

  private async finishBar(): Promise<void> {
    this.bar.mark('fim');
    await until(this.loadAt + TIMING_MS.bar);
    this.bar.target = 1;
    await sleep(TIMING_MS.barFills);
    this.bar.stop();
  }

  private showTitle(api: BootApi, startScene: () => void): TitleUi {
    const live = !useStillFrame(api);
    externalMusic.on = live;
    if (live) startScene();
    this.title = new TitleUi(api, this.amb);
    if (live) void probeLive(this.title);
    else this.title.showStill(api.stillFrame());
    return this.title;
  }

  private leavePage(): void {
    this.stopFollowingA11y();
    this.title?.root.remove();
    this.title = null;
    rootClasses().remove(...ROOT_CLASSES);
  }
}
