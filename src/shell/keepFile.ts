/** Gives the player a file to keep. */
import { downloadFile } from '@/base/dom/handOver';
import { inAppShell } from './appShell';

/** An app's web view downloads nothing, though it does not say so: there the file is shared. */
export async function keepFile(file: File, title: string): Promise<'taken' | 'declined' | 'refused'> {
  if (!inAppShell() && downloadFile(file)) return 'taken';
  const files = [file];
  if (!navigator.canShare?.({ files })) return 'refused';
  try {
    await navigator.share({ files, title });
    return 'taken';
  } catch (error) {
    return error instanceof DOMException && error.name === 'AbortError' ? 'declined' : 'refused';
  }
}
