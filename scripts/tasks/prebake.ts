// `npm run prebake [-- model …]`: cuts car bodies ahead into public/carros, so that phones download them instead of
// building them. It takes minutes and the game runs without it: it is for a release, before `npm run build`.
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { runSync } from '@/base/loading/slicedJobs';
import { type BodyParts, encodeBody } from '@/cars/body/bodyRecord';
import type { CarTier } from '@/cars/build/builtCar';
import { cutFarShell, farKey } from '@/cars/build/far/distantParts';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { bodyPanelSteps } from '@/cars/build/steps/bodyPanels';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { loadSimplifier, simplifierReady } from '@/cars/geometry/meshSimplifier';
import { bodyCode, PREBAKED_FOLDER, PREBAKED_INDEX } from '../build/bodyCode';

/** The player's car at each detail, then race copies and other people's cars. */
const BODIES: readonly [tier: CarTier, density?: CarTier][] = [
  ['high'],
  ['mid'],
  ['low'],
  ['mid', 'low'],
  ['mid', 'micro'],
  ['low', 'micro'],
];
const FAR_TIERS: readonly CarTier[] = ['mid', 'low'];

const code = bodyCode();
const files: Record<string, string> = {};

function bake(key: string, parts: BodyParts): void {
  const record = encodeBody(parts, code, key);
  if (!record) throw new Error(`The body ${key} cannot be stored`);
  // The code in the name keeps a browser's cache from answering with an older body.
  files[key] = `${key.replace(/[:#]/g, '-')}.${code}.bin`;
  writeFileSync(join(PREBAKED_FOLDER, files[key]), gzipSync(record, { level: 9 }));
}

const asked = process.argv.slice(2);
const models = (asked.length > 0 ? asked : Object.keys(CAR_SPECS)).filter((model) => !isCarriola(model));
const unknown = models.find((model) => !(model in CAR_SPECS));
if (unknown) throw new Error(`There is no model "${unknown}"`);
await loadSimplifier();
if (!simplifierReady()) throw new Error('The mesh simplifier did not load');

rmSync(PREBAKED_FOLDER, { recursive: true, force: true });
mkdirSync(PREBAKED_FOLDER, { recursive: true });
for (const [done, model] of models.entries()) {
  console.error(`${done + 1}/${models.length} ${model}`);
  const spec = CAR_SPECS[model];
  for (const [tier, density] of BODIES) {
    const plan = planBody(spec, tier, density);
    bake(plan.key, runSync(bodyPanelSteps(plan)).parts);
  }
  const hull = runSync(cutFarShell(spec));
  for (const tier of FAR_TIERS) bake(farKey(model, tier), hull);
}
writeFileSync(PREBAKED_INDEX, JSON.stringify({ code, files }));
