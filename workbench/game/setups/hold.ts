// hold=Space+KeyA: these keys go down and stay down.
import type { Setup } from '../race';

export default ((_drive, params) => {
  for (const code of params.text('hold', '').split(/[+ ]/)) dispatchEvent(new KeyboardEvent('keydown', { code }));
}) satisfies Setup;
