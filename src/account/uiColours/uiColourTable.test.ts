/*
 * Reads the style sheet as text and checks that each paid colour has a rule with the table's exact
 * tones.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { FREE_UI_COLOUR, UI_COLOURS } from './uiColourTable';

test('the style sheet has every colour that is sold', () => {
  // Line breaks and indentation shrink to single spaces to match the one-line pattern.
  const rules = readFileSync('src/shell/look/tokens.css', 'utf8').replace(/\s+/g, ' ');
  const sold = UI_COLOURS.filter(({ id }) => id !== FREE_UI_COLOUR);
  const unstyled = sold.filter(
    ({ id, accent, light }) => !rules.includes(`[data-uicor="${id}"] { --accent: ${accent}; --accent-text: ${light};`),
  );
  expect(unstyled).toEqual([]);
});
