// turn=40: the touch wheel is left turned by so many degrees (with set.steer=wheel).
import type { Setup } from '../race';

export default (({ game: { input } }, params) => {
  input.wheel.settings.hold = true;
  input.wheel.angle = params.number('turn', 0);
}) satisfies Setup;
