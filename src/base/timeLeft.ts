/**
 * What the server has told as "so much time is left", counted on here. The page's own clock stands still while a phone
 * sleeps, so the device's counts; a wrong one changes nothing between two of its own readings.
 */
export function timeLeft(leftMs: number, toldAt: number): number {
  return Math.max(0, leftMs - (Date.now() - toldAt));
}
