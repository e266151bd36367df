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
  readonly signature: string;
  dead = false;
  /** The representative's version that `base` has copied, and the one that was last found to fit the family. */
  copiedVersion = -1;
  checkedVersion: number;
  syncedAt = -1;

  constructor(
    readonly rep: LiveMaterial,
    readonly coarse: boolean,
  ) {
    this.base = rep.clone();
    this.tinted = isCollapsible(rep);
    this.attrs = batchLayoutAttrs(rep);
    this.look = coarse ? coarseLookOf(rep) : undefined;
    this.signature = signatureOf(rep, coarse);
    this.checkedVersion = rep.version;
  }
}

/** What a batcher knows of one material. */
export interface MaterialRecord {
  readonly material: LiveMaterial;
  family: BatchFamily;
  /** The family that it had in the other mode, to return to. */
  otherFamily?: BatchFamily;
  /** The frames of the last evaluation and of the last change of colour. */
  frame: number;
  colouredAt: number;
  readonly colour: Color;
}

/** The families of one batcher. */
export class FamilyIndex {
  list: BatchFamily[] = [];
  readonly records = new WeakMap<Material, MaterialRecord>();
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
  if (family.copiedVersion !== rep.version) copyWhole(family);
  family.copiedVersion = rep.version;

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
  if (family.checkedVersion === rep.version) return;
  family.checkedVersion = rep.version;
  const sameLayout = isCollapsible(rep) === family.tinted && batchLayoutAttrs(rep) === family.attrs;
  if (!sameLayout || (coarse && signatureOf(rep, coarse) !== family.signature)) family.dead = true;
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
  const { material, family, otherFamily } = record;
  const coarse = coarseBatching();
  if (!stillBelongs(material, family, coarse)) {
    record.family =
      otherFamily && stillBelongs(material, otherFamily, coarse) ? otherFamily : joinOrFound(index, material, coarse);
    if (family.coarse !== coarse) record.otherFamily = family;
  }
  if (material.color && !material.color.equals(record.colour)) {
    record.colour.copy(material.color);
    record.colouredAt = frame;
  }
}

/** The material's record, up to date for this frame. */
export function recordOf(index: FamilyIndex, material: Material, frame: number): MaterialRecord {
  let record = index.records.get(material);
  if (!record) {
    record = {
      material,
      family: joinOrFound(index, material, coarseBatching()),
      frame: -1,
      colouredAt: frame,
      colour: new Color(),
    };
    index.records.set(material, record);
  }
  refreshRecord(index, record, frame);
  return record;
}
