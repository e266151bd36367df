/** "Plotagem" among the extras, for those who own a kit of stickers. */
import { setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { DECAL_KITS, hasDecalKit, ownedDecalKits } from '@/cars/look/decals';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { setOptionValue } from '../../panel/choices/optionBlocks';
import type { GaragePanel } from '../../panel/GaragePanel';
import type { GarageView, PanelOption } from '../../panel/panelPart';
import { editorEntry } from '../editorEntry';

// Puts the sticker row among the garage's options and keeps it in step with the player's kits. One
// lookup, usableKits, decides whether the row shows and which kit it names, and the editor is
// given the same function. The editor's module is imported only when the row's load callback runs.
registerTexts({
  'gar.dec.title': 'Plotagem',
  'gar.dec.entryText': 'Arte e texto na lataria. Você posiciona como quiser.',
  'gar.dec.edit': 'Editar',
  'gar.dec.entryHint': 'Exclusiva da sua conta. Aparece para todos no online e no seu perfil.',
  'gar.dec.on': 'Ligada',
  'gar.dec.off': 'Desligada',
});

/**
 * With the switch off the list is empty even for a player who owns kits, so paint hides the row.
 */
const usableKits = ({ owned }: GarageView): string[] => (switchOn('adesivos') ? ownedDecalKits(owned) : []);

export function mountDecalEntry(panel: GaragePanel): PanelOption {
  const root = editorEntry(panel, {
    name: 'decal',
    title: tr('gar.dec.title'),
    picture: html`<img alt="">`,
    heading: html`<span id="decal-kit-name"></span>`,
    text: tr('gar.dec.entryText'),
    action: tr('gar.dec.edit'),
    hint: tr('gar.dec.entryHint'),
    load: async () => (await import('./decalEditor')).createDecalEditor(panel, usableKits),
  });
  const picture = within<HTMLImageElement>(root, 'img');
  return {
    root,
    paint(view) {
      // Only the first usable kit is shown. With none, id is undefined: the row is hidden and the
      // return below keeps DECAL_KITS from being read without a key.
      const [id] = usableKits(view);
      setShown(root, id !== undefined);
      if (!id) return;
      const { name, art } = DECAL_KITS[id];
      // Setting src starts the image loading again even when the address is unchanged, so a
      // repaint leaves an equal one alone.
      if (picture.src !== art) picture.src = art;
      setText(within(root, '#decal-kit-name'), dataText(name));
      // Tells whether the car wears a kit, not whether the player owns one: an owner with a bare
      // car reads "Desligada".
      setOptionValue(root, tr(hasDecalKit(view.look) ? 'gar.dec.on' : 'gar.dec.off'));
    },
  };
}
