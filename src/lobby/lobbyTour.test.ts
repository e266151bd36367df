// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '@/base/dom/dialogs';
import { installPage } from '../../tests/support/game/page';
import { showLobbyTour } from './lobbyTour';

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  installPage();
  // Two of the seven buttons go, so the tour has five steps and the counters below end in "/5".
  for (const id of ['btn-pass', 'btn-shop']) document.getElementById(id)?.remove();
  // All elements share one box, from 100 to 300 across and 100 to 150 down, so its width lets each
  // remaining button pass as visible.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(100, 100, 200, 50));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * A tour that is fading out still stands in the page with the class "out", so it is left aside
 * here; without an open tour the result is null.
 */
const card = () => {
  const tour = document.querySelector('.ltour:not(.out)');
  const texts = ['kick', 'title', 'next'].map((part) => tour?.querySelector(`.ltour-${part}`)?.textContent);
  return tour && texts.join(' | ');
};
const tap = (part: string) => document.querySelector<HTMLElement>(`.ltour-${part}`)?.click();

test('it passes by the buttons that exist, goes on by itself, and comes once on a device', () => {
  showLobbyTour();
  expect(card()).toBe('Tudo liberado · 1/5 | Jogar | Próximo');
  showLobbyTour();
  expect(document.querySelectorAll('.ltour')).toHaveLength(1);
  vi.advanceTimersByTime(4000);
  expect(card()).toBe('2/5 | Multiplayer | Próximo');
  // The timer leads to 3/5, the tap on the lamp to 4/5 and the button to 5/5.
  vi.advanceTimersByTime(3200);
  tap('spot');
  tap('next');
  expect(card()).toBe('5/5 | Conta | Bora!');
  // A tap on the card must not count as one on the backdrop, which would go on to the next step
  // and so close the tour.
  tap('card');
  expect(card()).toContain('5/5');
  tap('next');
  // Longer than the fade of 260 ms, after which the dialog is really closed.
  vi.advanceTimersByTime(300);
  expect([card(), document.querySelector('[inert]')]).toEqual([null, null]);
  showLobbyTour();
  expect(card()).toBeNull();
});

test('a race that closes every dialog leaves nothing of it', () => {
  showLobbyTour();
  closeDialogs();
  // Far shorter than the fade, so the element has to go with the dialog's abort signal, which also
  // clears the step's timer and the interval that follows the button.
  vi.advanceTimersByTime(20);
  expect([document.querySelector('.ltour'), vi.getTimerCount()]).toEqual([null, 0]);
});

test('what became of the car is told first, and also to whoever has seen the tour', () => {
  showLobbyTour('Ficou salvo.', 'Falke 8');
  expect(card()).toBe('Seu carro · 1/6 | Falke 8 | Próximo');
  // Just short of the 7000 ms that the car's step stays.
  vi.advanceTimersByTime(6900);
  expect(card()).toContain('1/6');
  tap('skip');
  vi.advanceTimersByTime(300);
  // The tour is marked as seen by now, so the car's step stands alone: no counter, the default
  // title and a button that only confirms.
  showLobbyTour('Ficou salvo.');
  expect(card()).toBe('Aviso | Seu carro | Entendi');
});

test('the lamp follows a button that is moved by cards which come later', () => {
  showLobbyTour();
  vi.mocked(Element.prototype.getBoundingClientRect).mockReturnValue(new DOMRect(100, 240, 200, 50));
  // Time for two rounds of following; the lamp begins 6 px above the button, 240 - 6 = 234.
  vi.advanceTimersByTime(200);
  expect(document.querySelector<HTMLElement>('.ltour-spot')?.style.top).toBe('234px');
});

test('in a low window the card stands beside the button, not on it', () => {
  // Below there is more room, but the card is pushed up to 390 - 16 - 240 = 134 and would cover
  // the button, which ends at 150. So it goes to the right of it: 300 + 14 = 314.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(240);
  vi.stubGlobal('innerWidth', 844);
  vi.stubGlobal('innerHeight', 390);
  showLobbyTour('Ficou salvo.');
  expect(document.querySelector<HTMLElement>('.ltour-card')?.style.left).toBe('314px');
  vi.unstubAllGlobals();
});
