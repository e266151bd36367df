import { expect, test } from 'vitest';
import { itemDesc, itemName, presetName, styleName, uniquePartShort } from './dataTexts';
import { phraseKey } from './phrases';
import { setActiveLang } from './texts';

test('data is translated by its id, else by its wording, and stays as it is when neither is known', () => {
  const phrases = { Personalizada: 'Custom', Asa: 'Wing', Pista: 'Track', Brilha: 'Shines' };
  const table = Object.entries(phrases).map(([text, english]) => [phraseKey(text), english]);
  setActiveLang('en', { ...Object.fromEntries(table), 'dado.item.a.n': 'Chrome' });
  expect([itemName('a', 'Cromo'), itemDesc('a', 'Brilha'), styleName('rua')]).toEqual(['Chrome', 'Shines', 'rua']);
  expect([presetName('Personalizada #12'), uniquePartShort('Asa Pista')]).toEqual(['Custom #12', 'Wing Track']);
});
