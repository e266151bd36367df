/** What the two guides say. Every figure is read from the table that the game plays by, so they stay true. */
import { PRIZE_PLACES } from '@/account/ranking/boards';
import { REVIVE_PRICES } from '@/account/runs/runRules';
import { type HtmlValue, html, type Markup, trustedMarkup } from '@/base/dom/html';
import { msToKmh } from '@/base/maths';
import { SPAWN } from '@/online/freeRoam/freeLives';
import { CURVE_WALL } from '@/player/wallLimits';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fmtNumber } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import {
  DRAFT_TUNING,
  LANE_CHANGE_TUNING,
  LANE_COUNT,
  NEAR_MISS_TUNING,
  NITRO_TUNING,
  PLAYER_CAR_TUNING,
  POLICE_TUNING,
} from '@/track/tuning';
import { CHASE_TIMES } from '@/traffic/police/PoliceChaser';
import { slowSpeed } from '@/traffic/police/PoliceManager';
import { allowedLane } from '@/traffic/trafficMix';
import type { GuideIcon } from './guideIcons';
import './guideTexts';

export interface GuideItem {
  icon: GuideIcon;
  lead: string;
  /**
   * Inserted as it is, with its figures already in bold; `lead` is plain text.
   */
  html: Markup;
  /** The item leads on to the escape guide. */
  police?: boolean;
}

/** The server alone has a table of them. */
const DAILY_MISSIONS = 3;
/** Up to here, a time is called half a second; from here, a share is called almost a third. */
const IN_WORDS = { halfSecond: 0.55, third: 0.3 } as const;
/**
 * The step to which the arrest speeds are rounded.
 */
const ROUND_TO_KMH = 5;

type Values = Record<string, HtmlValue>;

/**
 * Numbers are formatted and set in bold, while other values pass through unchanged, so a phrase
 * that has been through here once can be a value of another text. The replacement works on the
 * finished string: `<b>4</b> s` becomes `<b>4</b>&nbsp;s`. It therefore also catches bold words
 * that the text itself contains.
 */
function withBoldNumbers(key: TextKey, values: Values): Markup {
  const shown = Object.entries(values).map(([name, value]) => [
    name,
    typeof value === 'number' ? html`<b>${fmtNumber(value)}</b>` : value,
  ]);
  // A line never ends between a number and its unit.
  return trustedMarkup(String(trHtml(key, Object.fromEntries(shown))).replaceAll('</b> ', '</b>&nbsp;'));
}

function item(lead: TextKey, text: TextKey, icon: GuideIcon, values: Values = {}): GuideItem {
  return { icon, lead: tr(lead), html: withBoldNumbers(text, values) };
}

const kmh = (speed: number): number => Math.round(msToKmh(speed));
/**
 * Takes a share of one: 0.25 gives 25.
 */
const percent = (share: number): number => Math.round(share * 100);

export function playGuideItems(): GuideItem[] {
  const { clearance, minRelativeSpeed, comboWindow } = NEAR_MISS_TUNING;
  const { nearMissGain, lightsOffGain, drainPerSec } = NITRO_TUNING;
  const { maxGap, engageTime } = DRAFT_TUNING;
  // The second gain is multiplied before it is rounded. With a gain of 0.125 and a factor of 1.5
  // it reads 19, whereas multiplying the rounded 13 would lead to 20.
  const gains = { p1: percent(nearMissGain), p2: percent(nearMissGain * lightsOffGain) };
  const tempo =
    engageTime <= IN_WORDS.halfSecond ? tr('dica.pg.half') : withBoldNumbers('dica.pg.secs', { n: engageTime });
  // Asks the traffic's own rule about each lane index from 0 up, so the count follows that rule.
  const truckLanes = [...Array(LANE_COUNT).keys()].filter((lane) => allowedLane('truck', lane)).length;
  // A drain per second turns into a duration by its inverse: 0.25 a second empties a full tank in
  // 4 seconds. The signal time is rounded down instead, so that the guide never promises a longer
  // warning than the shortest one: 1.8 is told as 1.
  return [
    item('dica.pg.l1', 'dica.pg.h1', 'graze', { d: clearance, kmh: kmh(minRelativeSpeed), ...gains }),
    item('dica.pg.l2', 'dica.pg.h2', 'combo', { s: comboWindow, m: DAILY_MISSIONS }),
    item('dica.pg.l3', 'dica.pg.h3', 'nitro', {
      kmh: kmh(PLAYER_CAR_TUNING.boostExtra),
      s: Math.round(1 / drainPerSec),
    }),
    item('dica.pg.l4', 'dica.pg.h4', 'draft', { d: maxGap, tempo }),
    item('dica.pg.l5', 'dica.pg.h5', 'curve', { s1: CURVE_WALL.graceSoft, s2: CURVE_WALL.graceHard }),
    item('dica.pg.l6', 'dica.pg.h6', 'traffic', { n: truckLanes, s: Math.floor(LANE_CHANGE_TUNING.signalMin) }),
    item('dica.pg.l7', 'dica.pg.h7', 'again', { s: SPAWN.immuneS, n: REVIVE_PRICES.length }),
    item('dica.pg.l8', 'dica.pg.h8', 'daily', { n: PRIZE_PLACES }),
    { ...item('dica.pg.l9', 'dica.pg.h9', 'police'), police: true },
  ];
}

/** In km/h: below this, at that cruise speed, a police car beside the player fills the arrest bar. */
function slowLimit(cruise: number): number {
  // Converts first and rounds afterwards, since the steps are meant in km/h: 83 is 16.6 steps, so
  // 17, and is told as 85.
  return Math.round(msToKmh(slowSpeed(cruise)) / ROUND_TO_KMH) * ROUND_TO_KMH;
}

export function escapeGuideItems(): GuideItem[] {
  const police = POLICE_TUNING;
  // The limit depends on the cruise speed, so the guide gives the range from the start of a run to
  // its fastest cruise.
  const band = { lo: slowLimit(PLAYER_CAR_TUNING.cruiseStart), hi: slowLimit(PLAYER_CAR_TUNING.cruiseEnd) };
  // A share of 0.33 is called a third, and one of 0.25 just a piece.
  const parte = tr(police.bumpBust >= IN_WORDS.third ? 'dica.eg.third' : 'dica.eg.piece');
  const outOfSight = { d: police.lostSightDistance, s: police.lostSightTime };
  // A whole phrase to be set inside the timer's text. With the switch off it is empty, and that
  // text closes up without it.
  const heli = switchOn('heli') ? withBoldNumbers('dica.eg.heli', { s: police.heliExtraTime }) : '';
  // The switch is read on each call, and the tunnel's item is left out entirely while it is off,
  // so the length of the list is not fixed.
  return [
    item('dica.eg.l1', 'dica.eg.h1', 'slow', { ...band, s: police.bustTime, parte }),
    item('dica.eg.l2', 'dica.eg.h2', 'gap', { ...outOfSight, d2: police.escapeDistance, g: police.graceTime }),
    item('dica.eg.l3', 'dica.eg.h3', 'nitro', { s: Math.round(1 / police.burstDrain) }),
    item('dica.eg.l4', 'dica.eg.h4', 'timer', {
      min: police.pursuitMin,
      max: police.pursuitMax,
      extra: police.backupExtraTime,
      heli,
    }),
    ...(switchOn('heli') ? [item('dica.eg.l5', 'dica.eg.h5', 'tunnel')] : []),
    item('dica.eg.l6', 'dica.eg.h6', 'dark'),
    item('dica.eg.l7', 'dica.eg.h7', 'chase', { s: CHASE_TIMES.heat }),
  ];
}
