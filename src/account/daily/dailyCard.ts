/** The daily challenge on the modes screen: who leads it, where the player stands, and how long it still runs. */
import { elById } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { amountLabel } from '@/economy/currency';
import { spinCountText } from '@/economy/luckGate';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { type DailyInfo, daily } from '../api/rankings';
import { DAILY_WINNER, PRIZE_PLACES } from '../ranking/boards';
import { fillContestRules } from '../terms/contestRules';
import { dailyResetAt, dailySeed } from './dailyRoad';

registerTexts({
  'race.daily.me': 'Você: {pos}º de {total} · {m} m',
  'race.daily.leader': { one: 'Líder: {name} · {m} m · {n} piloto', other: 'Líder: {name} · {m} m · {n} pilotos' },
  'race.daily.empty': 'Ninguém correu ainda hoje: seja o primeiro!',
});
// Bound here because paintPrize looks the text up without values.
registerTexts({ 'race.daily.prizes': 'Top {top} ganha prêmios. 1º lugar:' }, { top: PRIZE_PLACES });

const TICK_MS = 1000;

/** The end of the last day that this page has seen pass: once is enough, as a wrong clock may always be past it. */
let passedEnd = 0;

/**
 * Paints the prize and the clock before the request, so they show even when it fails. A failed
 * request leaves the earlier record and line in place.
 */
export async function refreshDaily(game: Game): Promise<void> {
  const { account, standings } = game;
  const { token } = account;
  fillContestRules();
  paintPrize();
  paintDailyClock(game);
  const info = await daily(account);
  // A changed token means another session began during the wait, and this reply holds the former
  // player's place.
  if (!info || token !== account.token) return;
  standings.dailyInfo = info;
  setText(elById('daily-me'), dailyLine(info));
}

/**
 * The player's own place goes before the leader, who is taken to be the first of the list. Place 3
 * of 57 with 850 gives "Você: 3º de 57 · 850 m".
 */
function dailyLine({ me, list: [leader], players }: DailyInfo): string {
  if (me) return tr('race.daily.me', { pos: fmtInt(me.pos), total: fmtInt(players), m: fmtInt(me.value) });
  if (leader) return tr('race.daily.leader', { name: leader.name, m: fmtInt(leader.value), n: fmtInt(players) });
  return tr('race.daily.empty');
}

function paintPrize(): void {
  const { gold, gems, tickets } = DAILY_WINNER;
  // The switch turns the gems entry into false, which the filter drops before joining.
  const wins = [
    amountLabel('gold', gold),
    !switchOn('semDiamanteGratis') && amountLabel('gems', gems),
    spinCountText(tickets),
  ].filter(Boolean);
  setHtml(elById('daily-prize'), html`${tr('race.daily.prizes')} <b>${wins.join(' + ')}</b>`);
}

/** The server's record, while it is that of the day under way. */
function todaysInfo({ standings: { dailyInfo } }: Game): DailyInfo | null {
  // Without a record the end counts as 0, so the time left is negative and the result null. An end
  // 30 hours ahead is refused too, as more than a day.
  const leftMs = (dailyInfo?.ends ?? 0) - serverNow();
  return leftMs > 0 && leftMs <= DAY_MS ? dailyInfo : null;
}

/**
 * Never waits: without a valid record it starts a refresh and returns the seed computed from the
 * date.
 */
export function dailySeedNow(game: Game): number {
  const info = todaysInfo(game);
  if (info) return info.seed;
  game.standings.dailyInfo = null;
  void refreshDaily(game);
  return dailySeed(serverNow());
}

/**
 * Call it once, as the interval is never cleared.
 */
export function runDailyClock(game: Game): void {
  setInterval(() => {
    if (game.hud.current !== 'modes') return;
    const { ends = 0 } = game.standings.dailyInfo ?? {};
    // Remembering the end first limits a passed day to one refresh, even if that fails.
    if (ends !== passedEnd && ends <= serverNow()) {
      passedEnd = ends;
      void refreshDaily(game);
    } else paintDailyClock(game);
  }, TICK_MS);
}

function paintDailyClock(game: Game): void {
  const now = serverNow();
  const leftMs = (todaysInfo(game)?.ends ?? dailyResetAt(now)) - now;
  // Reads the remaining time as a UTC time of day: 5,025,000 ms shows 01:23:45.
  setText(elById('daily-ends'), new Date(leftMs).toISOString().slice(11, 19));
}
