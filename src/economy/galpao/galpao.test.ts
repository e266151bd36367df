/*
 * Plays the weekly warehouse, its strip and its time and roll helpers through a headless game that
 * talks to a back end in the same process. A test sets the server's time and the `merito` switch,
 * presses what a player would press, moves the clock on, and then reads the page's words and the
 * account. The tests share one game and one player, so each leaves the screen closed and the strip
 * stopped. Nothing that is loaded or animated shows up until the clock has been advanced far
 * enough.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { afterLogin, clear } from '@/account/client/session';
import { closeDialogs } from '@/base/dom/dialogs';
import { elById, isUnhidden } from '@/base/dom/elements';
import { DAY_MS, HOUR_MS } from '@/base/durations';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { stageCovers } from '@/scenery/stages/stageCover';
import { resetA11y, setA11y } from '@/shell/a11y/a11yState';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { markBought, weekOf } from '../../../server/economy/galpao/weekOffers';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pressAt, wordsAt } from '../../../tests/support/game/pageWords';
import { shortLeft } from './marketBody';
import { byRarity } from './offerReveals';
import { rollSteps } from './rarityRoll';
import { mountStrip, shopState, stopStrip, stripStats } from './strip/galpaoStrip';
import { stripLeftText } from './weekWindow';

/**
 * Lies inside the opening days, which run from Thursday until the end of Sunday.
 */
const FRIDAY = '2026-10-16 12:00';

const headless = useHeadlessGame({ account: 'Ana' });
/**
 * `inst` is there only once the screen's code has been warmed, hence the `?.` wherever it is used.
 */
const market = () => headless().game.screens.galpao;
const root = () => elById('galpao');
/**
 * Looked up anew at each call, because the cards are replaced when the offers are drawn again.
 */
const cards = () => [...document.querySelectorAll<HTMLElement>('#galpao .gp-card')];
const sealed = () => document.querySelectorAll('#galpao .is-down').length;

/**
 * The order matters: time and switch come before fetchLaunch, so that its answer carries them, and
 * warm() comes before `inst` is used. With `merito` on all offers lie open, without it they are
 * sealed. A `slot` of -1 opens no sheet. The half second at the end lets the offers arrive.
 */
async function open({ time = FRIDAY, merito = true, slot = -1 } = {}): Promise<void> {
  const { backEnd, clock } = headless();
  backEnd.setTime(time);
  backEnd.setSwitch('merito', merito);
  await clock.runUntil(fetchLaunch());
  await clock.runUntil(market().warm());
  market().inst?.open(slot);
  await headless().advance(0.5);
}

beforeAll(() => {
  const { backEnd } = headless();
  // GalpaoUi stamps each answer with Date.now() and counts the time left from there, so the page
  // has to read the same time as the back end.
  vi.spyOn(Date, 'now').mockImplementation(() => backEnd.backEnd.clock.now());
});
beforeEach(() => headless().backEnd.give('Ana', { gold: 50_000, gems: 5000 }));
afterEach(async () => {
  market().inst?.close();
  stopStrip();
  // Longer than the 200 ms for which a closed screen stays in the page while it fades, so the next
  // test does not find the old one.
  await headless().advance(0.3);
});

test('times and rolls are as long as they should be', () => {
  // The first is 25 hours, 1 minute and 1 second, of which only the two largest units are told.
  // The last is 59.2 seconds and is rounded up to a full minute.
  expect([90_061_000, 3_660_000, 59_200].map(shortLeft)).toEqual(['1 d 1 h', '1 h 01 min', '1:00']);
  // The strip counts no seconds: a single millisecond still reads as one minute, and 99 hours are
  // 4 days and 3 hours.
  expect([1, 61 * 60_000, 99 * HOUR_MS].map(stripLeftText)).toEqual(['1min', '1h 1min', '4d 3h']);
  const length = (fast: boolean) =>
    (['comum', 'raro', 'épico', 'lendário', 'mítico'] as const).map((target) => {
      // Whatever colours it passes, a roll has to end on the rarity that the cube really holds.
      const steps = rollSteps(target, fast);
      expect(steps.at(-1)?.r).toBe(target);
      return [steps.length, steps.reduce((sum, { ms }) => sum + ms, 0)];
    });
  // Pairs of the number of steps and their total in milliseconds, from the commonest rarity to the
  // rarest. Each rarity adds one step, and the fast roll has five fewer in every row.
  expect(length(false)).toEqual([
    [11, 920],
    [12, 1220],
    [13, 1440],
    [14, 1600],
    [15, 1710],
  ]);
  expect(length(true)).toEqual([
    [6, 500],
    [7, 700],
    [8, 850],
    [9, 960],
    [10, 1040],
  ]);
  const revealed = (['lendário', 'comum', 'lendário'] as const).map((r, i) => ({ i, rev: true, r }));
  // The common one comes first, and the two of equal rarity keep their order: 0 before 2.
  expect(byRarity(revealed).map(({ i }) => i)).toEqual([1, 0, 2]);
});

test('it opens on Thursday and shuts on Monday by itself', async () => {
  // A Wednesday, one minute before midnight. The 70 seconds carry it into Thursday, and the open
  // page has to notice that without a press.
  await open({ time: '2026-10-14 23:59' });
  expect(wordsAt('#galpao h3')).toBe('Galpão fechado');
  await headless().advance(70);
  expect([cards().length, sealed()]).toEqual([6, 0]);
  market().inst?.close();
  const sheet = () => document.querySelector('#galpao-sheet');
  // Sunday night, with a sheet open, so that the end of the week has to take away the sheet as
  // well as the cards.
  await open({ time: '2026-10-18 23:59', slot: 0 });
  expect([cards().length, sheet()]).toEqual([6, expect.anything()]);
  await headless().advance(70);
  expect([cards().length, sheet()]).toEqual([0, null]);
});

test('a phone that has slept over the week shows and sells nothing of the last one', async () => {
  await open({ time: '2026-11-15 12:00', slot: 0 });
  const names = () => cards().map((card) => wordsAt(`.gp-card[data-i="${card.dataset.i}"] .name`));
  // Four days on from this Sunday is a Thursday, so the next week is already open and six cards
  // are there again. Only their names tell the two weeks apart.
  const lastWeek = names();
  // The page's own clock has stood still.
  headless().backEnd.advance(4 * DAY_MS);
  await headless().advance(2);
  expect([cards().length, document.querySelector('#galpao-sheet')]).toEqual([6, null]);
  expect(names()).not.toEqual(lastWeek);
});

test('an offer is tried on the car and bought at half its price', async () => {
  const { game } = headless();
  await open();
  // Kept from before the purchase, since the answer to it may bring new offers, and the price is
  // compared with what was shown.
  const offer = market().inst?.st?.offers?.[0];
  pressAt('#galpao [data-a="pick"]');
  expect([game.garage.preview.galpaoPv, game.rig.showroom.on]).toEqual([true, true]);
  expect(document.body.classList.contains('gp-pv-on')).toBe(true);
  // Dropping the previews also closes the sheet, so the offer has to be picked again before it can
  // be bought.
  dropPreviews(game);
  expect([document.querySelector('#galpao-sheet'), game.rig.showroom.on]).toEqual([null, false]);

  pressAt('#galpao [data-a="pick"]');
  const gems = game.account.user?.gems ?? 0;
  pressAt('[data-buy="gems"]');
  await headless().advance(0.5);
  expect(game.account.user).toMatchObject({ gems: gems - (offer?.gems ?? 0) });
  expect(game.account.user?.owned).toContain(offer?.key);
  // Half of an odd price is rounded up: 25 gems would become 13.
  expect(offer?.gems).toBe(Math.ceil((offer?.wasGems ?? 0) / 2));
  expect([wordsAt('.is-bought .gp-stamp'), game.garage.preview.galpaoPv]).toEqual(['Comprado', false]);
});

test('a pack that is bought marks the car of it that lies beside it, too', async () => {
  await open({ time: '2027-02-12 12:00' });
  const offers = market().inst?.st?.offers ?? [];
  // Found by key, because the place in the row is the server's choice. This date is one whose
  // offers hold both the pack and the car; without them the selectors would match nothing.
  const slotOf = (item: string) => offers.find(({ key }) => key === item)?.i;
  pressAt(`.gp-card[data-i="${slotOf('cars:br')}"] [data-a="pick"]`);
  pressAt('[data-buy="gems"]');
  await headless().advance(0.5);
  // The stamp says that the player has it, not that it was bought, since only the pack was paid
  // for.
  expect(wordsAt(`.gp-card[data-i="${slotOf('car:santo')}"] .gp-stamp`)).toBe('Você já tem');
});

test('a race that begins closes it, and it opens again afterwards', async () => {
  await open();
  // This aborts the dialog's signal, and the screen answers by closing itself, which also lets the
  // game's scene be drawn again.
  closeDialogs();
  expect([market().inst?.isOpen, stageCovers()]).toEqual([false, false]);
  await open();
  expect(cards()).toHaveLength(6);
  expect(isUnhidden(root())).toBe(true);
});

test('when the session ends, nothing of its player stays on it', async () => {
  const { account } = headless().game;
  // Taken before clear(), as the login further down needs them again.
  const { token, user } = account;
  await open();
  clear(account);
  // The chip's words are the two balances without a space, so `00` is no gold and no gems.
  expect([cards().length, wordsAt('#galpao .wallet-chip')]).toEqual([0, '00']);
  afterLogin(account, { ok: true, token, user });
  // The screen was never closed: the change of account alone makes it load the offers again.
  await headless().advance(0.5);
  expect(cards()).toHaveLength(6);
});

test('a refused purchase says why, and then shows the offer as it is now', async () => {
  const { backEnd } = headless();
  await open({ time: '2026-10-23 12:00' });
  const face = () => document.querySelector<HTMLElement>('#galpao .gp-card:nth-child(3) .gp-face');
  // A click from a script does not move the focus, so it is set by hand. The last line checks that
  // closing the sheet gives it back.
  face()?.focus();
  face()?.click();
  const week = { accountId: 1, week: weekOf(backEnd.backEnd.clock.now()), sealed: false };
  // Written straight into the back end, so the page still offers what is already bought. Slots
  // count from 0, so 2 is the third card. The odd price of 7 shows later that the words come from
  // the server's record.
  markBought(backEnd.backEnd, week, 2, { currency: 'gold', paid: 7 });
  pressAt('[data-buy="gems"]');
  await headless().advance(0.5);
  expect(wordsAt('.gp-status')).toBe('Esta oferta já foi comprada.');
  // The refusal stands for a moment before the sheet is drawn again, so the two are read at
  // different times.
  await headless().advance(2);
  expect([wordsAt('.gp-yours'), document.querySelector('[data-buy]')]).toEqual([
    'Comprado por 7. Já está na sua garagem.',
    null,
  ]);
  expect(wordsAt('#galpao .gp-card:nth-child(3) .gp-stamp')).toBe('Comprado');
  market().inst?.closeSheet();
  expect(document.activeElement).toBe(face());
});

test('a purchase whose answer was lost is told at the next press, and paid once', async () => {
  const { game } = headless();
  await open({ time: '2026-10-30 12:00' });
  const gems = game.account.user?.gems ?? 0;
  const price = market().inst?.st?.offers?.[0]?.gems ?? 0;
  const realFetch = fetch;
  const network = vi.spyOn(globalThis, 'fetch');
  // The request does reach the server and is carried out; only its answer is thrown away. The page
  // sees a failed request, though the gems are already spent.
  network.mockImplementationOnce((...request) => realFetch(...request).then(() => Promise.reject()));
  pressAt('#galpao [data-a="pick"]');
  pressAt('[data-buy="gems"]');
  await headless().advance(2);
  network.mockRestore();
  pressAt('[data-buy="gems"]');
  await headless().advance(0.5);
  // One price is missing after two presses, so the second was not charged again.
  expect([wordsAt('.is-bought .gp-stamp'), game.account.user?.gems]).toEqual(['Comprado', gems - price]);
});

test('sealed cubes open one by one or all at once, and a press cuts the roll short', async () => {
  await open({ merito: false });
  expect(sealed()).toBe(6);
  pressAt('#galpao .gp-card:nth-child(2) [data-a="reveal"]');
  await headless().advance(0.4);
  const second = cards()[1];
  // A rolling card still counts as sealed, so all six are down.
  expect([second.classList.contains('is-rolling'), sealed()]).toEqual([true, 6]);
  const down = () => second.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  // The first press ends the roll and goes on to the charge, the second skips the charge and turns
  // the card.
  down();
  await headless().advance(0.05);
  expect(second.classList.contains('rv-charge')).toBe(true);
  down();
  await headless().advance(0.05);
  expect([second.classList.contains('is-down'), sealed()]).toEqual([false, 5]);
  await headless().advance(1.5);
  expect(wordsAt('#galpao .gp-acts')).toBe('Abrir os 5 que faltam grátis');

  // Remembered to show that the reveal is kept: after closing and opening again, the same cube
  // holds the same offer.
  const name = wordsAt('#galpao .gp-card:nth-child(2) .name');
  pressAt('#galpao [data-a="all"]');
  await headless().advance(20);
  expect([sealed(), wordsAt('#galpao .gp-acts')]).toEqual([0, '']);
  market().inst?.close();
  await open({ merito: false });
  expect([sealed(), wordsAt('#galpao .gp-card:nth-child(2) .name')]).toEqual([0, name]);
});

test('in the photosensitive mode no colours roll', async () => {
  setA11y('photo', true);
  await open({ time: '2026-11-06 12:00', merito: false });
  pressAt('#galpao [data-a="reveal"]');
  // In the test before, a card is still rolling 0.4 seconds after the press, so a roll would be
  // seen here.
  await headless().advance(0.3);
  expect(document.querySelector('.is-rolling')).toBeNull();
  await headless().advance(3);
  expect(sealed()).toBe(5);
  // The setting is shared by the whole page and would carry over into the tests that follow.
  resetA11y();
});

test('what the server says is never markup', async () => {
  await open();
  const ui = market().inst;
  const [offer, ...others] = ui?.st?.offers ?? [];
  const name = '<img src=x onerror=alert(1)>';
  // Goes in through take(), as an answer of the server would. What it leaves out, such as the
  // week, stays as it was.
  ui?.take({ offers: [{ ...offer, id: 'none', name, packName: name }, ...others], info: { rules: [name] } });
  ui?.openSheet(offer.i);
  expect(wordsAt('#gp-sheet-name')).toBe(name);
  // The name must be readable as plain text, and no element may have been made from it, in the
  // screen or in the sheet.
  expect(root().querySelector('[onerror]') ?? elById('galpao-sheet').querySelector('[onerror]')).toBeNull();
});

test('the strip opens a crate on the spot, and rests behind the screen', async () => {
  const { backEnd, clock, game } = headless();
  backEnd.setTime('2026-10-30 12:00');
  backEnd.setSwitch('merito', false);
  await clock.runUntil(fetchLaunch());
  const slot = document.createElement('div');
  // The strip takes the place of this button, and stopStrip() has to bring it back, which the last
  // line checks.
  slot.innerHTML = '<button>Galpão</button>';
  document.body.append(slot);
  mountStrip(slot, game);
  await headless().advance(0.5);
  expect(stripStats()).toMatchObject({ on: true, open: true, offers: 6, timer: true });
  slot.querySelector<HTMLElement>('[data-gps="reveal"]')?.click();
  await headless().advance(1);
  expect([slot.querySelectorAll('.is-up').length, slot.querySelectorAll('.is-down').length]).toEqual([1, 5]);

  slot.querySelector<HTMLElement>('[data-gps="pick"]')?.click();
  await headless().advance(0.5);
  expect([market().inst?.isOpen, document.querySelector('#galpao-sheet') !== null]).toEqual([true, true]);
  // Behind the open screen the strip's timer stands still. After that, shopState(true) holds it
  // and shopState(false) lets it run.
  expect(stripStats().timer).toBe(false);
  market().inst?.close();
  shopState(true);
  expect(stripStats().timer).toBe(false);
  shopState(false);
  expect(stripStats().timer).toBe(true);
  stopStrip();
  expect(slot.textContent).toBe('Galpão');
});
