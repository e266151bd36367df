import { onClickIn } from '@/base/dom/elements';

/** Tells of a press on any enabled button inside that has a `data-act`. */
export function onAct(root: HTMLElement, handle: (act: string, button: HTMLElement) => void): void {
  onClickIn(root, 'button[data-act]:not(:disabled)', (button) => handle(button.dataset.act ?? '', button));
}
