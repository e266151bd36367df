// Reads what `npm run shots` is asked for on the command line.

interface Shot {
  params: Record<string, string>;
  /** The values that tell this shot from the others. */
  label: string;
}

/** `a=1,2 b=x,y` gives four shots; the last list varies fastest, so it runs along a row of the contact sheet. */
export function combinations(lists: readonly string[]): Shot[] {
  let shots: Shot[] = [{ params: {}, label: '' }];
  for (const list of lists) {
    const [key, joined = '1'] = list.split(/=(.*)/);
    const values = joined.split(',');
    shots = shots.flatMap((shot) =>
      values.map((value) => ({
        params: { ...shot.params, [key]: value },
        label: values.length > 1 ? `${shot.label} ${value}`.trim() : shot.label,
      })),
    );
  }
  return shots;
}

export function parseSize(text: string): { width: number; height: number } {
  const [width, height] = text.split('x').map(Number);
  if (!(width > 0 && height > 0)) throw new Error(`"${text}" is no size: write it like 844x390.`);
  return { width, height };
}
