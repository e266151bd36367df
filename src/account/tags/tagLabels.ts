/** A tag as this page shows it: in the player's language, and by the server's switches. */
import { switchOn } from '@/shell/launch/launchSwitches';
import { trData } from '@/shell/text/texts';
import type { TagStyle } from './fixedTags';
import { styleOfTag } from './tagStyles';

/** While there are golden tickets, gold is theirs alone. */
const INFLUENCER_GT_STYLE: TagStyle = { label: 'INFLUENCIADOR', from: '#9b5cff', to: '#6a2bd9', ink: '#ffffff' };

/** The families whose tags share one wording. The id tells which (`of`), and the number in it. */
const WORDED_BY_FAMILY = [
  ['ssn', /^(?<of>camp|pod|top)s(?<n>\d+)$/],
  ['mt', /^mt(?<tier>\d+)_\d\d(?<of>\d\d)$/],
  ['rk', /^rk(?<of>[cgml])(?<n>\d+)$/],
  ['lv', /^lv(?<n>\d+)$/],
] as const;

export function tagStyle(id: string): TagStyle | undefined {
  if (id === 'influencer' && switchOn('bilheteDourado')) return INFLUENCER_GT_STYLE;
  return styleOfTag(id);
}

export function tagLabel(id: string): string {
  const label = tagStyle(id)?.label ?? id;
  for (const [family, pattern] of WORDED_BY_FAMILY) {
    const parts = pattern.exec(id)?.groups;
    if (parts) return trData(['tags', family, parts.of].filter(Boolean).join('.'), label, parts);
  }
  return trData(`tags.${id}`, label);
}
