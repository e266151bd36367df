// Renders the icons of rims and body parts into public/ico3d/, and the shop's pictures into public/shop/.
// Run it with `npx tsx scripts/pictures/renderItems.ts [pieces of paths]` after a shape has changed, and commit what
// it writes. `npm run shots -- itemPictures` shows them on a sheet.
import { openWorkbench, showScene, takeOfferedFiles, withStudio } from '../browser/studio';
import { writePublicFile } from '../projectFiles';

const files = await withStudio(async (studio) => {
  const bench = await openWorkbench(studio, { width: 400, height: 300 });
  await showScene(bench, 'itemPictures', { files: 1, only: process.argv[2] ?? '' });
  return takeOfferedFiles(bench);
});

for (const { name, bytes } of files) writePublicFile(name, bytes);
const kilobytes = files.reduce((sum, { bytes }) => sum + bytes.length, 0) / 1000;
console.log(`${files.length} files, ${Math.round(kilobytes)} KB`);
