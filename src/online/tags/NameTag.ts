/** The plate with a player's name that hangs over their car. */

import { Sprite } from 'three';

export class NameTag {
  readonly sprite = new Sprite();
}
