/**
 * The duel for the mark of a classic race, told to everybody in it: one player has set a distance, and another has a
 * few seconds to drive past it.
 */
import { html, type Markup } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { MarkBanner } from './MarkBanner';
import type { ClassicMarkInfo } from './relay/relayRecords';

registerTexts({
  'race.cm.markOf': 'Marca de {name}: {d} m',
  'race.cm.pass': 'Passe a marca',
  'race.cm.mine': 'Sua marca: {d} m',
  'race.cm.has': '{name} tem {s} s',
  'race.cm.toPassYours': 'para passar sua marca',
  'race.cm.toPass': 'para passar a marca',
});

const LONGEST_NAME = 20;

const shortName = (name: string): string => name.trim().slice(0, LONGEST_NAME) || tr('race.pilot');

export class ClassicMark {
  private readonly banner = new MarkBanner();

  /** A later mark takes the place of the one before. */
  show(mark: ClassicMarkInfo, myId: number): void {
    this.banner.show(mark.in, mark.surv === myId, (seconds) => wordsOf(mark, myId, seconds));
  }

  clear(): void {
    this.banner.clear();
  }
}

/** For whoever has to pass the mark, for whoever set it, and for all the others. */
function wordsOf({ d, surv, survName, holder, holderName }: ClassicMarkInfo, myId: number, s: number): Markup {
  const metres = fmtInt(Math.round(d));
  const markOf = tr('race.cm.markOf', { name: shortName(holderName), d: metres });
  if (surv === myId) return html`<small>${markOf}</small><b>${tr('race.cm.pass')}</b><span>${s} s</span>`;
  const isMine = holder === myId;
  const heading = isMine ? tr('race.cm.mine', { d: metres }) : markOf;
  const chase = tr('race.cm.has', { name: shortName(survName), s });
  return html`<small>${heading}</small><b>${chase}</b><span>${tr(isMine ? 'race.cm.toPassYours' : 'race.cm.toPass')}</span>`;
}
