/*
 * Covers the page with a sheet for judging name tags by eye: chips one by one, then rank emblems,
 * then sample players. The chips come from TAG_IDS and a short list of board tags. Each player's
 * NameLine is drawn twice, as list markup and as a plate on a canvas, from the same data. The
 * sheet must be mounted before the players are, because they are placed into its `lines` grid by
 * id.
 */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { RANK_TIER_NAMES } from '@/account/ranking/rankTiers';
import type { NameLine } from '@/account/tags/nameLine';
import { plateOptions } from '@/account/tags/plateOptions';
import { badgeChipsHtml, playerNameHtml } from '@/account/tags/playerName';
import { TAG_IDS } from '@/account/tags/tagStyles';
import { elById } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { drawNamePlate } from '@/cars/effects/namePlate';
import { setLangsEnabled } from '@/shell/text/texts';
import type { Scene } from '../../scene';
import '@/shell/page/pageStyles';

/**
 * The first four mix tags with other fields such as clan, title and country; the last four carry
 * tags alone, three or four each, to show how a longer run of chips sits beside a name.
 */
const PLAYERS: Readonly<Record<string, NameLine>> = {
  Marina: { pod: 1, cc: 'BR', vip: true, title: 'Rainha da BR', tags: ['camps1', 'vip'] },
  Tião: { pod: 2, cc: 'PT', clan: { t: 'ZL', c: 'gold' }, tags: ['rkc1'] },
  Vulto: { pod: 3, cc: 'JP', tags: ['t333', 'rkg2', 'rkm3'] },
  Convidada: { gt: true, cc: 'MX', clan: { t: 'TUBE', c: 'red' }, tags: ['admin'] },
  Lua: { tags: ['ceo', 'tester', 'pros1', 'ban'] },
  Caju: { tags: ['clube', 'supporter', 'ghost', 'reiq'] },
  Zeca: { tags: ['km50k', 'cqfuga', 'lv500', 'p2gxx'] },
  Nina: { tags: ['pods2', 'mt3_2610', 'rkl1'] },
};
/** What the boards give has no end: the first two seasons and a month are enough to judge. */
const BOARD_TAGS = 'camps1 pods1 tops1 camps2 pods2 tops2 mt1_2610 mt3_2610 mt10_2610'.split(' ');

export default {
  about: 'The name tags, and name lines as a list and a plate show them',
  async show() {
    setLangsEnabled(true);
    document.getElementById('boot')?.remove();
    // The board tags are listed apart and simply follow TAG_IDS. In the row of emblems the second
    // argument runs 1, 2, 3, 1, 2 for the first five tiers and is 0 from the sixth on.
    mountMarkup(
      html`<div style="position:fixed;inset:0;z-index:99;padding:16px;background:var(--asphalt-1);font:600 var(--t4) var(--f-sign)">
      <p style="display:flex;flex-wrap:wrap;gap:10px">${[...TAG_IDS, ...BOARD_TAGS].map((id) => html`<span>${badgeChipsHtml([id])}</span>`)}</p>
      <p style="display:flex;gap:16px;margin:12px 0">${Object.keys(RANK_TIER_NAMES).map((tier, nth) => rankEmblemSvg(tier, nth < 5 ? 1 + (nth % 3) : 0, 72))}</p>
      <div id="lines" style="display:grid;grid-template-columns:repeat(3,minmax(0,1fr));gap:8px"></div>
    </div>`,
      document.body,
    );
    for (const [name, player] of Object.entries(PLAYERS)) {
      // A fresh canvas for each player, since the element itself ends up in the page.
      const image = Object.assign(document.createElement('canvas'), { width: 420, height: 120 });
      // Takes an object with the two fields used of a texture, so no GPU is involved in drawing
      // the plate.
      drawNamePlate({ image, needsUpdate: false }, name, plateOptions(player), 'player');
      const line = html`<div><p style="display:flex;align-items:center;white-space:nowrap">${playerNameHtml(name, player)}</p></div>`;
      // The plate goes into the same grid cell as the markup of its player. Its width on the page
      // is set here by CSS and leaves the 420 by 120 drawing pixels as they are.
      mountMarkup(line, elById('lines')).append(Object.assign(image, { style: 'width:280px' }));
    }
    // The scene counts as shown only when the page's fonts have loaded, so the text is not
    // captured in a fallback font.
    await document.fonts.ready;
  },
} satisfies Scene;
