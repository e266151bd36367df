// `npm run check`: format, lint, types and floors.
import { QUICK_CHECKS, runSteps } from '../runSteps';

runSteps(QUICK_CHECKS);
