/** A parcel opens over the gift sheet, and the sheet's lines fly out of it. */
import { isLaidOut } from '@/base/dom/elements';
import { revealPrize } from '@/scenery/stages/stageHold';
import { stageOptions, weakStageDevice } from '@/scenery/stages/stageOptions';

const RED = 0xe3262f;
/** Whatever has not been loaded by `latest` comes too late. */
const TIMES_MS = { long: 1800, latest: 2000 } as const;

export function giftIntro(sheet: HTMLElement): void {
  const rows = [...sheet.querySelectorAll<HTMLElement>('.gift-row')].filter(isLaidOut);
  const panel = sheet.querySelector<HTMLElement>('.dialog');
  if (stageOptions().calm || weakStageDevice() || rows.length === 0 || !panel) return;
  const title = sheet.querySelector('#gift-title')?.textContent ?? '';
  const intro = { sheet, panel, rows, ms: TIMES_MS.long, until: Date.now() + TIMES_MS.latest };
  void revealPrize({ model: 'pacote', color: RED, title, items: [], intro }, TIMES_MS.latest);
}
