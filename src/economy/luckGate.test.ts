// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { applyLuckMarks, containersOn, mercadoOn, spinCountText } from './luckGate';

test.each([
  ['Chrome', false, '1000 giros', '1 giro'],
  ['Chrome', true, '1000 cones', '1 cone'],
  ['CorvenaIOS', true, '1000 cones', '1 cone'],
  ['CorvenaIOS', false, '', ''],
])('in %s with merit %s, spins read %j', (userAgent, merito, many, one) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
  applyLaunch({ merito, containers: true, mercado: true });
  expect([spinCountText(1000), spinCountText(1), spinCountText(0)]).toEqual([many, one, '']);
  expect([containersOn(), mercadoOn()]).toEqual([many !== '', many !== '']);

  document.body.innerHTML = '<span data-tk-frag>1 <i data-tk="1"></i></span>';
  applyLuckMarks();
  expect(document.querySelector('span:not(.hidden)')?.textContent ?? '').toBe(one);
});
