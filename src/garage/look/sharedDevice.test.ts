// Two players share a phone, and each has another device too. Whatever happens in whatever order, each finds their cars
// as they have dressed them.
import { expect, test } from 'vitest';
import { login, logout } from '@/account/api/signIn';
import { refresh } from '@/account/client/session';
import { keysOf } from '@/base/fields';
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { loadLook } from '@/cars/look/lookStore';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { sameCar } from '@/cars/sync/layCar';
import { profileCarOf } from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';
import { TEST_PASSWORD, type TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { fetchStripes } from '../editors/stripes/stripeSync';
import { closeGarage, openGarage } from '../garageEntry';
import { AccountCarState, bindAccountCar, renewCar } from './accountCar';
import { patchLook } from './editLook';
import { selectModel } from './modelSwitch';

const headless = useHeadlessGame();

/** What has most to lose comes first, and then whatever chance deals. */
const FIRST_ACTS = ['signIn', 'dress', 'dressElsewhere', 'borrow', 'signOut', 'race', 'signIn', 'lobby'];
/**
 * These come after the eight fixed acts, so a run has 28. `garage`, `lookRound`, `guestPaints` and
 * `reopen` come up by chance alone.
 */
const MORE_ACTS = 20;
/**
 * Both the length of the loan and the time that `borrow` lets pass, so the two must stay the same
 * number for the loan to run out.
 */
const LOAN_S = 5;

const ITEMS = ['paint:chrome', 'paint:matte', 'wing:swan', 'tow:red', 'fx:dupla', 'fx:sol'];
const stripes = (code: string) => ({ fa1: stripeCode(stripeDefaults(code)) });
/**
 * None of these names a model, so a change made elsewhere stays on the same car. `{ ts: undefined
 * }` takes a field away, which is why a patch travels with its list of keys.
 */
const CHANGES: readonly Partial<CarLook>[] = [
  { paint: 'chrome' },
  { paint: 'matte' },
  { paint: 'pink' },
  { wing: 'swan' },
  { ts: 'rl1' },
  { ts: undefined },
  { neon: 'red' },
  stripes('a'),
  stripes('d'),
];
const MODELS = ['aero', 'kaze'];
const LENT = 'hachi';

/**
 * `Math.random()` stays below 1, so the index never passes the end: with nine changes, 0.95 gives
 * 8.55 and so index 8, the last. An empty list would give undefined.
 */
const pick = <Choice>(choices: readonly Choice[]): Choice => choices[Math.floor(Math.random() * choices.length)];

class Player {
  /** As last dressed, on whatever device. */
  look = lookFrom({ model: pick(MODELS), paint: 'chrome', ts: 'rl1', ...stripes('a') });
  /** The same for each car that this device knows of. */
  cars = new Map<string, CarLook>();

  constructor(readonly session: TestPlayer) {}

  /**
   * Sends the look as another device would, through the player's own session and not through the
   * game. The stripes go to a route of their own, filed under the model.
   */
  async showCar(): Promise<void> {
    const { look } = this;
    await this.session.ok('POST /api/profile/car', { look });
    await this.session.ok('POST /api/faixas/save', { car: look.model, fa1: look.fa1 });
  }
}

test('whoever comes and goes, each player finds the own cars', async () => {
  const drive = headless();
  const { game, clock, backEnd } = drive;
  const players: Player[] = [];
  for (const name of ['Ana', 'Bia']) {
    players.push(new Player(await backEnd.signUp(name)));
    // Given before the first look is sent, since that look already wears the chrome paint from
    // this list.
    backEnd.give(name, { items: ITEMS });
    await players[players.length - 1].showCar();
  }
  // The acts, names and patches in the order they came. It is the message of a failed expectation,
  // and with random picks it tells how the failure was reached. A patch that clears `ts` shows up
  // as `{}`.
  const told: string[] = [];
  const current = () => players.find(({ session }) => session.name === game.account.user?.name);
  const signOut = () => clock.runUntil(Promise.resolve(logout(game.account)));
  const toGarage = () => clock.runUntil(openGarage(game));
  const change = () => {
    const patch = pick(CHANGES);
    told.push(JSON.stringify(patch));
    return patch;
  };
  /** However long the answers take. */
  const isOnProfile = ({ accountCar: { carState, known, unanswered }, look }: Game) =>
    carState === 'done' && !unanswered && known !== null && sameCar(known, profileCarOf(look));
  const toLobby = () => {
    closeGarage(game);
    if (game.state !== 'menu') game.commands.toMenu();
  };

  async function check(): Promise<void> {
    const player = current();
    // With nobody signed in, away from the menu or with the garage open, nothing is compared. A
    // mistake made there shows at the next check that gets past this line.
    if (!player || game.state !== 'menu' || game.garage.garageOpen) return;
    await drive.until(isOnProfile);
    const { name } = player.session;
    const { look } = (await player.session.ok('GET /api/profile', { name })).profile;
    // Both sides must match the expected look: the game on this device, and the profile as the
    // server tells it.
    expect({ here: game.look, profile: look }, told.join(' ')).toEqual({ here: player.look, profile: player.look });
    // From here on this device has seen the car in this state, and `dress` expects to find it so
    // when it selects the model again.
    player.cars.set(look?.model ?? '', player.look);
  }

  const acts: Record<string, (player?: Player) => unknown> = {
    // Nobody is signed out first, so this may also replace the other player, or sign the same one
    // in again.
    async signIn(player = pick(players)) {
      const { name } = player.session;
      told.push(name);
      await clock.runUntil(login(game.account, name, TEST_PASSWORD));
    },
    signOut: () => signOut(),
    async garage() {
      toLobby();
      await toGarage();
    },
    async race() {
      toLobby();
      game.commands.startMode('classic');
      await drive.until(({ state }) => state === 'running');
      // The run is left paused and not ended, so the next act may begin in the middle of a race.
      game.commands.pause();
    },
    lobby: toLobby,
    lookRound() {
      const { model } = game.look;
      if (!game.garage.garageOpen || !MODELS.includes(model)) return;
      // Ends on the model it began with, for instance aero, kaze, aero, so the expected look stays
      // as it was.
      for (const shown of [...MODELS, model]) selectModel(game, shown);
    },
    async guestPaints() {
      if (current() || game.state !== 'menu') return;
      selectModel(game, pick(MODELS));
      // Lime is in no player's expected look, so a guest's paint that slips into an account fails
      // the next comparison.
      patchLook(game, { paint: 'lime' }, ['paint']);
    },
    async dress() {
      toLobby();
      const player = current();
      if (!player) return;
      await check();
      await toGarage();
      await clock.runUntil(fetchStripes(game));
      const model = pick(MODELS);
      selectModel(game, model);
      // For a model not yet checked on this device there is nothing to compare with, so the look
      // stands in for itself and the expectation holds trivially.
      const { paint, wing, fa1 } = player.cars.get(model) ?? game.look;
      expect(game.look, told.join(' ')).toMatchObject({ paint, wing, ...(fa1 && { fa1 }) });
      const patch = change();
      patchLook(game, patch, keysOf(patch));
      // Taken from the game and not built from the patch, so it includes whatever selecting the
      // model brought along.
      player.look = lookFrom(game.look);
      toLobby();
    },
    /** On the other device, while this one may be signed in, and asks when it is next looked at. */
    async dressElsewhere() {
      const player = pick(players);
      player.look = lookFrom({ ...player.look, ...change() });
      await player.showCar();
      if (player === current()) renewCar(game);
    },
    async borrow() {
      toLobby();
      const name = current()?.session.name;
      if (!name) return;
      await check();
      await backEnd.admin('loan', name, `car:${LENT}`, String(LOAN_S));
      await clock.runUntil(refresh(game.account));
      selectModel(game, LENT);
      // `player.look` is left alone on purpose: once the loan is over, the player's own car is
      // expected back, and not the white one.
      patchLook(game, { paint: 'white' }, ['paint']);
      await drive.until(isOnProfile);
      // In about half the runs the loan ends while its player is signed out, and the return is
      // then tested by a later sign-in.
      if (Math.random() < 0.5) await signOut();
      await drive.advance(LOAN_S);
      await clock.runUntil(refresh(game.account));
    },
    /** Closes the page where it stands, and opens it again. */
    async reopen() {
      // Copied before `toLobby`, so that anything stored on the way out is dropped again, as when
      // a page is closed without warning.
      const stored = Object.entries({ ...localStorage });
      toLobby();
      localStorage.clear();
      for (const [key, text] of stored) localStorage.setItem(key, text);
      game.account.user = null;
      // Assigned into the existing objects, here and for the look below, so whatever holds a
      // reference to them sees the fresh state.
      Object.assign(game.accountCar, new AccountCarState());
      replaceLook(game.look, loadLook());
      bindAccountCar(game);
      await clock.runUntil(refresh(game.account));
    },
  };

  const act = async (name: string, player?: Player) => {
    told.push(`${name}:`);
    await acts[name](player);
    await check();
  };
  // Of these acts `signIn` alone uses the player passed in; `dressElsewhere` still picks one by
  // chance.
  for (const name of FIRST_ACTS) await act(name, players[0]);
  for (let more = 0; more < MORE_ACTS; more++) await act(pick(Object.keys(acts)));
});
