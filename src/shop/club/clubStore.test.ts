/*
 * Switches the club on for the site and iOS but not Play, then has the store refuse, which only
 * the site or `force` overrides.
 */
import { expect, test } from 'vitest';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { clubeOffered, setClubeStore } from './clubStore';

test('the club is offered only where it can be sold', () => {
  takeLaunchSwitches({ clube: true, clubeIos: true });
  expect([clubeOffered('ios'), clubeOffered('play')]).toEqual([true, false]);
  setClubeStore(false);
  expect([clubeOffered('ios'), clubeOffered('ios', true), clubeOffered('site')]).toEqual([false, true, true]);
});
