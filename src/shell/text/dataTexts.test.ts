import { expect, test } from 'vitest';
import { dataText, presetName, uniquePartName } from './dataTexts';
import { phraseKey } from './phrases';
import { setActiveLang } from './texts';

test('data is translated by its wording or by the words it is made of, and stays as it is when neither is known', () => {
  const phrases = { Personalizada: 'Custom', Asa: 'Wing', Pista: 'Track' };
  const table = Object.entries(phrases).map(([text, english]) => [phraseKey(text), english]);
  setActiveLang('en', Object.fromEntries(table));
  expect([dataText('Asa'), dataText('Cromo')]).toEqual(['Wing', 'Cromo']);
  expect([presetName('Personalizada #12'), uniquePartName('Asa Pista')]).toEqual(['Custom #12', 'Wing Track']);
});
