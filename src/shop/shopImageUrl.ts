/** Where the picture of an item lies. */
import { BUILD_TAG } from '@/shell/buildSettings';

export function shopImageUrl(itemId: string): string {
  return `./shop/${encodeURIComponent(itemId.replaceAll(':', '-'))}.webp?v=${BUILD_TAG}`;
}
