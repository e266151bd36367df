/** The shape of whichever route is current, as functions made once. */
import type { RouteLookup } from '@/render/bend/worldBend';
import type { Game } from '../Game';

export class RoadLookups {
  readonly curvOf: RouteLookup;
  readonly hillOf: RouteLookup;
  readonly gradeOf: RouteLookup;

  constructor(game: Game) {
    this.curvOf = (distance) => game.route.curvatureAt(distance);
    this.hillOf = (distance) => game.route.hillAt(distance);
    this.gradeOf = (distance) => game.route.gradeAt(distance);
  }
}
