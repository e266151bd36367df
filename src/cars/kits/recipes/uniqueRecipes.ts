/** Every model's factory parts by slot. The garage offers those of `FACTORY_KITS`, so the two must agree. */
import type { UnicaSlot } from '@/cars/parts/factoryKits';
import { FRONT_RECIPES } from './frontRecipes';
import { EXHAUST_RECIPES, HOOD_RECIPES } from './hoodAndExhaustRecipes';
import type { Recipe, Table } from './recipe';
import { REAR_RECIPES, SKIRT_RECIPES } from './skirtAndRearRecipes';
import { WING_RECIPES } from './wingRecipes';

export const UNIQUE_RECIPES: Readonly<Record<UnicaSlot, Table<Recipe>>> = {
  wing: WING_RECIPES,
  bumperF: FRONT_RECIPES,
  bumperR: REAR_RECIPES,
  skirts: SKIRT_RECIPES,
  hood: HOOD_RECIPES,
  exhaust: EXHAUST_RECIPES,
};
