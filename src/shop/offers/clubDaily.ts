/** Members of the club get the day's gift without asking for it. */
import type { AccountClient } from '@/account/AccountClient';
import { clubeClaim } from '@/account/api/money/payments';
import { html, type Markup } from '@/base/dom/html';
import { fmtAmount, GEM_ICON_HTML } from '@/economy/currency';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ClubeGift } from '../catalogue/paymentRecords';
import { clubName } from '../texts/clubName';

registerTexts({
  'clube.toastYard': '{name} no pátio',
  'clube.toastGold': '+{gold} de ouro',
  'clube.toastItem': '{name} liberado',
});

/** Longer than a request may take. */
const REST_MS = 60_000;

let askedAt = -Infinity;

/** While there are no containers, its gold comes by itself. */
function containerText({ name, gold }: NonNullable<ClubeGift['container']>): string {
  if (gold > 0) return tr('clube.toastGold', { gold: fmtAmount(gold) });
  return tr('clube.toastYard', { name: dataText(name) });
}

function giftHtml({ gems, container, item, itemName: name = '' }: ClubeGift): Markup {
  const extra = item && tr('clube.toastItem', { name: dataText(name) });
  const parts = [container && containerText(container), extra].filter(Boolean).map((part) => html` · ${part}`);
  return html`<strong>${clubName()}</strong> · +${fmtAmount(gems)} ${GEM_ICON_HTML}${parts}`;
}

/** Called every second; asks at most once a minute. */
export async function claimClubDaily(account: AccountClient, toast: (message: Markup) => void): Promise<void> {
  const club = account.user?.clube;
  if (!switchOn('clube') || !club?.active || club.today || performance.now() - askedAt < REST_MS) return;
  askedAt = performance.now();
  const gift = await clubeClaim(account);
  if (gift.ok && !gift.already) toast(giftHtml(gift));
}
