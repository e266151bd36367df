/** What a built person hands to whoever moves them: joints, the parts of the face, places for things, and a way out. */
import type { Bone, Color, Group, MeshStandardMaterial, SkinnedMesh, Vector3 } from 'three';
import type { MatKit } from './MatKit';

export interface FigureLeg {
  readonly hip: Bone;
  readonly knee: Bone;
  readonly foot: Bone;
  readonly upperLen: number;
  readonly lowerLen: number;
}

export interface FigureArm {
  readonly shoulder: Bone;
  /** Carries the upper arm's pieces, and `foreS` the forearm's, so that a limb can be stretched without what follows. */
  readonly upperS: Bone;
  readonly elbow: Bone;
  readonly foreS: Bone;
  readonly hand: Bone;
  /** The index finger, and the other three. */
  readonly fingers: readonly [index: Bone, others: Bone];
  readonly thumb: Bone;
  upperLen: number;
  foreLen: number;
  /** As it was built, for whoever has stretched it. */
  readonly upperBase: number;
  readonly foreBase: number;
  readonly shoulderBase: Vector3;
}

/** Posed by `setEyelids`. */
export interface FigureEye {
  readonly group: Bone;
  readonly pupil: Bone;
  readonly lidU: Bone;
  readonly lidL: Bone;
  /** The curved line of an eye that is closed in joy. */
  readonly arc: Bone;
  readonly lash: Bone;
}

export interface FigureMouth {
  readonly group: Bone;
  readonly left: Bone;
  readonly right: Bone;
  readonly jaw: Bone;
  readonly cavity: Bone;
  readonly teeth: Bone;
  readonly tongue: Bone;
}

/** Hair that follows the head's moves: how strongly, and how far it may turn. */
export interface HairSway {
  readonly bone: Bone;
  readonly k: number;
  readonly x0: number;
  readonly x1: number;
  readonly z: number;
}

/** What the head's makers answer; for a driver, who is seen from their own eyes, these are bare joints. */
export interface FigureFace {
  readonly eyeL: FigureEye;
  readonly eyeR: FigureEye;
  readonly browL: Bone;
  readonly browR: Bone;
  readonly mouth: FigureMouth;
  readonly mouthAnchor: Group;
  readonly hairTail: Bone | null;
  readonly hairSway: readonly HairSway[];
  /** Of a cap. It is in the way of whatever else is put over the head. */
  readonly brim: Bone | null;
  /** Of hair or hat, above the head's joint. */
  readonly hairTop: number;
}

export interface FigureProps {
  readonly propSlotR: Group;
  readonly propSlotL: Group;
  /** All of these are hidden until somebody takes them up. */
  readonly phoneProp: Group;
  readonly pastelProp: Group;
  readonly micProp: Group;
  readonly drumProp: Group;
  readonly voiceProps: Readonly<Record<'helio' | 'aquario' | 'megafone' | 'robo' | 'caverna', Group>>;
  readonly voiceAnchor: Group;
  readonly topAnchor: Group;
}

export interface FigureRig extends Omit<FigureFace, 'hairTop'>, FigureProps {
  readonly root: Group;
  /** For what moves the whole person but not their place, such as the bob of a walk. */
  readonly body: Group;
  readonly pelvis: Bone;
  readonly waist: Bone;
  readonly chest: Bone;
  readonly neck: Bone;
  readonly head: Bone;
  readonly legL: FigureLeg;
  readonly legR: FigureLeg;
  readonly armL: FigureArm;
  readonly armR: FigureArm;
  readonly tie: Bone | null;
  readonly hoodStrings: readonly Bone[];
  readonly skinMat: MeshStandardMaterial;
  readonly skinBase: Color;
  /** From the pelvis to the top of the hair. */
  readonly height: number;
  /** Where the right foot rests while the person sits, from the pelvis. */
  readonly seatedFoot: Vector3;
  /** The skin, and all else. */
  readonly meshes: readonly [skin: SkinnedMesh, cloth: SkinnedMesh];
  readonly triangles: number;
  /** Whatever else is to go with the person. */
  readonly disposables: { dispose(): void }[];
  /** Materials made with it go with the person too. */
  readonly kit: MatKit;
  /** The caller takes `root` out of the scene. */
  dispose(): void;
}
