/** How the lobby tells what has been collected. A refusal is only told; a reward is heard as well. */
import { html } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { tr } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import './passTexts';

export function tellReward({ hud, audio }: Game, text: string, isReward: boolean): void {
  showToast(hud, html`<strong>${text}</strong>`);
  if (isReward) playEscape(audio);
}

/** "Passe: 160 de ouro · Neon RGB" */
export function collectedText(parts: readonly (string | false)[]): string {
  return tr('passe.got', { got: parts.filter(Boolean).join(' · ') || tr('passe.allCollected') });
}
