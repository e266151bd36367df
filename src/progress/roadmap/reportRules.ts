/** What the form for reports to the team lets through, and the server takes. */

/** In letters. */
export const REPORT_TEXT = { least: 10, most: 1000 } as const;
export const MOST_PICTURES = 2;
/** Gems for what helped, from an idea and a slip up to a fault that endangers everybody. The team hands them out. */
export const REPORT_GEMS = {
  idea: 100,
  nextIdea: 20,
  slip: 100,
  nuisance: 300,
  grave: 1000,
  worst: 2500,
  most: 5000,
} as const;
export const PICTURES_KEPT = { days: 30 } as const;
