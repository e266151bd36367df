// Holds every module of the game against the order of the rooms, and the server against the rule of pure imports.
import { filesUnder, gameModules } from '../projectFiles';
import { floorViolations } from './floorRule';
import { lazyScreenModules, readSource } from './imports';
import { impureImports } from './pureRule';

const modules = gameModules();
const serverModules = filesUnder('server').filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'));
const lazyScreens = lazyScreenModules();
/** Under CSS zoom only this module gets the same answer from every browser. */
const MEASURING = 'src/base/dom/screenBox.ts';
const measuring = modules.filter((file) => file !== MEASURING && readSource(file).includes('getBoundingClientRect'));
const violations = [
  ...modules.flatMap((file) => floorViolations(file, readSource(file), lazyScreens)),
  ...impureImports(serverModules, readSource),
  ...measuring.map((file) => `${file} measures by itself; ask ${MEASURING}.`),
];
console.log(violations.join('\n') || `${modules.length} modules keep to their floors, and the server to pure rules.`);
process.exitCode = violations.length > 0 ? 1 : 0;
