/** The profile's invitation: a link with the player's nickname, and the ways of passing it on. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { setText } from '@/base/dom/html';
import { spinCountText } from '@/economy/luckGate';
import { isStoreBuild } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';
import { tr } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import { fieldById } from '../formControls';
import { INVITATION_REWARD } from '../invitationReward';

const COPIED_SHOWN_MS = 2000;

/** "5 giros + ", or nothing where luck is hidden. */
const spins = () => ({ giros: spinCountText(INVITATION_REWARD.tickets, (text) => `${text} + `) });
const inviteText = () => tr('conta.invite', spins());

export function bindInvite(): void {
  onClick('acc-invite-share', shareInvite);
}

export function renderInvite({ name, refCount }: AccountUser): void {
  const link = siteUrl(`baixar/?ref=${encodeURIComponent(name)}`);
  const message = encodeURIComponent(`${inviteText()} ${link}`);
  // The stores allow no rewards for bringing in other players.
  setShown(elById('acc-invite'), !isStoreBuild());
  setText(elById('acc-invite-title'), tr('conta.inviteTitle', spins()));
  setText(elById('acc-invite-how'), tr('conta.inviteHow'));
  fieldById('acc-invite-link').value = link;
  elById<HTMLAnchorElement>('acc-invite-wa').href = `https://wa.me/?text=${message}`;
  setText(elById('acc-invite-count'), refCount > 0 ? tr('conta.inviteCount', { n: refCount }) : '');
}

async function shareInvite(): Promise<void> {
  const field = fieldById('acc-invite-link');
  if (typeof navigator.share === 'function') {
    // Closing the share sheet counts as a failure, and needs no word.
    return navigator.share({ title: 'Corvena', text: inviteText(), url: field.value }).catch(() => undefined);
  }
  if (!(await copyText(`${inviteText()} ${field.value}`))) return field.select();
  const button = elById('acc-invite-share');
  setText(button, tr('conta.copied'));
  setTimeout(() => setText(button, tr('conta.share')), COPIED_SHOWN_MS);
}
