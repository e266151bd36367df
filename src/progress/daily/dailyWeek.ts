/** The seven days of the daily reward as a row, and what collecting a day is told as. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { fmtAmount, gemsHtml, goldHtml } from '@/economy/currency';
import { spinCountText } from '@/economy/luckGate';
import { tr } from '@/shell/text/texts';
import type { ProgressState } from '../pass/passRecords';
import '../pass/passTexts';
import './daily.lazy.css';

type Daily = ProgressState['daily'];

const plusSpins = (count: number) => spinCountText(count, (text) => `+${text}`);

export function streakText({ streak }: Daily, none: string): string {
  return streak > 0 ? tr('passe.streak', { n: streak }) : none;
}

/** How many of the seven the player has collected. */
export function takenDays({ pos, can }: Daily, isSignedIn: boolean): number {
  return isSignedIn ? pos + Number(!can) : 0;
}

/** @param options whether today counts as taken, and whether the last day names its spins */
export function dailyWeekHtml(
  { week, pos, gems7, tickets7 }: Daily,
  options: { taken: number; spins?: boolean },
): Markup {
  const dayHtml = (gold: number, index: number): Markup => {
    const isLast = index === week.length - 1;
    const classes = [index < options.taken && 'got', index === pos && 'today', gold > 1 && 'big'].filter(Boolean);
    const more: HtmlValue = isLast && [
      gems7 > 0 && html`<small>+${gemsHtml(gems7)}</small>`,
      options.spins && tickets7 > 0 && html`<small>${plusSpins(tickets7)}</small>`,
    ];
    return html`<li class="${classes.join(' ')}"><small>${tr('passe.day', { n: index + 1 })}</small>${goldHtml(gold)}${more}</li>`;
  };
  return html`${week.map(dayHtml)}`;
}

interface DailyReply {
  ok?: boolean;
  reward?: number;
  gold?: number;
  gems?: number;
  tickets?: number;
  vip?: { gems: number };
}

export function dailyGotText(reply: DailyReply): string {
  const { gold = reply.reward ?? 0, gems = 0, tickets = 0, vip } = reply;
  return [
    tr('passe.dailyGold', { gold: fmtAmount(gold) }),
    gems > 0 && tr('passe.dailyGems', { gems: fmtAmount(gems) }),
    plusSpins(tickets),
    vip && tr('passe.dailyVip', { gems: fmtAmount(vip.gems) }),
  ]
    .filter(Boolean)
    .join(' · ');
}
