/** Tells of new achievements: with a medal that drops into the run's summary or the lobby, or else in a toast. */
import type { AccountClient } from '@/account/AccountClient';
import { achievements } from '@/account/api/progression';
import { html, type Markup } from '@/base/dom/html';
import { sleep } from '@/base/frames';
import { awaitMoment } from '@/core/awaitLobby';
import type { Game } from '@/core/Game';
import { isInLobby } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { EarnedAchievement } from './achievementRecords';

registerTexts({
  'conq.toast': '<strong>Conquista: {name}{more}</strong> · veja em Conta → Como os outros te veem',
  'conq.more': ' e mais {n}',
  'conq.toastGold': ' · prêmio no Correio',
});

/** The medal does not wait longer for its group and rarity. */
const LIST_WAIT_MS = 2500;

interface Moment {
  account: AccountClient;
  /** Whether the player is still where it was earned. */
  alive(): boolean;
}

export async function achievementToast(
  toast: (message: Markup) => void,
  earned: readonly EarnedAchievement[],
  moment: Moment,
): Promise<void> {
  if (earned.length === 0) return;
  const isShown = await showMedal(earned, moment).catch(() => false);
  if (!isShown) toast(toastHtml(earned));
}

/** What a duel or a row of days has earned is told once the lobby is free. */
export async function medalsInLobby(game: Game, earned: readonly EarnedAchievement[]): Promise<void> {
  const { account, hud } = game;
  const { token } = account;
  const isTheirs = () => earned.length > 0 && account.token === token;
  if (!(await awaitMoment(() => isInLobby(game), isTheirs))) return;
  const alive = () => game.state === 'menu';
  await achievementToast((message) => showToast(hud, message), earned, { account, alive });
}

async function showMedal(earned: readonly EarnedAchievement[], { account, alive }: Moment): Promise<boolean> {
  const list = Promise.race([achievements(account), sleep(LIST_WAIT_MS).then(() => null)]).catch(() => null);
  const [{ showAchMoment }, known] = await Promise.all([import('./achievementMoment'), list]);
  const items = earned.map((item) => {
    const { g, r } = known?.list.find(({ id }) => id === item.id) ?? {};
    return { ...item, g, r };
  });
  return showAchMoment(items, alive);
}

function toastHtml([{ name, gold }, ...others]: readonly EarnedAchievement[]): Markup {
  const more = others.length > 0 ? tr('conq.more', { n: others.length }) : '';
  const told = trHtml('conq.toast', { name: dataText(name), more });
  return html`${told}${gold > 0 && tr('conq.toastGold')}`;
}
