/** The words that the sheet of achievements and the moment of a new one share. */
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'conq.and': ' e ',
  'conq.tag': 'tag {tag}',
});

/** "100 de ouro e tag VELOZ"; empty when nothing is won. */
export function partsText(...parts: (string | false)[]): string {
  return parts.filter(Boolean).join(tr('conq.and'));
}
