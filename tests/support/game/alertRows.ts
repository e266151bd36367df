import { elById } from '@/base/dom/elements';
import { ALERT_KINDS, HUD_PART_SELECTORS } from '@/hud/alerts/alertTable';

const { hud, ids } = HUD_PART_SELECTORS;
const KNOWN = [...ALERT_KINDS.map(({ selector }) => selector), ...hud, ...ids.map((id) => `#${id}`)].join();

/** Whatever stands among the HUD's alerts and is not in `alertTable.ts`: others would cover it, and no filter knows it. */
export function alertsWithoutRow(): string[] {
  const strangers = [...elById('hud-stack').children].filter(
    (item) => !item.matches(KNOWN) && !item.querySelector(KNOWN),
  );
  return strangers.map((item) => `#${item.id}.${item.className}`);
}
