/**
 * Asks the server which features are live and hands its answer, the launch object, to everyone who keeps a switch.
 * Keepers on the floors above are not imported: the start registers them.
 */
import { asRecord } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { withTimeout } from '@/base/withTimeout';
import { httpBase } from '@/shell/buildSettings';
import { takeMinApp } from '@/shell/update/minApp';
import { announceLaunch, LAUNCH_DEFAULTS, takeLaunchSwitches } from './launchSwitches';

const REQUEST_TIMEOUT_MS = 8000;

/** Takes its members of the launch object. The switches of `LAUNCH_TABLE` have been taken by then. */
type LaunchReceiver = (launch: LaunchAnswer) => void;

let receivers: readonly LaunchReceiver[] = [];
let firstRequest: Promise<void> | undefined;
/** The answer that somebody wanted before the game stood, until the first `fetchLaunch` takes it. */
let earlyAnswer: Promise<LaunchAnswer | null> | undefined;
/** The launch object that was applied last, as text. */
let applied = '';

export function registerLaunchReceivers(inOrder: readonly LaunchReceiver[]): void {
  receivers = inOrder;
}

/** For what must be decided before there is a game that the switches could be applied to. */
export function peekLaunch(): Promise<LaunchAnswer | null> {
  earlyAnswer ??= requestLaunch();
  return earlyAnswer;
}

/** Never fails: without a good answer the switches stay as they were. */
export function fetchLaunch(): Promise<void> {
  const request = nextAnswer().then((launch) => {
    if (launch) applyLaunch(launch);
  });
  firstRequest ??= request;
  return request;
}

/** An early question that got no answer is asked again. */
async function nextAnswer(): Promise<LaunchAnswer | null> {
  const early = earlyAnswer;
  earlyAnswer = undefined;
  return (early && (await early)) ?? requestLaunch();
}

/** Waits for the first request, for decisions that must not rest on cached switches. */
export function launchReady(): Promise<void> {
  return firstRequest ?? Promise.resolve();
}

async function requestLaunch(): Promise<LaunchAnswer | null> {
  try {
    return await withTimeout(REQUEST_TIMEOUT_MS, async (signal) => {
      const response = await fetch(`${httpBase()}/api/launch`, { cache: 'no-store', signal });
      if (response.status === 404) return LAUNCH_DEFAULTS;
      return response.ok ? asRecord(asRecord(await response.json()).launch ?? LAUNCH_DEFAULTS) : null;
    });
  } catch {
    return null;
  }
}

/** A switch is on only when its member is exactly `true`. The object applied last wins. */
export function applyLaunch(source: LaunchAnswer | undefined): void {
  const launch: LaunchAnswer = asRecord(source);
  takeMinApp(launch);
  const changed = takeLaunchSwitches(launch);
  for (const take of receivers) take(launch);
  const before = applied;
  applied = JSON.stringify(launch);
  announceLaunch(changed, applied !== before);
}
