/** A friend's gift in the mailbox: it is opened, sent back, or its message is reported. */
import { type GiftAct, giftAct } from '@/account/api/money/economy';
import type { Letter } from '@/account/api/money/mail';
import { html, setHtml } from '@/base/dom/html';
import { sleep } from '@/base/frames';
import type { GiftState } from '@/economy/gifts/giftRecords';
import { hideStageHold, holdStage, loadRewardStage, type RewardStage } from '@/scenery/stages/stageHold';
import { stageOptions } from '@/scenery/stages/stageOptions';
import { dataText } from '@/shell/text/dataTexts';
import { type TextKey, tr } from '@/shell/text/texts';
import { GIFT_DRAWING, GIFT_ICON, PARCEL } from './letterRewards';
import type { MailUi } from './MailUi';

/**
 * Carries the player's answer to a gift to the server and shows what came of it. Both exported
 * functions go through send, which drops the reply when the account's token has changed during the
 * wait. An accepted gift is unwrapped on the reward stage, or inside its letter when the stage
 * could not load. Other outcomes become a message, and after an answer the mailbox is refreshed.
 */
type MailGift = NonNullable<Letter['gift']>;

/** Where there is no stage, the parcel opens in its letter. */
const BOX_MS = { shakes: 1100, open: 1400 } as const;

/**
 * A state that is missing here, such as 'expired', falls back to 'soc.mail.gone'.
 */
const ENDED: Partial<Record<GiftState, TextKey>> = {
  returned: 'soc.mail.returned',
  declined: 'soc.mail.declined',
};

/** Null when the answer belongs to a player who has left. */
async function send({ game }: MailUi, act: Exclude<GiftAct['act'], 'list' | 'send'>, { id }: MailGift) {
  // Noted before the wait, to be compared with the token the account holds afterwards.
  const { token } = game.account;
  const reply = await giftAct(game.account, { act, id });
  return game.account.token === token ? reply : null;
}

export async function reportGift(ui: MailUi, gift: MailGift): Promise<void> {
  const reply = await send(ui, 'report', gift);
  if (reply) ui.say(reply.ok ? tr('soc.mail.reported') : reply.error || tr('soc.cm.failNow'));
}

export async function answerGift(ui: MailUi, gift: MailGift, answer: 'accept' | 'decline'): Promise<void> {
  // Loading starts alongside the request, so the two waits overlap. The catch turns a failed load
  // into null, and keeps it from being an unhandled rejection when the reply is an error and
  // nobody awaits the stage.
  const stage = answer === 'accept' ? loadRewardStage().catch(() => null) : null;
  await ui.alone(async () => {
    const reply = await send(ui, answer, gift);
    if (!reply) return;
    if (!reply.ok) ui.say(reply.error || tr('soc.mail.failRetry'));
    else if (reply.gift?.state === 'accepted' && stage) {
      await unwrap(ui, gift.from, dataText(reply.gift.itemName), stage);
    } else ui.say(tr(ENDED[reply.gift?.state ?? 'expired'] ?? 'soc.mail.gone', { from: gift.from }));
  });
  // A refused or dropped answer gets here too: the early return leaves only the callback.
  await ui.refresh();
}

async function unwrap(ui: MailUi, from: string, item: string, loading: Promise<RewardStage | null>): Promise<void> {
  // If the mailbox was closed during the request, the message alone tells of the gift.
  if (!ui.isOpen) return ui.say(tr('soc.mail.giftGot', { from, item }), true);
  holdStage();
  const stage = await loading;
  const box = ui.root.querySelector('.ml-box');
  if (!stage) {
    hideStageHold();
    box?.classList.add('opening');
    await sleep(BOX_MS.shakes);
  }
  ui.say(tr('soc.mail.giftGot', { from, item }), true);
  if (stage) {
    await stage.playStage({
      ...stageOptions(),
      ...PARCEL,
      title: tr('soc.mail.gift'),
      tag: tr('soc.mail.giftTag', { from }),
      itemSvg: GIFT_DRAWING,
      items: [{ icon: GIFT_ICON, big: html`${item}`, small: tr('soc.mail.newInAcc'), kind: 'item' }],
    });
    return;
  }
  box?.classList.replace('opening', 'opened');
  const prize = box?.querySelector('.ml-prize');
  if (prize) setHtml(prize, html`${GIFT_ICON}<b>${item}</b>`);
  await sleep(BOX_MS.open);
}
