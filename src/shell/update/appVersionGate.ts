/** Stops an app that is older than the server allows, at the first moment when that interrupts nothing. */
import { sleep } from '@/base/frames';
import { inAppShell } from '@/shell/appShell';
import { userAgent } from '@/shell/device';
import { onLaunchApplied } from '@/shell/launch/launchSwitches';
import { type AppVersionInfo, appVersionFrom, requiredUpdate } from './minApp';
import { nativeBuildCode, otaInfo } from './overTheAir';

const IDLE_POLL_MS = 1000;

const gate = {
  started: false,
  checking: false,
  /** Which card has been shown. The store's is final, and a bundle is offered only once. */
  shown: null as 'ota' | 'store' | null,
};

export async function appVersionInfo(): Promise<AppVersionInfo> {
  return appVersionFrom(await otaInfo(), await nativeBuildCode());
}

export function startUpdateGate(mayBlock: () => boolean): void {
  if (gate.started || !inAppShell() || userAgent().includes('CorvenaPC')) return;
  gate.started = true;
  const check = async (): Promise<void> => {
    if (gate.checking || gate.shown === 'store') return;
    gate.checking = true;
    // A card that could not be downloaded is tried again with the next launch object.
    await blockIfOutdated(mayBlock).catch(() => undefined);
    gate.checking = false;
  };
  onLaunchApplied(check);
  void check();
}

async function blockIfOutdated(mayBlock: () => boolean): Promise<void> {
  const info = await appVersionInfo();
  const needed = requiredUpdate(info);
  if (!needed || needed === gate.shown) return;
  // The download comes first: a race could begin while it lasts.
  const { showOtaUpdate, showStoreUpdate } = await import('./forcedUpdate');
  while (!mayBlock()) await sleep(IDLE_POLL_MS);
  gate.shown = needed;
  if (needed === 'store') showStoreUpdate(info.channel);
  else void showOtaUpdate();
}
