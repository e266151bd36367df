/** The panels that live in the account screen. Each finds its own place there and follows the signed-in player. */
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { ApoioCard } from '../creator/ApoioCard';
import { CreatorUi } from '../creator/CreatorUi';
import { CountryUi } from '../names/CountryUi';
import { TagsUi } from '../names/TagsUi';
import { RenameUi } from './RenameUi';

export interface AccountPanel {
  /** Called whenever the screen opens and whenever the player changes; null for a guest. */
  render(user: AccountUser | null): void;
}

export function createPanels(account: AccountClient): AccountPanel[] {
  return [
    new RenameUi(account),
    new CountryUi(account),
    new TagsUi(account),
    new CreatorUi(account),
    new ApoioCard(account),
  ];
}
