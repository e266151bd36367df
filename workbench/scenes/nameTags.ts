/*
 * Lays a sheet over the page that shows the chips of the name tags and, below them, some sample
 * players. The tags come from the keys of TAG_STYLES, thinned out by a pattern. Each player's
 * NameLine then goes two ways, as markup for a list and through plateOptions onto a canvas, so
 * that both can be compared side by side. The sheet is mounted first because the player lines are
 * appended to it.
 */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { drawNamePlate } from '@/cars/effects/namePlate';
import { setLangsEnabled } from '@/shell/text/texts';
import type { NameLine } from '@/social/tags/nameLine';
import { plateOptions } from '@/social/tags/plateOptions';
import { badgeChipsHtml, playerNameHtml } from '@/social/tags/playerName';
import { TAG_STYLES } from '@/social/tags/tagStyles';
import type { Scene } from '../scene';
import '@/shell/page/pageStyles';

const PLAYERS: Readonly<Record<string, NameLine>> = {
  Marina: { pod: 1, cc: 'BR', vip: true, title: 'Rainha da BR', tags: ['camps1', 'vip'] },
  Tião: { pod: 2, cc: 'PT', clan: { t: 'ZL', c: 'gold' }, tags: ['rkc1'] },
  Vulto: { pod: 3, cc: 'JP', tags: ['t333', 'rkg2', 'rkm3'] },
  Convidada: { gt: true, cc: 'MX', clan: { t: 'TUBE', c: 'red' }, tags: ['admin'] },
};
/** Of the long families, the first two seasons and the first month are enough to judge. */
const MORE_OF_THE_SAME = /^(camp|pod|top)s([3-9]|\d\d)$|^mt\d+_(?!2610)/;

export default {
  about: 'The name tags, and name lines as a list and a plate show them',
  async show() {
    setLangsEnabled(true);
    document.getElementById('boot')?.remove();
    // The pattern names what is dropped: camps2 stays, but camps3 and camps12 go; mt3_2610 stays,
    // as the look-ahead spares that month, and mt3_2611 goes.
    const tags = Object.keys(TAG_STYLES).filter((id) => !MORE_OF_THE_SAME.test(id));
    const sheet = mountMarkup(
      html`<div style="position:fixed;inset:0;z-index:99;padding:16px;background:var(--asphalt-1);font:600 var(--t4) var(--f-sign)">
      <p style="display:flex;flex-wrap:wrap;gap:10px">${tags.map((id) => html`<span>${badgeChipsHtml([id])}</span>`)}</p>
    </div>`,
      document.body,
    );
    for (const [name, player] of Object.entries(PLAYERS)) {
      const image = Object.assign(document.createElement('canvas'), { width: 420, height: 120 });
      // A plain object with an image and a flag stands where a texture would, so the plate can be
      // drawn without a renderer and its canvas put straight into the page.
      drawNamePlate({ image, needsUpdate: false }, name, plateOptions(player), 'player');
      const line = html`<div style="display:flex;align-items:center">${playerNameHtml(name, player)}</div>`;
      // A string assigned to `style` becomes its CSS text. The 420 pixels of the canvas are shown
      // 280 wide, which is 1.5 canvas pixels to one of the page.
      mountMarkup(line, sheet).append(Object.assign(image, { style: 'width:280px' }));
    }
    await document.fonts.ready;
  },
} satisfies Scene;
