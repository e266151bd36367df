// Takes the landing page's pictures out of the game. Run `npx tsx scripts/pictures/recordLanding.ts cars` for those of
// its garage, with `race` for the stills of its first screen, and with `film` for these and the two videos. Without a GPU
// a calm machine needs four minutes for them, and a busy one hours.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { openWorkbench, photograph, type Studio, showScene, takeOfferedFiles, withStudio } from '../browser/studio';
import { ROOT, writePublicFile } from '../projectFiles';

const FOLDER = 'baixartiktok';
const WEBP_QUALITY = 80;
const FORMS = {
  '16x9': { width: 1280, height: 720 },
  '9x16': { width: 720, height: 1280 },
} as const;
/** A white car on its nitro, on its way into a tunnel full of traffic. */
const RACE = { 'look.model': 'falke8', 'look.paint': 'white', 'look.neon': 'purple', seed: 3, police: 1, tier: 'high' };
const STARTS_AFTER_S = 5;
/** The machine's drawing slot is given back after every few frames. */
const FILM = { fps: 30, frames: 360, atOnce: 8 } as const;
const ENCODING =
  '-c:v libx264 -preset slow -b:v 1900k -maxrate 2600k -bufsize 4M -pix_fmt yuv420p -movflags +faststart -an';

const CARS = { falke8: 'white', vento: 'black', desafio: 'red' } as const;
const CAR_SIZE = { width: 1100, height: 688 } as const;
const CAR_WIDTHS = [640, 1100];
const REAR_SIZE = { width: 1280, height: 640 } as const;

async function savePicture(name: string, bytes: Buffer, width?: number): Promise<void> {
  const picture = await loadImage(bytes);
  const scale = (width ?? picture.width) / picture.width;
  const canvas = createCanvas(Math.round(picture.width * scale), Math.round(picture.height * scale));
  canvas.getContext('2d').drawImage(picture, 0, 0, canvas.width, canvas.height);
  writePublicFile(`${FOLDER}/${name}`, await canvas.encode('webp', WEBP_QUALITY));
  console.log(name);
}

async function takeCars(studio: Studio): Promise<void> {
  const bench = await openWorkbench(studio, CAR_SIZE);
  for (const [model, paint] of Object.entries(CARS)) {
    const look = { model, paint, plates: 'off', stance: 'stock', neon: 'off', light: 'showroom', zoom: 0.8 };
    await showScene(bench, 'car', { ...look, view: 'frontQuarter' });
    const picture = await photograph(bench.page);
    for (const width of CAR_WIDTHS) await savePicture(`3d/poster-${model}-${width}.webp`, picture, width);
  }
  await bench.page.close();
  const behind = await openWorkbench(studio, REAR_SIZE);
  await showScene(behind, 'car', {
    model: 'falke8',
    paint: 'white',
    view: 'tail',
    light: 'night',
    neon: 'purple',
    halo: 1,
  });
  await savePicture('3d/traseira-falke8.webp', await photograph(behind.page));
  await behind.page.close();
}

async function takeRace(studio: Studio, form: keyof typeof FORMS, withFilm: boolean): Promise<void> {
  const bench = await openWorkbench(studio, FORMS[form]);
  const show = (params: Record<string, number>) =>
    showScene(bench, 'landingFilm', { ...RACE, fps: FILM.fps, ...params });
  await show({ frames: 0 });
  await show({ frames: 1, skip: STARTS_AFTER_S });
  const [still] = await takeOfferedFiles(bench);
  await savePicture(`v/poster-${form}.webp`, still.bytes);
  if (withFilm) {
    const frames = mkdtempSync(join(tmpdir(), 'landing-'));
    writeFileSync(join(frames, still.name), still.bytes);
    for (let first = 1; first < FILM.frames; first += FILM.atOnce) {
      await show({ first, frames: FILM.atOnce });
      for (const { name, bytes } of await takeOfferedFiles(bench)) writeFileSync(join(frames, name), bytes);
    }
    const input = ['-y', '-framerate', String(FILM.fps), '-i', join(frames, '%04d.jpg')];
    execFileSync('ffmpeg', [...input, ...ENCODING.split(' '), join(ROOT, 'public', FOLDER, `v/jogo-${form}.mp4`)]);
    rmSync(frames, { recursive: true });
  }
  await bench.page.close();
}

const [wanted] = process.argv.slice(2);
await withStudio(async (studio) => {
  if (wanted === 'cars') return takeCars(studio);
  for (const form of ['9x16', '16x9'] as const) await takeRace(studio, form, wanted === 'film');
});
