/*
 * Exercises the event log and the start marks, whose state lives in the module and is never reset,
 * so the check with the log off must precede switching it on.
 */
import { expect, it } from 'vitest';
import { bootMark, bootMarks, onBootMark, perfEvent, perfEvents, perfLogSwitch, takePerfEvents } from './perfLog';

it('logs only while switched on, and only so much', () => {
  perfEvent('unheard');
  expect(perfEvents()).toEqual([]);

  perfLogSwitch.on = true;
  for (let n = 1; n <= 300; n++) perfEvent('event', String(n), 1.23456);
  const log = perfEvents();
  // The ring keeps the last 256 of 300 events, so the oldest is 300 - 256 + 1 = 45.
  expect([log.length, log[0].detail, log[255].detail, log[0].ms]).toEqual([256, '45', '300', 1.23]);
  const taken = takePerfEvents();
  expect([taken.length, taken[0].detail, takePerfEvents().length]).toEqual([32, '1', 0]);
});

it('tells a late listener of every mark, once each', () => {
  const heard: string[] = [];
  bootMark('js');
  const stop = onBootMark((name) => heard.push(name));
  bootMark('css');
  // A repeated name returns early, so the listener is not called again.
  bootMark('js');
  stop();
  bootMark('menu');
  expect(heard).toEqual(['js', 'css']);
  expect(Object.keys(bootMarks())).toEqual(['js', 'css', 'menu']);
});
