/** What everything on a head goes by. */
import type { Bone } from 'three';
import type { Outfit } from '../body/figureOutline';
import type { FigureDraft } from '../FigureDraft';
import { Skull } from './skull';

/** How far a mask stands off, and pushes out whatever is worn over it. */
const MASK_M = 0.009;

export interface HeadDraft {
  readonly draft: FigureDraft;
  readonly outfit: Outfit;
  readonly skull: Skull;
  readonly neck: Bone;
  readonly head: Bone;
  readonly masked: boolean;
  readonly maskM: number;
  /** From the middle of the face to each eye. */
  readonly eyeX: number;
}

const EYE_X = { m: 0.037, f: 0.037 * 0.96 } as const;
const WIDE_SET = { shape: 3, factor: 1.1 } as const;

export function headDraft(draft: FigureDraft, outfit: Outfit, neck: Bone, head: Bone): HeadDraft {
  const { body, eyeShape, mask } = outfit.look;
  const masked = mask !== undefined;
  return {
    draft,
    outfit,
    skull: new Skull(body),
    neck,
    head,
    masked,
    maskM: masked ? MASK_M : 0,
    eyeX: EYE_X[body] * (eyeShape === WIDE_SET.shape ? WIDE_SET.factor : 1),
  };
}
