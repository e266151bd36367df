/** Tells a player who holds the phone upright that the game is better lying, and turns the screen where it can. */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import { inAppShell } from '@/shell/appShell';
import { isTouchOnly } from '@/shell/device';
import { icon } from '@/shell/look/icon';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'race.rot.text': 'Melhor com o aparelho deitado',
  'race.rot.go': 'Deitar a tela',
  'race.rot.close': 'Não mostrar mais este aviso',
});

const DISMISSED = { key: 'corvena.rotateHint', value: 'off' } as const;

/** Safari has no lock. */
const orientation = (): { lock?(to: 'landscape'): Promise<void>; angle: number } | undefined => screen.orientation;

export function mountRotateHint(): void {
  const brand = document.querySelector('#menu .brand');
  const wanted = isTouchOnly() && readText(DISMISSED.key) !== DISMISSED.value;
  if (!brand || !wanted || document.getElementById('rot-hint')) return;

  const hint = mountMarkup(html`<div id="rot-hint" class="rot-hint" role="note">
    ${icon('rotate')}
    <span class="rh-t"></span>
    ${canLockLandscape() && html`<button type="button" class="rh-go"></button>`}
    <button type="button" class="ico-btn rh-x">${icon('x')}</button>
  </div>`);
  brand.before(hint);
  writeTexts(hint);
  onLangChange(() => writeTexts(hint));
  hint.querySelector('.rh-go')?.addEventListener('click', goLandscape);
  hint.querySelector('.rh-x')?.addEventListener('click', () => {
    writeText(DISMISSED.key, DISMISSED.value);
    hint.remove();
  });
}

function writeTexts(hint: Element): void {
  hint.querySelector('.rh-t')?.replaceChildren(tr('race.rot.text'));
  hint.querySelector('.rh-go')?.replaceChildren(tr('race.rot.go'));
  hint.querySelector('.rh-x')?.setAttribute('aria-label', tr('race.rot.close'));
}

function canLockLandscape(): boolean {
  return !inAppShell() && document.fullscreenEnabled && orientation()?.lock !== undefined;
}

/** A browser locks the orientation only in full screen. */
async function goLandscape(): Promise<void> {
  try {
    if (!document.fullscreenElement) await document.documentElement.requestFullscreen({ navigationUI: 'hide' });
    await orientation()?.lock?.('landscape');
  } catch {
    // Refused: the hint stays, and the player can still turn the phone.
  }
}
