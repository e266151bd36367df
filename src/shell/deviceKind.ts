/** What the player plays on, in the words of reports and of the server. */
import { inAppShell, isIosApp, isPlayBuild } from './appShell';
import { isIosDevice, userAgent } from './device';

export type PlatformKind =
  'iphone-app' | 'android-play' | 'android-app' | 'pc-app' | 'iphone-web' | 'android-web' | 'web';

/** The most common phones among the players tell only their code, "SM-A546E". */
// biome-ignore format: a table reads better in rows
const GALAXY_MODELS: Readonly<Record<string, string>> = {
  A022: 'A02', A035: 'A03', A055: 'A05', A057: 'A05s', A107: 'A10s', A125: 'A12', A135: 'A13', A145: 'A14',
  A146: 'A14 5G', A155: 'A15', A156: 'A15 5G', A207: 'A20s', A245: 'A24', A256: 'A25', A305: 'A30', A325: 'A32',
  A346: 'A34', A356: 'A35', A515: 'A51', A525: 'A52', A528: 'A52s', A536: 'A53', A546: 'A54', A556: 'A55', A736: 'A73',
  M135: 'M13', M156: 'M15', M236: 'M23', M346: 'M34', M546: 'M54',
  G780: 'S20 FE', G990: 'S21 FE', G991: 'S21', S711: 'S23 FE', S901: 'S22', S911: 'S23', S916: 'S23+',
  S918: 'S23 Ultra', S921: 'S24', S928: 'S24 Ultra',
};

export function platformKind(): PlatformKind {
  if (isIosApp()) return 'iphone-app';
  if (isPlayBuild()) return 'android-play';
  if (inAppShell()) return 'android-app';
  if (/CorvenaPC|Electron/.test(userAgent())) return 'pc-app';
  if (isIosDevice()) return 'iphone-web';
  return userAgent().includes('Android') ? 'android-web' : 'web';
}

/** The model as the device tells it, and the name that it is sold under where that is known. */
export function deviceName(model: string): string {
  const code = model.trim();
  const name = GALAXY_MODELS[code.match(/^SM-([A-Z]\d{3})/)?.[1] ?? ''];
  return name ? `${code} (Galaxy ${name})` : code;
}
