// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setA11y } from '@/shell/a11y/a11yState';
import { installPage } from '../../tests/support/game/page';
import { installA11yCues, radarCue, radioCue, rivalCue, sirenCue } from './a11yCues';

const vibrate = vi.fn();
const captions = () => [...document.querySelectorAll('.a11y-cue small')].map(({ textContent }) => textContent);

installPage();
installA11yCues();
Object.assign(navigator, { vibrate });

beforeEach(() => {
  vi.useFakeTimers();
  setA11y('captions', true);
  setA11y('vibration', 'alerts');
  vibrate.mockClear();
});
afterEach(() => {
  setA11y('captions', false);
  // The siren's state outlives a test; left on, the next siren would not count as new and would
  // not vibrate.
  sirenCue(false, 0, 0, null);
  vi.useRealTimers();
});

test.each([
  [-3, -10, 0.7, 'à frente, à esquerda · perto', '-15deg'],
  [-3, -4, 0.7, 'à esquerda · perto', '-30deg'],
  [4, 90, 0.5, 'atrás, à direita', '180deg'],
  [0, null, 0.2, 'atrás · longe', '180deg'],
])('a siren at x %s, z %s and level %s is "%s"', (x, z, level, words, arrow) => {
  sirenCue(true, 1, 1, 0);
  // Dividing by 8 undoes the full-pan scale. The siren is already on, so its caption changes
  // without a second vibration.
  sirenCue(true, level, x / 8, z);
  expect(captions()).toEqual([words]);
  expect(document.querySelector<HTMLElement>('.is-siren')?.style.getPropertyValue('--deg')).toBe(arrow);
  expect(vibrate.mock.calls).toEqual([[[70, 60, 70]]]);
});

test('a series of beeps is one warning, and a roadblock another at once', () => {
  for (let beep = 0; beep < 40; beep++) {
    radarCue('Ka');
    vi.advanceTimersByTime(500);
  }
  // Each beep renews the 5 s window, so 20 s of beeps stay one series, though the caption goes
  // after 2.6 s.
  expect([captions(), vibrate.mock.calls.length]).toEqual([[], 1]);
  radarCue('K');
  expect([captions(), vibrate.mock.calls.length]).toEqual([['blitz à frente'], 2]);
});

test('a new line of the radio replaces the last; without captions all go, and only the vibration stays', () => {
  radioCue('Atenção');
  radioCue('<b>Câmbio</b>');
  sirenCue(true, 0.5, 0, null);
  // The siren is raised last but prepended, and the radio line shows its tags as plain text.
  expect(captions()).toEqual(['atrás', '<b>Câmbio</b>']);
  setA11y('captions', false);
  rivalCue(1);
  expect(captions()).toEqual([]);
  expect(vibrate).toHaveBeenLastCalledWith([50]);
});
