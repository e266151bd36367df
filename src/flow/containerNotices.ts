/** Tells players when a container is ready: in the apps the phone does it, and in a browser the server's push. */
import { call } from '@/account/client/serverCall';
import { LazyModule } from '@/base/loading/LazyModule';
import type { Game } from '@/core/Game';
import { hasLocalNotify } from '@/economy/containers/notices/localNotices';
import { containersOn } from '@/economy/luckGate';
import { openContainersFromLink } from '@/economy/trunk/containersEntry';
import { showToast } from '@/hud/race/Notices';
import { renderSettings } from '@/settings/settingsEntry';
import { switchOn } from '@/shell/launch/launchSwitches';
import { saveSettings } from '@/shell/settings/settings';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'cxn.blocked': 'As notificações do Corvena estão bloqueadas neste celular. Libere nas configurações do aparelho.',
});

const notices = new LazyModule(() => import('@/economy/containers/notices/cxNotify'));

/** At the start. A notice may have opened the app. */
export function bindContainerNotices(game: Game): void {
  notices.whenLoaded(() =>
    notices.module?.installCxNotices({
      enabled: () => game.settings.cxNotify,
      visible: () => switchOn('portamalas') && containersOn(),
      open: () => openContainersFromLink(game),
      explain: async () => (await import('@/economy/containers/notices/noticeAskCard')).cxAskCard(),
    }),
  );
  if (hasLocalNotify()) void notices.load();
}

export async function openLinkedContainers(): Promise<void> {
  await notices.load();
  notices.module?.openCxFromNotice();
}

/** On the phone itself. Without a player no notice is left. */
export async function planContainerNotices({ account: { user } }: Game): Promise<void> {
  if (!hasLocalNotify()) return;
  const at = Date.now();
  await notices.load();
  void notices.module?.queueCxSync(user?.containers, at);
}

/** The setting is this device's, and the push the account's: in a browser that takes push, the account decides. */
export async function adoptPushWish(game: Game): Promise<void> {
  const { account, settings } = game;
  const { token } = account;
  if (hasLocalNotify() || !account.user) return;
  const push = await import('@/account/push/webPush').catch(() => null);
  if ((await push?.pushState(account)) !== 'on') return;
  const record = await call(account, 'GET /api/push/me');
  const wish = record.ok ? record.prefs.cx : undefined;
  if (wish === undefined || wish === settings.cxNotify || token !== account.token) return;
  settings.cxNotify = wish;
  saveSettings(settings);
  renderSettings(game);
}

/** The player has changed the setting. */
export async function applyNoticeSetting({ account, hud, settings }: Game): Promise<void> {
  const { cxNotify } = settings;
  if (account.loggedIn) void call(account, 'POST /api/push/prefs', { prefs: { cx: cxNotify } });
  if (!hasLocalNotify()) return;
  await notices.load();
  if (!cxNotify) void notices.module?.resyncCxNotices();
  else if ((await notices.module?.enableCxNotices()) === 'denied') showToast(hud, tr('cxn.blocked'));
}
