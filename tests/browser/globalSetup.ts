// Makes sure that there is a browser before the first test starts, so that an installation counts against no test.
import { findChromium } from '../../scripts/browser/findChromium';

export function setup(): void {
  findChromium();
}
