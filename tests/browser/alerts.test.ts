// Only a browser can say where the alerts end up.
import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

// Width, height and HUD scale: a phone held sideways, one held upright, and a desktop window.
test.each([
  [844, 390, 130],
  [390, 844, 100],
  [1280, 720, 60],
])(
  'at %s × %s and a HUD of %s per cent, all alerts at once cover nothing, and the police never wait',
  async (width, height, scale) => {
    const bench = await openWorkbench(studio(), { width, height, touch: width < 1000, gpu: false });
    const report = await showScene<{ waiting: string[]; covered: string[] }>(bench, 'alerts', { moment: 'all', scale });
    expect(report.covered).toEqual([]);
    // Other alerts may queue when all come at once, so only these three names are looked for,
    // while the list of covered things must be empty altogether.
    expect(report.waiting.filter((name) => ['rear-alert', 'pursuit', 'popup'].includes(name))).toEqual([]);
    expect(bench.problems).toEqual([]);
  },
);
