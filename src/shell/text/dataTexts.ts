/** Translations of the texts that come as data, in pt-BR. They answer plain text: escape it before it enters markup. */
import { activeLang, registerTexts, tr, trData } from './texts';

registerTexts({
  'uq.factory': '{part} de fábrica {edition}',
  'uq.worded': '{part} {edition}',
});

/** "Asa de fábrica Pista", or its caption "Asa Pista". */
const PART_AND_EDITION = /^(\S+)( de fábrica)? ?(.*)$/;

const UNNAMED_LOOK = 'Personalizada';

/** Any text of a table, looked up by its own wording. */
export function dataText(text: string): string {
  return trData(`txt.${text}`, text);
}

/** The name of a model's factory part. Most are made of a part word and an edition, and are translated as those. */
export function uniquePartName(name: string): string {
  const whole = dataText(name);
  const [, word = '', fromFactory, edition] = name.match(PART_AND_EDITION) ?? [];
  const part = dataText(word);
  if (activeLang() === 'pt-BR' || whole !== name || (part === word && !fromFactory)) return whole;
  return tr(fromFactory ? 'uq.factory' : 'uq.worded', { part, edition: dataText(edition) }).trim();
}

/** A saved look that was never named keeps its number. */
export function presetName(name: string): string {
  return name.startsWith(`${UNNAMED_LOOK} #`)
    ? dataText(UNNAMED_LOOK) + name.slice(UNNAMED_LOOK.length)
    : dataText(name);
}
