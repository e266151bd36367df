import { expect, test } from 'vitest';
import { openPlayer } from '../../scripts/browser/player';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test('however much a run has brought, an upright phone keeps a window for the car and cuts no figure in half', async () => {
  const { page } = await openPlayer(studio(), { width: 390, height: 844, touch: true });
  const layOut = (newsPx: number) =>
    page.evaluate((height) => {
      const box = (selector: string) => document.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect();
      const screen = document.getElementById('gameover');
      screen?.classList.remove('hidden');
      screen?.classList.add('go-posto', 'go-palco');
      document.querySelector('.go-notes')?.setAttribute('style', `height: ${height}px`);
      const { right, bottom } = box('.go-stats');
      const figures = [...document.querySelectorAll('.go-stats > div:not(.hidden)')].filter((line) => {
        const { left, top } = line.getBoundingClientRect();
        return left < right && top < bottom;
      });
      return {
        figures: figures.map((line) => line.querySelector('dt')?.textContent),
        areWhole: figures.every((line) => line.getBoundingClientRect().bottom < bottom + 1),
        windowPx: box('.go-result').top - box('.go-title').bottom,
        endsAt: box('#btn-menu').bottom,
      };
    }, newsPx);

  const all = ['Velocidade na batida', 'Velocidade máxima', 'Raspões', 'Fugas da polícia', 'Melhor distância'];
  const summaries: [newsPx: number, figures: string[]][] = [
    [0, all],
    [70, ['Velocidade máxima', 'Raspões', 'Melhor distância']],
    [160, []],
  ];
  for (const [newsPx, figures] of summaries) {
    const summary = await layOut(newsPx);
    expect(summary).toMatchObject({ figures, areWhole: true });
    expect([summary.windowPx > 100, summary.endsAt < 844]).toEqual([true, true]);
  }
});
