/** What the picture keeps from one step to the next. */
import { CameraSample } from '../cameraCut';

export class ViewState {
  /** Nitro as the eye sees it, easing between 0 and 1. */
  boostVisual = 0;
  /** The camera looks back into the car's own headlights, which are dimmed for it. */
  backGlare = false;
  readonly lastCamera = new CameraSample();
}
