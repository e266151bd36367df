/**
 * The one record that says how a car looks. It is flat text and small numbers, because it is stored on the device,
 * kept by the server and sent to other players as it stands; whatever its source, `sanitizeLook` sees it first.
 */

export type Stance = 'stock' | 'low';
export type WindowTint = 'clear' | 'dark' | 'limo';

/** The option chosen in each slot that changes the bodywork. */
export interface LookParts {
  wing: string;
  bumperF: string;
  skirts: string;
  bumperR: string;
  exhaust: string;
  hood: string;
  mirrors: string;
}

/** Panels with a colour of their own: `stock`, `body`, `carbon`, a base paint or `#rrggbb`. */
export interface ZoneColors {
  hoodColor: string;
  roofColor: string;
  mirrorColor: string;
  bumperFColor: string;
  bumperRColor: string;
  skirtColor: string;
  wingColor: string;
}

/** A decal kit and its stickers. */
export interface DecalFields {
  /** Kit id. */
  dk?: string;
  /** Stickers one and two, nine characters each. */
  d1?: string;
  /** Stickers three and four. */
  d2?: string;
  /** What the text stickers say, when it is not the kit's own text. */
  dt?: string;
  /** Colour, outline colour, font and outline flag, when they are not the kit's own. */
  ds?: string;
}

/** Up to three stripe layers, nineteen characters each. */
export interface StripeFields {
  fa1?: string;
  fa2?: string;
  fa3?: string;
  /** What the windscreen banner says. */
  fat?: string;
}

/** Extras as compact codes; each is absent unless it is fitted. */
export interface LookExtras {
  /** Tape over the lamps: colour, then `f` (front) or `a` (all). */
  fx?: string;
  /** Roof ladder and rack. */
  esc?: 1;
  /** Wheel camber, 1 to 10 degrees. */
  cb?: number;
  /** Nitro flame colour. */
  nc?: string;
  /** Exhaust sound kit: ecu, filter, turbo, turbo level, flame. */
  sx?: string;
  /** Colours of the sound kit's filter and turbo. */
  sxc?: string;
  /** The engine kit with its V8 on; without `k3s` it stands for the whole kit. */
  k3?: 1;
  /** Engine kit bits: v8, turbo, filtro, ecu, fx. */
  k3s?: string;
  /** Gap camera: arm length, arm angle, side, mount. */
  gc?: string;
  /** Theme skin of the gap camera. */
  gt?: string;
  /** Tow strap: where, side, colour. */
  ts?: string;
}

export interface CarLook extends LookParts, ZoneColors, LookExtras, DecalFields, StripeFields {
  model: string;
  /** A paint id or `#rrggbb`. */
  paint: string;
  /** A wheel colour id or `#rrggbb`. */
  wheels: string;
  rim: string;
  tire: string;
  /** Inches over the factory rim, 0 to 4. */
  rimSize: number;
  /** How far the wheels stand out, 0 to 10. */
  offset: number;
  stance: Stance;
  neon: string;
  trail: string;
  laser: string;
  plateText: string;
  plateStyle: string;
  tint: WindowTint;
  /** `on` or `off`. */
  plates: string;
  /** Like a zone colour, but from the caliper colours. */
  caliperColor: string;
  /** The model's own id once the player has painted over its fixed paint, else empty. */
  repaint: string;
}

/** Where the device keeps the current look. */
export const SAVED_LOOK_KEY = 'tavexo.garage';

export const LOOK_DEFAULTS: Readonly<CarLook> = Object.freeze({
  model: 'aero',
  paint: 'black',
  wheels: 'black',
  rim: 'stock',
  tire: 'street',
  rimSize: 0,
  offset: 0,
  wing: 'stock',
  stance: 'low',
  neon: 'purple',
  trail: 'off',
  laser: 'off',
  plateText: '',
  plateStyle: 'mercosul',
  bumperF: 'stock',
  bumperR: 'stock',
  skirts: 'stock',
  hood: 'stock',
  tint: 'dark',
  exhaust: 'stock',
  mirrors: 'stock',
  plates: 'on',
  hoodColor: 'stock',
  roofColor: 'stock',
  mirrorColor: 'stock',
  bumperFColor: 'stock',
  bumperRColor: 'stock',
  skirtColor: 'stock',
  wingColor: 'stock',
  caliperColor: 'stock',
  repaint: '',
});

/** Makes `look` the other one, whole and in the same object: stripes, stickers and extras that the other lacks go. */
export function replaceLook(look: CarLook, other: CarLook): void {
  const fields = { ...other };
  for (const field of Object.keys(look)) Reflect.deleteProperty(look, field);
  Object.assign(look, fields);
}

/** The paint to show: a model that comes in a fixed paint keeps it until the player repaints that very model. */
export function paintOf(look: Pick<CarLook, 'model' | 'paint' | 'repaint'>, fixedPaint?: string | null): string {
  return fixedPaint && look.repaint !== look.model ? fixedPaint : look.paint;
}
