/** The cards of the tag picker: which tags and emblems a player is shown, and what each card says. */
import { html, type Markup } from '@/base/dom/html';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { CONQUEST_TAGS, DISTANCE_TAGS } from '../tags/fixedTags';
import { type NameTagShow, ownedTags, type TagOwner } from '../tags/nameLine';
import { badgeChipsHtml, CROWN_ICON, podiumIcon } from '../tags/playerName';
import { EMBLEMS, type Emblem, tagHowText, tagInfo, tagText } from '../tags/tagInfo';
import { currentChampionTag, TAG_IDS, tagsInOrder, UNLISTED_TAGS } from '../tags/tagStyles';

const LOCK = icon('lock');
const CHECK = icon('ok');

interface Card {
  act: 'tag' | 'emb';
  id: string;
  available: boolean;
  on: boolean;
  head: Markup;
  note: string;
  /** In the corner while it is on. */
  mark: Markup | number;
}

/** Whether a tag is shown to somebody who lacks it. Of a long family that is one goal, or none. */
function isAGoal(id: string, owned: readonly string[]): boolean {
  // No lv tag is a goal, nor is an rk tag with a 2 to 9 after its letter: "rkc2" is listed only
  // once owned, while "rkc1" goes on to the tests below.
  if (tagInfo(id)?.staff || UNLISTED_TAGS.includes(id) || /^(lv\d|rk[cgml][2-9])/.test(id)) return false;
  if (id === 't333') return switchOn('bioTerror');
  if (id in CONQUEST_TAGS) return switchOn('conquistas');
  // Of the distance tags, the goal is the last in the table's order that the player lacks: with a,
  // b and c in the table and c owned, that is b. When all are owned, findLast gives undefined and
  // none matches.
  return !(id in DISTANCE_TAGS) || id === Object.keys(DISTANCE_TAGS).findLast((medal) => !owned.includes(medal));
}

export function listedTags(owned: readonly string[]): string[] {
  const goals = TAG_IDS.filter((id) => isAGoal(id, owned));
  // The Set keeps a tag that is both owned and a goal from getting two cards.
  return tagsInOrder([...new Set([...owned, ...goals, currentChampionTag()])]).filter((id) => tagInfo(id));
}

function cardHtml({ act, id, available, on, head, note, mark }: Card): Markup {
  // A disabled button sends no click, so a locked card cannot be pressed.
  const state = available ? html`aria-pressed="${String(on)}"` : html`disabled`;
  return html`<button type="button" class="cv-card cv-${act}${on && ' on'}${!available && ' locked'}" data-act="${act}" data-id="${id}" data-key="${act}-${id}" ${state}>
    <span>${head}</span><i class="cv-mark">${available ? on && mark : LOCK}</i><small>${note}</small>
  </button>`;
}

/** What can be pressed comes first. */
export function tagCardsHtml(player: TagOwner, show: NameTagShow): Markup[] {
  const owned = ownedTags(player);
  // Lost tags are dropped before numbering: if a, b and c were chosen and b is gone, c shows 2.
  const chosen = show.tags.filter((id) => owned.includes(id));
  const card = (id: string) => {
    const available = owned.includes(id);
    // Still chosen but no longer owned means that the tag has run out, so the card says so instead
    // of how to earn it.
    const missing = show.tags.includes(id) ? tr('tags.expired') : tagHowText(id);
    const note = available ? tagText(id, 'what') : missing;
    const mark = chosen.indexOf(id) + 1;
    return cardHtml({ act: 'tag', id, available, on: mark > 0, head: badgeChipsHtml([id]), note, mark });
  };
  // The sort is stable, so both groups keep the order of listedTags.
  return listedTags(owned)
    .sort((a, b) => Number(owned.includes(b)) - Number(owned.includes(a)))
    .map(card);
}

function emblemIcon(id: Emblem, place = 0): Markup {
  if (id === 'gold') return html`<i class="vip-star"></i>`;
  if (id === 'title') return html`<i class="cv-aa">Aa</i>`;
  return id === 'pod' && place > 0 ? podiumIcon(place) : html`<i class="pod cv-crown">${CROWN_ICON}</i>`;
}

export function emblemCardsHtml(player: TagOwner, show: NameTagShow): Markup[] {
  const crown = ownedTags(player).some((id) => id === 'ceo' || id === 'admin');
  const rights = { pod: Boolean(player.pod), gold: Boolean(player.vip), title: Boolean(player.vip), crown };
  // Without the right to it, the crown is left out, while the other emblems appear locked.
  return EMBLEMS.filter((id) => id !== 'crown' || crown).map((id) => {
    const available = rights[id];
    const what = id === 'title' && !player.title ? tr('tags.writeTitle') : tr(`tags.emb.${id}.w`);
    const head = html`${emblemIcon(id, player.pod)}${tr(`tags.emb.${id}.n`)}`;
    const note = available ? what : tr(`tags.emb.${id}.h`);
    // A setting that is still on does not light the card once the right is gone.
    return cardHtml({ act: 'emb', id, available, on: available && show[id], head, note, mark: CHECK });
  });
}
