/** Which letters a device may show, and which still want something from the player. */
import type { Letter } from '@/account/api/money/mail';
import { isIosApp, isStoreBuild } from '@/shell/appShell';
import { isIosDevice } from '@/shell/device';
import { srvOriginal } from '@/shell/text/serverTexts';

const CLOSED_TEST = /seja tester|teste da play store abriu/i;
/** An app store bars apps that speak of other ways to pay or to install. */
const BARRED_IN_STORES = new RegExp(
  [
    CLOSED_TEST.source,
    String.raw`\bpix\b|r\$\s?\d`,
    String.raw`corvena\.apk|/baixar|recarga tester|b[oô]nus tester|desconto tester`,
    'apk do site|app do site|baixado no site',
  ].join('|'),
  'i',
);
const BARRED_BY_APPLE = /android|play store|google play|\bapk\b/i;

/** A reward that has not been collected. */
export const waits = ({ reward, claimed }: Letter): boolean => reward !== undefined && !claimed;

/** "Apagar lidas" spares rewards and gifts that wait. */
export const mayGo = ({ read, claimed, reward, gift }: Letter): boolean => read && (claimed || !(reward || gift));

export const wantsAttention = (letter: Letter): boolean => !letter.read || waits(letter);

/** Whatever has a reward to collect is always shown. */
export function mayShow(letter: Letter): boolean {
  if (waits(letter)) return true;
  const title = srvOriginal(letter.title);
  if (isIosDevice() && CLOSED_TEST.test(title)) return false;
  if (!isStoreBuild()) return true;
  const words = `${title} ${srvOriginal(letter.text)}`;
  return !BARRED_IN_STORES.test(words) && !(isIosApp() && BARRED_BY_APPLE.test(words));
}
