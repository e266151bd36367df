// The season pass, tab by tab. It needs `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

const tab =
  (id: string) =>
  async ({ page, press }: Player) => {
    await press('#btn-pass');
    await page.waitForSelector('[data-p2tab]');
    await press(`[data-p2tab="${id}"]`);
  };

export default {
  levels: tab('levels'),
  missions: tab('missions'),
  daily: tab('daily'),
} satisfies Walks;
