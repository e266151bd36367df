/** Where the picture of an item lies. One that fails to load is replaced on the spot. */
import { once } from '@/base/loading/once';
import { BUILD_TAG } from '@/shell/buildSettings';

const SHOP_PICTURE = /\/shop\/.+\.webp/;

async function repair({ target }: Event): Promise<void> {
  if (!(target instanceof HTMLImageElement) || !SHOP_PICTURE.test(target.src)) return;
  const pictures = await import('@/garage/icons/itemPictures').catch(() => null);
  pictures?.fixBrokenShopImg(target);
}

/** Load errors do not bubble. */
const watchErrors = once(() => document.addEventListener('error', repair, true));

export function shopImageUrl(itemId: string): string {
  watchErrors();
  return `./shop/${encodeURIComponent(itemId.replaceAll(':', '-'))}.webp?v=${BUILD_TAG}`;
}
