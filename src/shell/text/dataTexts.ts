/** Translations of the texts that come as data, in pt-BR. They answer plain text: escape it before it enters markup. */
import { trData } from './texts';

/** Any text of a table, looked up by its own wording. */
export function dataText(text: string): string {
  return trData(`txt.${text}`, text);
}

/** The name of a model's factory part. */
export function uniquePartName(name: string): string {
  return trData(`uq.n.${name}`, name);
}
