/**
 * What the account screen has only for who is signed in: the panels, which find their own places and follow the player,
 * and the rows that lead elsewhere.
 */
import type { Game } from '@/core/Game';
import { tr } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import { ApoioCard } from '../creator/ApoioCard';
import { CreatorUi } from '../creator/CreatorUi';
import { CountryUi } from '../names/CountryUi';
import { TagsUi } from '../names/TagsUi';
import { RecoveryUi } from '../recovery/RecoveryUi';
import { accountEntry } from './accountEntry';
import { RenameUi } from './RenameUi';
import { SuporteEntry } from './SuporteEntry';

interface AccountPanel {
  render(user: AccountUser | null): void;
}

export class AccountPanels {
  readonly recovery: RecoveryUi;
  private readonly all: readonly AccountPanel[];

  constructor(game: Game) {
    const { account } = game;
    this.recovery = new RecoveryUi(account);
    this.all = [
      this.recovery,
      new RenameUi(account),
      new CountryUi(account),
      new TagsUi(account),
      new CreatorUi(account),
      new ApoioCard(account),
      new SuporteEntry(game),
    ];
    addEntries(game);
  }

  /** Called whenever the screen opens and whenever the player changes; null for a guest. */
  render(user: AccountUser | null): void {
    for (const panel of this.all) panel.render(user);
  }
}

function addEntries({ account, screens }: Game): void {
  accountEntry({
    id: 'acc-friends',
    icon: 'group',
    title: tr('conta.friends'),
    note: tr('conta.friendsNote'),
    onPress: () => void screens.friends.ui.openFriends(),
  });
  accountEntry({
    id: 'acc-public',
    icon: 'car',
    title: tr('conta.public'),
    note: tr('conta.publicNote'),
    onPress: () => account.user && void screens.profile.ui.open(account.user.name),
  });
  accountEntry({
    id: 'acc-replays',
    icon: 'film',
    title: tr('rpl.btn'),
    note: tr('rpl.btnDesc'),
    onPress: () => void screens.replays.ui.open(),
  });
}
