/** Gives the player something to keep: on the clipboard, or as a file. Both answer whether the device took it. */

/** Some browsers start reading the file only after the click has returned. */
const KEEP_FILE_MS = 30_000;

export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyBySelecting(text);
  }
}

/** The old way, for the browsers inside other apps, which keep the clipboard from a page. */
function copyBySelecting(text: string): boolean {
  const { activeElement, body } = document;
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true, className: 'sr' });
  body.append(field);
  field.select();
  const copied = document.execCommand?.('copy') === true;
  field.remove();
  if (activeElement instanceof HTMLElement) activeElement.focus({ preventScroll: true });
  return copied;
}

/** Through the device's own sheet; where there is none, or the player closes it, the link is copied. */
export async function shareLink(text: string, url: string): Promise<'shared' | 'copied' | 'refused'> {
  const shared = await navigator.share?.({ title: 'Corvena', text, url }).then(
    () => true,
    () => false,
  );
  if (shared) return 'shared';
  return (await copyText(`${text} ${url}`)) ? 'copied' : 'refused';
}

/** Follows a link as if the player had pressed it. */
export function followLink(link: Partial<Pick<HTMLAnchorElement, 'href' | 'download' | 'target' | 'rel'>>): void {
  const anchor = Object.assign(document.createElement('a'), link, { hidden: true });
  document.body.append(anchor);
  anchor.click();
  anchor.remove();
}

export function downloadFile(file: File): boolean {
  try {
    const href = URL.createObjectURL(file);
    setTimeout(() => URL.revokeObjectURL(href), KEEP_FILE_MS);
    followLink({ href, download: file.name });
    return true;
  } catch {
    return false;
  }
}
