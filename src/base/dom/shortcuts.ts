/** With one of these held, a key press is the browser's or the system's: Ctrl+F looks for a word, and fills no screen. */
export function isShortcut({ ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  return ctrlKey || metaKey || altKey;
}
