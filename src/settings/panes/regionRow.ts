/** The choice of the relay's region, each with its ping. It is measured afresh whenever the row comes on screen. */
import { onClickIn } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { oneOf } from '@/base/fields';
import {
  bestRegion,
  chosenRegion,
  REGIONS,
  type Region,
  refreshRegionPings,
  regionPings,
  setChosenRegion,
} from '@/online/regions';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { type BlockView, block } from '../rows/rowKinds';

// Draws a button for the automatic choice and one for each region, with labels made from the
// latest pings. Mounting only sets up the click listener; the markup comes from `paint`, which
// runs with the tab's paints, after a press, and once more when a measurement started by `show`
// has finished.
registerTexts({
  'cfg.reg.label': 'Região',
  'cfg.reg.desc':
    'Onde ficam as salas da Pista livre e das corridas online. Automática: a de menor ping. A Ranqueada é uma só para todos.',
  'cfg.reg.auto': 'Automática',
  'cfg.reg.autoBest': 'Automática ({nome})',
  'cfg.reg.noReply': '{nome} · sem resposta',
  'cfg.reg.sam': 'América do Sul',
  'cfg.reg.enam': 'EUA',
  'cfg.reg.weur': 'Europa',
});

/**
 * Every region code needs a text `cfg.reg.<code>` above.
 */
const regionName = (region: Region): string => tr(`cfg.reg.${region}`);

function regionLabel(choice: Region | 'auto'): string {
  if (choice === 'auto') {
    // Until a best region is known, the label is the plain "Automática".
    const best = bestRegion();
    return best ? tr('cfg.reg.autoBest', { nome: regionName(best) }) : tr('cfg.reg.auto');
  }
  const nome = regionName(choice);
  // Undefined means not measured yet and shows the bare name; null means that no reply came; a
  // number such as 42 gives "EUA · 42 ms".
  const ping = regionPings()[choice];
  if (ping === undefined) return nome;
  return ping === null ? tr('cfg.reg.noReply', { nome }) : `${nome} · ${ping} ms`;
}

function regionButton(choice: Region | 'auto'): Markup {
  const isChosen = choice === chosenRegion();
  return html`<button type="button" data-region="${choice}" class="${isChosen && 'active'}"
    aria-pressed="${String(isChosen)}">${regionLabel(choice)}</button>`;
}

function mountRegionRow(root: HTMLElement): BlockView {
  const paint = (): void => {
    redraw(
      root,
      html`<div class="setting">
        <span>${tr('cfg.reg.label')}<small>${tr('cfg.reg.desc')}</small></span>
        <div id="region-seg" class="seg" role="group" aria-label="${tr('cfg.reg.label')}">
          ${regionButton('auto')}${REGIONS.map(regionButton)}
        </div>
      </div>`,
    );
  };
  // Listens on the root, as the buttons do not exist yet and are drawn again at each paint.
  onClickIn(root, '[data-region]', (button) => {
    // Whatever is not in `REGIONS`, the automatic button's own value included, becomes `auto`.
    setChosenRegion(oneOf(button.dataset.region, REGIONS, 'auto'));
    paint();
  });
  return { paint, show: () => void refreshRegionPings(true).then(paint) };
}

export const REGION_ROW = block('region-group', mountRegionRow, () => switchOn('regioes'));
