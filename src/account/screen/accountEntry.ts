/** A row of the profile that leads somewhere: an icon, a name, a small line and an arrow. */
import { elById } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';

interface Entry {
  id: string;
  /** The name of one of the page's icons, without its "i-". */
  icon: string;
  title: string;
  note: string;
  onPress: () => void;
}

/** Adds the row to the profile's list of entries. */
export function accountEntry({ id, icon, title, note, onPress }: Entry): HTMLElement {
  const row = mountMarkup(
    html`<button type="button" class="row acc-friends-btn" id="${id}">
      <svg class="ico"><use href="#i-${icon}"/></svg>
      <span><b>${title}</b><small>${note}</small></span>
      <svg class="ico acc-entry-go"><use href="#i-right"/></svg>
    </button>`,
    elById('acc-entries'),
  );
  row.addEventListener('click', onPress);
  return row;
}
