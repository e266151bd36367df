/**
 * Builds the steering wheel that a player chose, in short steps. The cabin places it on the column, and turns what it
 * holds.
 */
import { Group } from 'three';
import { buildDishedWheel } from './dishedWheels';
import { buildRacingWheel } from './racingWheel';
import { buildRoadWheel } from './roadWheels';
import { buildScreenWheel } from './screenWheels';
import { WheelDraft } from './WheelDraft';
import type { SteeringWheel, WheelSpec } from './wheelRecords';

/** In radians: wheels with a screen turn less, so that it can be read. */
const MAX_TURN = { screen: 1.25, plain: 1.7 } as const;

/** `path` counts the points along the rim, `seg` those around its tube. */
export function* buildSteeringWheel(
  spec: WheelSpec,
  radius: number,
  { path, seg }: { path: number; seg: number },
): Generator<void, SteeringWheel> {
  const draft = new WheelDraft(spec, radius, path, seg);
  const build = Object.hasOwn(BUILDERS, spec.style) ? BUILDERS[spec.style] : buildRacingWheel;
  yield* build(draft);
  const mount = new Group();
  mount.name = 'interior:wheel';
  mount.add(draft.spin);
  const { spin, screen, lights } = draft;
  return {
    mount,
    spin,
    screen,
    maxTurn: screen ? MAX_TURN.screen : MAX_TURN.plain,
    update: (rpm, limiter, time) => lights?.update(rpm, limiter, time),
  };
}

const BUILDERS: Readonly<Record<string, (draft: WheelDraft) => Generator<void, void>>> = {
  flat: (draft) => buildRoadWheel(draft, 'flat'),
  round: (draft) => buildRoadWheel(draft, 'round'),
  drift: (draft) => buildDishedWheel(draft, 'drift'),
  rally: (draft) => buildDishedWheel(draft, 'rally'),
  classic: (draft) => buildDishedWheel(draft, 'classic'),
  hyper: (draft) => buildScreenWheel(draft, 'hyper'),
  yoke: (draft) => buildScreenWheel(draft, 'yoke'),
};
