/** Rewarded videos outside the Android app: none are offered yet, and a browser may say that they are coming. */
import { inAppShell, isStoreBuild } from '@/shell/appShell';

export class WebAds {
  /** The two are called around every video, the native ones too: the game falls silent for it. */
  constructor(
    readonly onPause: () => void,
    readonly onResume: () => void,
  ) {}

  readonly available: boolean = false;

  get pending(): boolean {
    return !inAppShell() && !isStoreBuild();
  }

  /** There is nothing to fetch before a video while none are offered. */
  warm(): void {}

  async show(): Promise<'viewed' | 'dismissed' | 'unavailable'> {
    return 'unavailable';
  }
}
