// The achievements' medals: all four turning into view, the card of a new one, or the stills that the game ships.
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { nextFrame, sleep } from '@/base/frames';
import { groupGlyph, RARITIES } from '@/progress/achievements/achievementGroups';
import { type MomentItem, showAchMoment } from '@/progress/achievements/achievementMoment';
import type { AchievementRarity } from '@/progress/achievements/achievementRecords';
import { openMedal, stillDataUrl } from '@/progress/achievements/medalStage';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { disposeStudio, type Studio3D, studioStats, studiosAlive } from '@/render/stage/Studio3D';
import { offerStill } from '../../remote';
import type { Scene } from '../../scene';
import { showBarePage } from '../../screens/backdrop';

/**
 * Shows achievement medals in one of two forms: with a `card` rarity it plays the achievement
 * moment for two demo items, otherwise it opens a row of medals, one glyph per tier. Before
 * either, it can offer a still for each rarity tier, and can open and dispose a run of medals
 * while noting the studio count after each. `drawn` is taken from `stages`, so it stays empty when
 * a card was shown.
 */
const GLYPHS = ['run', 'nitro', 'escape', 'win'] as const;
const STILL_QUALITY = 0.86;
const OPTIONS = { quality: 'high', calm: false, photo: false } as const;

/**
 * The rarity decides the extras: 'c' is the one without gold, and 'l' the one with a tag.
 * Everything else is the same for each item.
 */
function demoItem(r: AchievementRarity): MomentItem {
  return {
    id: 'run10',
    name: 'Pegando o jeito',
    gold: r === 'c' ? 0 : 100,
    tag: r === 'l' ? 'cqveloz' : '',
    g: 'run',
    r,
  };
}

export default {
  about: 'The medals: ms (how long they have turned), card (a rarity: c, r, e, l), opens (how often first), files',
  async show(params) {
    installWorldBend();
    await showBarePage();
    const ground = mountMarkup(
      html`<div style="position:fixed;inset:0;z-index:80;display:flex;background:var(--asphalt-2)"></div>`,
    );
    if (params.flag('files')) {
      for (const tier of RARITIES.keys()) {
        await offerStill(`ach/medalha-t${tier}.webp`, await stillDataUrl(tier), STILL_QUALITY);
      }
    }
    const left = [];
    for (let n = 0; n < params.number('opens', 0); n++) {
      // The tier wraps around, so a long run of openings goes through the rarities again and again
      // instead of running past the last one.
      const stage = await openMedal(ground, n % RARITIES.length, groupGlyph('run'), OPTIONS);
      await nextFrame();
      if (stage) disposeStudio(stage);
      left.push(studiosAlive());
    }
    const stages: Studio3D[] = [];
    const card = params.text('card', '') as AchievementRarity | '';
    if (card) await showAchMoment([demoItem(card), demoItem('c')], () => true);
    else {
      // The place in GLYPHS doubles as the tier: 'run' is opened as tier 0 and 'win' as tier 3. A
      // medal that does not open is skipped, and the others still come.
      for (const [tier, glyph] of GLYPHS.entries()) {
        const host = mountMarkup(html`<div class="am-stage" style="--medal:25vw"></div>`, ground);
        const stage = await openMedal(host, tier, groupGlyph(glyph), OPTIONS);
        if (stage) stages.push(stage);
      }
    }
    await sleep(params.number('ms', 2600));
    // The count after the first opening stands beside the count after the last, so a growing
    // number shows up at once. Without openings both are undefined.
    return { drawn: stages.map(studioStats), leftBehind: [left[0], left.at(-1)] };
  },
} satisfies Scene;
