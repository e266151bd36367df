/** The profile's row that shows the player's flag and opens the choice of another. */
import { setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { accountEntry } from '../screen/accountEntry';
import { CountryDialog, type CountryOptions } from './CountryDialog';
import { countryName, flagsOn } from './countryFlags';
import { flagOrNone } from './countryRows';

export class CountryUi {
  /**
   * Title and note are empty because render redraws the whole content of the button, with the
   * player's flag in it.
   */
  private readonly btn = accountEntry({ id: 'acc-cc', icon: 'flag', title: '', note: '', onPress: () => this.open() });
  private dialog: CountryDialog | null = null;

  constructor(private readonly account: AccountClient) {}

  render(user: AccountUser | null): void {
    setShown(this.btn, user !== null && flagsOn());
    if (!user || !flagsOn()) {
      // Signing out, or flags going off, also closes a dialog that is still open, as it would have
      // no player to save for.
      this.dialog?.close();
      return;
    }
    const note = user.cc ? tr('pais.btnHas', { pais: countryName(user.cc) }) : tr('pais.btnNone');
    redraw(
      this.btn,
      html`${flagOrNone(user.cc)}<span><b>${tr('pais.btn')}</b><small>${note}</small></span><svg class="ico acc-entry-go"><use href="#i-right"/></svg>`,
    );
  }

  /** Answers whether the dialog opened. */
  open(options: CountryOptions = {}): boolean {
    // Repeats the conditions under which render shows the row, because open can also be called
    // directly.
    if (!this.account.user || !flagsOn()) return false;
    // The earlier dialog closes first: both use the same ids, and the new one looks its elements
    // up by id while it is being built.
    this.dialog?.close();
    this.dialog = new CountryDialog(this.account, options);
    return true;
  }
}
