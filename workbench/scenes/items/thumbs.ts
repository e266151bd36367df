// Every car as the screens picture it, in a list that scrolls: what is in view is made first, and kept for the next visit.
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { lookFrom } from '@/cars/owned/pageLooks';
import { initThumbs, scanThumbs } from '@/cars/thumbs/carThumbs';
import { isOnScreen, unpreparedUnder } from '@/cars/thumbs/thumbElements';
import { thumbAttr, thumbPaintHex } from '@/cars/thumbs/thumbKey';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';
import '@/shell/page/pageStyles';

/**
 * Makes a card for each car of the catalogue, puts them in a scrolling grid, and lets the
 * thumbnail code fill them. `initThumbs` supplies the renderer before `scanThumbs` is given the
 * list. The scene then waits just for the cards on screen, so `pictured` can be lower than `cars`.
 */
const PAINTS_IN_TURN = ['red', 'black', 'white', 'blue', 'yellow', 'silver', 'green', 'ssorange', 'purple'];

function card(model: string, paint: string) {
  // The signature is spread last, so a car that has its own paint or wheels overrides the values
  // given here. The border and the caption therefore read the finished look, not the `paint`
  // argument.
  const look = lookFrom({ model, paint, wheels: 'silver', ...CAR_SPECS[model].signature });
  return html`<figure style="margin:0;background:var(--asphalt-2);border-bottom:3px solid ${thumbPaintHex(look)}">
    <div ${thumbAttr(look)} style="aspect-ratio:240/140"></div>
    <figcaption style="padding:2px 8px">${model} · ${look.paint}</figcaption>
  </figure>`;
}

export default {
  about: 'Thumbnails of all cars, over the colour of their paint: paint, from (the first car), width (of one)',
  async show(params) {
    takeLaunchSwitches({ s2: true, carriola: true });
    initThumbs({ renderer: plainRenderer(), quality: 'high' });
    // Paints are dealt before the list is cut, so a car keeps its colour whatever `from` is: index
    // 9 is red again, even as the first card shown.
    const cards = Object.keys(CAR_SPECS)
      .map((model, index) => card(model, params.text('paint', PAINTS_IN_TURN[index % PAINTS_IN_TURN.length])))
      .slice(params.number('from', 0));
    const columns = `repeat(auto-fill,minmax(${params.number('width', 240)}px,1fr))`;
    const list = mountMarkup(
      html`<div id="thumb-list" style="position:fixed;inset:0;z-index:99;overflow:auto;display:grid;gap:8px;padding:8px;
        grid-template-columns:${columns};grid-auto-rows:max-content;background:var(--asphalt-1)">${cards}</div>`,
      document.body,
    );
    scanThumbs(list);
    // Asks again every 100 ms, since scrolling can bring further unprepared cards into view.
    while (unpreparedUnder(list).some(isOnScreen)) await sleep(100);
    return { cars: cards.length, pictured: list.querySelectorAll('.car-shot').length };
  },
} satisfies Scene;
