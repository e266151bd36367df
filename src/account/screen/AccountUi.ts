/**
 * The account screen: a guest's sign-in form, or the profile of whoever is signed in. It puts the parts together and
 * tells each of them who that is.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { LazyModule } from '@/base/loading/LazyModule';
import type { Game } from '@/core/Game';
import { applyLuckMarks } from '@/economy/luckGate';
import { addScreen } from '@/hud/Hud';
import { onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';
import { tr } from '@/shell/text/texts';
import { openShop, VIP_ITEM } from '@/shop/shopEntrance';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { grantVip } from '../api/staff';
import { fieldById, say, whileDisabled } from '../formControls';
import { enhancePasswordFields, hidePasswords } from '../password/passwordFields';
import { ResetPanel } from '../recovery/ResetPanel';
import { appleSignInOn, setupApple } from '../signin/appleSignIn';
import { loadGsi, setupGoogle } from '../signin/googleSignIn';
import { SignInForm, showError } from '../signin/SignInForm';
import { renderLogins, resetLogins, SignInMethods } from '../signin/signInMethods';
import markup from './account.lazy.html?raw';
import type { AccountPanels } from './accountPanels';
import { bindDataExport } from './dataExport';
import { bindInvite, renderInvite } from './invite';
import { OwnStanding } from './OwnStanding';
import { bindProfileCard, renderProfileCard } from './profileCard';
import './profileCardTexts';
import './account.lazy.css';

export class AccountUi {
  readonly root = mountMarkup(markup);
  readonly form: SignInForm;
  readonly methods: SignInMethods;
  readonly resetPanel: ResetPanel;
  private readonly panelsCode = new LazyModule(() => import('./accountPanels'));
  /** None before the first player has signed in. */
  private panels: AccountPanels | null = null;
  private readonly standing = new OwnStanding();
  /** Set by whoever opens the screen. */
  onBack: () => void = () => undefined;
  /** The session whose profile is on screen. */
  private shownToken: string | null = null;

  constructor(private readonly game: Game) {
    const { account, hud } = game;
    this.form = new SignInForm(account, elById('acc-guest'));
    this.methods = new SignInMethods(account);
    this.resetPanel = new ResetPanel(this.form, async (text) => (await this.fetchPanels())?.recovery.tellOnce(text));
    enhancePasswordFields(this.root);

    const showAvatar = (): void => setShown(elById('acc-avatar'), switchOn('passageiros'));
    onClick('acc-avatar', () => void game.screens.avatar.ui.open());
    onLaunchFlags(showAvatar);
    showAvatar();

    onClick('acc-back', () => this.onBack());
    onClick('acc-vip-go', () => void openShop(game, VIP_ITEM));
    bindProfileCard(account);
    bindInvite();
    bindDataExport(account);
    bindAdminCard(account);
    setupGoogle(this.form, this.methods);
    if (appleSignInOn()) setupApple(this.form, this.methods);
    addScreen(hud, 'account', this.root);
    applyLuckMarks(this.root);
    this.render(account.user);
  }

  render(user: AccountUser | null): void {
    if (this.shownToken !== this.game.account.token) this.forgetPlayer();
    this.root.classList.toggle('is-signed-in', user !== null);
    setShown(elById('acc-profile'), user !== null);
    this.resetPanel.render(user);
    this.panels?.render(user);
    // A stored session is as good as a player: the server is still naming them while the panels come.
    if (this.game.account.hasSession) void this.fetchPanels();
    if (!user) return;
    renderProfileCard(user, this.standing.of(user));
    renderInvite(user);
    renderLogins(this.methods, user);
  }

  private async fetchPanels(): Promise<AccountPanels | null> {
    await this.panelsCode.load();
    const { module } = this.panelsCode;
    if (module && !this.panels) {
      this.panels = new module.AccountPanels(this.game);
      this.panels.render(this.game.account.user);
    }
    return this.panels;
  }

  /** Where a signed-in player links an address for lost passwords. */
  async focusEmail(): Promise<void> {
    await (await this.fetchPanels())?.recovery.focusEmail();
  }

  /** Whenever the screen opens. */
  async loadPub(): Promise<void> {
    const { game, standing } = this;
    const { account } = game;
    await standing.load(account);
    if (account.user) renderProfileCard(account.user, standing.of(account.user));
  }

  showError(text: string | null = null): void {
    showError(text);
  }

  /** Google's script is fetched only for somebody who is looking at a sign-in form. */
  warmGoogle(): void {
    void loadGsi(this.form, this.methods);
  }

  /** Nothing that one player typed, or was shown, is left for the next. */
  private forgetPlayer(): void {
    const profile = elById('acc-profile');
    this.shownToken = this.game.account.token;
    hidePasswords(profile);
    for (const field of profile.querySelectorAll<HTMLInputElement>('input.field')) field.value = '';
    for (const line of profile.querySelectorAll('.acc-msg')) line.replaceChildren();
    for (const box of ['acc-export-box', 'acc-delete-box']) setShown(elById(box), false);
    resetLogins(this.methods);
    this.panels?.recovery.forget();
    elById('acc-body').scrollTop = 0;
  }
}

/** For the staff, who open the page with `?admin`. It is the server that knows the key. */
function bindAdminCard(account: AccountClient): void {
  setShown(elById('acc-admin'), new URLSearchParams(location.search).has('admin'));
  onClick('adm-grant', async () => {
    const [key, name, days] = ['adm-key', 'adm-name', 'adm-days'].map((id) => fieldById(id).value);
    say('adm-result', tr('conta.admSending'));
    say('adm-result', await whileDisabled('adm-grant', grantVip(account, key, name, Number(days))));
  });
}
