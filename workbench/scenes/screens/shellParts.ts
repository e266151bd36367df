// The small parts that screens are built from, on one sheet and in any language: strips, fitted labels, the choice of
// language, Brasília's hours and the device report.
import '@/shell/page/pageStyles';
import { elById, setShown } from '@/base/dom/elements';
import { autoFitTexts } from '@/base/dom/fitTexts';
import { hScroller } from '@/base/dom/hScroller';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { oneOf } from '@/base/fields';
import { nextFrame } from '@/base/frames';
import { LANGS } from '@/base/languages';
import { PAINTS } from '@/cars/cosmetics/paints';
import { PART_SLOTS } from '@/cars/parts/partSlots';
import { collectDeviceReport } from '@/render/perf/device/deviceReport';
import { deviceReportRows } from '@/render/perf/device/deviceReportRows';
import { startFpsSampler } from '@/render/perf/device/fpsSampler';
import { recordError } from '@/shell/errorRing';
import { localizeBrtPhrases } from '@/shell/text/brasiliaTime';
import { dataText } from '@/shell/text/dataTexts';
import { switchTo } from '@/shell/text/domTranslator';
import { mountLanguageGroup } from '@/shell/text/languageGroup';
import { setLangsEnabled } from '@/shell/text/texts';
import type { Scene } from '../../scene';

/**
 * With 968 px inside the padding, the sheet gets two columns: two need 2 × 340 + 16 = 696 px,
 * three would need 1,052. In the inner grids, minmax(0, …) lets a column become narrower than its
 * text, so a long label can't widen the grid and has to be fitted instead.
 */
const STYLE = {
  sheet:
    'overflow: auto; padding: 16px; display: grid; gap: 16px; grid-template: auto / repeat(auto-fit, minmax(340px, 1fr))',
  column: 'display: grid; gap: 16px; align-content: start; grid-template-columns: minmax(0, 1fr)',
  labels: 'display: grid; gap: 6px; grid-template-columns: repeat(4, minmax(0, 1fr))',
};

/**
 * The texts are translated while the markup is built, so the language must be switched before this
 * is called. The language pane stays empty here and is filled once the sheet is mounted.
 */
function sheet(report: Markup[]): Markup {
  const chips = PAINTS.map(({ name }) => html`<button class="chip">${dataText(name)}</button>`);
  const labels = PART_SLOTS.map(
    ({ label }) => html`<span class="chip" style="padding: 0 4px">${dataText(label)}</span>`,
  );
  return html`<div class="screen" style="${STYLE.sheet}">
    <div class="panel" style="${STYLE.column}">
      <div id="strip" style="display: flex; gap: 6px">${chips}</div>
      <div id="labels" style="${STYLE.labels}">${labels}</div>
      <p>quinta, 00:00 (Brasília) → ${localizeBrtPhrases('quinta, 00:00 (Brasília)')}</p>
      <div id="language-pane"></div>
    </div>
    <div class="panel">${report}</div>
  </div>`;
}

/**
 * The sampler is started and the errors are recorded before the report is collected, so that it
 * can take them in. The messages include markup, an exact repeat and an address with a query,
 * three cases that the rows have to cope with.
 */
async function reportRows(): Promise<Markup[]> {
  startFpsSampler();
  for (const message of ['<b>A</b>', '<b>A</b>', 'GET https://corvena.test/api/me?token=secret']) recordError(message);
  const rows = deviceReportRows(await collectDeviceReport());
  return rows.map(([label, value]) => html`<div class="row"><span>${label}<small>${value}</small></span></div>`);
}

export default {
  about: 'Strips, fitted labels, the choice of language, Brasília hours and the device report: lang',
  // The order matters: languages are enabled and switched before the sheet reads its texts, and
  // the sheet is mounted before its parts are looked up by id. Without a lang parameter the sheet
  // is in English.
  async show(params) {
    document.documentElement.classList.remove('booting');
    for (const id of ['boot', 'menu']) setShown(elById(id), false);
    setLangsEnabled(true);
    await switchTo(oneOf(params.text('lang', 'en'), LANGS, 'pt-BR'));
    mountMarkup(sheet(await reportRows()));
    mountLanguageGroup(elById('language-pane'), () => null);
    autoFitTexts(elById('labels'), '.chip', 9);
    // Chip widths depend on the font, so scrolling before the fonts are in could bring the strip
    // to the wrong place.
    await document.fonts.ready;
    const strip = elById('strip');
    // Index 8 is the ninth paint, far enough along to need scrolling on a narrow strip. PAINTS
    // must hold at least nine entries for it to exist.
    hScroller(strip).reveal(strip.children[8]);
    await nextFrame();
  },
} satisfies Scene;
