/** Eleven styles for a new player's first car, each with a few alternatives, so that a shuffle seldom repeats. */
import { pickOne } from '@/base/seededGenerators';
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { lookFrom } from '@/cars/owned/pageLooks';
import { starterCarModel } from '@/cars/owned/starterCar';

/** Alternatives are divided by slashes. */
type StyleFields = Readonly<Partial<Record<keyof CarLook, string | number>>>;

// biome-ignore format: rows read better than one field a line
const STARTER_BASE_LOOK: StyleFields = {
  rimSize: 0, offset: 0, tire: 'street', wing: 'stock', bumperF: 'stock', bumperR: 'stock', skirts: 'stock',
  exhaust: 'stock', hood: 'stock', mirrors: 'stock', plates: 'on', stance: 'low', tint: 'dark', neon: 'off',
  laser: 'off', trail: 'off', caliperColor: 'stock',
};

// biome-ignore format: rows read better than one field a line
export const LOOK_STYLES: readonly { readonly name: string; readonly fields: StyleFields }[] = [
  { name: 'Rua limpa', fields: {
    paint: 'white/silver/arctic/navy/black', rim: 'multi/twin', wheels: 'silver/graphite', rimSize: 1,
    bumperF: 'sport', bumperR: 'sport', exhaust: 'dual', stance: 'stock', caliperColor: 'red/silver',
  } },
  { name: 'JDM', fields: {
    paint: 'white/yellow/sky/ssorange', rim: 'mesh/rally/mesh3', wheels: 'bronze/gold/white', rimSize: 2,
    tire: 'semislick', wing: 'gt', bumperF: 'jdm/triple', bumperR: 'track', skirts: 'sport', exhaust: 'oval/center',
    hood: 'vents', mirrors: 'aero', caliperColor: 'yellow/red',
  } },
  { name: 'Rebaixado', fields: {
    paint: 'wine/black/navy/green/chrome', rim: 'deep3/split10/star5', wheels: 'silver/gold', rimSize: 3,
    wing: 'lip/none', bumperF: 'lipline', bumperR: 'sport', skirts: 'sport', exhaust: 'quad', mirrors: 'chrome/stock',
    tint: 'limo', caliperColor: 'silver',
  } },
  { name: 'Drift', fields: {
    paint: 'lime/ssorange/teal/pink/white', rim: 'rally/steelie/mesh', wheels: 'black/white/gold', rimSize: 1,
    tire: 'drift', wing: 'duck/gt', bumperF: 'track', bumperR: 'track', skirts: 'kit', exhaust: 'side', hood: 'scoop',
    mirrors: 'race', caliperColor: 'lava',
  } },
  { name: 'Neon corvena', fields: {
    paint: 'black/matte/purple/navy', rim: 'turbine/blade', wheels: 'black/purple', rimSize: 2, wing: 'pedestal',
    bumperF: 'sport', bumperR: 'sport', skirts: 'sport', exhaust: 'center', mirrors: 'aero', neon: 'purple/blue/pink',
    laser: 'violet/blue', caliperColor: 'purple',
  } },
  { name: 'Pista', fields: {
    paint: 'red/white/yellow/blue', rim: 'split10/mesh3', wheels: 'black/gold', rimSize: 2, tire: 'slick',
    wing: 'active/triple', bumperF: 'track', bumperR: 'track', skirts: 'kit', exhaust: 'big', hood: 'vents',
    mirrors: 'race', tint: 'clear', caliperColor: 'yellow/red',
  } },
  { name: 'Clássico', fields: {
    paint: 'gold/green/wine/navy/white', rim: 'hubcap/steelie', wheels: 'silver/white', wing: 'none/duck',
    exhaust: 'dual', mirrors: 'chrome', stance: 'stock', tint: 'clear',
  } },
  { name: 'Cromado', fields: {
    paint: 'chrome/chrome2', rim: 'blade/turbine', wheels: 'black/graphite', rimSize: 3, wing: 'lip',
    bumperF: 'lipline', bumperR: 'sport', skirts: 'sport', exhaust: 'quad', tint: 'limo', neon: 'off/white',
    caliperColor: 'red',
  } },
  { name: 'Fantasma', fields: {
    paint: 'matte/black', rim: 'deep3/star5', wheels: 'black/graphite', rimSize: 2, tire: 'semislick', wing: 'sedan',
    bumperF: 'jdm', bumperR: 'track', skirts: 'kit', exhaust: 'quad', hood: 'vents', mirrors: 'aero', tint: 'limo',
    trail: 'ghost', caliperColor: 'red/lime',
  } },
  { name: 'Camaleão', fields: {
    paint: 'chameleon', rim: 'mesh3/split10', wheels: 'black/silver', rimSize: 2, tire: 'semislick', wing: 'gt',
    bumperF: 'triple', bumperR: 'track', skirts: 'sport', exhaust: 'center', hood: 'scoop', mirrors: 'aero',
    neon: 'purple/blue', caliperColor: 'purple',
  } },
  { name: 'Racha', fields: {
    paint: 'red/black/yellow', rim: 'rally/multi', wheels: 'black', rimSize: 1, tire: 'semislick', wing: 'hoop',
    bumperF: 'sport', bumperR: 'sport', skirts: 'sport', exhaust: 'center', hood: 'scoop', mirrors: 'race',
    laser: 'red', caliperColor: 'red',
  } },
];

/** A valid look on the starter car, from whatever fields are given. */
export function onStarterCar(fields: object): CarLook {
  // The model is spread in last, so it wins over any model in `fields`. Callers may hand over a
  // complete look or a single field, as the dialog's ownership test does. Model and switches are
  // asked for on each call, so a change of either takes effect with the next look.
  return sanitizeLook(lookFrom({ ...fields, model: starterCarModel() }), lookSwitches());
}

/**
 * Lays the style over the base look, draws one alternative for each field that has several, and
 * has the result made valid. The fields are drawn independently: 'Rua limpa' offers 5 paints, 2
 * rims, 2 wheel colours and 2 caliper colours, so 40 combinations before sanitising. Passing a
 * seeded `random` makes the draw repeatable.
 */
export function styleLook(index: number, random = Math.random): CarLook {
  // Whole numbers beyond the table wrap round: with 11 styles, 11 gives the first and 12 the
  // second. A negative remainder counts from the end, so -1 gives the last.
  const style = LOOK_STYLES.at(index % LOOK_STYLES.length);
  // The style comes second and overrides the base: 'Clássico' turns the stance from 'low' to
  // 'stock' and keeps `rimSize` at 0. Paint, rim and wheels have no entry in the base, so each
  // style has to name its own.
  const drawn = Object.entries({ ...STARTER_BASE_LOOK, ...style?.fields }).map(([field, value]) => {
    const alternatives = String(value).split('/');
    // A field without alternatives keeps its original value, so a `rimSize` of 2 stays a number
    // and does not become '2'. It also draws nothing from `random`; giving such a field a second
    // alternative therefore shifts the later draws of a seeded generator.
    return [field, alternatives.length > 1 ? pickOne(random, alternatives) : value];
  });
  // The entries are only loosely typed by now, and `onStarterCar` turns them into a proper look.
  return onStarterCar(Object.fromEntries(drawn));
}
