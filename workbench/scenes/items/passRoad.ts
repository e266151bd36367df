// The levels of the classic season pass over their night road, for a made-up season and without the game.
import '@/shell/page/pageStyles';
import '@/progress/pass/pass.lazy.css';
import '@/progress/pass/passTexts';
import { elById } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import markup from '@/progress/pass/pass.lazy.html?raw';
import type { PassState } from '@/progress/pass/passRecords';
import { PassRoad3d } from '@/progress/pass/road/PassRoad3d';
import { levelsHtml } from '@/progress/pass/tabs/levelsTab';
import { seasonHtml, tabsHtml } from '@/progress/pass/tabs/passHead';
import type { RenderTier } from '@/render/pixelRatio';
import type { Scene } from '../../scene';

/**
 * Builds a season from a tier number, fills the pass page with its head and levels, and lays a
 * PassRoad3d over the box of the level track. The steps depend on each other: the page markup has
 * to be mounted before `pass-body` can be filled, and the track has to exist before the host can
 * copy its box. The road is then tied to the scrolled track, given time, and asked for its signs,
 * its check and its stats.
 */
const LEVELS = 30;
const REWARDS = [{ gold: 100 }, { gems: 10 }, { item: 'neon:rgb' }] as const;
/**
 * Counts from 1, as the levels do: upTo(3) gives 1, 2, 3, and upTo(0) an empty list.
 */
const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1);

function seasonAt(tier: number, premium: boolean): PassState {
  // The remainder picks the reward: level 1 gets the gems, level 2 the item, level 3 the gold, and
  // level 4 the gems again.
  const rewards = Object.fromEntries(upTo(LEVELS).map((level) => [level, REWARDS[level % REWARDS.length]]));
  // The last three levels reached stay unclaimed: at tier 6, levels 1 to 3 are claimed and 4 to 6
  // are not. Up to tier 3 nothing is claimed. The four claimed lists below share this one array,
  // so a change to one shows in the others.
  const claimed = upTo(Math.max(0, tier - 3));
  // At tier 6 the xp is 2550, which is 150 past six steps of 400. The end lies 1e9 ms ahead,
  // between eleven and twelve days, so the season is still running whenever the scene is shown.
  return {
    name: 'Temporada 1 · Noite Neon',
    ends: new Date(Date.now() + 1e9).toISOString(),
    active: true,
    tiers: LEVELS,
    tier,
    xp: tier * 400 + 150,
    xpPerTier: 400,
    free: rewards,
    rewards,
    claimedFree: claimed,
    claimedPremium: claimed,
    premium,
    goldPerTier: { free: 60, premium: 100 },
    claimedGoldFree: claimed,
    claimedGoldPremium: claimed,
    exGoldFree: 0,
    exGoldPremium: 0,
  };
}

export default {
  about: 'The road under the season pass: tier (6), premium, quality, scroll (px), car (its model), claim',
  async show(params) {
    const pass = seasonAt(params.number('tier', 6), params.flag('premium'));
    // The svg children are collected before the old content goes, so they are put back while the
    // rest of `#app` is dropped.
    elById('app').replaceChildren(...document.querySelectorAll('#app > svg'));
    document.documentElement.classList.remove('booting');
    mountMarkup(markup, elById('app')).classList.remove('hidden');
    setHtml(
      elById('pass-body'),
      html`${seasonHtml(pass, [], true, 'pass')}${tabsHtml('pass', true)}${levelsHtml(pass, [], true)}`,
    );

    const track = elById('pass-track');
    const wrap = track.parentElement ?? track;
    wrap.classList.add('road-on');
    const host = mountMarkup(html`<div class="pr3d"></div>`, wrap);
    wrap.prepend(host);
    // Measured once the class and the host are in place, so a shift of the layout from either is
    // already in these numbers.
    const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = track;
    for (const [side, px] of Object.entries({ left, top, width, height })) host.style.setProperty(side, `${px}px`);

    const model = params.text('car', '');
    const car = model ? buildPlayerModel({ ...LOOK_DEFAULTS, model }) : null;
    const quality = params.text<RenderTier>('quality', 'high');
    // Without a car name the `car` option is left out instead of being passed as null. With one,
    // the callback hands out the same built model at each call.
    const road = await PassRoad3d.create(host, { quality, paint: 0xb3122a, ...(car && { car: () => car }) });
    if (!road) return 'no 3D';
    // Both axes get the value, whichever way the track scrolls; the browser clamps it to zero on
    // an axis with nothing to scroll.
    track.scrollLeft = track.scrollTop = params.number('scroll', 0);
    road.setTrack(track, true);
    await sleep(params.number('wait', 2500));
    // The tier reached is never among the claimed levels of the made-up season, which end three
    // below it.
    if (params.flag('claim')) road.celebrate([[pass.tier, 'free']]);
    return { signs: road.cols.filter(({ shown }) => shown).length, off: road.check(), ...road.stats() };
  },
} satisfies Scene;
