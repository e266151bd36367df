/** The dialog in which a private room is created, or entered with its code and password. */
import type { Game } from '@/core/Game';

export interface JoinPrefill {
  code?: string;
  /** Shown as the error line, such as the relay's refusal. */
  message?: string;
  /** The room may let the player in without its password. */
  passwordOptional?: boolean;
}

export class PrivateRoomDialog {
  constructor(protected readonly game: Game) {}

  openCreate(): void {}
  openJoin(_prefill?: JoinPrefill): void {}
  close(): void {}
}
