/** Tape crossed over the lamps, and the ladder on the roof of the one car that carries it. */
import { cssColor } from '@/base/cssColor';
import { setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { parseTape, TAPE_COLORS, type Tape, takesRoofLadder, tapeCode, tapeColor } from '@/cars/look/accessoryCodes';
import { p2ItemShown } from '@/cars/owned/itemRelease';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { markPicked, onPick, optionBlock, ownSegments, setOptionValue } from '../panel/choices/optionBlocks';
import { swatch } from '../panel/choices/swatches';
import type { GaragePanel } from '../panel/GaragePanel';
import type { PanelOption } from '../panel/panelPart';
import { chooseExtra, lockHint, markLocked } from './soldExtras';

const TAPE_ITEM = 'perso:fitax';
const LADDER_ITEM = 'perso:escada';
/**
 * Stands in wherever the look has no tape: it is what switching on gives, and what `paint` marks
 * as picked meanwhile.
 */
const FIRST_TAPE: Tape = { color: 'k', tails: false };

/**
 * The three controls edit one field, `fx`, which holds colour and place in a single code. Each
 * control therefore passes just its own part of the change to `choose`, which adds the rest.
 */
export function tapeOption(panel: GaragePanel): PanelOption {
  const name = tr('xg.i.fitax');
  const colours = TAPE_COLORS.map(({ code, hex, name: colour }) =>
    swatch({ fill: cssColor(hex), title: dataText(colour), value: code }),
  );
  const root = optionBlock(name, [
    ownSegments('on', Object.entries({ on: tr('p2.fx.on'), off: tr('p2.fx.off') })),
    html`<div class="sw-colors while-on" data-pick="colour">${colours}</div>
      <div class="opt-row while-on">${tr('perso2.tow.where')}
        ${ownSegments('where', Object.entries({ f: tr('p2.fx.heads'), a: tr('p2.fx.all') }))}</div>
      <p class="opt-hint">${tr('p2.fx.hint')}</p>${lockHint()}`,
  ]);
  // `null` takes the tape off, and an object is laid over the tape now worn. With yellow tape on
  // the headlamps, `{ tails: true }` keeps the yellow and changes the place. With no tape, `{
  // color: 'y' }` starts from `FIRST_TAPE` and gives yellow without tails, which is coded `yf`.
  const choose = (change: Partial<Tape> | null): void => {
    const tape = change && { ...(parseTape(panel.view.look.fx) ?? FIRST_TAPE), ...change };
    // The view goes to the rear when this very change turns the tails on. A new colour for a tape
    // that already covers them still focuses `fx`.
    panel.focus(change?.tails ? 'bumperR' : 'fx');
    chooseExtra(panel, { field: 'fx', value: tape ? tapeCode(tape) : undefined, item: TAPE_ITEM, name });
  };
  // The empty object counts as a change, unlike `null`, so "on" keeps an existing tape as it is or
  // puts on the first one.
  onPick(root, 'on', (value) => choose(value === 'on' ? {} : null));
  onPick(root, 'colour', (color) => choose({ color }));
  onPick(root, 'where', (value) => choose({ tails: value === 'a' }));
  return {
    root,
    paint({ look, owned }) {
      const tape = parseTape(look.fx);
      const { color, tails } = tape ?? FIRST_TAPE;
      // Being shown and being locked are separate questions: an item may be shown without being
      // owned, and its controls then work as a try-on through `chooseExtra`.
      setShown(root, p2ItemShown(TAPE_ITEM, owned));
      markLocked(root, !owned.includes(TAPE_ITEM));
      root.classList.toggle('is-off', !tape);
      markPicked(root, 'on', tape ? 'on' : 'off');
      markPicked(root, 'colour', color);
      markPicked(root, 'where', tails ? 'a' : 'f');
      setOptionValue(root, tape ? dataText(tapeColor(color).name) : tr('p2.fx.off'));
    },
  };
}

/**
 * The ladder is either there or not, so its field holds 1 or is left undefined, with no code to
 * parse.
 */
export function ladderOption(panel: GaragePanel): PanelOption {
  const name = tr('xg.i.escada');
  const words = { on: tr('p2.esc.on'), off: tr('p2.fx.off') };
  const root = optionBlock(name, [
    ownSegments('on', Object.entries(words)),
    html`<p class="opt-hint">${tr('p2.esc.hint')}</p>${lockHint()}`,
  ]);
  onPick(root, 'on', (value) => {
    panel.focus('esc');
    chooseExtra(panel, { field: 'esc', value: value === 'on' ? 1 : undefined, item: LADDER_ITEM, name });
  });
  return {
    root,
    paint({ look, owned }) {
      const state = look.esc ? 'on' : 'off';
      // The model is asked at each paint because the player can switch cars while the panel is
      // open. The block needs both a car that takes the ladder and an item that may be shown.
      setShown(root, takesRoofLadder(look.model) && p2ItemShown(LADDER_ITEM, owned));
      markLocked(root, !owned.includes(LADDER_ITEM));
      markPicked(root, 'on', state);
      setOptionValue(root, words[state]);
    },
  };
}
