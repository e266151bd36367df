/** What competes for the screen in a race: the alerts that may be moved, and the things that they must not cover. */

/** Where an alert may stand: where the style sheet put it, above the road, or along an edge of the screen. */
export type Band = 'nat' | 'center' | 'right' | 'left';

export interface AlertKind {
  selector: string;
  priority: number;
  /** The priority while the alert is about the police. */
  police?: number;
  /** In the order in which they are tried. */
  bands: readonly Band[];
  /** Of two such alerts the later one chooses first. */
  newestFirst?: boolean;
}

const CENTRE_FIRST: readonly Band[] = ['nat', 'center', 'right', 'left'];

export const ALERT_KINDS: readonly AlertKind[] = [
  { selector: '#rear-alert', priority: 70, police: 100, bands: CENTRE_FIRST },
  { selector: '#pursuit', priority: 95, bands: CENTRE_FIRST },
  { selector: '.rk-mark', priority: 90, bands: CENTRE_FIRST },
  { selector: '#popup-layer > div', priority: 80, police: 85, bands: CENTRE_FIRST },
  { selector: '#lookback-tag', priority: 65, bands: CENTRE_FIRST },
  { selector: '#zone-chip', priority: 60, bands: CENTRE_FIRST },
  { selector: '#phase-chip', priority: 58, bands: CENTRE_FIRST },
  { selector: '#radio-on', priority: 55, bands: CENTRE_FIRST },
  { selector: '.spec-eye', priority: 50, bands: CENTRE_FIRST },
  { selector: '.lvs-splash.in-race', priority: 45, bands: CENTRE_FIRST },
  { selector: '.lv-banner', priority: 45, bands: CENTRE_FIRST },
  { selector: '#highway-banner', priority: 40, bands: CENTRE_FIRST },
  { selector: '.st-alert', priority: 35, bands: ['nat', 'right', 'left', 'center'] },
  { selector: '#tip', priority: 25, bands: CENTRE_FIRST },
  { selector: '.toast-item', priority: 30, bands: ['nat', 'left', 'right', 'center'], newestFirst: true },
];

/** Grouped by where they are looked for, so that no search has to walk the menus. */
export const HUD_PART_SELECTORS = {
  hud: [
    '.hud-top .stat',
    '.hud-top .speed',
    '#hud-rcol > *',
    '#hud-lcol > .st-meta',
    '#hud-stack > .st-wanted',
    '.heli-chip',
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
    'detector',
    'ticker',
    'rank-goal',
    'mp-board',
    'free-board',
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
