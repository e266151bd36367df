// Friends in one another's cars: the real game with its cockpit, and other clients of the real relay.
import { afterEach, beforeAll, expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { setVoiceFx } from '@/group/voice/effects/voiceEffects';
import { enterQueue } from '@/online/queue/queueEntry';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { refreshFriends } from '@/social/friends/FriendList';
import { TestClient } from '../../../server/testing/TestRelay';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { setChoice } from '../director/interiorStore';
import { loadPassengerKit } from '../passengers/passengerKitLoader';
import { joinCar } from './rideAlong';
import { seatCounter } from './rideCaps';

/**
 * Shared rides are played through with one full game, Ana's, while Beto and Caio are plain clients
 * on the same relay. The setup turns the switches on, loads ahead what the rides need and makes
 * all three friends; both tests build on that. In the first Ana drives and Beto gets in, in the
 * second she rides with Beto and Caio joins them. Clients made by enter() are collected in a
 * shared list, from which afterEach closes them before the game goes back to the menu.
 */
const headless = useHeadlessGame({ account: 'Ana' });
let beto: TestPlayer;
let caio: TestPlayer;
let clients: TestClient[] = [];
/** Four seats. */
const CAR = { model: 'falke8' };

/** In free roam, in a car of their own or in a friend's. */
async function enter({ token }: TestPlayer, ride?: string): Promise<TestClient> {
  const client = new TestClient(headless().backEnd);
  // Listed before anything is sent, so that afterEach finds the client even if entering fails.
  clients.push(client);
  // Without ride the client comes in a car of its own; with a name it asks for a seat in that
  // friend's. The three seats offered in cs are the four of CAR less the driver's.
  await client.send({ t: 'queue', mode: 'free', size: 8, token, fx: 1, tk: 1, bm: 3, cs: 3, ride, look: CAR });
  return client;
}

const toasts = () => headless().game.hud.notices.toasts.textContent;
const byId = (id: string) => document.getElementById(id);

beforeAll(async () => {
  const { backEnd, game } = headless();
  for (const name of ['passageiros', 'cockpit'] as const) backEnd.setSwitch(name, true);
  await fetchLaunch();
  // Downloads keep real time.
  loadPassengerKit();
  const kit = import('../passengers/passengerKit');
  // Loaded ahead so that the tests wait for the game and not for downloads. The load of the gate
  // is undefined if there is no gate, which is why each entry is wrapped in a resolved promise
  // below.
  for (const download of [seatCounter.load(), game.ckGate?.load(), game.screens.crew.warm(), kit]) {
    await headless().clock.runUntil(Promise.resolve(download));
  }
  [beto, caio] = await Promise.all(['Beto', 'Caio'].map((name) => backEnd.signUp(name)));
  const ana = backEnd.withToken(game.account.token ?? '');
  for (const [one, other, name] of [
    [ana, beto, 'Beto'],
    [ana, caio, 'Caio'],
    [beto, caio, 'Caio'],
  ] as const) {
    await one.ok('POST /api/friends', { act: 'add', name });
    // The one who accepts has to name the one who asked, and in the list above that is either Ana
    // or Beto.
    await other.ok('POST /api/friends', { act: 'accept', name: one === ana ? 'Ana' : 'Beto' });
  }
});

afterEach(async () => {
  for (const client of clients) if (client.isOpen) client.done('left');
  clients = [];
  headless().game.commands.toMenu();
  await headless().advance(0.5);
});

test('a driver is told who gets in, and shows them out again', async () => {
  const { game } = headless();
  game.commands.openOnline();
  game.queue.prefs.mode = 'free';
  enterQueue(game);
  await headless().until(({ state }) => state === 'running', 20);
  // The toolbox is given to the account and fetched by the refresh before it is chosen, so the
  // choice is made with an item that the player owns.
  headless().backEnd.give('Ana', { items: ['int:item:toolbox'] });
  await headless().clock.runUntil(refresh(game.account));
  const director = game.cockpit as NonNullable<typeof game.cockpit>;
  setChoice(director, game.look.model, { item: 'toolbox' });
  game.ckGate?.setEnabled(true);
  // One doll means that the driver sits there alone; the friend joins later.
  await headless().until(({ cockpit }) => cockpit?.shown && cockpit.own.dolls.length === 1, 60);
  const { own, cabin } = director;
  // While the seat beside the driver is free the toolbox lies there. Once Beto sits down it has to
  // go, as is checked further below.
  expect(cabin.parts?.seatItem?.visible).toBe(true);
  // Whoever watches a ranked race is a ghost in the free seat, until a friend takes that.
  Object.assign(game.online.match ?? {}, { rk: {} });
  game.mp.spectators.specN = 2;
  await headless().advance(0.5);
  expect([own.ghost?.doll.id, own.ghost?.doll.rig.root.visible]).toEqual(['front', true]);

  // The name is written in small letters although the account is 'Ana': the driver is found all
  // the same.
  const rider = await enter(beto, 'ana');
  await headless().until(({ rides }) => rides.mates.length === 1, 5);
  expect(toasts()).toContain('Beto entrou no seu carro');
  await headless().until(() => byId('crew-chip')?.textContent?.includes('1 no carro') === true, 5);

  await rider.send({ t: 'pa', a: 'tap', to: game.online.match?.id });
  await headless().advance(0.2);
  expect(toasts()).toContain('Beto te deu um tapa!');

  await headless().until(() => own.dolls.length === 2, 10);
  // The driver sees through the eyes of the first.
  expect(own.dolls.map(({ id, headless: isOwn }) => [id, isOwn])).toEqual([
    ['driver', true],
    ['front', false],
  ]);
  expect(cabin.parts?.seatItem?.visible).toBe(false);
  // Keeps the array itself, to tell after the refresh whether the dolls were built again.
  const { dolls } = own;
  await refresh(game.account);
  await headless().advance(0.2);
  // Two checks in one: if the dolls were replaced the expression is false, otherwise it is the
  // ghost. Only the same array together with no ghost gives null.
  expect(own.dolls === dolls && own.ghost).toBe(null);
  // The ranked race and its spectators were only put on for the ghost, and are taken off again
  // before the rest of the test.
  Object.assign(game.online.match ?? {}, { rk: undefined });
  game.mp.spectators.specN = 0;
  game.ckGate?.setEnabled(false);

  // The list is drawn only while it is unfolded, so the button that shows Beto out does not exist
  // before this click.
  byId('crew-open')?.click();
  byId(`crew-kick-${rider.id}`)?.click();
  await headless().advance(0.3);
  // The client sees the raw message, where kicked is 1; it becomes a boolean only when the game
  // reads it.
  expect([rider.last('riders')?.kicked, game.rides.mates, byId('crew-chip')?.className]).toEqual([1, [], 'hidden']);
});

test('a rider sits in the car until its driver leaves, or presses the button', async () => {
  const { game } = headless();
  const driver = await enter(beto);
  driver.moveTo(500);
  await refreshFriends(game);
  const friend = game.social.view?.friends.find(({ name }) => name === 'Beto');
  expect(friend?.car).toEqual([0, 3, 'friends']);
  // The rider's own car is not waited for.
  const { slot } = game.player;
  // A wanted look that never arrives plays the part of a download under way. The ride has to begin
  // regardless, and the slot is cleared again afterwards.
  Object.assign(slot, { want: { ...slot.shown, key: 'on its way' } });
  if (friend) joinCar(game, friend);
  await headless().until(({ state }) => state === 'spectating', 2);
  slot.want = null;
  expect([game.spectate.specName, game.spectate.specCam, byId('spec-leave')?.textContent]).toEqual([
    'Beto',
    'carona',
    'Sair da carona',
  ]);
  const other = await enter(caio, 'beto');
  await headless().until(({ rides }) => rides.mates.length === 2, 5);
  // Ana is in the car too, but mates leaves out the player: the driver comes first, then the other
  // riders.
  expect(game.rides.mates.map(({ name }) => name)).toEqual(['Beto', 'Caio']);

  await headless().until(({ cockpit }) => cockpit?.watchedDolls.specDolls.length === 2, 60);
  // Three people but two dolls, since the player looks out from the front seat. Riders take the
  // seats in the order front, rearR, rearL, so Caio, who came second, sits at the rear right.
  expect(game.cockpit?.watchedDolls.specDolls.map(({ id, headed }) => [id, headed])).toEqual([
    ['driver', true],
    ['rearR', false],
  ]);
  expect([game.cockpit?.watched.eye.role, game.rig.inCockpit]).toEqual(['front', true]);
  expect(game.audio.muffle.cabinOn).toBe(true);

  byId('passenger-fab')?.click();
  byId('pp-voz-helio')?.click();
  expect(byId('passenger-voice-badge')?.textContent).toBe('🎈');
  // The event bubbles up from the focused button, so it reaches the game's own key handling as a
  // real key press would.
  byId('pp-voz-helio')?.dispatchEvent(new KeyboardEvent('keydown', { code: 'ArrowLeft', bubbles: true }));
  expect(game.input.actions.held.has('left'), 'the keys drive on while the panel has the focus').toBe(true);
  // As the effect does by itself after its time.
  setVoiceFx('none');
  expect([byId('passenger-voice-badge'), byId('pp-voz-helio')?.getAttribute('aria-pressed')]).toEqual([null, 'false']);

  const me = game.online.match?.id ?? 0;
  await driver.send({ t: 'pa', a: 'fr', k: 9 });
  await headless().advance(0.2);
  expect(toasts()).toContain('Próxima parada: pastel.');
  // An ejection in the name of the other rider must do nothing. The same action from the driver,
  // sent through the relay below, does work.
  game.cockpit?.carAction({ a: 'ej', f: other.id, to: me });
  expect(toasts()).not.toContain('botão do capeta');
  await driver.send({ t: 'pa', a: 'ej', to: me });
  await headless().advance(1);
  // One second on, the toast is there but the player still watches the car; the menu comes only
  // after that.
  expect([game.state, toasts()]).toEqual(['spectating', expect.stringContaining('botão do capeta')]);
  await headless().until(({ state }) => state === 'menu', 5);
  expect(toasts()).toContain('ejetado do carro de Beto');
  // The muffling of the sound is checked a moment after the menu, to give the game time to lift
  // it.
  await headless().advance(0.1);
  expect(game.audio.muffle.cabinOn).toBe(false);
});
