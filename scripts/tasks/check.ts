// `npm run check`: format, lint, types, floors and translations.
import { QUICK_CHECKS, runSteps } from '../runSteps';

await runSteps(QUICK_CHECKS);
