// `npm run check`: format, lint, types, floors and translations.
import { QUICK_CHECKS, runSteps } from '../runSteps';

runSteps(QUICK_CHECKS);
