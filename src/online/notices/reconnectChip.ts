/** The chip that says that the link is lost, and for how long the game keeps trying to get it back. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { moveToHudStack } from '@/hud/hudStack';

const SECONDS = /\d+\s*s/;

/** Of the text the chip shows the seconds ("12 s"), and the rest is for those who hear it. Null takes the chip away. */
export function setReconnecting({ hud }: Game, text: string | null): void {
  const chip = elById('mp-reconnect');
  setShown(chip, text !== null);
  if (text === null) return;
  chip.ariaLabel = text;
  setText(elById('mp-reconnect-text'), SECONDS.exec(text)?.[0] ?? '');
  moveToHudStack(chip, hud.current === 'race');
}
