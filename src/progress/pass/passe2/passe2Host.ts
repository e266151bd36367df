/** What the second pass's screen is given by the classic one, which opens it in its own place. */
import type { AccountClient } from '@/account/AccountClient';
import type { CarLook } from '@/cars/look/carLook';
import type { RenderTier } from '@/render/pixelRatio';
import type { GoalDestination } from '../goalDestination';

export interface Passe2Host {
  readonly account: AccountClient;
  gfx(): RenderTier;
  look(): CarLook;
  /** The device gets no 3D stage. */
  weak(): boolean;

  onBack(): void;
  onLogin(): void;
  /** Opens the shop at the club, or at its first pane. */
  onShop(pane: '' | 'clube'): void;
  /** Tells a reward, or a refusal. */
  onReward(text: string, isReward: boolean): void;
  /** Leaves to play a mission. */
  onGo(destination: GoalDestination): void;
  /** Collects what the classic pass still owes, and answers what was given. It tells of a refusal itself. */
  onOldClaim(): Promise<string>;
}

/** The second pass's screen, as the classic one steers it. */
export interface Passe2Screen {
  open(tab?: 'levels' | 'missions'): void;
  close(): void;
  /** After every change of the account, of its progress or of the language. */
  refresh(): void;
  readonly isOpen: boolean;
  /** The game's own scene is hidden behind it. */
  readonly covers: boolean;
}
