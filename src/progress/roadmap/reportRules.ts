/** What the form for reports to the team lets through, and the server takes. */

/** In letters. */
export const REPORT_TEXT = { least: 10, most: 1000 } as const;
export const MOST_PICTURES = 2;
