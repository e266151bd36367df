/** A stretch of road in the player's language. */
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'race.place.turn': 'Retorno para {name}',
  'race.place.tunnel': 'Túnel {name}',
});

const JOINT = ' · ';
const NAMED_PLACES = [
  { key: 'race.place.turn', pattern: /^Retorno para (.+)/ },
  { key: 'race.place.tunnel', pattern: /^Túnel (.+)/ },
] as const;

/** A highway that comes round again is numbered: "Rodovia Aurora II". */
const NUMBERED = /^(.+?)( [IV]+)?$/;

export function placeText(label: string): string {
  return label.split(JOINT).map(partText).join(JOINT);
}

/**
 * The whole part is looked up first, and a result equal to the part counts as no translation. Only
 * then do the patterns get a turn: 'Retorno para Rodovia Aurora II' gives the name 'Rodovia Aurora
 * II', which goes through `nameText` by itself.
 */
function partText(part: string): string {
  const translated = nameText(part);
  if (translated !== part) return translated;
  for (const { key, pattern } of NAMED_PLACES) {
    const name = part.match(pattern)?.[1];
    if (name) return tr(key, { name: nameText(name) });
  }
  return part;
}

function nameText(part: string): string {
  // The lazy first group leaves ' II' to the second, its space included, so the two can be joined
  // again as they are. An empty part does not match and falls back to itself.
  const [, name = part, number = ''] = part.match(NUMBERED) ?? [];
  return dataText(name) + number;
}
