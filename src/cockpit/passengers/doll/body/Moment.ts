/** What one frame works out about a doll's body and its face and limbs need too. One record serves all dolls in turn. */
export class Moment {
  dt = 0;
  /** 0 to 1, and the trembling of the road. */
  speedK = 0;
  road = 0;
  breath = 0;
  /** Of a shaking body: sideways, nodding and rolling. */
  shakeX = 0;
  shakePitch = 0;
  shakeRoll = 0;
  /** How much the doll looks at something rather than where its pose says; and where that is. */
  gaze = 0;
  lookYaw = 0;
  lookPitch = 0;
  /** What of a turn is left to the eyes. */
  eyeYaw = 0;
  headRoll = 0;
  headPitch = 0;
}
