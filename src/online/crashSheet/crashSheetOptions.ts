/** Whether a crash on the open road waits on the crash sheet, and the checkbox by which a player says "never mind". */
import { elById, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'tb.auto': 'Continuar automático' });

const STORAGE_KEY = 'corvena.autoCont';

const autoContinueOn = (): boolean => readText(STORAGE_KEY) === '1';

/** Only `panel` holds the run; with the others it ends by the usual timers. */
export function crashSheetMode(freeRoam: boolean, sheetOn: boolean): 'none' | 'auto' | 'panel' {
  if (!freeRoam || !sheetOn) return 'none';
  return autoContinueOn() ? 'auto' : 'panel';
}

/** Puts the checkbox into `parent` unless it is there, and paints it: the other one may have changed the choice. */
export function showAutoContinue(parent: Element): HTMLElement {
  const label = parent.querySelector<HTMLElement>('.tb-auto') ?? addAutoContinueToggle(parent);
  const [box] = label.getElementsByTagName('input');
  box.checked = autoContinueOn();
  setText(label.children[1], tr('tb.auto'));
  return label;
}

function addAutoContinueToggle(parent: Element): HTMLElement {
  const label = mountMarkup(
    html`<label class="check tb-auto"><input type="checkbox" data-auto><span></span></label>`,
    parent,
  );
  const [box] = label.getElementsByTagName('input');
  box.addEventListener('change', () => writeText(STORAGE_KEY, box.checked ? '1' : '0'));
  return label;
}

/** At every pause. It is the way back to the sheet for a player who has switched it off. */
export function showAutoContinueToggle(shown: boolean): void {
  const resume = elById('btn-resume');
  const buttons = resume.parentElement as HTMLElement;
  const label = shown ? showAutoContinue(buttons) : buttons.querySelector('.tb-auto');
  if (!label) return;
  label.classList.add('tb-auto-pause');
  resume.after(label);
  setShown(label, shown);
}
