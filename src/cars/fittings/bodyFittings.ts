/** Everything that is hung on a finished body, in the order in which later pieces measure against earlier ones. */
import type { BuildStep } from '@/cars/build/buildContext';
import { buildUniquePartsIfLoaded } from '@/cars/build/uniquePartsLoader';
import { addArchLiners } from './archLiners';
import { addBumperAndSkirtKits } from './bumperKits';
import { buildDecalStrips } from './decalStrips';
import { placeDoorHandles } from './doorHandles';
import { addExhaustOutlets } from './engine/exhaustOutlets';
import { addHoodHardware } from './engine/hoodHardware';
import { addGrilleSlats } from './factory/grilleSlats';
import { addHoodFittings } from './factory/hoodFittings';
import { addLiverySides } from './factory/liverySides';
import { addRoofFittings } from './factory/roofFittings';
import { addFenderPods, addSideTrims } from './factory/sideFittings';
import { raiseTailLamps } from './factory/tailLamps';
import { buildLampTape } from './lampTape';
import { addNumberPlates } from './numberPlates';
import { buildRoofLadder } from './roofLadder';
import { addSideMirrors } from './sideMirrors';
import { buildWing } from './wings/rearWings';
import { addBumperBars } from './wrapBumper';

// biome-ignore format: one step a line
export const FITTINGS: readonly BuildStep[] = [
  addArchLiners,
  addSideTrims,
  addSideMirrors,
  placeDoorHandles,
  raiseTailLamps,
  addGrilleSlats,
  addBumperBars,
  addNumberPlates,
  addHoodFittings,
  addRoofFittings,
  addFenderPods,
  buildDecalStrips,
  addLiverySides,
  addBumperAndSkirtKits,
  addHoodHardware,
  buildUniquePartsIfLoaded,
  buildWing,
  addExhaustOutlets,
  buildLampTape,
  buildRoofLadder,
];
