/** "Faixas JDM" among the extras: how many stripes the car has, and the way into their editor. */
import { setShown } from '@/base/dom/elements';
import { ownsAnyStripe, readStripes, STRIPE_COUNTS } from '@/cars/look/stripes';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { setOptionValue } from '../../panel/choices/optionBlocks';
import type { GaragePanel } from '../../panel/GaragePanel';
import type { GarageView, PanelOption } from '../../panel/panelPart';
import { editorEntry } from '../editorEntry';
import { ENTRY_PICTURE } from './stripePictures';

// Puts the stripes row among the garage's options and shows how many layers the car wears. The
// same isOffered test governs the row and, once handed over by load, the editor, which closes
// itself on a paint where the test fails.
registerTexts({
  'fx.title': 'Faixas JDM',
  'fx.entryName': 'Faixas JDM',
  'fx.edit': 'Editar',
  'fx.stateOff': 'nenhuma',
  'fx.stateN': { one: '{n} faixa', other: '{n} faixas' },
});
// Registered apart from the others because {most} is filled from STRIPE_COUNTS, whereas {n} above
// gets its number at each paint.
registerTexts(
  { 'fx.entryText': 'Faixas, sol nascente, número e mais. Até {most} por carro, salvas em cada carro.' },
  STRIPE_COUNTS,
);

/**
 * Owning any stripe is enough even with the switch off, so an owner keeps the way to edit them.
 */
const isOffered = ({ owned }: GarageView): boolean => switchOn('perso2') || ownsAnyStripe(owned);

export function mountFaixasEntry(panel: GaragePanel): PanelOption {
  const root = editorEntry(panel, {
    name: 'fx',
    title: tr('fx.title'),
    picture: ENTRY_PICTURE,
    heading: tr('fx.entryName'),
    text: tr('fx.entryText'),
    action: tr('fx.edit'),
    load: async () => (await import('./faixasEditor')).createFaixasEditor(panel, isOffered),
  });
  return {
    root,
    paint(view) {
      // Undefined without stripes. That and a count of 0 both read "nenhuma", while 1 reads "1
      // faixa" and 3 "3 faixas".
      const n = readStripes(view.look)?.layers.length;
      setShown(root, isOffered(view));
      setOptionValue(root, n ? tr('fx.stateN', { n }) : tr('fx.stateOff'));
    },
  };
}
