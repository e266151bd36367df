// Holds every module of the game against the rule of the floors.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gameModules, ROOT } from '../projectFiles';
import { floorViolations } from './floorRule';

const modules = gameModules();
const violations = modules.flatMap((file) => floorViolations(file, readFileSync(join(ROOT, file), 'utf8')));
console.log(violations.join('\n') || `${modules.length} modules keep to their floors.`);
process.exitCode = violations.length > 0 ? 1 : 0;
