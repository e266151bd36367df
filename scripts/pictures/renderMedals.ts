// Renders the medals of the achievements, one for each grade, into public/ach/.
// Run `npx tsx scripts/pictures/renderMedals.ts` after the model has changed, and commit what it writes.
import { openWorkbench, showScene, takeOfferedFiles, withStudio } from '../browser/studio';
import { writePublicFile } from '../projectFiles';

const files = await withStudio(async (studio) => {
  const bench = await openWorkbench(studio, { width: 400, height: 300 });
  await showScene(bench, 'medals', { files: 1 });
  return takeOfferedFiles(bench);
});

for (const { name, bytes } of files) {
  writePublicFile(name, bytes);
  console.log(`${name}: ${(bytes.length / 1000).toFixed(1)} KB`);
}
