/*
 * Checks what `iaQueueParams` adds to a queue's message once the switches and the player's
 * preference are set.
 */
import { expect, it } from 'vitest';
import { installDevice } from '../../tests/support/standIns/device';
import { applyIaFlags, iaQueueParams, setIaPreferHumans } from './aiOpponents';

// In the first row `fila` is on without `corrida`, so `applyIaFlags` turns it off; in the second,
// `free` isn't a filled mode.
it.each([
  [{ perfil: true, fila: true }, 'racha', false, {}],
  [{ corrida: true, fila: true }, 'free', false, {}],
  [{ corrida: true, fila: true }, 'racha', false, { ia: 1 }],
  [{ corrida: true, fila: true }, 'finish', true, { ia: 1, sh: 1 }],
])('with the switches %j, a %s queue (humans only: %s) carries %j', (ia, mode, humansOnly, params) => {
  installDevice();
  applyIaFlags({ ia });
  setIaPreferHumans(humansOnly);
  expect(iaQueueParams(mode)).toEqual(params);
});
