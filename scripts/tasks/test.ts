// `npm test`: everything that must hold before a change lands, the cheapest first.
import { QUICK_CHECKS, runSteps } from '../runSteps';

await runSteps([...QUICK_CHECKS, ['Dead code', 'knip --no-progress'], ['The build', 'tsx scripts/tasks/build.ts']]);
// Pages leave cores idle while they wait for their turn to draw.
await runSteps([
  ['Tests in Node', 'vitest run --project !browser'],
  ['Tests in the browser', 'vitest run --project browser'],
]);
