/**
 * The game's one client of the server's API: the session, the user record and who listens to them. A guest has no
 * token; a returning player has a token but no user until the server has answered; then both.
 * Its operations are the functions of `client/` and `api/`.
 */
import { readText } from '@/base/storage';
import type { OwnedList } from '@/cars/owned/ownedItems';
import type { PerfTable } from '@/garage/performance/performancePrices';
import type { EarnedAchievement } from '@/progress/achievements/achievementRecords';
import type { Passe2State } from '@/progress/pass/passe2/passe2Records';
import type { ProgressState } from '@/progress/pass/passRecords';
import type { RainbowSale } from '@/shop/catalogue/shopEntry';
import type { AccountUser } from './accountUser';
import { RunPosts } from './client/RunPosts';
import { clear } from './client/session';
import { TOKEN_KEY } from './client/tokenKey';
import { playerKey } from './playerKey';
import type { SeasonInfo } from './ranking/boards';

const NOTHING_OWNED: OwnedList = [];

export class AccountClient {
  user: AccountUser | null = null;
  /** The place of that record among those that the server has sent. */
  userTurn = 0;
  token = readText(TOKEN_KEY) || null;

  /** After every new user record, and with null after a sign-out. */
  onChange: (user: AccountUser | null) => void = () => {};
  /** With the balances that an answer without the user has named. */
  onWallet: (balances: string) => void = () => {};
  /** The server no longer knows the token. */
  readonly endSession = (): void => clear(this);
  /** After a completed sign-in, but not when a stored session comes back. */
  onLoggedIn: () => void = () => {};

  /** The timer of the next try to fetch the user, and how many have been set. */
  meRetry: ReturnType<typeof setTimeout> | null = null;
  meTries = 0;

  /** The user is being fetched because the wallet has changed. */
  walletAsked = false;

  /** Fetches the user again when the first loan, or VIP, has ended; and when that is, by the device's clock. */
  loanTimer: ReturnType<typeof setTimeout> | undefined;
  outdatedAt = Infinity;
  /** When the starter car was last claimed, on the monotonic clock. */
  starterAt = -Infinity;

  /** The nickname whose registration got no answer: the account may have been made. */
  unansweredSignUp = '';

  /** The keys of purchases that the server has not answered yet. */
  readonly openNonces = new Map<string, string>();

  /** The sale of the RAINBOW cars, as the server last told it. */
  rainbowState: RainbowSale | null = null;

  /** The prices of tuning as the server last told them, and whether it has switched tuning off. */
  perfTable: PerfTable | null = null;
  perfOff = false;

  /** What the server was last told that the player drives with. */
  toldPlatform = { token: '', code: '', at: 0 };

  /** The player's day and the classic pass, and the second one, as the server last told them. */
  progressState: ProgressState | null = null;
  passe2State: Passe2State | null = null;
  /** After every new progress record. */
  onProgress: (progress: ProgressState, medals: readonly EarnedAchievement[]) => void = () => {};

  readonly runs = new RunPosts();
  /** The ranking season, as the last board that came told it. */
  season: SeasonInfo | null = null;

  get loggedIn(): boolean {
    return this.user !== null;
  }

  /** Whose the device's records are; empty while nobody is known to be signed in. */
  get playerKey(): string {
    return this.user ? playerKey(this.user) : '';
  }

  get hasSession(): boolean {
    return this.token !== null;
  }

  /** A result is on its first way to the server. */
  get savingRuns(): boolean {
    return this.runs.inFlight.size > 0;
  }

  get vip(): boolean {
    return this.user?.vip === true;
  }

  get owned(): OwnedList {
    return this.user?.owned ?? NOTHING_OWNED;
  }
}
