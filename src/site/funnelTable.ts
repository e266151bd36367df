/** The steps on the way from an ad to a playing account, by the names under which the server counts them. */

/** Where the device keeps a 1 for each step that has been reported. */
export const SENT_STEPS_KEY = 'corvena.fx';

/** Counted once on a device. */
// biome-ignore format: a list of names reads better in a row
export const ONCE_STEPS = [
  // A page outside the game: seen, any button, Android, Windows, iPhone; testers and the store.
  'bx', 'bxc', 'bxa', 'bxw', 'bxi', 'bxr', 'bxt', 'tv', 'lj', 'lin', 'lok', 'lsel',
  // The start: script, the boot screen's link to the app, ready; the first choices, up to the first race.
  'js', 'lapp', 'ld', 'gfx', 'st', 'car', 'cust', 'fr',
  // Races started, the first one's end, online; the chat, the journey, the store's rating, the card for the app.
  'r1', 'r2', 'r3', 'r10', 'e1', 'mp', 'ch', 'jv', 'av', 'capp',
  // Shop and wheel; each offer seen and followed; a Pix that was left unpaid.
  'shop', 'spin', 'offer', 'ofv', 'odv', 'odo', 'odr', 'scv', 'ofl', 'oflt', 'pxl', 'pxc',
] as const;

/** A page of the game is opened; a first training run, which the game itself tells once. */
export const OTHER_STEPS = ['v', 'tr'] as const;

export type FunnelStep = (typeof ONCE_STEPS)[number] | (typeof OTHER_STEPS)[number];

/** What an ad's link says of its campaign. */
// biome-ignore format: a list of names reads better in a row
export const CAMPAIGN_KEYS = ['src', 'sck', 'utm_source', 'utm_campaign', 'utm_medium', 'utm_content', 'utm_term', 'ttclid'] as const;

export type Campaign = Partial<Record<(typeof CAMPAIGN_KEYS)[number], string>>;

/** Of each value, in a link, a record or a report. */
export const LONGEST_VALUE = 200;

export const PLATFORMS = ['app', 'pcapp', 'pwa', 'ios', 'android', 'pc'] as const;
/** The page on which a visit begins: a creator's, the landing page in English or Portuguese, or the game. */
export const LANDINGS = ['criador', 'en', 'tiktok', 'baixar', 'jogo'] as const;

/** Where a device came from, and on what. A new account keeps it. */
export interface FunnelOrigin {
  /** The campaign's source, or what is known in place of one: an invitation, the previous site. */
  src: string;
  cmp: string;
  /** The campaign's medium and ad. */
  set: string;
  ad: string;
  plt: (typeof PLATFORMS)[number];
  land: (typeof LANDINGS)[number];
}

/** What the reporter puts on the page, as `nfx`. */
export interface FunnelReporter {
  (step: FunnelStep, extra?: object): void;
  seg(): FunnelOrigin;
  /** The device's code. */
  dev(): string;
}
