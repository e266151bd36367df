/*
 * Checks how texts that come as data are translated: each test installs a small English table
 * under phraseKey keys, then compares whole wordings, names built from known words, and phrases
 * with numbers filled in.
 */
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
  // The table lacks "Asa Pista" as a whole, so uniquePartName translates Asa and Pista apart and
  // joins them.
  expect([presetName('Personalizada #12'), uniquePartName('Asa Pista')]).toEqual(['Custom #12', 'Wing Track']);
});

test('one translation serves a text whatever its numbers are, and takes no name or year for one', () => {
  const band = numbered('de {n} a {n2} diamantes', 300, 1000);
  const kit = numbered('Kit S1 de {n} kg', 4.5);
  expect([band, kit]).toEqual(['de 300 a 1.000 diamantes', 'Kit S1 de 4,5 kg']);
  // "Ano {n}" is bait: "Ano 2026" was not built by numbered, so its year must not match that rule.
  const words = {
    'de {n} a {n2} diamantes': '{n} to {n2} diamonds',
    'Kit S1 de {n} kg': '{n} kg S1 kit',
    'Ano {n}': '-',
  };
  setActiveLang('en', Object.fromEntries(Object.entries(words).map(([text, english]) => [phraseKey(text), english])));
  expect([band, kit, 'Ano 2026'].map(dataText)).toEqual(['300 to 1,000 diamonds', '4.5 kg S1 kit', 'Ano 2026']);
});
