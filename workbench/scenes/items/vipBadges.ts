// The badges of the VIP plans and of the club: alive in three slots, or as the pictures that stand in for them.
import '@/shell/page/pageStyles';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { vip3dAttrs } from '@/shop/showcase/showcaseState';
import { VipBadges } from '@/shop/showcase/VipBadges';
import '@/shop/showcase/showcase.lazy.css';
import { offerStill } from '../../remote';
import type { Scene } from '../../scene';

/**
 * Opens one VipBadges object and uses it for both jobs: it offers a still of each kind if files
 * are asked for, then brings the badges to life in three slots. The slots are mounted before they
 * are handed over as targets, and the stats are read after a badge has gone live and swayed for
 * the time given.
 */
const KINDS = ['vip30', 'vip365', 'clube'] as const;
const STILL_QUALITY = 0.8;

export default {
  about: 'The badges of the VIP plans and of the club: files (offer their stills), ms (how long they have swayed)',
  async show(params) {
    installWorldBend();
    // The stills are made for dense screens.
    if (params.flag('files')) Object.defineProperty(window, 'devicePixelRatio', { value: 2 });
    // Created after the pixel ratio is overridden, so a ratio read during creation is already 2.
    // The override stays, so the live slots are shown under it too.
    const badges = await VipBadges.create({ quality: 'high', calm: false, photo: false });
    if (!badges) throw new Error('The badges did not open.');
    if (params.flag('files')) {
      for (const kind of KINDS) await offerStill(`loja3d/vip-${kind}.webp`, badges.still(kind), STILL_QUALITY);
    }
    const slot = (kind: (typeof KINDS)[number]) => html`<span class="slot" ${vip3dAttrs(kind)}></span>`;
    const row = mountMarkup(
      html`<div style="position:fixed;inset:0;z-index:99;display:grid;grid-template-columns:repeat(3,1fr);background:var(--asphalt-2)">${KINDS.map(slot)}</div>`,
      document.body,
    );
    badges.setTargets([...row.querySelectorAll<HTMLElement>('.slot')]);
    // One live slot ends the wait, and there is no time limit.
    while (!row.querySelector('.v3d-live')) await sleep(50);
    await sleep(params.number('ms', 0));
    return badges.stats();
  },
} satisfies Scene;
