// The garage's saved looks.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

/**
 * Opens the tab of presets, which `savedLooks` then fills by saving once, choosing a pack and
 * saving again before opening a menu.
 */
const noLooks = ({ press }: Player) => press('#btn-garage', '[data-tab="presets"]');

export default {
  noLooks,
  async savedLooks(player) {
    await noLooks(player);
    await player.press('#preset-save', '[data-pack="jdm"]', '#preset-save', '.has-lock [data-act="more"]');
  },
} satisfies Walks;
