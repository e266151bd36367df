// Renders the pictures that weak devices get in place of the shop's showroom and of its badges, into public/loja3d/. The
// prizes beside them come from renderItems.ts. Run `npx tsx scripts/pictures/renderShowroom.ts` after a model has changed.
import { SHOP_PANES } from '@/shop/showcase/showcaseState';
import { openWorkbench, showScene, takeOfferedFiles, withStudio } from '../browser/studio';
import { writePublicFile } from '../projectFiles';

const FORMS = [
  { width: 960, height: 540 },
  { width: 540, height: 960 },
];
const CARS: Readonly<Record<string, Record<string, string>>> = {
  destaques: { car: 'kaze', paint: 'red', neon: 'ff2f6a' },
  carros: { car: 'ryu', paint: 'yellow' },
};

const files = await withStudio(async (studio) => {
  const made: Awaited<ReturnType<typeof takeOfferedFiles>> = [];
  for (const form of FORMS) {
    const bench = await openWorkbench(studio, form);
    for (const pane of SHOP_PANES) {
      await showScene(bench, 'showroom', { pane, files: 1, ...(CARS[pane] ?? { car: 'none' }) });
      made.push(...(await takeOfferedFiles(bench)));
    }
    await bench.page.close();
  }
  const badges = await openWorkbench(studio, FORMS[0]);
  await showScene(badges, 'vipBadges', { files: 1 });
  return [...made, ...(await takeOfferedFiles(badges))];
});

for (const { name, bytes } of files) {
  writePublicFile(name, bytes);
  console.log(`${name}: ${Math.round(bytes.length / 1000)} KB`);
}
