/**
 * Keeps painted signs by what they say. The streamer paints those ahead a little per frame; one that is still
 * unfinished when its chunk is built is finished on the spot. Guide signs never repeat for long, so they are evicted.
 */
import type { Material, MeshBasicMaterial } from 'three';
import { materialMarks } from '@/render/marks';
import { type GuideSignText, paintGuideSign, paintPlainSign, paintRoundSign, type SignPainter } from './signPainters';

/** A green guide sign, a round speed sign or a plain panel. */
export type SignSpec = ({ k: 'g' } & GuideSignText) | { k: 'r'; kind: string } | { k: 'c'; text: string };

/** Guide signs that stay cached although no chunk shows them. */
const SIGN_UNUSED_MAX = 8;

/** Oldest first. */
const signCache = new Map<string, MeshBasicMaterial>();
const pendingSigns = new Map<string, SignPainter>();
const useCounts = new Map<Material, number>();
let halfResolution = false;

function guideSignKey({ l1, l2, arrow }: GuideSignText): string {
  return `g|${l1}|${l2}|${arrow}${halfResolution ? '|½' : ''}`;
}

function keyOf(spec: SignSpec): string {
  if (spec.k === 'g') return guideSignKey(spec);
  return spec.k === 'r' ? `r|${spec.kind}` : `c|${spec.text}`;
}

function* painterOf(spec: SignSpec): SignPainter {
  if (spec.k === 'r') return yield* paintRoundSign(spec.kind);
  if (spec.k === 'c') return yield* paintPlainSign(spec.text);
  const material = yield* paintGuideSign(spec, halfResolution);
  materialMarks(material).signKey = guideSignKey(spec);
  return material;
}

/** Takes the painter out of the pending ones while it runs, so that one that throws is not resumed. */
function takePainter(key: string, makePainter: () => SignPainter): SignPainter {
  const painter = pendingSigns.get(key) ?? makePainter();
  pendingSigns.delete(key);
  return painter;
}

/** The material under `key`, painted to the end now if need be. */
export function signNow(key: string, makePainter: () => SignPainter): MeshBasicMaterial {
  const cached = signCache.get(key);
  if (cached) return cached;
  const painter = takePainter(key, makePainter);
  let step = painter.next();
  while (!step.done) step = painter.next();
  signCache.set(key, step.value);
  return step.value;
}

/** Paints until the page's clock passes the deadline. Null means unfinished: the next call goes on from there. */
export function signMaterialWithin(spec: SignSpec, deadlineMs: number): MeshBasicMaterial | null {
  const key = keyOf(spec);
  const cached = signCache.get(key);
  if (cached) return cached;
  const painter = takePainter(key, () => painterOf(spec));
  do {
    const step = painter.next();
    if (step.done) {
      signCache.set(key, step.value);
      return step.value;
    }
  } while (performance.now() <= deadlineMs);
  pendingSigns.set(key, painter);
  return null;
}

function signOf(spec: SignSpec): MeshBasicMaterial {
  return signNow(keyOf(spec), () => painterOf(spec));
}

export function guideSign(l1: string, l2 = '', arrow = ''): MeshBasicMaterial {
  return signOf({ k: 'g', l1, l2, arrow });
}

export function roundSign(kind: string): MeshBasicMaterial {
  return signOf({ k: 'r', kind });
}

export function plainSign(text: string): MeshBasicMaterial {
  return signOf({ k: 'c', text });
}

/** A chunk starts to show this material. Anything but a guide sign is ignored. */
export function acquireSign(material: Material): void {
  if (materialMarks(material).signKey) useCounts.set(material, (useCounts.get(material) ?? 0) + 1);
}

function evictUnused(): void {
  const unused = [...signCache].filter(([, material]) => materialMarks(material).signKey && !useCounts.has(material));
  for (const [key, material] of unused.slice(0, -SIGN_UNUSED_MAX)) {
    signCache.delete(key);
    material.map?.dispose();
    material.dispose();
  }
}

/** A chunk stops showing this material. */
export function releaseSign(material: Material): void {
  const key = materialMarks(material).signKey;
  if (!key) return;
  const uses = (useCounts.get(material) ?? 1) - 1;
  if (uses > 0) {
    useCounts.set(material, uses);
    return;
  }
  useCounts.delete(material);
  const cached = signCache.get(key);
  if (cached === material) {
    signCache.delete(key);
    signCache.set(key, cached);
  }
  evictUnused();
}

export function signStats(): { cached: number; inUse: number } {
  return { cached: signCache.size, inUse: useCounts.size };
}

export function clearPendingSigns(): void {
  pendingSigns.clear();
}

/** Low scenery paints guide signs at half the size. */
export function setSignHalfRes(on: boolean): void {
  if (on !== halfResolution) clearPendingSigns();
  halfResolution = on;
}
