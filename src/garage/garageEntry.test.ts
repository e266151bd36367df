/*
 * These tests work the garage through its page, in a headless game signed in as "Ana". Each starts
 * in an open garage with a lime `aero` and closes it afterwards. Clicks go in through `press`, and
 * the outcome is read in up to three places that can differ: the chosen look, the look on the car
 * and the stored one. Items reach the player through `give`, which changes the back end and then
 * refreshes the account. Setting `account.user` to null puts the game in the state before sign-in
 * has answered, and a later `refresh` delivers that answer.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById, isLaidOut } from '@/base/dom/elements';
import { runSliced } from '@/base/loading/slicedJobs';
import { setServerClock } from '@/base/serverClock';
import { readRecord } from '@/base/storage';
import { hasBody } from '@/cars/body/bodyCache';
import { SAVED_LOOK_KEY } from '@/cars/look/carLook';
import { rememberedPaint, rememberedParts, rememberLook } from '@/cars/look/lookStore';
import { lookFrom } from '@/cars/owned/pageLooks';
import { leaveShop } from '@/shop/shopEntrance';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { wordsAt } from '../../tests/support/game/pageWords';
import { closeGarage, openGarage } from './garageEntry';
import { takeLook } from './look/applyLook';
import { selectModel } from './look/modelSwitch';
import { modelBeside } from './look/neighbours';

const headless = useHeadlessGame({ account: 'Ana' });

/**
 * The same `data-value` may occur in more than one tab, so the first element that is laid out is
 * taken. A control that is hidden counts as missing and fails the test here, with its selector in
 * the message.
 */
function find<Found extends HTMLElement>(selector: string): Found {
  const found = [...document.querySelectorAll<Found>(`#garage ${selector}`)].find(isLaidOut);
  if (!found) throw new Error(`Nothing shows for ${selector}`);
  return found;
}

/**
 * The game advances a little after each click, so that the next selector is looked up on a page
 * that has already reacted.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    find(selector).click();
    await headless().advance(0.05);
  }
}

/**
 * Called without items it adds nothing and just fetches the account again, which is how tests let
 * a loan or an ended trial reach the game.
 */
async function give(...items: string[]): Promise<void> {
  const { backEnd, clock, game } = headless();
  backEnd.give('Ana', { items });
  await clock.runUntil(refresh(game.account));
}

const open = () => headless().clock.runUntil(openGarage(headless().game));
const stored = () => readRecord(SAVED_LOOK_KEY);
/**
 * A car that has been asked for comes before the one on show, so this tells what the car is going
 * to look like even while it is being built.
 */
const onCar = () => (headless().game.player.slot.want ?? headless().game.player.slot.shown)?.look;
/**
 * Non-breaking spaces in the line become plain ones, so the expected texts can be typed normally.
 */
const lockLine = () => elById('model-lock').textContent?.replace(/\s/g, ' ');

// The look has to be set before opening, because `openGarage` copies it as the usable look that a
// locked car gives way to on leaving.
beforeEach(async () => {
  takeLook(headless().game, lookFrom({ model: 'aero', paint: 'lime' }));
  await open();
});
afterEach(() => closeGarage(headless().game));

// Choosing the JDM pack puts its locked car on show, and the pink goes onto that car while storage
// still holds the lime `aero`. On leaving, the usable look is taken back, so all three places
// agree again.
test('a locked car can be painted, but is never stored and does not leave the garage', async () => {
  const { game } = headless();
  await press('[data-pack="jdm"]', '[data-value="pink"]');
  expect([onCar(), stored()]).toMatchObject([
    { model: 'kitsune7', paint: 'pink' },
    { model: 'aero', paint: 'lime' },
  ]);
  expect([lockLine(), elById('btn-garage-done').textContent]).toEqual(['Pacote JDM', 'Sair']);

  await press('#btn-garage-done');
  for (const look of [game.look, onCar(), stored()]) expect(look).toMatchObject({ model: 'aero', paint: 'lime' });
  expect([game.hud.current, game.rig.showroom.on, game.garage.lamps.group.visible]).toEqual(['menu', false, false]);
});

test('a colour that is chosen on the way out reaches the car, though the mouse never rests', async () => {
  const { game } = headless();
  game.renderer.warm.parallel = false;
  // Both clicks happen with no frame in between, so the colour is still on its way when the garage
  // closes.
  for (const selector of ['[data-value="pink"]', '#btn-garage-done']) find(selector).click();
  // The pointer moves before each of the 60 frames. Work that waited for a pause in its movement
  // would not get one, and the car would stay lime.
  for (let frames = 60; frames > 0; frames--) {
    dispatchEvent(new Event('pointermove'));
    await headless().frame();
  }
  expect(game.player.slot.shown?.look.paint).toBe('pink');
});

test('a model comes back with its whole build, and lends no parts to the next one', async () => {
  const { game } = headless();
  await give('perso:fitax');
  await press(
    '[data-tab="parts"]',
    '[data-value="unica"]',
    '[data-tab="extras"]',
    '[data-sub="fitax"]',
    '[data-value="y"]',
  );
  // A copy is kept, so the comparison at the end holds even if the look object itself is changed.
  const build = { ...game.look };
  expect(build).toMatchObject({ wing: 'unica', fx: 'yf' });
  await press('#model-next');
  expect(game.look.wing).toBe('stock');
  // The tape is switched off on the second car before going back. The first car must still return
  // with its `yf`, which shows that the setting belongs to each model's build.
  await press('[data-pick="on"] [data-value="off"]', '#model-prev');
  expect(game.look).toEqual(build);
});

// The garage is reopened while nobody is signed in, so the look is kept as usable without an
// ownership check. Going to a locked car and back must leave it whole. The second visit to the
// locked car is cut across by the account's answer, and leaving then has to restore the own car
// with its matte paint.
test('a slow sign-in strips nothing, and the own car is back after a locked one was looked at meanwhile', async () => {
  const { game, clock } = headless();
  await give('cars:br', 'paint:matte');
  await press('[data-pack="br"]', '[data-value="matte"]');
  const own = { ...game.look };
  closeGarage(game);
  game.account.user = null;
  await open();
  await press('[data-pack="jdm"]', '[data-pack="br"]');
  expect(game.look).toEqual(own);
  await press('[data-pack="jdm"]');
  await clock.runUntil(refresh(game.account));
  await press('#btn-garage-done');
  expect([game.look, stored()]).toMatchObject([own, { model: own.model, paint: 'matte' }]);
});

// Closing while the sign-in is pending passes no judgement on the locked car, so that one is
// stored for the time being, with silver wheels. Once the account answers, both the look and the
// storage return to the own car, gold wheels included.
test('a locked car that was left with before the account had answered gives way to the own one, as it was', async () => {
  const { game, clock } = headless();
  const own = { ...game.look, wheels: 'gold' };
  takeLook(game, own);
  game.account.user = null;
  selectModel(game, 'quaranta');
  closeGarage(game);
  expect(stored()).toMatchObject({ model: 'quaranta', wheels: 'silver' });
  await clock.runUntil(refresh(game.account));
  expect([game.look, stored()]).toEqual([own, own]);
});

test('a walk through the garage before the account has answered costs no car its paint and parts', async () => {
  const { game, clock } = headless();
  const owned = ['paint:matte', 'wing:swan'];
  // The owned items are passed in by hand, so what is read does not depend on the account, which
  // is missing for part of the test.
  const kept = () => [rememberedPaint('quadrado')?.paint, rememberedParts('quadrado', false, owned)?.wing];
  await give(...owned);
  rememberLook(lookFrom({ model: 'quadrado', paint: 'matte', wing: 'swan' }));
  game.account.user = null;
  // The car is entered and left again with no account known. Neither step may overwrite its
  // remembered paint and wing with what a player without items could use.
  selectModel(game, 'quadrado');
  selectModel(game, 'aero');
  await clock.runUntil(refresh(game.account));
  expect(kept()).toEqual(['matte', 'swan']);
});

test('both neighbours are built by themselves, ahead of whatever else the menu is building', async () => {
  const { game } = headless();
  // This job never reports that it is done. The neighbours can be finished in time only if their
  // building is put ahead of it.
  const endless = runSliced({ next: () => ({ done: false, value: null }) });
  selectModel(game, 'fulmine');
  await headless().until(() => [1, -1].every((step) => hasBody(modelBeside(game, step))), 10);
  endless.cancel();
  await press('#model-next');
  // Nothing is left to wait for, since the neighbour's body was ready before the button was
  // pressed.
  expect(game.player.slot.want).toBeNull();
});

// The chrome paint is on the car alone, while the look and the storage stay lime. Choosing a rim
// then ends the try-on: the car is back to lime and has the new `mesh` rim.
test('a locked choice is only tried on, until the next change', async () => {
  const { game } = headless();
  await press('[data-value="chrome"]');
  expect([onCar()?.paint, game.look.paint, stored().paint]).toEqual(['chrome', 'lime', 'lime']);
  await press('[data-tab="wheels"]', '[data-sub="rim"]', '[data-value="mesh"]');
  expect([onCar(), game.garage.tryOnState]).toMatchObject([{ paint: 'lime', rim: 'mesh' }, null]);
});

// `repaint` names the car whose fixed paint has been covered, and is empty while that paint shows.
// Choosing "original" therefore empties `repaint` and leaves `paint` at teal.
test('a fixed paint stays until it is painted over, and "ORIG" brings it back', async () => {
  const { game } = headless();
  selectModel(game, 'aero_ouro');
  expect(find('.swatch.active').dataset.value).toBe('original');
  await press('[data-value="chrome"]');
  expect(onCar()).toMatchObject({ paint: 'chrome', repaint: 'aero_ouro' });
  await press('[data-value="teal"]', '[data-value="original"]');
  expect(game.look).toMatchObject({ paint: 'teal', repaint: '' });
});

test.each(['offset', 'camber'])('a drag of the slider %s builds no car until it is let go', async (sub) => {
  const { game } = headless();
  await give('perso:camber');
  await press('[data-tab="wheels"]', `[data-sub="${sub}"]`);
  // The car must be finished first, or a model that arrives late would look like one built by the
  // drag.
  await headless().until(({ player }) => !player.slot.want);
  const { model } = game.player;
  const slider = find<HTMLInputElement>('.opt:not(.xs-hide) > input');
  // `input` events stand for the drag and must leave the very same model object in place. The
  // single `change` event is the release, after which another model appears and the value 10 is
  // stored.
  for (const value of ['1', '2', '10']) {
    slider.value = value;
    slider.dispatchEvent(new Event('input'));
  }
  expect(game.player.model).toBe(model);
  slider.dispatchEvent(new Event('change'));
  await headless().until(({ player }) => player.model !== model);
  expect(stored()).toMatchObject(sub === 'offset' ? { offset: 10 } : { cb: 10 });
});

test.each([
  ['the premium kit', ['[data-tab="parts"]', '.kit-card']],
  ["a plate of one's own", ['[data-tab="extras"]', '[data-sub="plate"]', '.plate-form button']],
])('%s is had in the shop', async (_what, way) => {
  const { game, clock } = headless();
  // The shop screen is fetched beforehand, so that the short wait below does not have to cover its
  // loading.
  await clock.runUntil(game.screens.shop.fetch());
  await press(...way);
  await headless().until(({ hud }) => hud.current === 'shop', 2);
  leaveShop(game);
});

test('the plate takes a tidied text, and no blocked word', async () => {
  await give('plate:custom');
  await press('[data-tab="extras"]', '[data-sub="plate"]');
  // Both rounds expect the same stored text: "joão 7" becomes "JOAO 7", and the blocked word that
  // follows must leave it there and mark the hint.
  for (const text of ['joão 7', 'puta']) {
    find<HTMLInputElement>('.plate-form input').value = text;
    find('.plate-form').dispatchEvent(new Event('submit'));
    expect(stored().plateText).toBe('JOAO 7');
  }
  expect(find('.plate-hint').className).toContain('bad');
});

test('the reset takes two presses in a row', async () => {
  const { game } = headless();
  await press('[data-tab="extras"]', '.reset-look');
  // By now the first press has lapsed, so the next one counts as a first press again and the neon
  // stays purple. Only the press right after it resets the look, and the model is kept.
  await headless().advance(3.6);
  await press('.reset-look');
  expect(game.look.neon).toBe('purple');
  await press('.reset-look');
  expect(game.look).toMatchObject({ model: 'aero', neon: 'off' });
});

test('the kart offers only what it can wear', async () => {
  const offered = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)].filter(isLaidOut);
  await give('xc:carriola');
  // The wheels tab is opened before the switch, so the panel is standing on a tab that the kart
  // does not have.
  await press('[data-tab="wheels"]');
  selectModel(headless().game, 'carriola');
  expect(offered('[data-tab="parts"], [data-tab="wheels"], [data-part]')).toEqual([]);
  await press('[data-tab="extras"]');
  expect(offered('.gsel-tile').map(({ dataset }) => dataset.sub)).toEqual(['neon', 'trail', 'sound']);
});

// The loan runs out while the car is on show. It stays chosen, and the line drops its words about
// the loan, but leaving stores the `aero` again.
test('a lent car says so, and cannot leave once the loan has ended', async () => {
  const { game, backEnd } = headless();
  await backEnd.admin('loan', 'Ana', 'cars:de', '3');
  await give();
  await press('[data-pack="de"]');
  expect(lockLine()).toBe('Pacote Alemães · emprestado para teste, acaba em 1 min');
  await headless().advance(6);
  expect([game.look.model, lockLine()]).toEqual(['vierrs', 'Pacote Alemães']);
  await press('#btn-garage-done');
  expect(stored().model).toBe('aero');
});

test('the parts of a trial that has ended come off at the next account update in the menu', async () => {
  const { game, backEnd } = headless();
  await press('[data-tab="parts"]', '[data-sub="wing"]', '[data-value="gt"]');
  // The back end moves on by 31 minutes. The first refresh finds the garage open, so the wing
  // stays on and its choice is merely locked. The refresh after closing takes the wing off and
  // tells the player.
  backEnd.advance(31 * 60_000);
  await give();
  expect([game.look.wing, find('[data-value="gt"]').matches('.locked')]).toEqual(['gt', true]);
  closeGarage(game);
  await give();
  expect(stored().wing).toBe('stock');
  expect(document.body.textContent).toContain('O teste grátis das peças acabou');
});

// The three states add up to 20 cards on both dates: 1 + 3 + 16 in October, and 20 + 0 + 0 after
// the sale.
test.each([
  ['2026-10-08 12:00', { gone: 1, sale: 3, soon: 16 }],
  ['2026-12-26 12:00', { gone: 20, sale: 0, soon: 0 }],
])("the RAINBOW collection goes by the server's clock: %s", async (time, counts) => {
  const { game, backEnd } = headless();
  // The garage is closed and opened again because opening is what asks the account for the
  // collection, now at the new time.
  closeGarage(game);
  backEnd.setTime(time);
  await open();
  await headless().advance(0.5);
  await press('[data-pack="rainbow"]');
  const count = (state: string) => document.querySelectorAll(`.rb-ccard.is-${state}`).length;
  expect({ gone: count('gone'), sale: count('sale'), soon: count('soon') }).toEqual(counts);
  expect(document.querySelectorAll('.rb-ccard:disabled')).toHaveLength(counts.soon);
  expect(document.querySelectorAll('[data-rb-shop]')).toHaveLength(counts.sale);
});

test('a garage that is open over midnight follows the deals', async () => {
  const { game, backEnd } = headless();
  const price = () => wordsAt('[data-item="filtro:aberto"] .e2-price');
  closeGarage(game);
  backEnd.setTime('2026-12-03 23:59');
  await open();
  await press('[data-tab="som"]');
  await headless().until(() => price()?.startsWith('420'));
  backEnd.setTime('2026-12-04 00:01');
  // The game's view of the server time is set along with the back end's, and the visibility event
  // then prompts the open page to look again. The price goes from 420 to 600 without the garage
  // being reopened.
  setServerClock(backEnd.backEnd.clock.now());
  document.dispatchEvent(new Event('visibilitychange'));
  await headless().until(() => price()?.startsWith('600'));
});
