/** What can be told about a pad or a wheel from the little that the browser says: its name and its layout. */
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'ctl.p.pad': 'Controle' });

const WHEEL_NAME_PATTERN =
  /wheel|volante|g29|g920|g923|g27|g25|driving force|thrustmaster|t150|t248|t300|tmx|t-gt|fanatec|moza|simagic|logitech.*(racing|g2)/i;
const PADDLE_WHEEL_PATTERN = /logitech|g29|g920|g923|driving force/i;
/** A wheel and two pedals. */
const AXES_OF_A_WHEEL = 3;

const LOCK_GUESSES = [
  { names: /\bt80\b|t-80/i, degrees: 270 },
  { names: /t150|t300|t500|t-gt|t818|ts-pc|ts-xw|fanatec|csl|clubsport|podium|dd1|dd2/i, degrees: 1080 },
] as const;
const USUAL_LOCK_DEG = 900;
const LONGEST_NAME = 34;

export function isWheel({ id, mapping, axes }: Gamepad): boolean {
  return WHEEL_NAME_PATTERN.test(id) || (mapping !== 'standard' && axes.length >= AXES_OF_A_WHEEL);
}

/** Its shift paddles are known to be buttons 4 and 5. */
export function hasKnownPaddles(id: string): boolean {
  return PADDLE_WHEEL_PATTERN.test(id);
}

/** Degrees from lock to lock. The browser reports every wheel as −1 to 1, however far it turns. */
export function guessWheelLock(id: string): number {
  return LOCK_GUESSES.find(({ names }) => names.test(id))?.degrees ?? USUAL_LOCK_DEG;
}

/** The device's id without the maker's codes, short enough for one line. */
export function padDisplayName(id: string): string {
  const name = id
    .replace(/\s*\([^)]*\)\s*/g, ' ')
    .replace(/^[\da-f]{4}-[\da-f]{4}-/i, '')
    .trim();
  if (name.length <= LONGEST_NAME) return name || tr('ctl.p.pad');
  const wholeWords = name.slice(0, LONGEST_NAME).replace(/\s*\S*$/, '');
  return wholeWords.replace(/\s+(for|para|de|and|e|with)$/i, '') || tr('ctl.p.pad');
}
