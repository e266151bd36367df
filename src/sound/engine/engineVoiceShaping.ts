/** With the sound kits on, each engine gets the body resonance of its layout and the accent of its maker's family. */
import { clamp } from '@/base/maths';
import type { EngineLayout, EngineSound } from '@/cars/catalogue/engineSounds';
import { switchOn } from '@/shell/launch/launchSwitches';

/** Offsets on a profile's numbers. */
type Accent = Readonly<Record<'lope' | 'rasp' | 'bright' | 'drive', number>>;
/**
 * The four accents are added to the profile's numbers, but `lopeK` multiplies the profile's lope
 * first, and `eq` replaces the profile's own outright.
 */
type LayoutVoice = Accent & { readonly eq: EngineSound['eq']; readonly lopeK: number };
/**
 * `cam` is an offset too, and comes from the family alone; no layout touches it.
 */
type FamilyVoice = Accent & { readonly cam: number };

/**
 * Typed over every `EngineLayout`, so a new layout does not compile until it has a row here.
 */
const LAYOUT_VOICE: Readonly<Record<EngineLayout, LayoutVoice>> = {
  i4: { eq: { f: 125, g: 6, q: 0.9 }, lope: 0, lopeK: 1, rasp: 0.02, bright: -0.02, drive: 0 },
  i6: { eq: { f: 150, g: 5.5, q: 0.85 }, lope: 0, lopeK: 0.8, rasp: 0, bright: 0.02, drive: -0.02 },
  flat6: { eq: { f: 130, g: 6.5, q: 1 }, lope: 0.06, lopeK: 1, rasp: 0.01, bright: -0.02, drive: 0.02 },
  v8cross: { eq: { f: 175, g: 7, q: 0.85 }, lope: 0.05, lopeK: 1, rasp: 0.03, bright: -0.01, drive: 0.02 },
  v8flat: { eq: { f: 200, g: 6, q: 0.9 }, lope: 0, lopeK: 0.8, rasp: 0.02, bright: 0.03, drive: 0 },
  v10: { eq: { f: 230, g: 5.5, q: 0.9 }, lope: 0, lopeK: 0.9, rasp: 0.02, bright: 0.03, drive: 0 },
};

/**
 * The patterns match the start of the model's name, case included, and the first that matches
 * wins. A new prefix must not also fit an earlier row.
 */
const MODEL_VOICE_FAMILIES: readonly { readonly models: RegExp; readonly voice: FamilyVoice }[] = [
  { models: /^(falke|stern|wolf|vierr|aero)/, voice: { lope: -0.02, rasp: 0, bright: 0.01, drive: -0.03, cam: 0 } },
  {
    models: /^(kaze|ryu|kitsune|shiro|senko|hachi|raijin|hoshi|zeta|tsubasa|seika)/,
    voice: { lope: 0, rasp: 0.03, bright: 0.02, drive: 0.01, cam: 0 },
  },
  {
    models: /^(stallion|toross|desafio|carga|corsario|galgo|impalo|chevaux|fenix|barra)/,
    voice: { lope: 0.04, rasp: 0.01, bright: -0.02, drive: 0.03, cam: 0.04 },
  },
  {
    models:
      /^(quadrado|tubarao|gemass|perua|astro|duna|besouro|brasa|mavero|onca|moncao|escorpiao|unico|santo|cadete|alfacd)/,
    voice: { lope: 0.02, rasp: 0.02, bright: 0, drive: 0.03, cam: 0.02 },
  },
];

/**
 * A model that matches no row still gets the accent of its layout.
 */
const NO_FAMILY: FamilyVoice = { lope: 0, rasp: 0, bright: 0, drive: 0, cam: 0 };

/** Asked every step for every rival, and the sound engine compares records by identity. */
const shaped = new WeakMap<EngineSound, Map<string, EngineSound>>();

/**
 * Answers the same record for the same profile and model. A fresh one each step would make
 * `setEngine` and `playEngine` refit the engine every time. With the switch off the profile itself
 * comes back, so flipping the switch counts as a change of engine.
 */
export function shapeEngineVoice(profile: EngineSound, model: string): EngineSound {
  if (!profile || !switchOn('escape2')) return profile;
  let byModel = shaped.get(profile);
  if (!byModel) {
    // One map per profile, since the same model may come with different profiles; the weak key
    // lets a profile that is no longer used go, along with its shaped copies.
    byModel = new Map();
    shaped.set(profile, byModel);
  }
  let voice = byModel.get(model);
  if (!voice) {
    voice = withAccents(profile, model);
    byModel.set(model, voice);
  }
  return voice;
}

/**
 * Works on a copy, so the catalogue's profile stays as it is. A lope of 0.5 on a `v8cross` in the
 * `stallion` family becomes 0.5 * 1 + 0.05 + 0.04 = 0.59. The clamps keep profiles near either end
 * within 0 to 1.
 */
function withAccents(profile: EngineSound, model: string): EngineSound {
  const layout = LAYOUT_VOICE[profile.layout];
  const family = MODEL_VOICE_FAMILIES.find(({ models }) => models.test(model))?.voice ?? NO_FAMILY;
  return {
    ...profile,
    lope: clamp(profile.lope * layout.lopeK + layout.lope + family.lope, 0, 1),
    rasp: clamp(profile.rasp + layout.rasp + family.rasp, 0, 1),
    bright: clamp(profile.bright + layout.bright + family.bright, 0, 1),
    drive: clamp(profile.drive + layout.drive + family.drive, 0, 1),
    cam: clamp(profile.cam + family.cam, 0, 1),
    eq: layout.eq,
  };
}
