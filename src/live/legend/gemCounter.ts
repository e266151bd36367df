/** The chip that counts the gems of a glitch zone. In a room it also says that the first one out takes them all. */
import { elById } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { registerTexts, tr } from '@/shell/text/texts';
import { LENDA_TUNING } from './legendSchedule';

registerTexts({ 'race.lenda.first': 'o 1º a sair leva' });

const NARROW = '\u00a0';

export class GemCounter {
  private chip: HTMLElement | null = null;
  private shown = -1;

  get isShown(): boolean {
    return this.chip !== null;
  }

  /** `inRoom` picks its place: the middle of the HUD instead of the left column. */
  show(got: number, inRoom: boolean): void {
    this.chip ??= inRoom ? roomChip() : soloChip();
    if (got === this.shown) return;
    this.shown = got;
    const count = `${got}/${LENDA_TUNING.glitch.gems}`;
    const rule = tr('race.lenda.first').replaceAll(' ', NARROW);
    setText(this.chip, inRoom ? `💎${NARROW}${count} · ${rule}` : `💎 ${count}`);
  }

  hide(): void {
    if (!this.chip) return;
    const row = this.chip.parentElement;
    (row?.matches('.lenda-gems-row') ? row : this.chip).remove();
    this.chip = null;
    this.shown = -1;
  }
}

function newChip(className: string, into: Element): HTMLElement {
  const chip = document.createElement('div');
  chip.className = className;
  into.append(chip);
  return chip;
}

const soloChip = () => newChip('lenda-gems', elById('hud-lcol'));
const roomChip = () => newChip('lenda-gems mp', newChip('lenda-gems-row', elById('hud-stack')));
