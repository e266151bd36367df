/** The row that leads to the editor of the touch controls, and says whether a layout of one's own is in force. */
import { ctlOrientation, loadCtlLayouts } from '@/hud/touch/layoutStore';
import { registerTexts } from '@/shell/text/texts';
import { action } from '../rows/rowKinds';

registerTexts({
  'ctl.ed.title': 'Editar controles',
  'ctl.ed.open': 'Editar',
  'ctl.ed.desc':
    'Mude o lugar, o tamanho e a transparência de cada botão da corrida. Um layout para o celular em pé e outro deitado.',
  'ctl.ed.mineP': 'Seu layout está ativo (celular em pé). Mude o lugar, o tamanho e a transparência de cada botão.',
  'ctl.ed.mineL': 'Seu layout está ativo (celular deitado). Mude o lugar, o tamanho e a transparência de cada botão.',
});

function description(): string {
  const orientation = ctlOrientation();
  if (!Object.keys(loadCtlLayouts()).some((key) => key.startsWith(orientation))) return 'ctl.ed.desc';
  return orientation === 'portrait' ? 'ctl.ed.mineP' : 'ctl.ed.mineL';
}

export const EDIT_CONTROLS_ROW = action(
  { id: 'ctl-edit', label: 'ctl.ed.title', desc: description },
  { id: 'btn-edit-controls', label: 'ctl.ed.open', press: ({ screens }) => void screens.controlsEditor.ui.open() },
);
