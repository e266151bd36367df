/** What the browser says about the device. Every question has an answer without a browser too: a plain desktop. */

interface Connection {
  saveData?: boolean;
  effectiveType?: string;
  type?: string;
}

/** Members that only some browsers have. */
type DeviceNavigator = Partial<Navigator> & {
  deviceMemory?: number;
  standalone?: boolean;
  connection?: Connection;
};

export function deviceNavigator(): DeviceNavigator {
  return typeof navigator === 'undefined' ? {} : navigator;
}

/** What is known of the network; nothing in many browsers. */
export function connection(): Connection {
  return deviceNavigator().connection ?? {};
}

export function userAgent(): string {
  return deviceNavigator().userAgent ?? '';
}

export function mediaQuery(query: string): MediaQueryList | null {
  return typeof matchMedia === 'function' ? matchMedia(query) : null;
}

export function mediaMatches(query: string): boolean {
  return mediaQuery(query)?.matches ?? false;
}

/** A phone or tablet: its main pointer cannot hover. */
export function isTouchFirst(): boolean {
  return mediaMatches('(hover: none)');
}

/** A finger is all that the device is played with. */
export function isTouchOnly(): boolean {
  return mediaMatches('(hover: none) and (pointer: coarse)');
}

/** An iPhone, iPod or iPad. An iPad poses as a Macintosh, but no Macintosh has a touch screen. */
export function isIosDevice(): boolean {
  const { platform, maxTouchPoints = 0 } = deviceNavigator();
  const agent = userAgent();
  return (
    /iPhone|iPad|iPod/.test(agent) || ((platform === 'MacIntel' || agent.includes('Macintosh')) && maxTouchPoints > 1)
  );
}

/** Shakes the phone: one length, or lengths and pauses in turn, in ms. Devices without a motor ignore it. */
export function vibrate(patternMs: number | readonly number[]): void {
  try {
    deviceNavigator().vibrate?.(typeof patternMs === 'number' ? patternMs : [...patternMs]);
  } catch {
    // Some web views refuse with an error, which must not stop the race that it was meant to shake.
  }
}
