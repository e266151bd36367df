// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { FakeContext } from '../../../tests/support/standIns/fakeAudio';
import { rarityLine } from './rarities';
import { revealCard } from './revealKit';
import { chargeSound, lidCloseSound, lidOpenSound } from './revealSounds';
import type { RevealAudio } from './revealVoices';

test('the odds are named only when there are any', () => {
  // The chance is rounded to two decimals and written with a comma; NaN counts as no chance; and
  // 'novo', which is no known rarity, stands as it is.
  expect([rarityLine('raro', 33.333, 'de cair'), rarityLine('épico', Number.NaN), rarityLine('novo')]).toEqual([
    'Raro · 33,33% de chance · de cair',
    'Épico',
    'novo',
  ]);
});

test('a press cuts the charge short, the hit comes once, and the card can be revealed again', async () => {
  vi.useFakeTimers();
  const [card, onHit] = [document.createElement('div'), vi.fn()];
  void revealCard(card, { rarity: 'mítico', audio: null, onHit });
  // Level 5 charges for 1.18 s, so after 100 ms it is still charging.
  await vi.advanceTimersByTimeAsync(100);
  expect(card.className).toBe('rv-on rv-l5 rv-charge');
  card.dispatchEvent(new Event('pointerdown'));
  // Settling takes 520 + 60 × 5 = 820 ms. At 810 ms after the press the hit still shows, which
  // proves that the press ended the charge. The sparks number 4 + 2 × 5 = 14.
  await vi.advanceTimersByTimeAsync(810);
  expect([card.className, card.querySelectorAll('.rv-sparks i').length]).toEqual(['rv-on rv-l5 rv-hit', 14]);
  // Long enough for the card to settle, for the sparks to go after 900 ms, and for the uncut
  // charge timer to run out, which must not cause a second hit.
  await vi.advanceTimersByTimeAsync(2000);
  expect([card.className, onHit.mock.calls.length]).toEqual(['rv-on rv-l5 rv-done', 1]);

  // Without a charge, everything up to the hit runs within the call, so the classes can be read at
  // once. The single child shows that the effect layer was used again.
  void revealCard(card, { rarity: 'comum', audio: null, skipCharge: true });
  expect([card.className, card.childElementCount]).toEqual(['rv-on rv-l0 rv-hit', 1]);
});

// Level 1 has a riser and three notes, four voices. Level 4 reaches 33: one riser, twelve blips
// for six notes, one noise, five chord voices, and seven thumps that count two voices each.
test.each<[string, play: (audio: RevealAudio) => number, voices: number, seconds: number, silentSeconds: number]>([
  ['an uncommon prize', (audio) => chargeSound(audio, 1), 4, 0.26, 0.26],
  ['a legendary one', (audio) => chargeSound(audio, 4), 33, 0.92, 0.92],
  ['a secret one without its charge', (audio) => chargeSound(audio, 6, { skipCharge: true }), 5, 0, 0],
  ['a lid that opens', lidOpenSound, 7, 1.75, 1.7],
  ['a lid that closes', lidCloseSound, 4, 0.95, 1],
])('%s sounds only on a running context, and leaves no node behind', (_, play, voices, seconds, silentSeconds) => {
  const ctx = new FakeContext();
  const audio = { ctx, out: ctx.destination } as unknown as RevealAudio;
  // Before the context runs, the call still answers its time but connects nothing.
  expect([play(audio), ctx.connected]).toEqual([silentSeconds, 0]);
  ctx.state = 'running';
  const started = ctx.startedBy(() => expect(play(audio)).toBe(seconds));
  expect(started.filter((voice) => voice.reaches(ctx.destination))).toHaveLength(voices);
  // Five seconds outlast every sound in the table, so whatever is still connected then would be a
  // leak.
  ctx.advance(5);
  expect(ctx.connected).toBe(0);
});
