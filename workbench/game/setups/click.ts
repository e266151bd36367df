// click=btn-start+mode-classic: these buttons are pressed, one after the other.
import { elById } from '@/base/dom/elements';
import type { Setup } from '../race';

export default ((_drive, params) => {
  for (const id of params.text('click', '').split(/[+ ]/)) elById(id).click();
}) satisfies Setup;
