/** The place of the account's notifications in the settings. */
import { mountPushGroup } from '@/account/push/pushSettings';
import { block } from '../rows/rowKinds';
import { closeSettings } from '../settingsEntry';

export const PUSH_BLOCK = block('set-push', (root, game) => {
  const render = mountPushGroup(game.account, root, () => {
    closeSettings(game);
    game.commands.openAccount();
  });
  return { show: () => void render() };
});
