// The profile's pickers and creator cards. They need a signed-in player: `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

const profileAt =
  (selector: string) =>
  async ({ page, press }: Player) => {
    await press('#btn-account');
    await page.locator(selector).evaluate((part) => part.scrollIntoView());
  };

export default {
  tags: profileAt('#acc-tags'),
  creator: profileAt('#acc-creator'),
  flag: ({ press }) => press('#btn-account', '#acc-cc', '[data-key="all-AO"]'),
} satisfies Walks;
