// Makes sure that there are browsers before the first test starts, so that an installation counts against no test.
import { findChromium } from '../../scripts/browser/findChromium';
import { installWebkit } from '../../scripts/browser/webkit/webkitBrowser';

export function setup(): void {
  findChromium();
  installWebkit();
}
