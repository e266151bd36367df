/** Which terms of use are in force. The game, the site's sign-in page and the server all go by this one date. */

export const TERMS_VERSION = '2026-10-07';
