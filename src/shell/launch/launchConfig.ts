/**
 * Asks the server which features are live and hands its answer, the launch object, to everyone who keeps a switch.
 * Keepers on the floors above are not imported: the start registers them, and this module fixes their order.
 */
import { asRecord, type RawRecord } from '@/base/fields';
import { withTimeout } from '@/base/withTimeout';
import { httpBase } from '@/shell/buildSettings';
import { takeMinApp } from '@/shell/update/minApp';
import { takeFeatureSwitches } from './featureSwitches';
import { announceLaunch, takeLaunchSwitches } from './launchSwitches';

/** What a server without a launch configuration means: everything off. */
export const LAUNCH_DEFAULTS = { biomes: false, perf: false } as const;

const REQUEST_TIMEOUT_MS = 8000;
const RECEIVER_ORDER = [
  's2',
  'carriola',
  'corNitro',
  'pecasBasicas',
  'progCarros',
  'ia',
  'metricasEstilo',
  'escape2',
  'economia',
  'streamer',
] as const;

/** Takes its members of the launch object. Answering `true` reports a change that `onLaunchFlags` should announce. */
type LaunchReceiver = (launch: RawRecord) => unknown;
type LaunchReceivers = Partial<Record<(typeof RECEIVER_ORDER)[number], LaunchReceiver>>;

const receivers: LaunchReceivers = {};
let firstRequest: Promise<void> | undefined;
/** The answer that somebody wanted before the game stood, until the first `fetchLaunch` takes it. */
let earlyAnswer: Promise<RawRecord | null> | undefined;

export function registerLaunchReceivers(added: LaunchReceivers): void {
  Object.assign(receivers, added);
}

/** For what must be decided before there is a game that the switches could be applied to. */
export function peekLaunch(): Promise<RawRecord | null> {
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
async function nextAnswer(): Promise<RawRecord | null> {
  const early = earlyAnswer;
  earlyAnswer = undefined;
  return (early && (await early)) ?? requestLaunch();
}

/** Waits for the first request, for decisions that must not rest on cached switches. */
export function launchReady(): Promise<void> {
  return firstRequest ?? Promise.resolve();
}

async function requestLaunch(): Promise<RawRecord | null> {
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
export function applyLaunch(source: unknown): void {
  const launch = asRecord(source);
  takeMinApp(launch);
  const changes = [
    ...RECEIVER_ORDER.map((name) => receivers[name]?.(launch)),
    takeFeatureSwitches(launch),
    takeLaunchSwitches(launch),
  ];
  announceLaunch(changes.includes(true));
}
