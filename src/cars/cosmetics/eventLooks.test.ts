/*
 * Checks which key, fallback text and number a paint's text is looked up with, by swapping the
 * lookup for one that joins its three arguments with bars.
 */
import { expect, test, vi } from 'vitest';
import { eventPaint } from './eventLooks';
import { eventLookText } from './eventLookText';

vi.mock('@/shell/text/texts', () => ({
  trData: (key: string, fallback: string, params?: { n: number }) => [key, fallback, params?.n].join('|'),
}));

// Looks without a number end in a bare bar, because `join` writes undefined as nothing.
test.each([
  ['podio_s7', 'n', 'evento.look.season.pod.n|Pódio S7|7'],
  ['camp_s2', 'e', 'evento.look.season.e|Temporada 2|2'],
  ['lv_lua', 'n', 'evento.look.paint:lv_lua.n|Lua Cheia|'],
  ['lv_lua', 'h', 'evento.look.niveis.h|Recompensa de nível|'],
  ['rks1_nitro', 'h', 'evento.look.paint:rks1_nitro.h|Chegue em Nitro no Duelo Ranqueado S1|'],
])('%s asks for its text %s as %s', (id, field, asked) => {
  const look = eventPaint(id);
  expect(look && eventLookText(look, field)).toBe(asked);
});
