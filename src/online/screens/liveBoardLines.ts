/** One player's line of the live board. Names change rarely and distances always, so each is written by itself. */
import type { NameLine } from '@/account/tags/nameLine';
import { clanTagHtml, podiumIcon, styledName } from '@/account/tags/playerName';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { icon } from '@/shell/look/icon';
import { fmtDistance } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { firstPlaceMark } from '../crown/crownMarks';
import { platformBadgeHtml, platformOf } from '../platformBadges';
import type { RosterEntry } from '../relay/relayRecords';

registerTexts({
  'online.out': 'fora',
  'online.extraSlot': 'Vaga extra',
  'online.vcListen': 'Ouvir {name}',
  'online.vcMute': 'Silenciar {name}',
});

export interface BoardRow {
  id: number;
  /** The car that the player drives or, without one of their own, watches. */
  me: boolean;
  name: string;
  /** What stands around the name. */
  line: NameLine & Pick<RosterEntry, 'pf' | 'xs'>;
  /** Metres of road, and what the player's own row tells of them. */
  d: number;
  shown: number;
  out: boolean;
  /** Wears the crown of a free-roam room. */
  fc: boolean;
  /** Can be heard in the voice chat, or has been silenced there. */
  voice?: 'on' | 'off';
}

const MINUS = '\u2212';

/** To the player, or as metres driven where nobody is compared. */
export function gapText(row: BoardRow, mine: BoardRow | undefined, spectating: boolean): string {
  if (row.out) return tr('online.out');
  if (row.me) return fmtDistance(row.shown);
  if (spectating) return fmtDistance(row.d);
  const gap = row.d - (mine?.d ?? 0);
  return `${gap >= 0 ? '+' : MINUS}${fmtDistance(Math.round(Math.abs(gap)))}`;
}

function nameHtml({ name, line, fc }: BoardRow): Markup {
  const place = line.nopod ? 0 : (line.pod ?? 0);
  const extra = line.xs && html`<i class="mp-extra" title="${tr('online.extraSlot')}">+</i>`;
  const badge = platformBadgeHtml(platformOf(line));
  return html`${clanTagHtml(line)}${podiumIcon(place)}${fc && firstPlaceMark()}${styledName(name, line)}${badge}${extra}`;
}

export const LINE_HTML = html`<div class="row"><span class="pos"></span><span class="mp-name" translate="no"></span><span class="gap"></span></div>`;

export class LiveBoardLine {
  private readonly pos: Element;
  private readonly name: Element;
  private readonly gap: Element;
  /** Silences the player, or lets them be heard. */
  private voice: HTMLElement | null = null;
  private shownName = '';

  constructor(private readonly el: Element) {
    [this.pos, this.name, this.gap] = el.children;
  }

  /** `cut`: there are players between this line and the one above it. An open board has buttons for their voices. */
  show(row: BoardRow, place: number, cut: boolean, gap: string, isOpen: boolean): void {
    const className = `row${row.me ? ' me' : ''}${row.out ? ' out' : ''}${cut ? ' cut' : ''}`;
    if (this.el.className !== className) this.el.className = className;
    setText(this.pos, String(place));
    const name = nameHtml(row);
    if (name.toString() !== this.shownName) setHtml(this.name, name);
    this.shownName = name.toString();
    setText(this.gap, gap);
    this.showVoice(row, isOpen);
  }

  private showVoice({ id, name, voice }: BoardRow, isOpen: boolean): void {
    const label = voice && isOpen ? tr(voice === 'off' ? 'online.vcListen' : 'online.vcMute', { name }) : '';
    if ((this.voice?.getAttribute('aria-label') ?? '') === label) return;
    this.voice?.remove();
    this.voice = null;
    if (!label) return;
    const button = html`<button type="button" class="mp-voice ${voice === 'off' && 'off'}" value="${id}" aria-label="${label}">
      ${icon('sound')}</button>`;
    this.voice = mountMarkup(button, this.el);
    this.gap.before(this.voice);
  }
}
