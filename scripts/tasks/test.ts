// `npm test`: everything that must hold before a change lands, the cheapest first.
import { QUICK_CHECKS, runSteps } from '../runSteps';

runSteps([
  ...QUICK_CHECKS,
  ['Dead code', 'knip --no-progress'],
  ['Tests in Node', 'vitest run --project node'],
  ['The build', 'tsx scripts/tasks/build.ts'],
  ['Tests in the browser', 'vitest run --project browser'],
]);
