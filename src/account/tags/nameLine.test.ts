// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { html, setHtml } from '@/base/dom/html';
import { setLangsEnabled } from '@/shell/text/texts';
import { guessCountry } from '../names/countryGuess';
import { type NameLine, profileTags, readNameLine, shownTags } from './nameLine';
import { playerNameHtml } from './playerName';
import { tagInfo, tagText } from './tagInfo';
import { tagLabel } from './tagLabels';
import { isKnownTag, TAG_IDS } from './tagStyles';

// Repeats go before the limit of four counts, so the second `vip` costs no place and `pass`, the
// fifth, falls out. `constructor` stands for names that every object inherits, which must not pass
// as tags. Without a list the flags decide, and there `ghost` is no staff badge.
test.each<[NameLine, string[]]>([
  [{ tags: ['vip', 'vip', 'constructor', 'pro', 's1', 'ban', 'pass'] }, ['vip', 'pro', 's1', 'ban']],
  [{ gt: true, tags: ['admin', 'verif', 'vip', 'pro'] }, ['admin', 'gt', 'vip', 'pro']],
  [{ gt: true, tags: ['influencer'] }, ['gt']],
  [{ badge: 'pro', supporter: true, vip: true }, ['pro', 'supporter', 'vip']],
  [{ badge: 'ghost' }, []],
])('%j shows %j', (player, tags) => {
  expect(shownTags(player)).toEqual(tags);
});

test('without a choice the rarest tags show, one of each family; a choice holds only for what is still owned', () => {
  // `pods10` beats `camps9` because the later season counts before the better place, and beats
  // `tops10` by place. `vip` would come fifth, so it is cut.
  const tagsOwned = ['vip', 'camps9', 'tops10', 'pods10', 'mt1_2701', 'ghost', 'ghostg', 'reiq', 'ban'];
  const player = { tagsOwned, vip: true, title: 'Rei', pod: 2 };
  expect(profileTags(player)).toEqual({ tags: ['ghostg', 'pods10', 'ban', 'reiq'], gold: true, pod: 2, title: 'Rei' });

  // `pass` was chosen but is not owned, so it drops out and nothing fills its place.
  const show = { tags: ['pass', 'vip'], pod: false, gold: false, title: true, crown: true };
  expect(profileTags({ ...player, show })).toEqual({ tags: ['vip'], gold: false, pod: 0, title: 'Rei' });
  // The title hangs on the `vip` flag, not on the owned `vip` tag or the choice.
  expect(profileTags({ ...player, show, vip: false }).title).toBe('');
});

test('every tag that can be chosen has a style, and its descriptions are whole', () => {
  // The second number catches an id listed twice. Both change with each tag added.
  expect([TAG_IDS.length, new Set(TAG_IDS).size]).toEqual([95, 95]);
  const ids = [...TAG_IDS, 'camps1', 'pods25', 'tops250', 'mt1_2610', 'mt10_3912'];
  expect(ids.filter((id) => !isKnownTag(id))).toEqual([]);
  const texts = ids.filter(tagInfo).flatMap((id) => [tagText(id, 'what'), tagText(id, 'how')]);
  expect(texts.filter((text) => /^tags\.|[{}]|NaN|^$/.test(text))).toEqual([]);
  expect([tagLabel('pods25'), tagLabel('mt3_2703'), tagText('mt3_2611', 'what'), tagText('km50k', 'how')]).toEqual([
    'PÓDIO S25',
    'TOP 3 DE MARÇO',
    'top 3 de um ranking mensal em 11/2026 · para sempre',
    'Rode 50.000 km somando todas as corridas',
  ]);
});

test('a label keeps its order, and nothing that came from outside becomes markup', () => {
  setLangsEnabled(true);
  const label = document.createElement('p');
  const parts = (sent: object) => {
    setHtml(label, html`${playerNameHtml('<img src=x>', readNameLine(sent))}`);
    return [...label.children].map(({ classList }) => classList[0]);
  };
  // The colour is a name that objects inherit. The clan's chip must still appear, as only its text
  // decides that.
  const sent = { clan: { t: 'RJ21', c: 'toString' }, pod: 1, cc: 'br', vip: true, tags: ['pro'] };
  expect(parts(sent)).toEqual(['cm-ctag', 'pod', 'cc-flag', 'vip-name', 'staff-badge']);
  expect(label.querySelector('.vip-name')?.textContent).toBe('<img src=x>');
  // Each field fails its own check and is dropped alone, which leaves the bare name.
  expect(parts({ clan: { t: '<b>' }, pod: 4, cc: 'XK', tags: ['" onclick="'] })).toEqual(['plain-name']);
  // `t333` as first tag outranks the gold name of a VIP.
  expect(parts({ ...sent, clan: null, nopod: true, cc: 76, tags: ['t333'] })).toEqual(['t333-name', 'staff-badge']);
});

// A zone that names a country wins over the languages. Otherwise the first language with a
// country's region decides: `es-419` has only a numeric one, so `zh-Hant-TW` gives TW.
test.each([
  ['America/Argentina/Cordoba', [], 'AR'],
  ['America/Rio_Branco', ['en-US'], 'BR'],
  ['Etc/UTC', ['es-419', 'zh-Hant-TW'], 'TW'],
  ['', ['es-419', 'en'], ''],
])('a device in "%s" that speaks %j is guessed to be in "%s"', (zone, languages, country) => {
  expect(guessCountry(zone, languages)).toBe(country);
});
