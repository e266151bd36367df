/** The place of the account's notifications in the settings. */
import { pushSupported } from '@/account/push/pushDevices';
import { mountPushGroup } from '@/account/push/pushSettings';
import { hasLocalNotify } from '@/economy/containers/notices/localNotices';
import { containersOn } from '@/economy/luckGate';
import { switchOn } from '@/shell/launch/launchSwitches';
import { block } from '../rows/rowKinds';
import { closeSettings } from '../settingsEntry';

/**
 * Gives the account's push group its own element in the settings table, and the callbacks through
 * which it reads and changes the game.
 */
export const PUSH_BLOCK = block('set-push', (root, game) =>
  mountPushGroup(game.account, root, {
    signIn() {
      closeSettings(game);
      game.commands.openAccount();
    },
    // Both features must be on, and the device needs at least one way to deliver: local notices or
    // push.
    tellsOfContainers: () => switchOn('portamalas') && containersOn() && (hasLocalNotify() || pushSupported()),
    cxNotify: () => game.settings.cxNotify,
    setCxNotify: (on) => game.commands.applySetting('cxNotify', on),
  }),
);
