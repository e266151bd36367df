/**
 * The colour of the interface. It belongs to the account; the copy on the device only lets the page's first script
 * paint it before the server has answered.
 */
import { OneAtATime } from '@/base/loading/OneAtATime';
import { readText, removeKey, writeText } from '@/base/storage';
import type { Game } from '@/core/Game';
import { FREE_UI_COLOUR, UI_COLOURS, uiColourOwned } from './uiColourTable';

const KEY = 'corvena.uicor';

export class UiColourState {
  current = UI_COLOURS.find(({ id }) => id === readText(KEY))?.id ?? FREE_UI_COLOUR;
  /** A locked colour that is being tried on. */
  preview: string | null = null;
  readonly purchase = new OneAtATime();
  /** The latest choice, on its way to the server. It answers null, or why it was refused. */
  saving: Promise<string | null> | null = null;
}

function applyUiColour({ current, preview }: UiColourState): void {
  const { dataset } = document.documentElement;
  const shown = preview ?? current;
  if (shown === FREE_UI_COLOUR) delete dataset.uicor;
  else dataset.uicor = shown;
}

export function previewUiColour(colour: UiColourState, id: string): void {
  colour.preview = id;
  applyUiColour(colour);
}

export function endUiColourPreview(colour: UiColourState): void {
  colour.preview = null;
  applyUiColour(colour);
}

/** After every change of the account. A player who has signed out is back at the free colour. */
export function syncUiColourFromAccount({ account, settingsUi: { colour } }: Game): void {
  const { user } = account;
  if (!account.hasSession) colour.preview = colour.saving = null;
  // Until the server has answered, what it last said may be older than the player's choice.
  else if (!user || colour.saving) return;
  colour.current = user && uiColourOwned(user.uiCor, user.owned) ? user.uiCor : FREE_UI_COLOUR;
  if (colour.current === FREE_UI_COLOUR) removeKey(KEY);
  else writeText(KEY, colour.current);
  applyUiColour(colour);
}
