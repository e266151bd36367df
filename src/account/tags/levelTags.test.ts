/*
 * Reads the level out of each key, then uses that number to check both the order of the ids and
 * their labels.
 */
import { expect, test } from 'vitest';
import { LEVEL_TAG_IDS, LEVEL_TAGS } from './levelTags';

test('level tags run from the highest down, each showing the level that gives it', () => {
  const levels = LEVEL_TAG_IDS.map((id) => Number(id.slice('lv'.length)));
  expect(levels).toEqual([...levels].sort((a, b) => b - a));
  expect(LEVEL_TAG_IDS.map((id) => LEVEL_TAGS[id].label)).toEqual(levels.map((level) => `NÍVEL ${level}`));
});
