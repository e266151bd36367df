// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { lobbyFarolOn, onLobbyFarol, setLobbyFarol } from './lobbyHeadlights';

test('only a stored "0" means off, and a change is stored and told once', () => {
  // Goes in before the first call, since the choice is read from storage once and then kept in
  // memory. 'false' differs from '0', so the headlights stay on.
  localStorage.setItem('corvena.lobbyFarol', 'false');
  expect(lobbyFarolOn()).toBe(true);

  const listener = vi.fn();
  const stopListening = onLobbyFarol(listener);
  setLobbyFarol(false);
  setLobbyFarol(false);
  expect(localStorage.getItem('corvena.lobbyFarol')).toBe('0');
  stopListening();
  // Changes the choice again, yet the listener, already removed, hears nothing.
  setLobbyFarol(true);
  expect(listener.mock.calls).toEqual([[false]]);
});
