/*
 * Checks the choice of sky against a table of moments, server wishes and event themes. The rows
 * pin down which source wins when several apply, and the edges of the dawn hours.
 */
import { expect, test } from 'vitest';
import { pickNightSky } from './nightCalendar';

test.each([
  // The time in Brasília, the server's sky, the event's theme; the sky and its reason.
  ['2026-01-03T22:00', '', '', 'meteoros', 'especial'],
  ['2026-01-07T22:00', '', '', 'neblina', 'especial'],
  ['2026-01-11T03:00', '', '', 'neon', 'especial'],
  ['2026-01-12T07:00', '', '', '', ''],
  ['2026-01-12T06:59', '', '', expect.stringMatching(/./), 'madrugada'],
  ['2026-02-16T22:00', '', '', 'carnaval', 'data'],
  ['2026-02-17T22:00', '', '', 'carnaval', 'data'],
  ['2026-04-05T22:00', '', '', 'pascoa', 'data'],
  ['2027-03-28T22:00', '', '', 'pascoa', 'data'],
  ['2026-10-31T23:59', '', 'natal', 'halloween', 'data'],
  ['2026-10-31T23:59', 'comum', '', '', ''],
  ['2026-10-31T23:59', 'aurora', '', 'aurora', 'painel'],
  ['2026-01-12T22:00', 'vermelho', 'verao', '', ''],
  ['2026-01-11T22:00', '', 'reveillon', 'anonovo', 'evento'],
])('at %s, with the server asking for "%s" and the event "%s"', (time, serverSky, theme, kind, why) => {
  // The explicit offset fixes the moment, so the result doesn't depend on the time zone of the
  // machine running the test.
  expect(pickNightSky(Date.parse(`${time}-03:00`), serverSky, theme)).toEqual({ kind, why });
});
