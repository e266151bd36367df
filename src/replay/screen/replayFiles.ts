/** Hands a replay, or the video made of one, to the player: through the share sheet, or as a download. */
import { downloadFile } from '@/base/dom/handOver';
import { inAppShell } from '@/shell/appShell';
import { type ReplayMeta, readReplay } from '../file/replayStore';
import { replayFileName } from './replayTexts';

const TITLE = 'Corvena';
export const PLAIN_FILE = 'application/octet-stream';

/** Whether the player has the file now, or has thought better of it. */
export async function deliverFile(file: File): Promise<'taken' | 'declined' | 'refused'> {
  if (canShareFile(file)) {
    try {
      await navigator.share({ files: [file], title: TITLE });
      return 'taken';
    } catch (error) {
      if (error instanceof Error && error.name === 'AbortError') return 'declined';
    }
  }
  // The apps' own page cannot download.
  return !inAppShell() && downloadFile(file) ? 'taken' : 'refused';
}

export function canShareFile(file: File): boolean {
  return 'share' in navigator && navigator.canShare?.({ files: [file] }) === true;
}

export async function shareReplay(meta: ReplayMeta): Promise<void> {
  const bytes = await readReplay(meta.id).catch(() => null);
  if (bytes) await deliverFile(new File([bytes], replayFileName(meta, 'replay'), { type: PLAIN_FILE }));
}
