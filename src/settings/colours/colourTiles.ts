/** What the two colour pickers of the settings share: their look, and the padlock of a colour that is for sale. */
import { html } from '@/base/dom/html';
import './colourTiles.lazy.css';

export const LOCK_ICON = html`<svg class="ico" aria-hidden="true"><use href="#i-lock"/></svg>`;
