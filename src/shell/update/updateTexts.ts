/** What both the opening's bar and the update card say while a bundle is on its way. */
import { registerTexts } from '@/shell/text/texts';

registerTexts({
  'boot.upd.loading': 'Baixando a atualização',
  'boot.upd.applying': 'Atualizando',
});
