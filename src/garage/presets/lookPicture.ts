/** A whole look at a glance: its picture, and a line that says what it is made of. */
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { findById } from '@/cars/cosmetics/colorTable';
import { PAINTS } from '@/cars/cosmetics/paints';
import { RIM_STYLES, TIRES } from '@/cars/cosmetics/wheels';
import type { CarLook } from '@/cars/look/carLook';
import { thumbAttr } from '@/cars/thumbs/thumbKey';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { rimIcon } from '../icons/rimIcons';
import './lookPicture.lazy.css';

registerTexts({
  'gar.pre.rimStock': 'Original',
  'gar.pre.tireStreet': 'Rua',
  'gar.pre.tire': 'pneu {name}',
});

/** The rim stands in until the car has been pictured. */
export function lookPictureHtml(look: CarLook, over?: HtmlValue): Markup {
  const rim = look.rim === 'stock' ? (CAR_SPECS[look.model].rim ?? 'multi') : look.rim;
  const paint = cssColor(colorEntry(PAINTS, look.paint).hex);
  return html`<span class="look-pic" ${thumbAttr(look)} style="--c:${paint}">${rimIcon(rim)}${over}</span>`;
}

export function lookSummary({ model, rim, tire }: CarLook): string {
  const rimName = rim === 'stock' ? null : findById(RIM_STYLES, rim)?.name;
  const tireName = findById(TIRES, tire)?.name;
  return [
    CAR_SPECS[model].name,
    rimName ? dataText(rimName) : tr('gar.pre.rimStock'),
    tr('gar.pre.tire', { name: tireName ? dataText(tireName) : tr('gar.pre.tireStreet') }),
  ].join(' · ');
}
