/** Turns the colour choices of a look into the materials that one car is dressed in. */
import type { Material, MeshStandardMaterial } from 'three';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { PAINTS } from '@/cars/cosmetics/paints';
import { type CarLook, paintOf } from '@/cars/look/carLook';
import { tintMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS, colorPaintMat } from '@/cars/paint/carMaterials';
import { specialPaintMat } from '@/cars/paint/specialPaints';

/** Named after the body panels that wear them. */
export interface CarFinishes {
  body: Material;
  hood: Material;
  roof: Material;
  bumperF: Material;
  bumperR: Material;
  skirts: Material;
  /** The lower half of a two-tone car, which covers the sills: a colour chosen for the skirts shows there. */
  twoTone?: Material;
  glass: Material;
  /** The window surrounds. */
  trim: Material;
}

/** What the body is painted with. */
export function bodyPaint(look: CarLook, spec?: CarSpec): MeshStandardMaterial {
  const paint = paintOf(look, spec?.fixedPaint);
  return specialPaintMat(paint) ?? colorPaintMat(colorEntry(PAINTS, paint).hex);
}

/** The material of a zone's colour choice, given the body's paint and what the zone wears from the factory. */
export function zoneMaterial(choice: string, body: Material, stock = body): Material {
  if (choice === 'stock') return stock;
  if (choice === 'body') return body;
  return choice === 'carbon' ? CAR_MATS.carbon : colorPaintMat(colorEntry(PAINTS, choice).hex);
}

export function finishesOf(look: CarLook, spec: CarSpec): CarFinishes {
  const body = bodyPaint(look, spec);
  const blackRoof = spec.roofCarbon ? CAR_MATS.carbon : CAR_MATS.trimGloss;
  const skirts = zoneMaterial(look.skirtColor, body);
  return {
    body,
    hood: zoneMaterial(look.hoodColor, body),
    roof: zoneMaterial(look.roofColor, body, spec.roofBlack ? blackRoof : body),
    bumperF: zoneMaterial(look.bumperFColor, body),
    bumperR: zoneMaterial(look.bumperRColor, body),
    skirts,
    ...(look.skirtColor !== 'stock' && { twoTone: skirts }),
    glass: tintMat(look.tint),
    trim: spec.chromeTrim ? CAR_MATS.chrome : CAR_MATS.trimGloss,
  };
}
