/*
 * Paints a small made-up page with the bug shot module in a real browser and checks the picture's
 * size, the texts drawn, and where and in which colour they stand. The canvas's own fillText is
 * wrapped for this, so the test reads what was painted without decoding the picture.
 */
import { expect, test } from 'vitest';
import { openWorkbench } from '../../scripts/browser/studio';
import { useStudio } from '../support/game/studio';

type BugShot = typeof import('@/shell/bugShot/bugShot');

const studio = useStudio();

/**
 * Each element stands for one case. The faint text has an opacity of 0.05 × 0.5 = 0.025, which
 * shows only if the parents' opacity is counted in, and the narrow paragraph breaks after each
 * word.
 */
const PAGE = `<main style="position: fixed; inset: 0; color: #fff; font: 20px sans-serif">
  <h1 style="margin: 40px 0 0 30px">Corrida <b>livre</b></h1>
  <p style="width: 90px; text-transform: uppercase">duas linhas aqui</p>
  <input type="password" value="12345678901234567890"><input data-pw value="segredo"><input placeholder="Apelido">
  <div style="opacity: 0.05"><p style="opacity: 0.5">quase invisível</p></div>
  <p style="visibility: hidden">escondido</p><section id="form">formulário</section>
  <p style="color: transparent; background: linear-gradient(rgb(200, 0, 0), rgb(0, 0, 100)); background-clip: text">brilho</p>
</main>`;

test('the interface is painted where it stands, without what is secret, hidden or left out', async () => {
  const { page } = await openWorkbench(studio(), { width: 400, height: 800, gpu: false });
  await page.goto(`${studio().url}/workbench/`);
  // As text, since the test runner would rewrite the import for Node.
  const module = await page.evaluateHandle<BugShot>(`import('/src/shell/bugShot/bugShot.ts')`);
  const { shots, painted, places } = await page.evaluate(
    async ({ module, markup }) => {
      const { captureBugShot } = module;
      Object.defineProperty(window, 'devicePixelRatio', { value: 3 });
      document.body.innerHTML = markup;
      // Laid out once, the page knows which fonts it waits for.
      document.body.getBoundingClientRect();
      await document.fonts.ready;
      const painted: Record<string, { left: number; middle: number; colour: unknown }> = {};
      const { fillText } = CanvasRenderingContext2D.prototype;
      // Notes each text with its place and colour, then draws it as usual. A text painted twice
      // keeps one entry, the later one.
      CanvasRenderingContext2D.prototype.fillText = function (text, left, middle, most) {
        painted[text] = { left, middle, colour: this.fillStyle };
        fillText.call(this, text, left, middle, most);
      };
      // Whoever asks meanwhile gets the same picture.
      const both = await Promise.all([captureBugShot([document.querySelector('#form'), null]), captureBugShot([])]);
      const places = [...document.querySelectorAll('h1 b, p')].slice(0, 2).map((element) => {
        const { left, top, height } = element.getBoundingClientRect();
        return { left, middle: top + height / 2 };
      });
      // Only plain data can leave the page, so each blob is reduced to its type.
      return { shots: both.map((shot) => ({ w: shot?.w, h: shot?.h, type: shot?.blob.type })), painted, places };
    },
    { module, markup: PAGE },
  );

  // The page of 400 × 800 comes out 1.6 times as large, not 3 times as the pixel ratio would have
  // it.
  expect(shots).toEqual(Array(2).fill({ w: 640, h: 1280, type: 'image/webp' }));
  // Keys keep the order in which they were first painted, so this checks the order too. The
  // password of 20 characters shows 12 dots, and the 7 letters of the other secret field show 7.
  // The second call left nothing out, so a picture of its own would have added the form's text.
  expect(Object.keys(painted)).toEqual([
    'Corrida',
    'livre',
    'DUAS',
    'LINHAS',
    'AQUI',
    '•'.repeat(12),
    '•'.repeat(7),
    'Apelido',
    'brilho',
  ]);
  expect(painted.livre.left).toBeCloseTo(places[0].left, 0);
  expect(painted.livre.middle).toBeCloseTo(places[0].middle, 0);
  expect(painted.DUAS.left).toBeCloseTo(places[1].left, 0);
  // Halfway between the gradient's ends: (200 + 0) / 2 = 100 and (0 + 100) / 2 = 50, which is 64
  // and 32 in hexadecimal.
  expect(painted.brilho.colour).toBe('#640032');
});
