import { expect, test } from 'vitest';
import { numbered } from '@/base/numberedText';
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

test('one translation serves a text whatever its numbers are', () => {
  const [band, kit] = [numbered('de {n} a {n2} diamantes', 300, 1000), numbered('{n} cores', 3)];
  expect(band).toBe('de 300 a 1.000 diamantes');
  const words = { 'de {n} a {n2} diamantes': '{n} to {n2} diamonds', 'Kit S1': 'S1 kit', '{n} cores': '{n} colors' };
  setActiveLang('en', Object.fromEntries(Object.entries(words).map(([text, english]) => [phraseKey(text), english])));
  expect([band, kit, 'Kit S1', 'Kit 2'].map(dataText)).toEqual([
    '300 to 1,000 diamonds',
    '3 colors',
    'S1 kit',
    'Kit 2',
  ]);
});
