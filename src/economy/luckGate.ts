/**
 * Every screen asks here before it shows something that depends on chance. The iPhone app hides all of that, unless
 * prizes are traded for merit; and with merit, spins are called cones everywhere.
 */
import { setShown } from '@/base/dom/elements';
import { isIosApp } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'luck.spin': 'giro',
  'luck.spins': 'giros',
  'luck.cone': 'cone',
  'luck.cones': 'cones',
});

export const luckHidden = () => isIosApp() && !switchOn('merito');
export const luckShown = () => !luckHidden();
export const containersOn = () => switchOn('containers') && luckShown();
export const mercadoOn = () => switchOn('mercado') && luckShown();

/** Empty while luck is hidden. */
export function spinWord(count = 2): string {
  if (luckHidden()) return '';
  if (switchOn('merito')) return count === 1 ? tr('luck.cone') : tr('luck.cones');
  return count === 1 ? tr('luck.spin') : tr('luck.spins');
}

/** "5 giros", passed through `format`; nothing at all for no spins, or while luck is hidden. */
export function spinCountText(count?: number, format = (text: string) => text): string {
  return count && luckShown() ? format(`${count} ${spinWord(count)}`) : '';
}

/** In markup, `data-tk="10"` marks the word for that many spins, and `data-tk-frag` what makes no sense without them. */
export function applyLuckMarks(root: ParentNode = document): void {
  for (const word of root.querySelectorAll<HTMLElement>('[data-tk]')) {
    word.textContent = spinWord(Number(word.dataset.tk) || 2) || tr('luck.spins');
  }
  for (const fragment of root.querySelectorAll('[data-tk-frag]')) setShown(fragment, luckShown());
}
