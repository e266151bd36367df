/** The form that all recipes share. Lengths are metres and angles radians; what a row leaves out is its kit's default. */
import type { UniquePartBuilder } from '../UniquePartBuilder';

/** Builds one slot of one model. */
export type Recipe = (kit: UniquePartBuilder) => unknown;

/** Rows by base model. */
export type Table<Row> = Readonly<Record<string, Row>>;

export function recipesOf<Row>(make: (kit: UniquePartBuilder, row: Row) => unknown, rows: Table<Row>): Table<Recipe> {
  return Object.fromEntries(Object.entries(rows).map(([model, row]) => [model, (kit) => make(kit, row)]));
}
