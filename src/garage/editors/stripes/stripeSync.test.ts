/*
 * Plays a lost upload through the real save and fetch functions against a pretend server. Two cars
 * are first saved properly, then changed while uploads fail, so the device and the server
 * disagree. The test then follows the unsent marks through a fetch, a successful resend and a
 * change of player.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { readRecord } from '@/base/storage';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { carFaixas, faixasForUser, unsentFaixas } from '@/cars/sync/faixasStore';
import { useHeadlessGame } from '../../../../tests/support/game/headlessGame';
import { fetchStripes, saveStripes } from './stripeSync';

const headless = useHeadlessGame({ account: 'Ana' });

const [double, sun] = ['a', 'd'].map((code) => ({ fa1: stripeCode(stripeDefaults(code)) }));

test("an upload without an answer outlives the server's copy, is sent again, and is never another account's", async () => {
  const { game, clock, backEnd } = headless();
  const save = (model: string, stripes: object) => clock.runUntil(saveStripes(game, model, stripes));
  const fetchAll = () => clock.runUntil(fetchStripes(game));
  backEnd.give('Ana', { items: ['fx:jdm'] });
  await save('kaze', double);
  await save('ryu', double);

  // Kept from before the spy, so that requests other than uploads still reach the pretend server.
  const realFetch = fetch;
  const network = vi.spyOn(globalThis, 'fetch');
  onTestFinished(() => network.mockRestore());
  const loseUploads = () =>
    network.mockImplementation((url, init) => (`${url}`.endsWith('/save') ? Promise.reject() : realFetch(url, init)));
  loseUploads();
  await save('kaze', sun);
  // Taking all stripes off is an edit too: the empty set must hold against the server's older
  // stripes.
  await save('ryu', {});
  await fetchAll();
  expect([carFaixas('kaze'), carFaixas('ryu')]).toEqual([sun, {}]);
  expect(readRecord('corvena.faixas').unsent).toEqual(['kaze', 'ryu']);

  network.mockImplementation(realFetch);
  await fetchAll();
  expect([carFaixas('kaze'), carFaixas('ryu'), unsentFaixas()]).toEqual([sun, {}, []]);

  loseUploads();
  await save('kaze', double);
  faixasForUser('Bia');
  expect([carFaixas('kaze'), unsentFaixas()]).toEqual([{}, []]);
});
