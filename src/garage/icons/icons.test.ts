// @vitest-environment happy-dom
import { existsSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { html, setHtml } from '@/base/dom/html';
import { SOUND_KITS } from '@/cars/look/soundKits';
import { PART_SLOTS } from '@/cars/parts/partSlots';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { ICON3D_IDS } from './icon3d';
import { itemShotLook } from './itemPictures';
import { partIcon } from './partIcons';

/**
 * The event does not bubble, just like a real load error, so it reaches the document only through
 * a listener in the capture phase.
 */
const fail = (image: Element) => image.dispatchEvent(new Event('error'));

test('every picture that the garage asks for has been rendered', () => {
  const factoryParts = ['ecu', 'filtro', 'turbo', 'escape'].flatMap((slot) => [`${slot}-original`, `${slot}-t333`]);
  // The part after the question mark is cut off, since it belongs to the address and not to the
  // file's name.
  const pictures = [...SOUND_KITS.map(({ item }) => item), ...factoryParts].map((id) => shopImageUrl(id).split('?')[0]);
  const icons = [...ICON3D_IDS].flatMap((id) => [`ico3d/${id}.webp`, `ico3d/${id}@2x.webp`]);
  // What remains are the paths with no file, so a failure lists exactly the pictures to render.
  expect([...pictures, ...icons].filter((path) => !existsSync(`public/${path}`))).toEqual([]);
});

test('every part has a drawing of its own for when its picture fails', () => {
  for (const { key, options } of PART_SLOTS) {
    setHtml(document.body, html`${options.map(({ id }) => partIcon(key, id))}`);
    document.querySelectorAll('img').forEach(fail);
    const drawings = Array.from(document.querySelectorAll('svg.part-ico'), ({ innerHTML }) => innerHTML);
    // A set drops equal drawings. A slot with five options needs five different ones, and two that
    // look alike or one that is missing makes the count too small.
    expect(new Set(drawings).size, key).toBe(options.length);
  }
});

test('a picture that fails gives way to a drawing, or to a car that wears the item', async () => {
  const shopPicture = (id: string) => html`<p><img src="${shopImageUrl(id)}"></p>`;
  setHtml(
    document.body,
    html`${partIcon('hood', 'unica')}${['paint:sakura', 'car-nobody', 'rims:all'].map(shopPicture)}`,
  );
  expect(document.querySelector('img')?.src).toContain('part-hood-scoop');
  // The list from `querySelectorAll` is fixed, so replacing images along the way skips none of
  // them.
  document.querySelectorAll('img').forEach(fail);
  // The wait allows for replacements that come later than the event itself.
  await vi.waitFor(() => expect(document.querySelector('img')).toBeNull());
  expect(document.querySelector('svg.part-ico .star')).not.toBeNull();
  // Each pair holds the kind of drawing and whether the wrapper is marked for a thumbnail of a
  // car. Of the three shop pictures, the paint alone has that mark.
  const stand = (wrap: Element) => [wrap.firstElementChild?.getAttribute('data-k'), wrap.hasAttribute('data-thumb')];
  expect([...document.querySelectorAll('.item-pic-wrap')].map(stand)).toEqual([
    ['paint', true],
    ['car', false],
    ['rim', false],
  ]);
  // The ladder does not go with the car asked for, so the picture changes to the model that
  // carries it.
  expect(itemShotLook('perso:escada', { model: 'ryu' })).toMatchObject({ model: 'unico', esc: 1 });
});
