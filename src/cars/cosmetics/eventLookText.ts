/** The words of an earned paint or neon, apart from their table, which the server loads too. */
import { trData } from '@/shell/text/texts';
import { type EventLook, SHARED_TEXT_SOURCES } from './eventLooks';
import { parseSeasonLook } from './rankingSeasons';

/** A look's name (`n`), event (`e`) or how-to line (any other letter) in the player's language. */
export function eventLookText(look: EventLook, field: string): string {
  const ownText = field === 'n' ? look.name : field === 'e' ? look.event : look.how;
  const season = parseSeasonLook(look.id);
  if (season) {
    const key = field === 'e' ? 'evento.look.season.e' : `evento.look.season.${season.tier}.${field}`;
    return trData(key, ownText, { n: season.n });
  }
  const shared = field !== 'n' && SHARED_TEXT_SOURCES.includes(look.evId);
  return trData(`evento.look.${shared ? look.evId : look.item}.${field}`, ownText);
}
