/*
 * Checks the whole path of a label through `placeText`: split at the joints, looked up as a name
 * or reworded by a pattern, and joined again, against a small English table set up first.
 */
import { expect, test } from 'vitest';
import { phraseKey } from '@/shell/text/phrases';
import { setActiveLang } from '@/shell/text/texts';
import { placeText } from './placeText';

test('a place is translated part by part, and a highway keeps its number', () => {
  setActiveLang('en', {
    [phraseKey('Rodovia Aurora')]: 'Aurora Highway',
    [phraseKey('Comércio')]: 'Shops',
    'race.place.turn': 'Interchange for {name}',
  });
  // 'Av. Velmir' has no entry in the table, so it comes back as it was.
  expect(['Rodovia Aurora', 'Retorno para Rodovia Aurora II', 'Av. Velmir · Comércio'].map(placeText)).toEqual([
    'Aurora Highway',
    'Interchange for Aurora Highway II',
    'Av. Velmir · Shops',
  ]);
});
