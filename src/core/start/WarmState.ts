/** What has been prepared ahead of being seen, and what is on its way. */
import type { Group } from 'three';
import type { RouteGenerator } from '@/road/route/RouteGenerator';

export class WarmState {
  /** The environment map has been baked. */
  envReady: Promise<void> = Promise.resolve();
  firstCarIn = false;
  /** When the frame loop started. */
  bootAt = 0;
  /** The road of the next solo run, generated in idle time. */
  nextSolo: RouteGenerator | null = null;
  /** The race copies of the player's car whose shaders are compiled. */
  readonly raceCarWarmed = new WeakSet<Group>();
  raceCarWarmBusy = false;
  /** The helicopter's module is on its way. */
  heliLoading = false;
  /** The look whose lite materials are compiled. */
  liteSampleKey = '';
  liteSampleBusy = false;
}
