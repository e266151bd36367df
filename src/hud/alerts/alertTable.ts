/**
 * What competes for the screen in a race: the alerts that may be moved, and the things that they must not cover. A row
 * is all that the layout, the player's filters and the icon style know of an alert.
 */
import type { CardKey } from './StripCards';

/** Where an alert may stand: where the style sheet put it, above the road, or along an edge of the screen. */
export type Band = 'nat' | 'center' | 'right' | 'left';

/**
 * The player's choices that leave alerts out, as classes on the page's root: the smallest alerts, those that matter, the
 * fewest, a simple HUD, and no boards.
 */
export type AlertFilter = 'av-m' | 'ra-key' | 'ra-min' | 'a11y-simple' | 'av-noplacar';

export interface HudItem {
  selector: string;
  /** Which of its forms each filter leaves out, as the rest of the selector; '' for all of them. */
  leftOut: Partial<Record<AlertFilter, string>>;
  /** Its cards in the icon style, which take its place. Without any it stands among them as it is. */
  cards: readonly CardKey[];
  /** It leaves when its animation ends, and so has to play it also where it is left out. */
  leavesPlayed?: boolean;
}

export interface AlertKind extends HudItem {
  priority: number;
  /** The priority while the alert is about the police. */
  police?: number;
  /** In the order in which they are tried. */
  bands: readonly Band[];
  /** Of two such alerts the later one chooses first. */
  newestFirst?: boolean;
}

const CENTRE_FIRST: readonly Band[] = ['nat', 'center', 'right', 'left'];
const EXTRA = { 'ra-key': '', 'ra-min': '', 'a11y-simple': '' } as const;

export const ALERT_KINDS: readonly AlertKind[] = [
  {
    selector: '#rear-alert',
    priority: 70,
    police: 100,
    bands: CENTRE_FIRST,
    leftOut: { 'av-m': '.rival', 'ra-key': '.rival', 'ra-min': ':not(.police.urgent)' },
    cards: ['police', 'rival'],
  },
  { selector: '#pursuit', priority: 95, bands: CENTRE_FIRST, leftOut: { 'ra-min': '' }, cards: ['chase'] },
  { selector: '.rk-mark', priority: 90, bands: CENTRE_FIRST, leftOut: {}, cards: [] },
  {
    selector: '#popup-layer > div',
    priority: 80,
    police: 85,
    bands: CENTRE_FIRST,
    leftOut: { 'av-m': ':not(.police)', 'ra-key': ':not(.police, .escape)', 'ra-min': '' },
    cards: ['combo', 'escape', 'cop'],
    leavesPlayed: true,
  },
  { selector: '#lookback-tag', priority: 65, bands: CENTRE_FIRST, leftOut: {}, cards: [] },
  { selector: '#zone-chip', priority: 60, bands: CENTRE_FIRST, leftOut: { ...EXTRA, 'av-m': '' }, cards: ['zone'] },
  { selector: '#phase-chip', priority: 58, bands: CENTRE_FIRST, leftOut: {}, cards: ['ghost'] },
  { selector: '#radio-on', priority: 55, bands: CENTRE_FIRST, leftOut: { 'av-m': '' }, cards: [] },
  { selector: '.spec-eye', priority: 50, bands: CENTRE_FIRST, leftOut: {}, cards: [] },
  { selector: '.lvs-splash.in-race', priority: 45, bands: CENTRE_FIRST, leftOut: {}, cards: [] },
  { selector: '.lv-banner', priority: 45, bands: CENTRE_FIRST, leftOut: {}, cards: [] },
  {
    selector: '#highway-banner',
    priority: 40,
    bands: CENTRE_FIRST,
    leftOut: { ...EXTRA, 'av-m': '' },
    cards: [],
    leavesPlayed: true,
  },
  { selector: '.st-alert', priority: 35, bands: ['nat', 'right', 'left', 'center'], leftOut: {}, cards: [] },
  { selector: '#tip', priority: 25, bands: CENTRE_FIRST, leftOut: { 'ra-key': '', 'ra-min': '' }, cards: [] },
  {
    selector: '.toast-item',
    priority: 30,
    bands: ['nat', 'left', 'right', 'center'],
    newestFirst: true,
    leftOut: { 'av-m': '', 'ra-min': '' },
    cards: ['toast'],
  },
];

/** The helicopter's chip while it tells no more than that the police do not want the player much. */
const COOL = '.heat:not(.hot)';

/** These keep their places, and alerts make way for them. */
export const FIXED_ITEMS: readonly HudItem[] = [
  { selector: '.heli-chip', leftOut: { 'av-m': COOL, 'ra-min': COOL }, cards: ['heli', 'heat'] },
  { selector: '#detector', leftOut: {}, cards: ['radar'] },
  { selector: '#ticker', leftOut: EXTRA, cards: ['next'] },
  { selector: '#rank-goal', leftOut: { 'ra-min': '', 'a11y-simple': '' }, cards: ['goal'] },
  { selector: '#mp-board', leftOut: { 'av-noplacar': '' }, cards: ['room'] },
  { selector: '#free-board', leftOut: { 'ra-min': '', 'a11y-simple': '', 'av-noplacar': '' }, cards: ['free'] },
];

/** Grouped by where they are looked for, so that no search has to walk the menus. */
export const HUD_PART_SELECTORS = {
  hud: [
    ...FIXED_ITEMS.map(({ selector }) => selector),
    '.hud-top .stat',
    '.hud-top .speed',
    '#hud-rcol > *',
    '#hud-lcol > .st-meta',
    '#hud-stack > .st-wanted',
    '#hud-stack > .lenda-gems-row > .lenda-gems',
    '#hud-lcol > .lenda-gems',
    '.room-chat',
    '.drift-hud',
    '.d2-hud',
    '.lv-hud',
    '.a11y-cue',
  ],
  ids: [
    'boost-bar',
    'boost-bar-2',
    'hs-strip',
    'dist-ctr',
    'restart-banner',
    'mp-reconnect',
    'spec-cam',
    'spectate',
    'free-call',
    'free-spec',
    'coach',
    'coach-skip',
    'fm-card',
    'fm-bar',
    'e5-tag',
    'e5-banner',
    'qn-race',
    'qn-lights',
    'car-voice',
  ],
  controls: ['.ctrl', '.steer-wheel', '.steer-zone', '.tilt-meter'],
} as const;

/** These stay in the page and fade; they count only while they have the class `on`. */
export const SHOWN_WHEN_ON = ['spec-eye', 'drift-hud', 'e5-banner'] as const;

export const COACH_OBSTACLES = [
  '.hud-top .stat',
  '.hud-top .speed',
  '#boost-bar',
  '#hud-rcol > *',
  '#hud-lcol > :not(#toast)',
] as const;

/** The middle of the road, in shares of the screen. */
export const ROAD_BOX = { x: 0.35, y: 0.25, r: 0.65, b: 0.85 } as const;
/** In px: between an alert and its neighbours, and inside the safe area. */
export const ALERT_GAP = 8;
export const EDGE_MARGIN = 4;
