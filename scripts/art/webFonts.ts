// Cuts the game's typefaces down to what its pages write: a third of what their packages hold. What is missing here, such
// as a fraction, is shown in the device's own font. Run with `npx tsx scripts/art/webFonts.ts`; needs pyftsubset, from
// Debian's fonttools and python3-brotli.
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { ROOT } from '../projectFiles';

const FACES = { barlow: [400, 500, 600], 'barlow-condensed': [600, 700, 800] } as const;
/** Whatever a player's name may hold. */
const LETTERS = 'U+20-7E,U+A0,U+C0-FF';
const SIGNS = '¡¿ªº°²³·•×−–—‘’“”…‹›€£';

for (const [family, weights] of Object.entries(FACES))
  for (const weight of weights)
    execFileSync('pyftsubset', [
      // The package's older format has no hints for coarse screens, which weigh as much as half the letters.
      join(ROOT, `node_modules/@fontsource/${family}/files/${family}-latin-${weight}-normal.woff`),
      `--output-file=${join(ROOT, `src/shell/look/fonts/${family}-${weight}.woff2`)}`,
      '--flavor=woff2',
      `--unicodes=${LETTERS}`,
      `--text=${SIGNS}`,
      '--layout-features=kern,liga,tnum',
      // The licence wants its notice kept.
      '--name-IDs=*',
    ]);
