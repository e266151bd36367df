/** What the pad's buttons were doing at the step before. */

export class PadStepState {
  /** The pad, and not a key or a finger, began the lights gesture under way. */
  holdsLights = false;
  /** A menu's control had the focus ring at the step before, so A belongs to that control. */
  navWasOn = false;
}
