/** The chip that shows how near the player is to a helicopter, and then how long it will stay. */
import { elById } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { type TextKey, tr } from '@/shell/text/texts';
import type { HeliChipKind } from '@/traffic/helicopter/HeliDirector';

const LABELS: Readonly<Record<HeliChipKind, TextKey>> = {
  heat: 'race.hs.heat',
  inbound: 'race.heli.inbound',
  active: 'race.hs.heli',
};
const FILL = { stepPercent: 2, hotFromPercent: 80 } as const;

/** The blades have an element of their own: what turns inside a picture has the page laid out in every frame. */
const ICON = html`<i class="heli-pic heli-blades"><svg viewBox="0 0 24 24" aria-hidden="true"><path d="M3 5h16"/></svg></i>
<svg class="heli-pic" viewBox="0 0 24 24" aria-hidden="true">
  <path d="M11 5v3.5M11 8.5c-4 0-7 2-7 5 0 1.7 1.3 2.5 3 2.5h5c2 0 3-2 4-3.5l6-1V8M16 12.5c-.7-2.6-2-4-5-4M8 16v3M12 16v3M4.5 19H15"/>
</svg>`;

function buildChip() {
  const root = document.createElement('div');
  const label = Object.assign(document.createElement('span'), { className: 'heli-txt' });
  const bar = Object.assign(document.createElement('span'), { className: 'heli-bar bar' });
  root.role = 'status';
  setHtml(root, ICON);
  root.append(label, bar);
  elById('ticker').after(root);
  return { root, label, fill: bar.appendChild(document.createElement('b')) };
}

export class HeliChip {
  private parts: ReturnType<typeof buildChip> | null = null;
  private kind: HeliChipKind | null = null;
  private percent = 0;

  /** Call it every step: the page is touched only when something has changed. */
  show(kind: HeliChipKind | null, fill: number): void {
    const percent = Math.round((100 * fill) / FILL.stepPercent) * FILL.stepPercent;
    if (kind === this.kind && percent === this.percent) return;
    this.kind = kind;
    this.percent = percent;
    this.parts ??= buildChip();
    const { root, label } = this.parts;
    root.className = `heli-chip ${kind ?? 'hidden'}`;
    if (!kind) return;
    root.classList.toggle('hot', kind === 'heat' && percent >= FILL.hotFromPercent);
    setText(label, tr(LABELS[kind]));
    this.parts.fill.style.width = `${percent}%`;
  }
}
