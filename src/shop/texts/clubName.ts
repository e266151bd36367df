/** The club's name, for its card in the shop and for the daily gift, which come in different downloads. */
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'clube.name': 'Clube Corvena' });

export const clubName = (): string => tr('clube.name');
