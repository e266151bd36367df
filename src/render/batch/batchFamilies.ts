/**
 * A family is a set of materials that one batch material can draw. It follows one of them, its representative;
 * a member that stops looking like the representative moves to another family.
 */
import { Color, type Material } from 'three';
import { coarseBatching } from '@/render/quality/liteFlags';
import { fogFactorOf, setFogFactor } from '../bend/worldBend';
import {
  batchLayoutAttrs,
  type CoarseLook,
  coarseLookOf,
  hasOwnHook,
  isCollapsible,
  LIVE_NUMBERS,
  type LiveMaterial,
  sameLiveValues,
  signatureOf,
} from './materialSignature';

let familiesMade = 0;

export class BatchFamily {
  readonly id = ++familiesMade;
  /** The batch material: a copy of the representative. */
  readonly base: LiveMaterial;
  /** The colour is per instance and `base` is white; only such a family takes in other materials. */
  readonly tinted: boolean;
  /** The vertex attributes to store; undefined means all. */
  readonly attrs?: readonly string[];
  readonly look?: CoarseLook;
  /** The signature that it was founded on. */
  readonly sig: string;
  dead = false;
  /** The representative's version that `base` has copied, and the one that was last found to fit the family. */
  repVersion = -1;
  sigVer: number;
  syncedAt = -1;

  constructor(
    readonly rep: LiveMaterial,
    readonly coarse: boolean,
  ) {
    this.base = rep.clone();
    this.tinted = isCollapsible(rep);
    this.attrs = batchLayoutAttrs(rep);
    this.look = coarse ? coarseLookOf(rep) : undefined;
    this.sig = signatureOf(rep, coarse);
    this.sigVer = rep.version;
  }
}

/** What a batcher knows of one material. */
export interface MaterialRecord {
  readonly mat: LiveMaterial;
  fam: BatchFamily;
  /** The family that it had in the other mode, to return to. */
  otherFam?: BatchFamily;
  /** The frames of the last evaluation and of the last change of colour. */
  frame: number;
  colAt: number;
  readonly colour: Color;
}

/** The families of one batcher. */
export class FamilyIndex {
  list: BatchFamily[] = [];
  readonly recs = new WeakMap<Material, MaterialRecord>();
}

function copyWhole({ base, rep }: BatchFamily): void {
  base.copy(rep);
  base.defines = rep.defines && { ...rep.defines };
  if (hasOwnHook(rep)) {
    base.onBeforeCompile = rep.onBeforeCompile;
    base.customProgramCacheKey = rep.customProgramCacheKey;
  } else {
    Reflect.deleteProperty(base, 'onBeforeCompile');
    Reflect.deleteProperty(base, 'customProgramCacheKey');
  }
  base.needsUpdate = true;
}

/** Brings the batch material up to date with the representative, once per frame. */
export function syncFamily(family: BatchFamily, frame: number): void {
  if (family.syncedAt === frame) return;
  family.syncedAt = frame;
  const { base, rep, look } = family;
  if (family.repVersion !== rep.version) copyWhole(family);
  family.repVersion = rep.version;

  for (const key of LIVE_NUMBERS) {
    const value = rep[key];
    if (value !== undefined) base[key] = value;
  }
  if (rep.emissive) base.emissive?.copy(rep.emissive);
  if (family.tinted) base.color?.setScalar(1);
  else if (rep.color) base.color?.copy(rep.color);
  setFogFactor(base, fogFactorOf(rep));
  if (look) {
    base.roughness = look.roughness;
    base.metalness = look.metalness;
    base.envMapIntensity = look.envMapIntensity;
  }
}

/** A recompiled representative may need vertex data that the family's batches do not hold, or another look. */
function retireIfOutgrown(family: BatchFamily): void {
  const { rep, coarse } = family;
  if (family.sigVer === rep.version) return;
  family.sigVer = rep.version;
  const sameLayout = isCollapsible(rep) === family.tinted && batchLayoutAttrs(rep) === family.attrs;
  if (!sameLayout || (coarse && signatureOf(rep, coarse) !== family.sig)) family.dead = true;
}

function isUsable(family: BatchFamily, coarse: boolean): boolean {
  retireIfOutgrown(family);
  return !family.dead && family.coarse === coarse;
}

/** The cheap tests come first, so that materials which are animated together never need a new signature. */
function stillBelongs(material: LiveMaterial, family: BatchFamily, coarse: boolean): boolean {
  if (!isUsable(family, coarse)) return false;
  const { rep } = family;
  if (material === rep) return true;
  if (sameLiveValues(material, rep)) {
    if (material.version === rep.version) return true;
  } else if (!coarse) {
    return false;
  }
  return signatureOf(material, coarse) === signatureOf(rep, coarse);
}

function joinOrFound(index: FamilyIndex, material: Material, coarse: boolean): BatchFamily {
  const signature = signatureOf(material, coarse);
  const match = index.list.find(
    (family) =>
      isUsable(family, coarse) &&
      signatureOf(family.rep, coarse) === signature &&
      stillBelongs(material, family, coarse),
  );
  if (match) return match;
  const founded = new BatchFamily(material, coarse);
  index.list.push(founded);
  return founded;
}

/** Looks at the material again, at most once per frame: is it still in its family, and has its colour changed? */
export function refreshRecord(index: FamilyIndex, record: MaterialRecord, frame: number): void {
  if (record.frame === frame) return;
  record.frame = frame;
  const { mat, fam, otherFam } = record;
  const coarse = coarseBatching();
  if (!stillBelongs(mat, fam, coarse)) {
    record.fam = otherFam && stillBelongs(mat, otherFam, coarse) ? otherFam : joinOrFound(index, mat, coarse);
    if (fam.coarse !== coarse) record.otherFam = fam;
  }
  if (mat.color && !mat.color.equals(record.colour)) {
    record.colour.copy(mat.color);
    record.colAt = frame;
  }
}

/** The material's record, up to date for this frame. */
export function recordOf(index: FamilyIndex, material: Material, frame: number): MaterialRecord {
  let record = index.recs.get(material);
  if (!record) {
    record = {
      mat: material,
      fam: joinOrFound(index, material, coarseBatching()),
      frame: -1,
      colAt: frame,
      colour: new Color(),
    };
    index.recs.set(material, record);
  }
  refreshRecord(index, record, frame);
  return record;
}
