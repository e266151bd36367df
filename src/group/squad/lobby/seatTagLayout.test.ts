// Tags under four cars on made-up screens: none may cover another, nor leave what the menu leaves free.
import { expect, test } from 'vitest';
import { placeTags, SeatSlot } from './seatTagLayout';

/**
 * These tests call `placeTags` directly with sizes and points filled in by hand, so no page or
 * camera is needed. `row` builds the seats, and the cases check the chosen rows and then the boxes
 * themselves.
 */
const HEIGHT = 34;

/** Four seats side by side, their cars `apart` pixels from each other. The widths are those of the tags, 0 for a free seat. */
function row(apart: number, widths: readonly number[]): SeatSlot[] {
  return widths.map((wFull, seat) => {
    const slot = new SeatSlot({} as HTMLElement);
    // The player's seat comes first in the list but second from the left: 84 pixels apart, the
    // cars stand at 184, 268, 100 and 352.
    const px = 100 + apart * [1, 2, 0, 3][seat];
    Object.assign(slot.points, { x: px, y: 240, px, py: 200, ty: 160, on: true });
    return Object.assign(slot, { isPlus: wFull === 0, wFull, wShort: Math.min(wFull, 52), w: wFull, h: HEIGHT });
  });
}

const boxOf = ({ tagAt, tagYAt, wFull, wShort }: SeatSlot, compact: boolean) => {
  const half = (compact ? wShort : wFull) / 2;
  return { l: tagAt - half, r: tagAt + half, t: tagYAt, b: tagYAt + HEIGHT };
};

test.each([
  { where: 'a desktop', apart: 130, widths: [110, 110, 110, 110], compact: false, rows: [0, 0, 0, 0] },
  { where: 'a lying phone', apart: 84, widths: [110, 110, 110, 110], compact: false, rows: [0, 1, 1, 0] },
  {
    where: 'a small phone, with short names',
    apart: 60,
    widths: [110, 110, 110, 110],
    compact: true,
    rows: [0, 0, 0, 0],
  },
])('no tag covers another on $where', ({ apart, widths, compact, rows }) => {
  const slots = row(apart, widths);
  const free = { L: 100 - apart, R: 100 + 4 * apart, T: 60, B: 330 };
  expect(placeTags(slots, free, compact, 50, false)).toBe(true);
  // On the lying phone the first tag spans 129 to 239, so its neighbours at 268 and 100 move a row
  // down, while the one at 352 has room.
  expect(slots.map((slot) => slot.row)).toEqual(rows);
  const boxes = slots.map((slot) => boxOf(slot, compact));
  for (const [index, a] of boxes.entries()) {
    expect([a.l >= free.L, a.r <= free.R, a.b <= free.B]).toEqual([true, true, true]);
    for (const b of boxes.slice(index + 1)) expect(a.l < b.r && a.r > b.l && a.t < b.b && a.b > b.t).toBe(false);
  }
});

test('a tag goes above its car only when nothing else helps', () => {
  const slots = row(40, [110, 110, 0, 0]);
  // A lower row would end at 322, past the bottom at 285. Above the car the tag starts at 160 − 4
  // − 34 = 122, which is free.
  const free = { L: 0, R: 400, T: 60, B: 285 };
  expect(placeTags(slots, free, false, 34, false)).toBe(false);
  expect(placeTags(slots, free, false, 34, true)).toBe(true);
  expect(slots.slice(0, 2).map((slot) => slot.row)).toEqual([0, -1]);
});
