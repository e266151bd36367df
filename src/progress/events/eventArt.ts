/**
 * How an event dresses the menu: its icon, the ornaments around the lobby, and the picture over its panel. Each figure
 * is drawn once, on a grid of its own, and serves as an ornament and in the picture.
 */
import { html, type Markup, trustedMarkup } from '@/base/dom/html';
import { drawnIcon } from '@/shell/look/icon';

/**
 * All three are built once, when the module loads, and the same markup is handed out on each call.
 */
interface EventArt {
  icon: Markup;
  ornaments: Markup;
  hero: Markup;
}

/** The size of a figure's grid, and its shapes. */
interface Figure {
  /**
   * Becomes the viewBox when the figure stands alone. Inside a picture it is not used: there the
   * scale alone decides how large the figure is.
   */
  readonly size: readonly [width: number, height: number];
  /**
   * SVG source in the units of the grid. It goes into the page as markup, so build it from
   * constants here and never from event data.
   */
  readonly shapes: string;
}

/** Where a figure stands in a picture: its corner, and its scale. */
type Placed = readonly [figure: Figure, x: number, y: number, scale: number];

/**
 * Both backdrops are drawn to exactly this size, so changing it means redrawing them too.
 */
const HERO_SIZE = [460, 120] as const;

/**
 * The SVG gets no width or height, only its viewBox, so the class name is the handle by which a
 * stylesheet sizes and places it.
 */
function drawing({ size: [width, height], shapes }: Figure, className = ''): Markup {
  return html`<svg class="${className}" viewBox="0 0 ${width} ${height}" aria-hidden="true">${trustedMarkup(shapes)}</svg>`;
}

/**
 * The shapes are scaled first and then moved, so x and y are in units of the picture, whatever the
 * scale. A pumpkin of 64 by 58 at 206, 78 with scale 0.62 reaches to about 246, 114, inside the
 * 460 by 120.
 */
function place([{ shapes }, x, y, scale]: Placed): Markup {
  return html`<g transform="translate(${x} ${y}) scale(${scale})">${trustedMarkup(shapes)}</g>`;
}

/** The panel shows as much of it as there is room for. */
function heroPicture(backdrop: string, figures: readonly Placed[]): Markup {
  // With `slice` the picture covers its whole box and loses what sticks out, equally on both
  // sides. Later figures are painted over earlier ones, and all of them over the backdrop.
  const [width, height] = HERO_SIZE;
  return html`<svg class="ev-hero" viewBox="0 0 ${width} ${height}" preserveAspectRatio="xMidYMid slice" aria-hidden="true"
    >${trustedMarkup(backdrop)}${figures.map(place)}</svg>`;
}

function icon(shapes: string): Markup {
  return drawnIcon(trustedMarkup(shapes));
}

/**
 * SVG paints in order: the outer ribs come first, the middle one over them and the face last.
 * Moving the face up would hide it.
 */
const PUMPKIN: Figure = {
  size: [64, 58],
  shapes: `<path d="M30 15c0-6 2-9 7-12l3 4c-4 1-5 4-4 9z" fill="#5d7a2f"/>
    <ellipse cx="17" cy="35" rx="15" ry="18" fill="#b8440a"/><ellipse cx="47" cy="35" rx="15" ry="18" fill="#b8440a"/>
    <ellipse cx="24" cy="35" rx="13" ry="20" fill="#dd5f10"/><ellipse cx="40" cy="35" rx="13" ry="20" fill="#dd5f10"/>
    <ellipse cx="32" cy="35" rx="9" ry="21" fill="#f47a20"/>
    <path d="M15 32l7-9 5 10zM49 32l-7-9-5 10zM32 34l3 5h-6zM13 40c4 3 8 3 8 3l3-3 3 5h10l3-5 3 3s4 0 8-3c-3 9-10 13-19 13s-16-4-19-13z" fill="#ffe07a"/>`,
};

const BAT: Figure = {
  size: [60, 28],
  shapes: `<path d="M30 10l2.5-5 1.5 5c5-6 12-8 25-7-5 4-7 8-6 14-5-4-9-3-12 2-3-4-6-4-8 0l-3 8-3-8c-2-4-5-4-8 0-3-5-7-6-12-2 1-6-1-10-6-14 13-1 20 1 25 7l1.5-5z" fill="#1a0d24" stroke="#7a4a86" stroke-opacity=".55"/>`,
};

const WITCH: Figure = {
  size: [90, 56],
  shapes: `<path d="M20 36L2 27l3 9-5 3 6 3 1 7z" fill="#2a1226"/><path d="M16 37l58-9" stroke="#2a1226" stroke-width="2.6" stroke-linecap="round"/>
    <path d="M37 34c-3-10 2-17 10-18 6 0 8 6 8 13l11 1-3 3-14 5zM42 18c-10-1-16 6-24 4 5 7 13 8 21 7zM40 33l9 10 6-1-5-9z" fill="#170916"/>
    <circle cx="51" cy="13" r="4.5" fill="#170916"/><path d="M41 11.5l20-1.5-5-2L50 0l-4 9z" fill="#170916"/>`,
};

/**
 * The thread starts at the top edge of the grid and the body hangs near y 107, so the figure looks
 * right only with its top against an edge.
 */
const SPIDER: Figure = {
  size: [40, 130],
  shapes: `<path d="M20 0v98" stroke="#d8cfe6" stroke-opacity=".5" stroke-width=".8"/>
    <path d="M14 108C6 102 5 98 7 91M14 112C4 110 2 106 1 100M14 115c-8 1-11 4-12 10M15 118c-5 3-6 6-6 11M26 108c8-6 9-10 7-17M26 112c10-2 12-6 13-12M26 115c8 1 11 4 12 10M25 118c5 3 6 6 6 11" fill="none" stroke="#2a1a33" stroke-width="1.8"/>
    <ellipse cx="20" cy="107" rx="8.5" ry="10" fill="#20122a"/><path d="M20 101l3 5-3 5-3-5z" fill="#ff7a1a"/><circle cx="20" cy="119" r="5" fill="#20122a"/>
    <circle cx="18" cy="121" r="1.1" fill="#ffb05a"/><circle cx="22" cy="121" r="1.1" fill="#ffb05a"/>`,
};

/**
 * All threads fan out from 0, 0, which makes this a web for a top left corner.
 */
const WEB: Figure = {
  size: [120, 120],
  shapes: `<path d="M0 0l118 8M0 0l108 42M0 0l80 80M0 0l42 108M0 0l8 118M30 2q-5 6-2 9-7 2-8 9-7-2-9 8-4-2-9 2M60 4q-9 11-4 18-13 3-16 18-14-4-18 16-8-4-18 4M92 6q-14 17-6 28-20 5-25 27-22-6-27 25-13-6-28 6" fill="none" stroke="#e6dcf2" stroke-opacity=".34"/>`,
};

/**
 * The foot of the trunk is the bottom edge of the grid, so y plus 80 times the scale is where it
 * meets the ground: 24 + 88 = 112 for the larger tree in the picture.
 */
const BARE_TREE: Figure = {
  size: [60, 80],
  shapes: `<path d="M27 80c2-18 1-28-2-38L10 26l1-2 13 11-3-22h2l6 26 5-17h2l-3 22 15-16 1 2-16 24c0 8 1 16 3 26z" fill="#0e0612"/>`,
};

const TOMBSTONE: Figure = {
  size: [26, 30],
  shapes: `<path d="M3 30V12a10 10 0 0 1 20 0v18z" fill="#2b2036"/><path d="M13 9v11M9 13h8" stroke="#5b4a6b" stroke-width="2.2"/>`,
};

/**
 * x and y are the centre of the balloon. Every string ends at 55, 166, so the balloons look held
 * in one hand, and it bends at a point one fifth of the way towards 55: for x 26 that is 26 + 29 ×
 * 0.2 = 31.8.
 */
const balloon = (x: number, y: number, colour: string): string =>
  `<path d="M${x} ${y + 27}Q${x + (55 - x) * 0.2} ${y + 70} 55 166" fill="none" stroke="#fff" stroke-opacity=".5"/>
    <path d="M${x - 4} ${y + 30}l4-5 4 5z" fill="${colour}"/><ellipse cx="${x}" cy="${y}" rx="21" ry="26" fill="${colour}"/>
    <path d="M${x - 12} ${y - 6}q1-10 9-12" fill="none" stroke="#fff" stroke-opacity=".7" stroke-width="3.5" stroke-linecap="round"/>`;

/**
 * The middle balloon is drawn last because it overlaps both neighbours and belongs in front.
 */
const BALLOONS: Figure = {
  size: [110, 170],
  shapes: balloon(26, 48, '#ffc62e') + balloon(84, 50, '#2fb4ea') + balloon(55, 30, '#ff5fa2'),
};

/**
 * One blade turned about the hub at 32, 32: the index 0 to 3 gives 0, 90, 180 and 270 degrees.
 */
const BLADES = ['#ff5fa2', '#ffd23a', '#3ad0ff', '#7be06a'].map(
  (colour, quarter) =>
    `<path d="M32 32V4q16 2 17 17 0 6-6 11z" fill="${colour}" transform="rotate(${quarter * 90} 32 32)"/>`,
);

/**
 * The stick lies outside the `ev-spin` group, so the blades and the hub can turn without it.
 */
const PINWHEEL: Figure = {
  size: [64, 130],
  shapes: `<path d="M32 32v96" stroke="#f1e6d2" stroke-width="3" stroke-linecap="round"/><g class="ev-spin">${BLADES.join('')}<circle cx="32" cy="32" r="4" fill="#fff"/></g>`,
};

/**
 * The four sails share the point 58, 30, where the spars would cross, and the tail starts at the
 * lowest corner, 48, 72. Move one of these points and every path that meets there has to follow.
 */
const KITE: Figure = {
  size: [100, 130],
  shapes: `<path d="M60 4L28 30h30z" fill="#ff5fa2"/><path d="M60 4l24 34-26-8z" fill="#ffd23a"/><path d="M28 30l20 42 10-42z" fill="#3ad0ff"/><path d="M84 38L48 72l10-42z" fill="#7be06a"/>
    <path d="M48 72c-4 14-22 12-20 26 1 10 14 10 10 26" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="1.4"/>
    <path d="M34 84l-8-3 1 8zM34 84l7 5-8 3zM28 104l-7-5 0 8zM28 104l8 3-7 4z" fill="#ff5fa2"/>`,
};

const CONFETTI: Figure = {
  size: [300, 120],
  shapes: ['#ff5fa2', '#ffd23a', '#3ad0ff', '#7be06a']
    .map((colour, row) => {
      // The pieces look strewn but come from fixed steps, so they are the same on each load. In
      // row 1, piece 5 lies at x (335 + 31) % 296 = 70 and y (205 + 23) % 112 = 4, turned by 302 %
      // 180 = 122 degrees. The remainders keep each starting corner inside the 300 by 120 grid.
      const pieces = Array.from({ length: 9 }, (_, i) => {
        const [x, y] = [(i * 67 + row * 31) % 296, (i * 41 + row * 23) % 112];
        return `<rect x="${x}" y="${y}" width="6" height="3" rx="1" transform="rotate(${(i * 53 + row * 37) % 180} ${x} ${y})"/>`;
      });
      return `<g fill="${colour}">${pieces.join('')}</g>`;
    })
    .join(''),
};

/**
 * Ids hold for the whole document, not for one SVG, so each backdrop has a prefix of its own. With
 * equal ids, two pictures on one page could take each other's gradients.
 */
const HALLOWEEN_BACKDROP = `<defs>
    <linearGradient id="evh-night" x2="0" y2="1"><stop stop-color="#1c0a33"/><stop offset=".6" stop-color="#5a1d4a"/><stop offset="1" stop-color="#d9591a"/></linearGradient>
    <radialGradient id="evh-moon"><stop offset=".45" stop-color="#ffd48a" stop-opacity=".8"/><stop offset="1" stop-color="#ff9a40" stop-opacity="0"/></radialGradient>
  </defs><path d="M0 0h460v120H0z" fill="url(#evh-night)"/><circle cx="318" cy="48" r="74" fill="url(#evh-moon)"/><circle cx="318" cy="48" r="33" fill="#ffe3ac"/>
  <path d="M0 96q70-30 150-8t160-4 150-6v42H0z" fill="#241030"/><path d="M0 108q110-20 230-4t230-8v24H0z" fill="#120718"/>`;

const CHILDREN_BACKDROP = `<defs>
    <linearGradient id="evc-dusk" x2="0" y2="1"><stop stop-color="#132a6b"/><stop offset=".6" stop-color="#8a3f9c"/><stop offset="1" stop-color="#ff86b4"/></linearGradient>
    <pattern id="evc-dots" width="26" height="26" patternUnits="userSpaceOnUse"><circle cx="6" cy="8" r="1.3" fill="#fff" fill-opacity=".5"/><circle cx="19" cy="20" r=".8" fill="#fff" fill-opacity=".4"/></pattern>
  </defs><path d="M0 0h460v120H0z" fill="url(#evc-dusk)"/><path d="M0 0h460v90H0z" fill="url(#evc-dots)"/>
  <path d="M0 104q120-34 250-10t210-8v34H0z" fill="#2c2460"/>`;

/**
 * Repeated ornaments share one drawing and differ only by a numbered class. In the picture the
 * witch spans about 286 to 349 across, which sets her against the moon's disc of 285 to 351.
 */
const HALLOWEEN: EventArt = {
  icon: icon(
    '<path class="f" d="M12 7c-5-2-9 1-9 6s4 8 9 7c5 1 9-2 9-7s-4-8-9-6z"/><path d="M12 7c-5-2-9 1-9 6s4 8 9 7c5 1 9-2 9-7s-4-8-9-6zM12 7c0-2 .7-3.3 2.5-4M7.5 12.5l1.5-2 1.5 2zM13.5 12.5l1.5-2 1.5 2zM7.5 15.5q4.5 3 9 0"/>',
  ),
  ornaments: html`<span class="ev-moon">${drawing(WITCH, 'ev-witch')}</span>${drawing(WEB, 'ev-web')}${drawing(SPIDER, 'ev-spider')}
    ${[1, 2, 3].map((n) => drawing(PUMPKIN, `ev-p ev-p${n}`))}${[1, 2, 3].map((n) => drawing(BAT, `ev-bat ev-b${n}`))}<i class="ev-fog"></i>`,
  hero: heroPicture(HALLOWEEN_BACKDROP, [
    [WITCH, 286, 24, 0.7],
    [BAT, 226, 18, 0.5],
    [BAT, 388, 20, 0.62],
    [BAT, 184, 42, 0.36],
    [BARE_TREE, 18, 24, 1.1],
    [BARE_TREE, 398, 38, 0.9],
    [TOMBSTONE, 96, 76, 1],
    [TOMBSTONE, 132, 82, 0.8],
    [PUMPKIN, 206, 78, 0.62],
    [PUMPKIN, 250, 86, 0.46],
  ]),
};

/**
 * The confetti comes first in the picture so that the balloons and the kite are painted over it.
 */
const CHILDREN: EventArt = {
  icon: icon(
    '<path class="f" d="M12 2.5c4 0 6.5 3 6.5 6.5 0 4-3.5 7.5-6.5 7.5S5.5 13 5.5 9C5.5 5.5 8 2.5 12 2.5z"/><path d="M12 2.5c4 0 6.5 3 6.5 6.5 0 4-3.5 7.5-6.5 7.5S5.5 13 5.5 9C5.5 5.5 8 2.5 12 2.5zM10.5 18.5l1.5-2 1.5 2zM12 18.5c0 1.5-1.5 1.5-1.5 3M8.5 8.5c0-1.8 1-3 2.5-3.3"/>',
  ),
  ornaments: html`${drawing(CONFETTI, 'ev-kc-confetti')}${drawing(BALLOONS, 'ev-kc ev-kc-bal')}${drawing(PINWHEEL, 'ev-kc ev-kc-pin')}${drawing(KITE, 'ev-kc ev-kc-kite')}`,
  hero: heroPicture(CHILDREN_BACKDROP, [
    [CONFETTI, 90, 2, 0.9],
    [BALLOONS, 60, 6, 0.7],
    [KITE, 330, 8, 0.72],
  ]),
};

/**
 * The keys are theme ids, not event ids. The announcement of a coming event has no theme at hand
 * and looks its icon up by the base of the event's id, so that base has to match a key to get more
 * than the star.
 */
const ART: ReadonlyMap<string, EventArt> = new Map([
  ['halloween', HALLOWEEN],
  ['criancas', CHILDREN],
]);

const STAR = icon(
  '<path class="f" d="M12 3l2.7 5.8 6.3.8-4.6 4.3 1.2 6.3L12 17l-5.6 3.2 1.2-6.3L3 9.6l6.3-.8z"/><path d="M12 3l2.7 5.8 6.3.8-4.6 4.3 1.2 6.3L12 17l-5.6 3.2 1.2-6.3L3 9.6l6.3-.8z"/>',
);

/**
 * Any unknown theme, the empty one included, gets the star, so callers need no check of their own.
 */
export function eventIcon(theme: string): Markup {
  return ART.get(theme)?.icon ?? STAR;
}

/** Nothing for a theme that has none. */
export function eventOrnaments(theme: string): Markup {
  // The fallback is empty markup and not undefined, so that putting it in the page wipes the
  // ornaments of the theme before.
  return ART.get(theme)?.ornaments ?? html``;
}

/**
 * Undefined for an unknown theme; panelHtml then starts with the header.
 */
export function eventHero(theme: string): Markup | undefined {
  return ART.get(theme)?.hero;
}
