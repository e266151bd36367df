/** A player as a letter in a disc, in a colour that always belongs to the same name. */
import { html, type Markup } from '@/base/dom/html';
import './letterAvatar.lazy.css';

const HUES = [268, 330, 200, 150, 28, 0, 48, 180] as const;

export function letterAvatar(name: string, isOnline: boolean): Markup {
  const letter = /[a-z0-9]/i.exec(name)?.[0] ?? Array.from(name).at(0) ?? '?';
  return html`<span class="lf-av" style="--h:${hueOf(name)}" aria-hidden="true">${letter.toUpperCase()}${isOnline && html`<i class="lf-dot"></i>`}</span>`;
}

function hueOf(name: string): number {
  let hash = 0;
  for (const character of name.toLowerCase()) hash = (31 * hash + character.charCodeAt(0)) % 2 ** 32;
  return HUES[hash % HUES.length];
}
