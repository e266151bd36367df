// The release notes, from the lobby's dock.
import type { Walks } from '../../../scripts/browser/walks';

export default {
  async notes({ page, press }) {
    await press('#btn-news');
    await page.waitForSelector('.news-rel');
  },
} satisfies Walks;
